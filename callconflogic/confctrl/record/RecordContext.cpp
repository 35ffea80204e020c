#include "confctrl/record/RecordContext.h"

#include "confctrl/ConfInfoRecord.h"
#include "confctrl/IConference.h"
#include "confctrl/LocalRecorder.h"
#include "conffactory/IConfFactory.h"
#include "oko_os_adapter/vesk.h"

namespace {

RecordContext* g_replacement = nullptr;

}  // namespace

RecordContext& RecordContext::Get() {
    static auto& library = *new RecordContext;
    return g_replacement ? *g_replacement : library;
}

void RecordContext::Replace(RecordContext* context) {
    g_replacement = context;
}

bool RecordContext::IsInConf() {
    return GetConfFactory()->GetConfObject() != nullptr;
}

bool RecordContext::IsSvcConf() {
    IConference* conf = GetConfFactory()->GetConfObject();
    return !conf || conf->GetConfDetail().m_isSvc != 0;
}

void RecordContext::StopLocalRecord(uint32_t reason) {
    IConference* conf = GetConfFactory()->GetConfObject();
    conf ? conf->StopLocalRecord(reason) : LocalRecorder::StopLocalRecord(reason);
}

void RecordContext::UpdateLocalConfRecordFile(const std::string& confId, const std::string& files) {
    GetConfFactory()->UpdateLocalConfRecordFile(confId.c_str(), files.c_str());
}

std::optional<uint64_t> RecordContext::GetDiskFreeSpace(const std::string& path) {
    uint64_t bytes = 0;
    return VESK_GetDiskFreeSpace(path, &bytes) == 0 ? std::optional(bytes) : std::nullopt;
}
