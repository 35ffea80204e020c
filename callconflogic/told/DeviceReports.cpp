// Reports about cameras, microphones and speakers, and about their errors.

#include "msgcenter/MsgCenter.h"
#include "nmx_sdk/stats.h"
#include "oko_httptrans.h"
#include "oko_os_adapter/vesk.h"
#include "people/ConfOwner.h"
#include "people/CurrentConf.h"
#include "people/DeviceDetails.h"
#include "people/ParticipantUserHelper.h"
#include "qvo/capi/media_records.h"
#include "qvo/notifications.h"
#include "qvo_utils/public_util.h"
#include "telemetry/UtEventNotify.h"
#include "told/Follower.h"
#include "told/JoinReports.h"
#include "told/Told.h"
#include "util/Config.h"
#include "util/DataConvert.h"
#include "util/LogValues.h"
#include "util/MediaRecords.h"
#include "util/OwnedRecord.h"

using namespace QVOSDK;

namespace qvoconflogic {
namespace {

// These numbers are also what the application receives as the device type. The media engine counts
// the other way round: its device 0 is the speaker.
constexpr uint32_t kMicrophone = 0;  // of audioDeviceErrors
constexpr uint32_t kSpeaker = 1;

/// Reports a list of devices, converted from the media engine's records.
template <class List, class Item>
void TellDevices(void (IQvoConfDeviceNotifyCallback::*method)(List*),
                 const std::vector<DeviceBaseInfo>& devices, uint32_t usedIndex,
                 void (*fill)(Item&, const DeviceBaseInfo&)) {
    // An empty device list is reported as well, as a list without items.
    std::vector<Item> items;
    for (const DeviceBaseInfo& device : devices) {
        Item& item = items.emplace_back();
        // Both numbers come from the engine, not from the place in the list: a device with index 2
        // that comes first is still reported as 2.
        item.index = item.id = device.index;
        CopyText(item.name, device.name);
        CopyText(item.deviceId, device.deviceId);
        // The cast turns 4294967295 into -1, so such a usedIndex marks no device that has an index
        // of 0 or more.
        item.isUsing = device.index == static_cast<int32_t>(usedIndex);
        // Adds what only cameras or only audio devices have. It runs last and could therefore
        // override the common fields.
        fill(item, device);
    }
    // The callback methods take a list that is not const, hence the cast.
    Tell(method, std::const_pointer_cast<List>(SharedList<List>(std::move(items))));
}

// The camera part for TellDevices. Both values are translated by DataConvert, whereas FillAudio
// copies its fields unchanged.
void FillCamera(tagCameraDeviceItem& item, const DeviceBaseInfo& device) {
    item.position = DataConvert::ConvertDeviceInfoFieldA(device.pt);
    item.connectType = DataConvert::ConvertDeviceInfoFieldB(device.connectType);
}

void FillAudio(tagAudioDeviceItem& item, const DeviceBaseInfo& device) {
    COPY_FIELDS(item, device, soundDeviceType, ulxSoundDeviceType, devicePath, isWhiteListDevice);
}

// 1 is open and -1 is unavailable. Any other number, such as 0 or 2, counts as closed.
tagCameraState ConvertCameraState(int32_t status) {
    if (status == 1) return CAMERA_STATE_OPEN;
    return status == -1 ? CAMERA_STATE_UNAVAILABLE : CAMERA_STATE_CLOSED;
}

}  // namespace

// ---- Open and closed ----

bool RepeatDevices() {
    // A join that is still under way counts too, even if there is no current conference yet.
    const bool isInConf = CurrentConf() || GetTold().detail.joinStatus != JOIN_STATUS_NONE;
    // False tells the caller that nothing has been repeated, either for lack of a conference or
    // because no callback object is registered.
    if (!isInConf || !Callback<IQvoConfDeviceNotifyCallback>().Get()) return false;
    const DeviceState& devices = GetDevices();
    // The states are read from the devices themselves, not from what Told has kept.
    // Told::isCameraStateTold is neither asked nor changed here.
    Tell(&IQvoConfDeviceNotifyCallback::OnCameraStateNotify,
         ConvertCameraState(devices.m_camDetail.StateForApplication()));
    Tell(&IQvoConfDeviceNotifyCallback::OnMicStateNotify, devices.m_micDetail.IsOpen());
    Tell(&IQvoConfDeviceNotifyCallback::OnSpeakerStateNotify, devices.m_spkDetail.IsOpen());
    return true;
}

void CallbackToQvosdkHelper::OnDeviceStateChangeNotify(tagQvoDeviceType deviceType, int status) {
    LOG(Info) << "OnDeviceStateChangeNotify type: " << deviceType << " status: " << status;
    Told& told = GetTold();
    switch (deviceType) {
        case QVO_DEVICE_CAMERA: {
            const tagCameraState state = ConvertCameraState(status);
            // Stores the state and compares it with the previous one in one step. The comparison
            // is made on the converted state, so a change of status from 0 to 2 is not new: both
            // mean closed.
            const bool isNew = std::exchange(told.cameraState, state) != state;
            // Done before the check for a callback object, so the user's own camera is followed
            // even if no application listens.
            if (isNew) {
                FollowOwnCamera();
                OnCameraInAudienceChanged(told.selfConstant.userId);
            }
            if (!Callback<IQvoConfDeviceNotifyCallback>().Get()) return;
            // A join sets up the camera in several steps, and an unchanged state is reported only once for
            // it. Reports from before the join do not count, because the application has asked for an open or
            // closed camera since then.
            const bool hasConfOrJoin = ConfOwner::Get().HasConfOrJoin();
            // The exchange has to stay on the left of &&, so that the flag is also updated for a
            // new state. During a join, the first unchanged state finds the flag false and is
            // reported, and the next one finds it true and is dropped. A new state is reported in
            // either case. Without a conference or join the flag returns to false, which prepares
            // it for the next join.
            if (std::exchange(told.isCameraStateTold, hasConfOrJoin) && !isNew) return;
            return Tell(&IQvoConfDeviceNotifyCallback::OnCameraStateNotify, state);
        }
        case QVO_DEVICE_MIC: {
            told.micState = status;
            told.attendees.Touch(told.selfConstant.userId);  // the list shows the user's own microphone
            MsgCenter::NotifyUI(UIMSG_NOTIFY_DEVICES_STATE, deviceType, status);
            Tell(&IQvoConfDeviceNotifyCallback::OnMicStateNotify, status);
            SvcVideoViewInfo& view = told.localView;
            // Only status 0 means muted.
            const uint32_t isMute = status == 0;
            // OnMicStateNotify above is sent for each report, but the user's own video view is
            // told only when muting really changes. The kept isMute has to be updated before
            // TellOwnView, and the view's audio state goes along unchanged.
            if (view.isMute != isMute) {
                LOG(Info) << "OnSelfIsMutedChanged, oldIsMute:" << view.isMute << ", newIsMute:" << isMute;
                view.isMute = isMute;
                TellOwnView(&IQvoVideoInfoNotifyCallback::OnVideoAudioStateChanged, isMute, view.audioState);
            }
            // Runs for each report of the microphone, also when the mute state has stayed the
            // same.
            return Follower::Get().OnSoundSwitched();
        }
        // Unlike the camera and the microphone, the speaker leaves no state in Told.
        case QVO_DEVICE_SPEAKER:
            MsgCenter::NotifyUI(UIMSG_NOTIFY_DEVICES_STATE, deviceType, status);
            Tell(&IQvoConfDeviceNotifyCallback::OnSpeakerStateNotify, status);
            return Follower::Get().OnSoundSwitched();
        default:
            return;
    }
}

void CallbackToQvosdkHelper::OnDevicesInfoChangedNotify(uint32_t deviceType,
                                                        const std::vector<DeviceBaseInfo>& devices,
                                                        uint32_t usedIndex, bool onlyAttributes) {
    if (!Callback<IQvoConfDeviceNotifyCallback>().Get()) return;
    if (deviceType == QVO_DEVICE_CAMERA) {
        // For cameras there is a single notification, so onlyAttributes makes no difference.
        TellDevices(&IQvoConfDeviceNotifyCallback::OnCameraDevicesChanged, devices, usedIndex, &FillCamera);
    } else if (deviceType == QVO_DEVICE_MIC) {
        TellDevices(onlyAttributes ? &IQvoConfDeviceNotifyCallback::OnMicDevicesAttributesChanged
                                   : &IQvoConfDeviceNotifyCallback::OnMicDevicesChanged,
                    devices, usedIndex, &FillAudio);
    } else {
        // Each type other than camera and microphone is treated as a speaker.
        TellDevices(onlyAttributes ? &IQvoConfDeviceNotifyCallback::OnSpeakerDevicesAttributesChanged
                                   : &IQvoConfDeviceNotifyCallback::OnSpeakerDevicesChanged,
                    devices, usedIndex, &FillAudio);
    }
}

// Tells only that the number of devices has changed, without a list. Other device types, such as
// cameras, are ignored.
void CallbackToQvosdkHelper::OnDeviceSizeChanged(uint32_t deviceType) {
    if (deviceType == QVO_DEVICE_MIC) Tell(&IQvoConfDeviceNotifyCallback::OnMicDevicesSizeQuickChange);
    if (deviceType == QVO_DEVICE_SPEAKER) Tell(&IQvoConfDeviceNotifyCallback::OnSpkDevicesSizeQuickChange);
}

void CallbackToQvosdkHelper::OnMicInputLevelChanged(uint32_t level) {
    uint32_t& told = GetTold().micInputLevel;
    // The callback object is checked first, so that a level nobody hears is not stored as told.
    // Example: 5 was told, then 7 arrives while no object is registered, and 5 stays stored. When
    // 7 arrives again after a registration, it differs from 5 and is reported.
    if (!Callback<IQvoConfDeviceNotifyCallback>().Get() || std::exchange(told, level) == level) return;
    Tell(&IQvoConfDeviceNotifyCallback::OnMicInputLevelChanged, level);
}

void CallbackToQvosdkHelper::OnSpkOutputLevelChanged(uint32_t level) {
    uint32_t& told = GetTold().spkOutputLevel;
    // The same order as for the microphone, with a stored level of its own.
    if (!Callback<IQvoConfDeviceNotifyCallback>().Get() || std::exchange(told, level) == level) return;
    Tell(&IQvoConfDeviceNotifyCallback::OnSpkOutputLevelChanged, level);
}

// ---- What the computer can do with the camera's picture ----

void CallbackToQvosdkHelper::OnBackgroundProcessNotify(tagAlgoAbility ability) {
    // also kept for an application that asks or registers later
    if (GetTold().algoAbility.exchange(ability) == ability) return;
    // Reached only if the ability differs from the one kept before, so the same ability twice in a
    // row is reported once.
    Tell(&IQvoConfDeviceNotifyCallback::OnAlgoAbilityChanged, ability);
}

void CallbackToQvosdkHelper::OnConfigChanged() {
    LOG(Info) << "json config changed. refresh algo ability to ui";
    // Sent without a comparison, so the application hears the ability again even if it is the
    // same. Nothing is determined anew here: it is the value that OnBackgroundProcessNotify has
    // kept.
    Tell(&IQvoConfDeviceNotifyCallback::OnAlgoAbilityChanged, GetAlgoAbility());
}

tagAlgoAbility CallbackToQvosdkHelper::GetAlgoAbility() {
    return static_cast<tagAlgoAbility>(GetTold().algoAbility.load());
}

// ---- Cameras ----

void CallbackToQvosdkHelper::OnFirstVideoFrameNotify(uint32_t isPreview) {
    LOG(Info) << "isPreview = " << isPreview;
    // Only the value 1 is reported. Any other is just logged.
    if (isPreview == 1) Tell(&IQvoConfDeviceNotifyCallback::OnFirstVideoFrameNotify, isPreview);
}

void CallbackToQvosdkHelper::OnCameraStartErrorNotify(tagCameraStartErrorType errorType,
                                                      const std::string& message, bool isCheck) {
    // Sent before the check below, so the user interface hears of the error even if no callback
    // object is registered.
    MsgCenter::NotifyUI(UIMSG_NOTIFY_CAMERA_START_ERR, errorType, isCheck);
    if (!Callback<IQvoConfDeviceNotifyCallback>().Get()) return;
    tagCameraStartErrorInfo error{};
    error.errorType = errorType;
    CopyText(error.message, message);
    // The same record serves both cases. isCheck decides whether it is reported as the result of a
    // check or as a failed start.
    Tell(isCheck ? &IQvoConfDeviceNotifyCallback::OnCameraCheckNotify
                 : &IQvoConfDeviceNotifyCallback::OnCameraStartErrorNotifyEx,
         &error);
    // Counts checks as well as starts, but only those for which a callback object was registered.
    UtEventNotify::AddUtEventCameraStart(errorType);
}

// ---- Sound ----

void CallbackToQvosdkHelper::OnAudioDeviceSysApiErrorNotify(
    const sorvik::nmx::SRTCAudioDeviceErrInfo& error) {
    LOG(Info) << "start, iErrCode: " << error.iErrCode << ", iAudioDevice: " << error.iAudioDevice;
    tagAudioDeviceSysApiErrorInfo info{};
    info.errorCode = error.iErrCode;
    // Translates the engine's number into that of audioDeviceErrors. Because the result is either
    // 0 or 1, it can be used as an index below, whatever the engine has sent.
    info.deviceType = error.iAudioDevice == 0 ? kSpeaker : kMicrophone;
    COPY_FIELDS(info, error, values);
    CopyText(info.message, error.text);
    // The last code of each device is kept, including 0, which HasMicFailed and HasSpeakerFailed
    // read as no error.
    const uint32_t before = std::exchange(GetTold().audioDeviceErrors[info.deviceType], error.iErrCode);
    // True only for the step from an error to none. If 7 is stored and 0 arrives, the error is
    // cleared. A second 0 finds 0 stored and is reported with isCleared false.
    info.isCleared = error.iErrCode == 0 && before != 0;
    MsgCenter::NotifyUI(UIMSG_NOTIFY_AUDIO_SYSAPI_ERR, error.iErrCode, info.deviceType);
    Tell(&IQvoConfDeviceNotifyCallback::OnAudioDeviceSysApiErrorNotify, &info);
}

bool CallbackToQvosdkHelper::HasMicFailed() {
    return GetTold().audioDeviceErrors[kMicrophone] != 0;
}
bool CallbackToQvosdkHelper::HasSpeakerFailed() {
    return GetTold().audioDeviceErrors[kSpeaker] != 0;
}

void CallbackToQvosdkHelper::OnVoiceprintRecordResultNotify(const tagVoiceprintRecordResult* result) {
    if (!result) return;
    LOG(Info) << "record voiceprint: " << result->result << " record length: " << result->length;
    Tell(&IQvoConfDeviceNotifyCallback::OnVoiceprintRecordNotify, result);
}

/// The sound may arrive before the list that contains the participant who shares it.
void CallbackToQvosdkHelper::OnAudioRecvShareSoundNotify(const std::string& rtcUserId, uint32_t isSharing) {
    // A result of 0 means that the participant is not known yet.
    const uint32_t userId = ParticipantUserHelper::GetInstance().GetUserIdByRtcUserId(EngineId(rtcUserId));
    const tagAudioShareAudioInfo shareAudioInfo{userId, isSharing};
    LOG_VALUES(Info, shareAudioInfo.userId, shareAudioInfo.bShareAudio);
    std::set<std::string>& pending = GetTold().pendingSoundSharers;
    // A start from an unknown participant is only remembered, by the engine's ID, and not
    // reported. It needs another call with the same ID once the participant is known: if that
    // gives user 12, the ID leaves the pending set, 12 joins the sharers and the application is
    // told. A stop never waits.
    if (isSharing && userId == 0) {
        pending.insert(rtcUserId);
        return;
    }
    pending.erase(rtcUserId);
    std::set<uint32_t>& sharers = GetTold().soundSharers;
    sharers.erase(userId);
    if (isSharing) sharers.insert(userId);
    Tell(&IQvoConfStateNotifyCallback::OnAudioRecvShareSound, &shareAudioInfo);
}

// Returns a copy, so a caller can go through it and call OnAudioRecvShareSoundNotify, which
// changes the original set.
std::set<std::string> CallbackToQvosdkHelper::GetPendingSoundSharers() {
    return GetTold().pendingSoundSharers;
}

void CallbackToQvosdkHelper::SetEchoDetectNotifyInterval(uint32_t seconds) {
    LOG(Info) << "value: " << seconds;
    // Kept in milliseconds. The 64-bit factor prevents an overflow: 5000000 seconds are 5000000000
    // milliseconds, more than 32 bits hold. With 0 seconds, each echo is reported.
    GetTold().echoInterval = seconds * uint64_t{1000};
}

/// Each source of an echo is reported only once in an interval.
bool CallbackToQvosdkHelper::IsNeedReportAudioEchoDetected(const tagAudioEchoDetectedInfo& echo) {
    Told& told = GetTold();
    const bool isSelf = echo.userId == told.selfConstant.userId;
    // The user's own echo has its own time, so it does not hold back a report about somebody else,
    // or the other way round.
    uint64_t& last = isSelf ? told.lastOwnEcho : told.lastOtherEcho;
    const uint64_t now = VESK_GetSysRunTimeEx();
    // Of the other participants only the last reported one is remembered. If user 8 follows user
    // 7, the echo of user 8 is reported at once.
    const bool isSameSource = isSelf || echo.userId == told.lastEchoUserId;
    // A time of 0 means that nothing has been reported yet. With an interval of 60000, a report at
    // 100000 holds back an echo at 130000 but not one at 160000.
    if (isSameSource && last != 0 && now - last < told.echoInterval) return false;
    // Only a reported echo moves the time. Dropped ones do not extend the interval.
    last = now;
    if (!isSelf) told.lastEchoUserId = echo.userId;
    // Asking has side effects: a true answer is counted and starts a new interval. Call this only
    // when the report will follow.
    UtEventNotify::AddUtEventEchoNotifyUi(ParticipantUserHelper::GetInstance().GetPidByUserId(echo.userId),
                                          isSelf);
    return true;
}

// ---- The proxy between this computer and the conference ----

/// The error is reported only if the application can do something about it, because the refused account is
/// the one that it has set.
static bool IsProxyErrorToTell(const OkoProxyErrorInfo& error) {
    constexpr uint32_t kAnyAccount = 3;
    // These two cases are reported without looking at the account. Link types 1 and 2 need the
    // comparison below, and any other is not reported.
    if (error.requestType == 0 || error.linkType == kAnyAccount) return true;
    if (error.linkType != 1 && error.linkType != 2) return false;

    WipedRecord<OkoProxyAccount> account;
    OkoGetGlobalCfg(CFG_PROXY_ACCOUNT, &*account, sizeof *account);
    // The configured password is stored encrypted and in Base64, while the one in the error is
    // compared as it arrives. Therefore only the configured one is decoded.
    const SecretText password =
        SecretText::Take(commonutil::PublicUtil::getEncryptUtilsInst().Base64DecodeThenDecrypt(
            copying::TextOf(account->password)));
    return copying::TextOf(error.userName) == copying::TextOf(account->userName) &&
           password == copying::TextOf(error.password);
}

void CallbackToQvosdkHelper::OnNetworkProxyErrorNotify(uint32_t, const void* value, uint32_t size) {
    WipedRecord<OkoProxyErrorInfo> error;
    // A larger record is accepted, but only the part known here is read.
    if (!value || size < sizeof *error) return;
    // The task below gets its own copy, because `value` belongs to the caller and may be gone when
    // the task runs.
    memcpy(&*error, value, sizeof *error);
    // Mutable, because the task wipes fields in its copy.
    PostToLogic("OnNetworkProxyErrorNotify", [error]() mutable {
        if (!Callback<IQvoConfDeviceNotifyCallback>().Get()) return;
        const bool isNeedReport = IsProxyErrorToTell(*error);
        LOG_VALUES(Info, isNeedReport);
        if (isNeedReport) Tell(&IQvoConfDeviceNotifyCallback::OnNetworkProxyErrorNotify);
        // Has to come after IsProxyErrorToTell, which compares the two texts, and before
        // CopyBytes, so that the message below carries neither of them. Unlike memset,
        // explicit_bzero is not optimized away.
        explicit_bzero(error->password, sizeof error->password);
        explicit_bzero(error->userName, sizeof error->userName);
        // Sent whether or not the application was told, but not if it has no callback object,
        // because the task has ended before.
        MsgCenter::Post(PROXY_AUTH_ERROR_DOT_DATA, 0, 0, MsgPayload::CopyBytes(&*error, sizeof *error));
    });
}

}  // namespace qvoconflogic
