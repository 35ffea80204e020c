// NMXAdaptor: functions that need models: virtual backgrounds, super resolution, and measuring the quality of
// videos. Also what the media server can do instead.

#include <utility>

#include "msgcenter/EngineFollower.h"
#include "msgcenter/LogicTimer.h"
#include "msgcenter/MsgCenter.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "nmxadaptor/NmxRooms.h"
#include "nmxadaptor/NmxSettings.h"
#include "oko_commonlib/string_helper.h"
#include "people/CurrentConf.h"
#include "people/DeviceDetails.h"
#include "qvo/capi/display_records.h"
#include "qvo/notifications.h"
#include "qvo/sdk/device_records.h"
#include "qvo_utils/private_manager.h"
#include "telemetry/UtEventNotify.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/AskDisk.h"
#include "util/ConstTables.h"
#include "util/Copy.h"
#include "util/Log.h"
#include "util/Settings.h"

using namespace sorvik::nmx;

// ---- The model for virtual backgrounds ----

namespace {

// Runs the engine's functions that need models and asks the media server for its own backgrounds
// and noise reduction. For a virtual background, the model's paths must be known before it is
// loaded. The engine reports the end of loading later, and the wanted background is then set
// again, because it is refused while there is no model. The settings hold what the user wants
// apart from what the engine has accepted, and the two are compared to interpret a refusal.
// Requests to the server are sent only in a room; outside of one, the wish is kept in the
// settings.
NmxSettings::BackgroundModel& Model() {
    return NmxSettings::Get().model;
}

// Reads the ability that was stored earlier. If the query fails, the ability is 0 and the error is
// returned. If the stored text is not a number, the caller's value stays, so it must be set before
// the call.
int QueryVirtualBackgroundProcessAbilityFromDB(int32_t* ability) {
    commonutil::QvoConfigCache config;
    int32_t count = 1;
    const int result = commonutil::CommonUtilPrivateManager::getInst().QueryConfigCacheByKey(
        tables::kVirtualBackgroundAbilityKey, &config, &count);
    if (result != 0) {
        LOG(Error) << "QueryVirtualBackgroundProcessAbilityFromDB failed";
        *ability = 0;
        return result;
    }
    *ability = StringHelper::StringToInt(config.m_strValue).value_or(*ability);
    LOG(Info) << "config.m_strValue = " << config.m_strValue << ", ability = " << *ability;
    return result;
}

/// The engine may have reported in an earlier process that this computer cannot make virtual backgrounds. It
/// may be able by now, so that is no longer believed.
uint32_t BackgroundAbility() {
    int32_t ability = 0;
    const bool isKnown = QueryVirtualBackgroundProcessAbilityFromDB(&ability) == 0;
    const bool isReported = CallbackToQvosdkHelper::GetAlgoAbility() != QVOSDK::ALGO_ABILITY_UNKNOWN;
    // A stored ability other than 0 is believed at once. A stored 0 is believed only if the
    // ability has also been reported in this process. In the other cases, the engine is asked.
    if (isKnown && (ability != 0 || isReported)) return static_cast<uint32_t>(ability);
    return NmxInformal(SDKERR_SUCCESS).Call(&ISRTCInformal::getBackgroundProcessAbility).Raw();
}

// Every state but these four counts as loaded or loading. This keeps LoadMissingBackgroundModel
// from starting a second load while one is running.
bool IsLoadedOrLoading() {
    const uint32_t state = Model().state;
    return state != QVO_BG_NOT_LOADED && state != QVO_BG_FAILED_7 && state != QVO_BG_FAILED_8 &&
           state != QVO_BG_NO_MODEL_PATH;
}

/// If the engine does not report in time that a model is loaded, loading has failed.
LogicTimer& LoadingLimit() {
    // The timer is never destroyed, so it cannot be used after its destruction while the process
    // ends.
    static auto& limit = *new LogicTimer("NMXAdaptor::LoadingLimit", [] {
        if (Model().state == QVO_BG_LOADING)
            NMXAdaptor::HandleRtcNotifyBackgroundProcessResult(QVO_BG_FAILED_7);
    });
    return limit;
}

// The time and size of the file stand for its content, so that a picture that was overwritten
// under the same path can be told from the earlier one. Empty if the file cannot be read or the
// disk gives no answer.
auto FileStateOf(const std::string& path) {
    return AskDisk([path]() -> decltype(NmxSettings::VirtualBackground::fileState) {
               std::error_code error;
               const auto writtenAt = std::filesystem::last_write_time(path, error);
               // The second query would clear the error of the first if it succeeded, so it is
               // left out after an error.
               const uintmax_t size = error ? 0 : std::filesystem::file_size(path, error);
               if (error) return std::nullopt;
               return std::pair(writtenAt, size);
           })
        .value_or(std::nullopt);
}

/// Sets the virtual background that the user wants, and returns the engine's answer. If the engine has the
/// model and refuses the background, it cannot read the picture. Then the application is told, and the camera
/// closes, because participants would see the user's room.
uint32_t ShowVirtualBackground() {
    NmxSettings::VirtualBackground& background = NmxSettings::Get().virtualBackground;
    // Asked anew each time, because the file may have changed since the background was chosen.
    if (!background.image.empty()) background.fileState = FileStateOf(background.image);
    const auto set = [](uint32_t mode, const std::string& image) {
        return NmxInformal().Call(&ISRTCInformal::setVirtualBackground, mode, image.c_str()).Raw();
    };
    // Only with a ready model does a refusal say something about the picture. Without one, it is
    // expected, and the application is not told.
    const bool isPossible = background.mode != 0 && Model().state == QVO_BG_READY;
    uint32_t result = set(background.mode, background.image);
    std::optional<NmxSettings::VirtualBackground>& accepted = Model().accepted;
    // The engine may refuse to set what it shows already, for example since the last conference. If the
    // camera is closed, the background can be switched off and on to find out.
    const bool canBeSwitched = isPossible && !accepted && !NMXAdaptor::MayFilm();
    if (result != 0 && canBeSwitched && set(0, "") == 0) result = set(background.mode, background.image);
    // `accepted` is what the engine is known to show. After a success, it is the wanted
    // background. After a refusal, there are two cases: if it equals the wanted background, the
    // engine shows that already and the refusal counts as success; if not, it is cleared and the
    // refusal stands.
    if (result == 0) accepted = background;
    if (accepted != background) accepted.reset();  // it is not known what the engine shows now
    if (accepted) result = 0;
    const bool isRefused = isPossible && result != 0;
    // The flag is set before anybody is notified, so that GetBackGroundProcessModel already gives
    // the new answer. The old value is needed to report an accepted picture only after a refused
    // one.
    const bool wasRefused = std::exchange(Model().isPictureRefused, isRefused);
    if (isRefused) {
        LOG(Error) << "no virtual background with this picture: " << result;
        MsgCenter::NotifyUI(UIMSG_NOTIFY_BP_RESULT_NOTIFY, QVO_BG_FAILED_8);
        EngineFollower::Get().OnBackgroundChanged();
    } else if (isPossible && wasRefused) {
        MsgCenter::NotifyUI(UIMSG_NOTIFY_BP_RESULT_NOTIFY, QVO_BG_READY);
    }
    return result;
}

}  // namespace

void NMXAdaptor::SetVirtualBackGroundProcessModel(const tagQvoVirtualBackgroundModelPaths& paths) {
    Model().paths = paths;
    // This has to be a copy. SetVituralBackGroundMode replaces the settings, and its `image` would
    // otherwise refer to the text that is being replaced.
    const NmxSettings::VirtualBackground background = NmxSettings::Get().virtualBackground;
    if (!background.isSet) return;
    // Loading goes first. Its end comes later, and HandleRtcNotifyBackgroundProcessResult then
    // sets the background once more if the engine refuses it now.
    LoadMissingBackgroundModel(background.mode);
    LOG(Info) << "need reset virtual pic and mode";
    SetVituralBackGroundMode(background.image, background.mode);
}

// Mode 0 means no background, so it needs no model.
void NMXAdaptor::LoadMissingBackgroundModel(uint32_t mode) {
    if (mode != 0 && !IsLoadedOrLoading()) LoadVideoBackgroundProcessModel();
}

void NMXAdaptor::LoadVideoBackgroundProcessModel() {
    const auto informal = NmxInformal();
    if (!informal) return;
    if (BackgroundAbility() == 0) {
        LOG(Info) << "ability none";
        return;
    }
    const auto& [npuPath, vinoPath, mnnPath, procPath] = Model().paths;
    // Set before the checks, so that each early return leaves this state. IsLoadedOrLoading does
    // not count it as loaded, and the next paths lead to another attempt.
    Model().state = QVO_BG_NO_MODEL_PATH;
    // One of these three paths is enough, while `procPath` is needed in any case.
    if (!npuPath[0] && !mnnPath[0] && !vinoPath[0]) {
        LOG(Error) << "loadVideoBackgroundProcessModel failed, m_npuPath, m_mnnPath and m_vinoPath all null";
        return;
    }
    if (!procPath[0]) {
        LOG(Error) << "loadVideoBackgroundProcessModel failed, m_procPath is null";
        return;
    }
    constexpr uint32_t kLoadingLimitMs = 60000;
    // The state and the timer are set before the engine is called. A report that arrives while the
    // state is still QVO_BG_NOT_LOADED would be dropped.
    Model().state = QVO_BG_LOADING;
    // It is not known what the engine shows with a newly loaded model.
    Model().accepted.reset();
    LoadingLimit().Start(kLoadingLimitMs);
    const uint32_t result = informal->loadBackgroundProcessModel(procPath, npuPath, mnnPath, vinoPath,
                                                                 GetSettings().logPath.c_str());
    LOG(Info) << "loadVideoBackgroundProcessModel: " << result;
    // An immediate refusal is treated like a reported failure. This may call the present function
    // once more, but the count of failures ends the repetition.
    if (result) HandleRtcNotifyBackgroundProcessResult(QVO_BG_FAILED_7);
}

void NMXAdaptor::UnloadVideoBackgroundProcessModel() {
    LOG(Info) << "start";
    const auto informal = NmxInformal();
    if (!informal) return;
    LoadingLimit().Stop();
    // Set before the release, so that a late report about the old model is dropped and does not
    // start another load.
    Model().state = QVO_BG_NOT_LOADED;
    Model().accepted.reset();
    informal->releaseInformal();
}

/// After the first failure, the model is loaded again. The application is told of the second one. It is also
/// told other results, but what they mean for the model is not known.
void NMXAdaptor::HandleRtcNotifyBackgroundProcessResult(uint32_t result) {
    constexpr uint32_t kFailuresToReport = 2;
    // Without this check, a late failure would load the model again after it was unloaded.
    if (Model().state == QVO_BG_NOT_LOADED)
        return LOG(Info) << "the model for virtual backgrounds has been unloaded since: " << result;
    const bool hasFailed = result == QVO_BG_FAILED_7 || result == QVO_BG_FAILED_8;
    // Only these results change the state. Others are passed to the application below, and the
    // timer continues.
    if (result == QVO_BG_READY || hasFailed) {
        LoadingLimit().Stop();
        Model().state = static_cast<tagQvoBgTypeErr>(result);
        // The refusal belonged to the model as it was before. ShowVirtualBackground finds out
        // again whether the picture works.
        Model().isPictureRefused = false;
    }
    // The engine refuses a background while it has no model, so it is set again.
    if (result == QVO_BG_READY && NmxSettings::Get().virtualBackground.mode != 0 &&
        ShowVirtualBackground() != 0)
        return;
    if (hasFailed) {
        LOG(Error) << "virtual background process failed with code " << result;
        // The first failure makes the count 1, which is below 2, so the model is loaded again and
        // the application hears nothing. The second makes it 2, so the count starts over and the
        // failure is reported.
        if (++Model().failures < kFailuresToReport) {
            LOG(Info) << "Retry load model";
            LoadVideoBackgroundProcessModel();
            return EngineFollower::Get().OnBackgroundChanged();
        }
        Model().failures = 0;
    }
    // A ready model whose background was refused does not get here. ShowVirtualBackground has told
    // the application about the picture, and a report of success would contradict that.
    EngineFollower::Get().OnBackgroundChanged();
    MsgCenter::NotifyUI(UIMSG_NOTIFY_BP_RESULT_NOTIFY, static_cast<int>(result));
}

// A refused picture is shown to callers as a failure, but the state of the model stays
// QVO_BG_READY. The model is therefore not loaded again because of a bad picture.
tagQvoBgTypeErr NMXAdaptor::GetBackGroundProcessModel() {
    return IsBackgroundPictureRefused() ? QVO_BG_FAILED_8 : Model().state;
}
bool NMXAdaptor::IsBackgroundPictureRefused() {
    return Model().state == QVO_BG_READY && Model().isPictureRefused;
}
bool NMXAdaptor::RtcIsSupportBackgroundProcess() {
    return BackgroundAbility() != 0;
}

// ---- Virtual backgrounds ----

void NMXAdaptor::RestoreVirtualBackground() {
    const uint32_t mode = NmxSettings::Get().virtualBackground.mode;
    if (mode == 0) return;
    // If loading starts here, the call below may be refused for lack of a model. The background is
    // then set when the engine reports that the model is ready.
    LoadMissingBackgroundModel(mode);
    ShowVirtualBackground();
}

namespace {

// Asks for the algorithm only if the camera is open; otherwise its version is empty and the mask
// is 0. The engine's 0 is reported as kWorks, and its other results are passed on unchanged.
void ReportVirtualBackground(uint32_t mode, const std::string& image, uint32_t result, bool isCameraOpen) {
    constexpr int32_t kNmx = 1;
    constexpr uint32_t kWorks = 6;
    SRTCAlgoInfo algorithm{};
    uint32_t abilityMask = 0;
    if (isCameraOpen) {
        NMXAdaptor::GetAlgoInfo(&algorithm);
        abilityMask = NMXAdaptor::GetAbilityMask();
        LOG(Info) << "algoInfo. mask: " << algorithm.mask << ", name: " << copying::TextOf(algorithm.name)
                  << ", version: " << copying::TextOf(algorithm.version);
    }
    const std::string picPath = LogStream::FilterWord(image);
    UtEventNotify::AddUtEventPluginInfo(UtEventNotify::State().confId, kNmx,
                                        {.mode = mode,
                                         .picPath = picPath,
                                         .result = result == 0 ? kWorks : result,
                                         .version = copying::TextOf(algorithm.version),
                                         .abilityMask = abilityMask});
}

}  // namespace

void NMXAdaptor::SetVituralBackGroundMode(const std::string& image, uint32_t mode) {
    constexpr uint32_t kFrameRate = 30;
    constexpr uint32_t kFrameRateWithBackground = 20;
    const auto informal = NmxInformal();
    if (!informal) return;
    // The engine processes 20 frames per second with a background instead of 30 without one.
    Nmx().Call(&ISRTCEngine::setVideoProcessFrameRate, mode ? kFrameRateWithBackground : kFrameRate);
    // Stored before ShowVirtualBackground, which takes the background from the settings. It stays
    // there after a refusal, so that it can be set again once a model is ready.
    NmxSettings::Get().virtualBackground = {true, mode, image};
    const uint32_t result = ShowVirtualBackground();

    const bool isCameraOpen = GetDevices().m_camDetail.IsOpen();
    if (CurrentConf()) ReportVirtualBackground(mode, image, result, isCameraOpen);
    // The use of the background is timed only if the engine has accepted it and the camera is
    // open.
    if (result != 0 || !isCameraOpen) return;
    mode ? StartPluginTiming() : FinishPluginTiming();
}

uint32_t NMXAdaptor::GetAbilityMask() {
    const auto informal = NmxInformal();
    if (informal) return informal->getAbilityMask();
    LOG(Error) << "g_pRtcInformal is null";
    return 0;
}

void NMXAdaptor::GetAlgoInfo(SRTCAlgoInfo* info) {
    const auto informal = NmxInformal();
    if (!informal) LOG(Error) << "pAlgoInfo is null";
    informal.Call(&ISRTCInformal::getAlgoInfo, info);
}

// ---- Super resolution ----

uint32_t NMXAdaptor::RtcSetEnableSuperResolution(uint32_t capability) {
    LOG(Info) << "crop super resolution capbility is " << capability;
    return NmxSettings::Get().superResolution = capability;
}
uint32_t NMXAdaptor::RtcGetEnableSuperResolution() {
    return NmxSettings::Get().superResolution;
}
bool NMXAdaptor::RtcIsSupportSuperResolution() {
    return NmxInformal(SDKERR_SUCCESS).Call(&ISRTCInformal::getAICapabilityCount).Raw() > 0;
}

// The setting for videos goes straight to the engine, whose answer is returned. The one for shared
// content is given to EngineFollower and counts as success. Any other type is refused.
tagSDKERR NMXAdaptor::RtcSetSuperResolution(bool enable, int32_t mediaType) {
    enum MediaType : int32_t { kVideos = 0, kSharedContent = 2 };
    constexpr tagSDKERR kRefused = 1;
    const auto refuse = [](const char* reason) {
        LOG(Error) << reason;
        return kRefused;
    };
    // Switching off is always allowed: super resolution may still be on from another account.
    if (enable && !NmxSettings::Get().superResolution) {
        return refuse("Super Resolution function is not available for current corp!");
    }
    LOG(Info) << "enabled: " << enable;
    // This check and the next one hold for switching off too, in contrast to the one for the
    // account.
    if (!NmxInformal()) return refuse("g_pRtcInformal is nullptr!");
    if (!RtcIsSupportSuperResolution()) return refuse("device does not support super resolution!");
    if (mediaType == kVideos) {
        const EngineCall call = NmxInformal().Call(&ISRTCInformal::enableSuperResolution, enable);
        LOG(Info) << "rtcRet :" << call.Raw();
        return call;
    }
    if (mediaType == kSharedContent) {
        EngineFollower::Get().SetShareSuperResolution(enable);
        return SDKERR_SUCCESS;
    }
    LOG(Error) << "unsupported mediaType: " << mediaType;
    return kRefused;
}

// ---- Measuring the quality of videos ----

uint32_t NMXAdaptor::SetVqaMode(uint32_t mode) {
    // The mode and the path of the model may arrive in either order and before the engine is
    // ready. Each is kept, and each change sends both.
    NmxSettings::Get().vqaMode = mode;
    if (IsInitFinish()) RtcEnableVideoQualityAssessment();
    return mode;
}
tagSDKERR NMXAdaptor::RtcSetVideoQualityAssessmentModelPath(const std::string& modelPath) {
    NmxSettings::Get().vqaModelPath = modelPath;
    if (IsInitFinish()) RtcEnableVideoQualityAssessment();
    return SDKERR_SUCCESS;
}
void NMXAdaptor::RtcEnableVideoQualityAssessment() {
    const NmxSettings& settings = NmxSettings::Get();
    const auto informal = NmxInformal();
    if (!informal) LOG(Error) << "g_pRtcInformal is nullptr";
    informal.Call(&ISRTCInformal::enableVideoQualityAssessment, settings.vqaMode,
                  settings.vqaModelPath.c_str());
}

// ---- What the media server does ----

namespace {

enum MediaCapOperation : uint32_t { kSwitchOn = 0, kSwitchOff = 1 };

uint32_t SendControl(const SRTCMediaCapControl& control, NmxWhere where = NmxWhere::current()) {
    return Nmx(1, where)
        .Call(&ISRTCEngine::mediaCapControl, &control)
        .LogFailure("media cap control error, rtcRet : ")
        .Raw();
}

}  // namespace

void NMXAdaptor::SetMediaCapbility(const tagQvoMediaCapbilityParam& capability) {
    // Nothing is sent here. RtcMediaCapControl reads this when it next asks the server for a
    // background.
    NmxSettings::Get().mediaCapability = capability;
    LOG(Info) << "enableVirtualBackground:" << capability.enableVirtualBackground
              << ",imageName:" << LogStream::FilterWord(copying::TextOf(capability.imageName));
}
void NMXAdaptor::SetCloudVrbkType(uint32_t type) {
    NmxSettings::Get().cloudVrbkType = type;
}
uint32_t NMXAdaptor::GetCloudVrbkType() {
    return NmxSettings::Get().cloudVrbkType;
}

uint32_t NMXAdaptor::RtcMediaCapControl(uint32_t enable, SRTCMediaCapType type, const std::string& text) {
    // Noted before the checks below, so that the wish is kept even without an engine or a room.
    if (type == SRTC_MEDIA_CAP_VIRTUAL_BACKGROUND) NmxSettings::Get().isServerBackgroundWanted = enable == 1;
    if (!Nmx()) {
        LOG(Error) << "m_pRtcEngine is null";
        return SDKERR_FAILED;
    }
    // Outside of a room there is no server to ask. The next room is asked when it is joined.
    if (NmxRooms::Get().joins.empty()) return SDKERR_SUCCESS;
    const NmxSettings& settings = NmxSettings::Get();
    SRTCMediaCapControl control{.type = type, .operate = enable ? kSwitchOn : kSwitchOff};
    if (type == SRTC_MEDIA_CAP_VIRTUAL_BACKGROUND) {
        const bool isPossible = settings.cloudVrbkType == SRTC_CLOUD_VIRTUAL_BACKGROUND_ON &&
                                settings.mediaCapability.enableVirtualBackground;
        // A background needs the cloud type and the account's capability as well as the request.
        // If one of them is missing, the server is asked to switch it off. Here only the value 1
        // means on, while for the other types every value but 0 does.
        control.operate = enable == 1 && isPossible ? kSwitchOn : kSwitchOff;
        CopyText(control.path, settings.mediaCapability.imageName);
    }
    if (type == SRTC_MEDIA_CAP_PNR_NOISE_REDUCTION) CopyText(control.text, text);
    return SendControl(control);
}

/// The setting holds for all rooms from now on. Outside of a room, it is only kept, because there is no
/// server to ask.
uint32_t NMXAdaptor::SetNoiseReductionCapablility(const QVOSDK::tagNoiseReductioCapabilityInfo* info) {
    enum NoiseReduction : uint32_t { kNone = 0, kByServer = 2, kByServerForVoice = 3 };
    if (!info) {
        LOG(Error) << "param is null";
        return SDKERR_INVALID_ARGUMENT;
    }
    SRTCMediaCapControl control{};
    // An unknown type, for example 1, is rejected before anything is sent or kept.
    if (info->type != kNone && info->type != kByServer && info->type != kByServerForVoice) {
        LOG(Error) << "unknown type: " << info->type;
        return SDKERR_INVALID_ARGUMENT;
    }
    if (info->type == kNone || info->type == kByServer) {
        control.type = SRTC_MEDIA_CAP_AI_NOISE_REDUCTION;
        control.operate = info->type == kNone ? kSwitchOff : kSwitchOn;
    } else if (info->type == kByServerForVoice) {
        // `operate` is still 0 from the initialization, and that is kSwitchOn. A change of the
        // enum's values would therefore change this case.
        control.type = SRTC_MEDIA_CAP_PNR_NOISE_REDUCTION;
        CopyText(control.text, info->content);
    }
    LOG(Info) << "param->type = " << info->type << ", controlInfo.type = " << control.type
              << ", controlInfo.operate = " << control.operate;
    const bool isInRoom = !NmxRooms::Get().joins.empty();
    auto& kept = NmxSettings::Get().serverNoiseReduction;
    // Has to be read before `kept` gets its new value below.
    const bool wasForVoice = kept && kept->type == SRTC_MEDIA_CAP_PNR_NOISE_REDUCTION;
    uint32_t refusal = 0;
    // The server removes other voices near the user until this is switched off.
    if (isInRoom && wasForVoice && info->type != kByServerForVoice) {
        // The two kinds of noise reduction are separate capabilities, so switching on the other
        // one needs this additional request. If it is refused, the new setting is sent all the
        // same.
        refusal = SendControl(
            {.type = SRTC_MEDIA_CAP_PNR_NOISE_REDUCTION, .operate = kSwitchOff, .path = {}, .text = {}});
    }
    const uint32_t result = isInRoom ? SendControl(control) : 0;
    const bool isByServer = info->type == kByServer || info->type == kByServerForVoice;
    // The kept setting follows the server. If voice reduction is kept and the server refuses to
    // change to the ordinary kind, voice reduction stays. Outside of a room, the result is 0, so
    // the setting is always taken over. kNone leaves nothing to keep.
    if (result == 0) kept = isByServer ? std::optional(control) : std::nullopt;
    // A refusal of the new setting comes first. If that was accepted, the caller still learns that
    // the old one could not be switched off.
    return result ? result : refusal;
}

void NMXAdaptor::ForgetUser() {
    NmxSettings& settings = NmxSettings::Get();
    // This engine also checks the cameras of accounts whose conferences run on the other engine, so the
    // background is removed for them too.
    if (settings.virtualBackground.mode != 0) SetVituralBackGroundMode({}, 0);
    // What the account was allowed and what it wished for must not carry over to the next user.
    settings.mediaCapability = {};
    settings.isServerBackgroundWanted = false;
    KeepParams(settings.params, {{"experimental.account_corp_id", ""}, {kConfCorpId, ""}});
    const auto& control = settings.serverNoiseReduction;
    // Noise reduction for a voice carries a text that was given for this user, so it is dropped.
    // The ordinary kind has no such text and stays for the next user.
    if (control && control->type == SRTC_MEDIA_CAP_PNR_NOISE_REDUCTION) settings.serverNoiseReduction.reset();
}
