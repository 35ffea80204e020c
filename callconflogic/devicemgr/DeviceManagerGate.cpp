// DeviceManager: the gate through which every microphone and camera opens. It looks at how things are now,
// and not at what has been remembered. docs/architecture.md has the table.

#include "devicemgr/DeviceManager.h"
#include "msgcenter/ClosingClick.h"
#include "people/CurrentConf.h"
#include "people/CurrentStay.h"
#include "qvo/sdk/mgr_records.h"
#include "util/Settings.h"

// Decides whether a device may open now, and carries out the opening under that decision.
// RefusalToOpen changes nothing and returns the first reason that applies, so the order of its
// tests decides which error the caller sees. OpenThroughGate asks it before the engine opens the
// device and again afterwards. ApplyMic sends only the opening through the gate; closing skips the
// tests, so no refusal can keep a microphone open.
tagSDKERR DeviceManager::RefusalToOpen(tagQvoDeviceType type) const {
    const bool isMic = type == QVO_DEVICE_MIC;
    const bool isCamera = type == QVO_DEVICE_CAMERA;
    const bool isSent = isMic || isCamera;
    if (isSent && CurrentConf() && !MaySpeak()) return SDKERR_MEDIA_PERMISSION_10;
    if (isMic && IsAudienceInPause()) return SDKERR_CONF_PAUSED;
    const bool isOnThePhone = GetSettings().telCallStatus == QVOSDK::TEL_CALL_ACTIVE;
    if (isMic && isOnThePhone && !GetDevices().isMicOpenedOnThePhone) return kRefusalOnThePhone;
    // The camera does not depend on the sound connection, so only microphone and speaker are
    // refused here.
    if (!isCamera && m_audioState == QVOSDK::AUDIO_STATE_DISCONNECTED) return SDKERR_AUDIO_DISCONNECTED;

    const bool isSoundSupplied = m_currentPolicy == POLICY_NMX && GetSettings().externalAudio.isEnabled;
    // With NMX, sound supplied from outside stands in for a microphone, so none has to be plugged
    // in.
    const bool isMissing = isMic      ? m_micDetail.HasNone() && !isSoundSupplied
                           : isCamera ? m_camDetail.deviceList.empty()
                                      : m_spkDetail.HasNone();
    if (isMissing) return SDKERR_DEVICE_NOT_FOUND;

    if (isSent && CurrentRejoin().HasSlept()) return SDKERR_FAILED;
    const bool isBeingClosed = isSent && ClosingClick::IsWaiting(isMic ? Closes::Mic : Closes::Camera);
    return isBeingClosed ? SDKERR_FAILED : SDKERR_SUCCESS;
}

tagSDKERR DeviceManager::OpenThroughGate(tagQvoDeviceType type, const std::function<tagSDKERR()>& open) {
    const bool isMic = type == QVO_DEVICE_MIC;
    const auto close = [&] {
        return isMic ? m_devicePolicy->OpenMic(false) : m_devicePolicy->SetDefaultCapture();
    };
    if (const tagSDKERR refusal = RefusalToOpen(type)) return refusal;
    if (!m_devicePolicy) return SDKERR_MEDIA_NOT_READY;
    if (!isMic && HidingState() != QVO_BG_READY) return SDKERR_MEDIA_NOT_READY;
    // Success is returned although the device is closed for now.
    if (CurrentRejoin().IsConfUnconfirmed()) {  // ReConfig opens it
        close();
        return SDKERR_SUCCESS;
    }

    Again& closeAgain = isMic ? m_closeMicAgain : m_closeCameraAgain;
    // A repeated close left over from an earlier refusal would shut the device that is being
    // opened.
    closeAgain.Stop();
    const tagSDKERR result = open();
    // The engine may take seconds to open a device, and the user may have closed it meanwhile.
    const tagSDKERR refusal = RefusalToOpen(type);
    if (refusal) closeAgain.After(close());
    // A refusal that has arisen meanwhile takes precedence over the engine's own result.
    return refusal ? refusal : result;
}

tagSDKERR DeviceManager::ApplyMic(bool isOpen) {
    if (isOpen) return OpenThroughGate(QVO_DEVICE_MIC, [this] { return m_devicePolicy->OpenMic(true); });
    return m_devicePolicy ? m_devicePolicy->OpenMic(false) : tagSDKERR{SDKERR_MEDIA_NOT_READY};
}

void DeviceManager::NoteClickToOpen(tagQvoDeviceType type) {
    CurrentRejoin().CheckSleep();
    // Lifts the refusal during a phone call, so this has to run before the microphone is opened.
    if (type == QVO_DEVICE_MIC) GetDevices().isMicOpenedOnThePhone = true;
}
