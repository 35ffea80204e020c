// NMXAdaptor: voiceprints, by which noise reduction knows the user's voice.

#include <cstdio>

#include "nmxadaptor/NMXAdaptor.h"
#include "nmxadaptor/NmxEngine.h"
#include "oko_os_adapter/vesk.h"
#include "people/ConfInfoRecord.h"
#include "people/CurrentConf.h"
#include "people/DeviceDetails.h"
#include "qvo/sdk/device_records.h"
#include "util/Copy.h"
#include "util/Log.h"
#include "util/Path.h"
#include "util/PublicUtil.h"

using namespace sorvik::nmx;

// Voiceprint data and recording commands go to the engine as named parameters, while finished
// recordings are saved by a direct call. A feature whose length is zero or exceeds its buffer is
// refused before its content is read. `RtcCreateVoiceprintRecordFilePath` prepares a private,
// time-stamped folder.
uint32_t NMXAdaptor::RegisterVoiceprint(const QVOSDK::tagVoiceprintFeature* feature) {
    if (!feature || feature->length == 0 || feature->length > sizeof feature->content) {
        LOG(Error) << "param is null or too long";
        return SDKERR_INVALID_ARGUMENT;
    }
    return Nmx(1)
        .SendParams({{"voiceprint.feature.content", std::string(copying::TextOf(feature->content))},
                     {"voiceprint.feature.length", feature->length}})
        .Trace("RegisterVoiceprint. featureLength: %u", feature->length)
        .Raw();
}

uint32_t NMXAdaptor::ControlVoiceprintRecord(uint32_t state) {
    ConfInfoRecord* conf = CurrentConf();
    const auto joinStatus = conf ? conf->joinStatus : QVOSDK::JOIN_STATUS_NONE;
    // The range check relies on the order of the enum: each status between these two counts as
    // waiting.
    const bool isWaiting =
        joinStatus >= QVOSDK::JOIN_STATUS_AUDIENCE_WAITING && joinStatus <= QVOSDK::JOIN_STATUS_WAITING_ROOM;
    // No conference, or one that is still waiting, sends `bNeedInit` as 1. Once the user is really
    // in, it is 0.
    const bool isOutside = joinStatus == QVOSDK::JOIN_STATUS_NONE || isWaiting;
    return Nmx(1)
        .SendParams({{"voiceprint.controlrecord.state", static_cast<int32_t>(state)},
                     {"voiceprint.controlrecord.bNeedInit", isOutside ? 1 : 0}})
        .Trace("ControlVoiceprintRecord. state: %u,  bInit: %u", state, isOutside)
        .Raw();
}

std::string NMXAdaptor::RtcCreateVoiceprintRecordFilePath() {
    constexpr uint32_t kMode = 0700;  // only the user's account may read a voiceprint
    const std::string& parent = GetDevices().m_voiceprintFilePath;
    if (parent.empty()) {
        LOG(Error) << "fatherFilePath is empty";
        return {};
    }
    // Dots separate the time, because Windows doesn't allow a colon in a file name.
    const std::string name = PublicUtil::FormatTime(VESK_GetSystemTime(), "%Y%m%d %H.%M.%S");
    const std::string folder = path::WithSeparator(path::Join(parent, name));
    // An empty string is the caller's only sign of failure.
    if (path::MakeOwnFolder(folder, kMode)) return folder;
    LOG(Error) << "create resultFilePath failed; errno: " << VESK_GetLastErr();
    return {};
}

uint32_t NMXAdaptor::SaveVoiceprintRecordFile(const std::string& folder) {
    return Nmx(1).Call(&ISRTCEngine::saveVoiceprintRecordFile, folder.c_str()).Raw();
}
