// Reports after a conference, for the support and for usage events, and the user's ids in other systems.

#include <fstream>

#include "conffactory/ConfFactory.h"
#include "conffactory/SipRegister.h"
#include "msgcenter/MsgCenter.h"
#include "oko_os_adapter/vesk.h"
#include "people/CurrentConf.h"
#include "people/KeyLogName.h"
#include "qvo/login_events.h"
#include "qvo_utils/log_business.h"
#include "qvo_utils/public_util.h"
#include "telemetry/UtEventNotify.h"
#include "util/Config.h"
#include "util/Copy.h"
#include "util/Log.h"
#include "util/Path.h"
#include "util/PublicUtil.h"
#include "util/Settings.h"

namespace {

int32_t ServerTypeOf(std::string_view name) {
    constexpr int32_t kUnknown = 6;
    constexpr std::pair<std::string_view, int32_t> kTypes[] = {{"MCU", QVOSDK::CONF_SERVER_MCU},
                                                               {"NMX", QVOSDK::CONF_SERVER_NMX},
                                                               {"RTC2", QVOSDK::CONF_SERVER_RTC}};
    for (const auto& [typeName, type] : kTypes) {
        if (typeName == name) return type;
    }
    return kUnknown;
}

/// A value that is missing or has another type counts as empty.
void ReportTranscoding(const Json::Value& report) {
    const auto text = [&](const char* key) {
        return report[key].isString() ? report[key].asString() : std::string();
    };
    const auto number = [&](const char* key) { return report[key].isUInt64() ? report[key].asUInt64() : 0; };
    const auto flag = [&](const char* key) { return report[key].isBool() && report[key].asBool(); };
    const std::string confId = text("confId");
    const std::string reason = text("reason");
    const std::string type = text("type");
    UtEventNotify::AddUtEventLocalRecordTransCode({.confId = confId,
                                                   .serverType = ServerTypeOf(text("confServiceType")),
                                                   .reason = reason,
                                                   .startTime = number("startTime"),
                                                   .endTime = number("endTime"),
                                                   .ffmpegOutput = flag("ffmpeg_output"),
                                                   .type = type,
                                                   .isFileDamaged = flag("isFileDamaged"),
                                                   .fileDuration = number("g_fileDuration"),
                                                   .recordDuration = number("g_recordDuration")});
}

}  // namespace

// ---- The log with the keys of a conference, for the support ----

/// Any thread.
std::string ConfFactory::GetKeyLogZipName() {
    if (!GetSettings().isKeyLogUploaded) {
        LOG(Info) << "no need to upload key log";
        return {};
    }
    const std::string name = keylogname::Get();
    if (name.empty()) {
        LOG(Error) << "conf is null or confid is null";
        return {};
    }
    LOG(Info) << "key log zip file name:" << PublicUtil::MaskString(name, PublicUtil::MASK_MIDDLE);
    return name;
}

void ConfFactory::OnUploadKeyLogNotify() {
    const ConfInfoRecord* conf = CurrentConf();
    if (!conf || !conf->confStatus.confId[0]) {
        LOG(Error) << "conf is null or confid is null";
        return;
    }
    if (GetSettings().isKeyLogUploaded) {
        const std::string zipName = GetKeyLogZipName();
        if (zipName.empty()) {
            LOG(Error) << "key log zipName is empty";
            return;
        }
        tagQvoKeyLogUpload upload{};
        CopyText(upload.logFolder, commonutil::LogBusiness::GenerateLogPath("sdk_abstract_log"));
        CopyText(upload.zipName, zipName);
        MsgCenter::GetInstance().NotifyLogicEvent(LOGIC_EVENT_UPLOAD_KEY_LOG, 0, 0, &upload, sizeof upload);
    } else {
        LOG(Info) << "no need to upload key log";
    }
    if (GetSettings().uploadAudioFrequency) {
        LOG(Info) << "upload audio frequency log";
        MsgCenter::GetInstance().NotifyLogicEvent(LOGIC_EVENT_UPLOAD_AUDIO_LOG);
    } else {
        LOG(Info) << "no need to upload audio frequency log";
    }
}

// ---- The report of the program that converts recordings: one JSON object on each line ----

void ConfFactory::TranscodeInfoDotData() {
    const std::string path = path::Join(GetSettings().logPath, "transcode_dot_data.dat");
    std::ifstream report(path);
    if (!report) return;
    for (std::string line; std::getline(report, line);) {
        LOG(Info) << "buf: " << line;
        Json::Value value;
        if (commonutil::PublicUtil::SafeParseJson(line, value) && value.isObject()) ReportTranscoding(value);
    }
    report.close();
    VESK_Remove(path);
}

// ---- The user's ids in other systems ----

std::string ConfFactory::AssignmentThirdUserid() {
    std::string thirdUserId = SipRegister::GetInstance().GetThirdUserId();
    if (!thirdUserId.empty()) return thirdUserId;
    char extendedField[2048 + 1] = {};
    OkoGetGlobalCfg(CFG_ACCOUNT_EXTENDED_FIELD, extendedField, sizeof extendedField - 1);
    if (!extendedField[0]) {
        LOG(Error) << "get extendedField failed";
        return {};
    }
    Json::Value field;
    if (!commonutil::PublicUtil::SafeParseJson(extendedField, field) || !field.isObject()) {
        LOG(Error) << "json parse failed";
        return {};
    }
    const Json::Value& jobNumber = field["jobNumber"];
    return jobNumber.isString() ? jobNumber.asString() : std::string();
}

bool ConfFactory::MatchUserUuid(const std::string& present, const std::string& stored) {
    if (!stored.empty() && stored == present) return true;
    LOG(Info) << "uuid is diff, db: " << PublicUtil::MaskString(stored, PublicUtil::MASK_MIDDLE)
              << ", present: " << PublicUtil::MaskString(present, PublicUtil::MASK_MIDDLE);
    return false;
}
