// NMXAdaptor: how the engine processes sound: models, noise reduction, quality.

#include <algorithm>
#include <charconv>
#include <string_view>
#include <utility>

#include "msgcenter/EngineFollower.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "nmxadaptor/NmxSettings.h"
#include "nmxadaptor/WatchLevels.h"
#include "qvo/capi/media_records.h"
#include "qvo/sdk/device_records.h"
#include "qvo_utils/private_manager.h"
#include "qvo_utils/public_util.h"
#include "telemetry/UtEventNotify.h"
#include "util/Config.h"
#include "util/Copy.h"
#include "util/Log.h"
#include "util/LogValues.h"

using namespace sorvik::nmx;

// ---- Models ----

tagSDKERR NMXAdaptor::EnableAudioModel(const std::string& modelName, int32_t type) {
    static constexpr std::pair<std::string_view, const char*> kModels[] = {
        {"aires", "experimental.audio.publish.vqe.aires"},
        {"mos", "experimental.audio.vqm.mos"},
        {"down_anr", "experimental.audio.subscribe.vqe.anr"},
        {"down_agc", "experimental.audio.subscribe.vqe.agc"},
        {"rawplay", "experimental.audio.subscribe.rawplay"}};
    const bool isOn = type == 1;
    if (IsWeakCpu(NmxSettings::Get().CpuLevel())) LOG(Warn) << "cpu level low, enable: " << isOn;
    const auto* model = std::ranges::find(kModels, modelName, [](const auto& row) { return row.first; });
    if (model == std::end(kModels)) {
        LOG(Error) << "not found model, modelName: [" << modelName << "]";
        return SDKERR_INVALID_ARGUMENT;
    }
    LOG(Info) << "enable: " << isOn << " modelName: " << modelName << ", param: " << model->second;
    if (modelName == "down_anr") Nmx().Call(&ISRTCEngine::enableDownstreamAnr, isOn);
    return Nmx(SDKERR_SUCCESS)
        .SendParams({{model->second, isOn ? 1 : 0}})
        .Trace("EnableAudioModel called. aires param: %d", isOn)
        .LogFailure();
}

tagSDKERR NMXAdaptor::RtcSetAIModelPath(uint32_t modelType, uint32_t loadType, const std::string& modelPath) {
    auto& models = NmxSettings::Get().audioModels;
    if (modelType == 0 || modelType > models.size()) {
        LOG(Error) << "Model Type: (" << modelType << ")";
        return SDKERR_INVALID_ARGUMENT;
    }
    LOG(Info) << "m_isInitFinish : " << IsInitFinish();
    models[modelType - 1] = {loadType != 0, modelPath};
    if (loadType == 0) {
        return StartedNmx()
            .Call(&ISRTCEngine::UnloadVoiceActivityDetectionModel, modelType)
            .Trace("UnloadVoiceActivityDetectionModel called.");
    }
    return StartedNmx()
        .Call(&ISRTCEngine::LoadVoiceActivityDetectionModel, modelType, modelPath.c_str())
        .Trace("LoadVoiceActivityDetectionModel called. modelPath: %s",
               LogStream::FilterWord(modelPath).c_str());
}

// ---- Voice quality (VQE) ----

tagSDKERR NMXAdaptor::ConfigAudioVqeAvc(bool enable) {
    return Nmx(SDKERR_SUCCESS)
        .SendParams({{"experimental.audio.publish.vqe.avc", enable ? 1 : 0}})
        .Trace("ConfigAudioVqeAvc called. avc param: %d", enable)
        .LogFailure();
}

tagSDKERR NMXAdaptor::RtcDisableAudioVqeCfg(bool disable) {
    LOG(Info) << "RtcDisableAudioVqeCfg: " << disable;
    return Nmx(SDKERR_SUCCESS)
        .SendParams({{"experimental.audio.publish.vqe.enable", !disable},
                     {"experimental.audio.subscribe.vqe.enable", !disable}})
        .LogFailure();
}

tagSDKERR NMXAdaptor::RtcSetMusicMode(bool enable) {
    LOG(Info) << "RtcSetMusicMode: " << enable;
    return Nmx(SDKERR_SUCCESS)
        .SendParams({{"experimental.audio.subscribe.vqe.enable", !enable}})
        .LogFailure();
}

uint32_t NMXAdaptor::SetAudioVqeModel(int32_t model) {
    return Nmx(1).Call(&ISRTCEngine::setAudioVqeModel, model).Raw();
}

tagSDKERR NMXAdaptor::RtcSetAudioOptimize(bool enable) {
    LOG(Info) << "RtcSetAudioOptimize, isOpen: " << enable;
    return SDKERR_SUCCESS;
}

namespace {

enum VqeSource : uint32_t { kFromUser = 0, kFromConf = 1 };

void SendVqeParam(const std::string& param, VqeSource source) {
    Nmx().Call(&ISRTCEngine::SetUlxVqeParam, param.c_str());
    TRACE_ENGINE_EVENT("SetUlxVqeParam called. %s param: %s", source == kFromUser ? "user" : "conf",
                       param.empty() ? "empty" : param.c_str());
    UtEventNotify::AddUtEventConfigVqeParam(param, source);
}

}  // namespace

/// If the user and the conference have different settings, the user's is applied.
uint32_t NMXAdaptor::SetULXAudioVqeParam(const std::string& param, uint32_t sourceType) {
    NmxSettings::VqeParam& kept = NmxSettings::Get().vqeParam;
    if (param.empty()) {
        LOG(Info) << "vqeParam is empty";
        if (Nmx() && sourceType == kFromConf && std::exchange(kept.isConfParamApplied, false)) {
            SendVqeParam(param, kFromConf);
        }
        return 1;
    }
    if (param == kept.ofUser) {
        LOG(Info) << "param is same";
        return 1;
    }
    if (sourceType == kFromUser) {
        kept.ofUser = param;
        kept.isConfParamApplied = false;  // the conference's end does not withdraw this
        SendVqeParam(param, kFromUser);
    } else if (sourceType == kFromConf && kept.ofUser.empty()) {
        kept.isConfParamApplied = true;
        SendVqeParam(param, kFromConf);
    } else if (sourceType == kFromConf) {
        LOG(Info) << "use param has beed seted. return";
    }
    return 0;
}

namespace {

/// {"paramList": [{"paramKey": ..., "paramValue": ...}, ...]}
std::string FindParam(const Json::Value& config, std::string_view key) {
    if (!config.isObject() || !config["paramList"].isArray()) return {};
    for (const Json::Value& param : config["paramList"]) {
        if (!param.isObject() || !param["paramKey"].isString() || !param["paramValue"].isString()) continue;
        if (param["paramKey"].asString() == key) return param["paramValue"].asString();
    }
    return {};
}

/// Ends the setting that came from another company's server.
void WithdrawUserVqeParam() {
    std::string& ofUser = NmxSettings::Get().vqeParam.ofUser;
    if (!std::exchange(ofUser, {}).empty()) SendVqeParam({}, kFromUser);
}

Json::Value CachedConfig(const std::string& key) {
    commonutil::QvoConfigCache entry;
    int32_t count = 1;
    const int result =
        commonutil::CommonUtilPrivateManager::getInst().QueryConfigCacheByKey(key, &entry, &count);
    Json::Value config;
    if (result != 0 || count == 0) {
        LOG(Info) << "QueryConfigCacheByKey failed, result: " << result;
    } else if (!commonutil::PublicUtil::SafeParseJson(entry.m_strValue, config) || !config.isObject()) {
        LOG(Error) << "parse error!";
        config = {};
    }
    return config;
}

}  // namespace

void ApplyCompanyVqeParam(const std::string& serverAddr) {
    LOG(Info) << "GetJsonValueFromTemplate IN! " << serverAddr;
    const Json::Value config = CachedConfig(serverAddr);
    if (config.isNull()) {
        LOG(Info) << "get vqe config error!";
        return WithdrawUserVqeParam();
    }
    std::string param = FindParam(config["userCfg"], "userULXConfig");
    if (param.empty()) {
        LOG(Info) << "userCfg is null. parse corp config";
        param = FindParam(config["corpCfg"], "corpULXConfig");
    }
    if (param.empty()) WithdrawUserVqeParam();
    NMXAdaptor::SetULXAudioVqeParam(param, kFromUser);
    NmxSettings::Get().vqeParam.isForNextLogin = true;
    EngineFollower::Get().ListDevices(QVO_DEVICE_MIC);
    EngineFollower::Get().ListDevices(QVO_DEVICE_SPEAKER);
}

void NMXAdaptor::SetLoginVqeParam(const std::string& param, bool isOtherAccount) {
    const bool isOfThisLogin = std::exchange(NmxSettings::Get().vqeParam.isForNextLogin, false);
    if (param.empty() && isOtherAccount && !isOfThisLogin) WithdrawUserVqeParam();
    SetULXAudioVqeParam(param, kFromUser);
}

// ---- Noise reduction: TNR, which can detect music, and PNR, which knows the user's voice ----

tagSDKERR NMXAdaptor::SetAudioTnrLevel(int32_t level) {
    NmxSettings::Get().tnrLevel = level;
    return RtcStartAudioTNR();
}

tagSDKERR NMXAdaptor::RtcStartAudioTNR() {
    constexpr int32_t kWithMusicDetection = 2;
    NmxSettings& settings = NmxSettings::Get();
    LOG(Info) << "m_level = " << settings.CpuLevel() << ", m_cfgMinlevel = " << settings.musicDetectCpuLevel;
    const bool detectMusic =
        settings.tnrLevel == kWithMusicDetection && settings.CpuLevel() >= settings.musicDetectCpuLevel;
    return Nmx(SDKERR_SUCCESS)
        .SendParams({{"experimental.audio.publish.vqe.tnr",
                      EngineObject({{"experimental.audio.publish.vqe.tnr_level", settings.tnrLevel},
                                    {"experimental.audio.publish.vqe.md_enable", detectMusic ? 1 : 0}})}})
        .Trace("SetAudioTNR called. tnrFlag: %d", settings.tnrLevel)
        .LogFailure();
}

bool NMXAdaptor::SetSupportMusicDetectLevel(const std::string& level) {
    NmxSettings::Get().musicDetectCpuLevel = level == "low"      ? CPU_LEVEL_SUPER_LOW
                                             : level == "middle" ? CPU_LEVEL_MIDDLE
                                                                 : CPU_LEVEL_HIGH;
    return level == "high" || level == "middle" || level == "low";
}

uint32_t NMXAdaptor::EnablePnr(bool enable) {
    NmxSettings::Get().isPnrOn = enable;
    return Nmx(1)
        .SendParams({{"experimental.audio.publish.vqe.pnr", enable ? 1 : 0}})
        .Trace("EnablePnr. enable: %d", enable)
        .Raw();
}

uint32_t NMXAdaptor::EnablePnrCluster(bool enable, const QVOSDK::tagPnrClusterInfo* info) {
    const uint32_t update = info ? info->update : 0;
    if (update && info->length > sizeof info->content) {
        LOG(Error) << "longer than its text: " << info->length;
        return SDKERR_INVALID_ARGUMENT;
    }
    NmxSettings::Get().isPnrClusterOn = enable;
    Json::Value cluster = EngineObject({{"experimental.audio.publish.vqe.pnr_cluster.enable", enable ? 1 : 0},
                                        {"experimental.audio.publish.vqe.pnr_cluster.update", update}});
    if (update) {
        cluster["experimental.audio.publish.vqe.pnr_cluster.feature.length"] = info->length;
        cluster["experimental.audio.publish.vqe.pnr_cluster.feature.content"] =
            std::string(copying::TextOf(info->content));
    }
    return Nmx(1)
        .SendParams({{"experimental.audio.publish.vqe.pnr_cluster", cluster}})
        .Trace("EnablePnrCluster. enable: %d", enable)
        .Raw();
}

namespace {

/// Sets a switch that the engine accepts only after its start. Until then it is kept.
tagSDKERR Switch(bool& kept, bool enable, uint32_t (ISRTCEngine::*set)(bool), const char* name,
                 NmxWhere where = NmxWhere::current()) {
    kept = enable;
    return StartedNmx(SDKERR_SUCCESS, where).Call(set, enable).Trace("%s called. enable: %d", name, enable);
}

}  // namespace

tagSDKERR NMXAdaptor::RtcEnableVoiceBasedDenoising(bool enable) {
    return Switch(NmxSettings::Get().isDenoisingByVoice, enable, &ISRTCEngine::enableVoiceBasedDenoising,
                  "EnableVoiceBasedDenoising");
}
tagSDKERR NMXAdaptor::RtcEnablePassHardWareParam(bool enable) {
    return Switch(NmxSettings::Get().isHardwareParamPassed, enable, &ISRTCEngine::enablePassHardwareParam,
                  "rtc EnablePassHardWareParam");
}

// ---- Original sound ----

namespace {

EngineCall SendOriginalSound(NmxWhere where = NmxWhere::current()) {
    const NmxSettings& settings = NmxSettings::Get();
    return Nmx(SDKERR_SUCCESS, where)
        .Call(&ISRTCEngine::setOriginalSound, settings.isOriginalVoice, settings.isHiFiMusicMode,
              settings.isAecOn);
}

}  // namespace

tagSDKERR NMXAdaptor::RtcSetEnableOriginalVoice(bool enable) {
    LOG(Info) << "RtcSetEnableOriginalVoice: " << enable;
    NmxSettings::Get().isOriginalVoice = enable;
    return SendOriginalSound().LogFailure();
}

tagSDKERR NMXAdaptor::RtcSetOriginalSoundParams(bool apply, bool enableHiFiMusicMode, bool enableAec) {
    NmxSettings& settings = NmxSettings::Get();
    settings.isHiFiMusicMode = enableHiFiMusicMode;
    settings.isAecOn = enableAec;
    if (!apply) return SDKERR_SUCCESS;
    const EngineCall call = SendOriginalSound();
    call.Trace("RtcSetOriginalSoundParams called. enableHiFiMusicMode: %d, enableAec: %d, rtcRet: %u",
               enableHiFiMusicMode, enableAec, call.Raw());
    return call;
}

void NMXAdaptor::RtcSetEnableOriginalChannel(uint32_t isInclude, uint32_t subType) {
    enum ChannelMode : uint32_t { kNone = 0, kOfSubType = 1, kIncluded = 2 };
    LOG(Info) << "new enableOriginalChannel: " << isInclude << "subType: " << subType;
    Nmx().Call(&ISRTCEngine::setOriginalChannel, isInclude ? kIncluded : subType ? kOfSubType : kNone);
}

namespace {
constexpr char kOriginAudioVolume[] = "ORIGIN_AUDIO_VOLUME";
constexpr int32_t kLoudestOriginAudio = 100;
}  // namespace

tagSDKERR NMXAdaptor::RtcSetOriginAudioVolume(uint32_t volume) {
    if (volume < 1 || volume > kLoudestOriginAudio) return SDKERR_INVALID_ARGUMENT;
    commonutil::CommonUtilPrivateManager::getInst().SingleAddConfigCache(
        {kOriginAudioVolume, std::to_string(volume)});
    return Nmx(SDKERR_SUCCESS).Call(&ISRTCEngine::setOriginAudioVolume, volume);
}

uint32_t NMXAdaptor::RtcSetOriginAudioVolumeRecover(bool recover) {
    return Nmx(1).Call(&ISRTCEngine::setOriginAudioVolumeRecover, recover).Raw();
}

namespace {

uint32_t KeptOriginAudioVolume() {
    constexpr int32_t kDefault = 30;
    commonutil::QvoConfigCache entry;
    int32_t count = 1;
    if (commonutil::CommonUtilPrivateManager::getInst().QueryConfigCacheByKey(kOriginAudioVolume, &entry,
                                                                              &count) != 0 ||
        count == 0) {
        LOG(Info) << "Query ORIGIN_AUDIO_VOLUME_KEY failed";
        const int32_t volume = Cfg(CFG_ORIGIN_AUDIO_VOLUME);
        return static_cast<uint32_t>(volume < 1 || volume > kLoudestOriginAudio ? kDefault : volume);
    }
    const std::string& text = entry.m_strValue;
    int32_t volume = -1;
    const auto parsed = std::from_chars(text.data(), text.data() + text.size(), volume);
    if (parsed.ec != std::errc() || *parsed.ptr) LOG(Error) << "strtol error:" << text;
    return static_cast<uint32_t>(volume < 0 || volume > kLoudestOriginAudio ? kDefault : volume);
}

}  // namespace

uint32_t NMXAdaptor::RtcGetOriginAudioVolume() {
    const uint32_t volume = KeptOriginAudioVolume();
    LOG_VALUES(Info, volume);
    const auto engine = Nmx();
    if (!engine) {
        LOG(Error) << "Engine is null";
    } else if (engine->getOriginAudioVolume() != volume) {
        engine->setOriginAudioVolume(volume);
    }
    return volume;
}
