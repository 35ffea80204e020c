/*
 * Gives the sharing code its short ways to the media engine: calls to the auxiliary stream, the
 * engine's names for a participant, and switching the computer's sound. Requests go out through
 * NMXAdaptor or the share functions, and results that the application has to know go back through
 * the share callback. No state is kept here between calls.
 */
#include "sharing/AuxCall.h"

#include "dataconf/ShareNotices.h"
#include "nmx_sdk/share.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "people/ConfInfoRecord.h"
#include "people/CurrentConf.h"
#include "people/ParticipantUserHelper.h"
#include "qvo/sdk/meeting_info.h"
#include "qvo/sdk/share_callbacks.h"
#include "sharing/AuxDataConfMang.h"
#include "told/UIDispatcher.h"

uint32_t CallAuxNativeSdkFunc(sorvik::nmx::AuxNativeSdkFunc function, AuxParams params, const void* data,
                              size_t length) {
    // AuxParams has no third parameter, so it is 0 for every function. The length is narrowed to
    // 32 bits, so the data must be shorter than 4 GiB.
    return NMXAdaptor::AuxSendAnnotationData({.functionId = function,
                                              .param1 = params.param1,
                                              .param2 = params.param2,
                                              .param3 = 0,
                                              .param4 = params.param4,
                                              .data = data,
                                              .dataLength = static_cast<uint32_t>(length)});
}

EngineId RtcUserIdOf(uint32_t userId) {
    return AuxDataConfMang::GetInstance()->SharerIdOf(userId);
}
uint64_t UserNoOf(uint32_t userId) {
    // Goes through the engine's id, so that the number belongs to the same computer that
    // RtcUserIdOf chooses.
    return NMXAdaptor::GetUserNoByUserId(RtcUserIdOf(userId));
}

bool IsAudience() {
    ConfInfoRecord* conf = CurrentConf();
    if (!conf) return false;
    const ConfInfoRecord& detail = *conf;
    // Both roles have to match. An audience member with another role in the engine does not count.
    return detail.confStatus.confRole == QVOSDK::CONF_ROLE_AUDIENCE &&
           detail.rtcRole == sorvik::nmx::SRTC_ROLE_PLAYER;
}

uint32_t ShareDeviceType(int32_t clientDeviceType) {
    switch (clientDeviceType) {
        case 0:
            return 1;
        case 1:
            return 3;
        case 2:
            return 4;
        case 3:
            return 11;
        case 6:
            return 7;
        case 7:
            return 10;
        default:
            // Also for kinds between the known ones: 3 becomes 11, but 4 and 5 become 0.
            return 0;
    }
}

tagSDKERR SwitchShareSound(bool isOn) {
    return share::SwitchComputerSound(QVOSDK::CONF_SERVER_NMX, 0, isOn);
}

tagSDKERR ShareSound(bool isOn, bool isAskedFirst) {
    if (!isAskedFirst) {
        const tagSDKERR result = SwitchShareSound(isOn);
        Tell(&QVOSDK::IQvoPrivateConfShareNotifyCallback::OnShareAudioNotify, result,
             isOn ? QVOSDK::SHARE_AUDIO_ON : QVOSDK::SHARE_AUDIO_OFF);
        return result;
    }
    if (!isOn) {
        // If this is refused, the participants still hear the sound.
        if (const tagSDKERR refusal = SwitchShareSound(false)) return refusal;
    }
    // The result tells only whether the request was accepted. The permission itself comes later.
    const tagSDKERR refusal = NMXAdaptor::RtcEnableAudioShare(isOn);
    // The sound was on already, as when the user shares another window.
    if (isOn && share::IsComputerHeard()) return SDKERR_SUCCESS;
    // A refused request to switch off is only returned, not told to the application.
    if (isOn && refusal != SDKERR_SUCCESS) TellSoundRefused(refusal);
    return refusal;
}

void TellSoundRefused(tagSDKERR refusal) {
    Tell(&QVOSDK::IQvoPrivateConfShareNotifyCallback::OnShareAudioNotify, refusal, QVOSDK::SHARE_AUDIO_ON);
}
