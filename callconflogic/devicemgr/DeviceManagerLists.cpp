// DeviceManager: the lists of devices, the devices in use, and their types.

#include <algorithm>

#include "devicemgr/DeviceManager.h"
#include "nmx_sdk/stats.h"
#include "people/CurrentConf.h"
#include "sipreg/LoginInfo.h"
#include "telemetry/UtEventNotify.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/AudioMix.h"
#include "util/Config.h"
#include "util/Copy.h"
#include "util/EngineCommon.h"
#include "util/Log.h"
#include "util/PublicUtil.h"

namespace {

// Keeps the device lists, records which device is in use, and sorts sound devices into types.
// GetDeviceInfoFromUlx reads a list through m_devicePolicy, and most choices call
// SwitchDevicePolicy first so that the policy belongs to the engine in use. A sound device is
// recorded once the engine has accepted it, while a camera that is not open in a conference is
// recorded without asking. After an unplug, GetValidCamDevSerNum and GetValidSpkDevNum propose an
// index in the new list. Types combine the engine's answer with word lists that can be replaced at
// any time, so GetDeviceList works them out again.
bool Contains(const std::string& text, std::string_view word) {
    return text.find(word) != text.npos;
}

/// Whether the text contains one of the words. Empty words are ignored.
bool ContainsAny(const std::string& text, const std::vector<std::string>& words) {
    // Without the first test an empty word would match every text, because an empty string is
    // found at position 0.
    return std::ranges::any_of(
        words, [&](const std::string& word) { return !word.empty() && Contains(text, word); });
}

std::string JoinDeviceNames(const std::vector<DeviceBaseInfo>& devices) {
    std::string names;
    for (const DeviceBaseInfo& device : devices) names += (names.empty() ? "" : ";") + device.name;
    return names;
}

std::vector<std::string> SplitFilterList(const std::string& list) {
    // "usb|headset" gives the two words "usb" and "headset", which ContainsAny compares with
    // regard to case.
    return PublicUtil::SplitString(list, "|");
}

}  // namespace

// ---- Reading the lists ----

DeviceBaseDetail* DeviceManager::Detail(uint32_t deviceType) {
    switch (deviceType) {
        case QVO_DEVICE_MIC:
            return &m_micDetail;
        case QVO_DEVICE_SPEAKER:
            return &m_spkDetail;
        case QVO_DEVICE_CAMERA:
            return &m_camDetail;
        default:
            // GetDeviceInfoFromUlx tests for this null. Other callers here dereference the result
            // at once, so they must pass one of the three types.
            return nullptr;
    }
}

tagSDKERR DeviceManager::GetDeviceInfoFromUlx(uint32_t deviceType) {
    if (!HasPolicy()) return SDKERR_FAILED;
    DeviceBaseDetail* detail = Detail(deviceType);
    if (!detail) return SDKERR_SUCCESS;
    std::vector<DeviceBaseInfo> devices;
    const tagSDKERR result = m_devicePolicy->GetDeviceListFromUlx(deviceType, devices);
    LOG(Info) << "QvoDeviceType: " << deviceType << ", GetDeviceListFromUlx, ret:" << result
              << ",size:" << devices.size();
    // The list is set after a failure too. The second argument marks it as incomplete, and
    // GetDeviceList then answers SDKERR_REFRESH_DEVICES.
    detail->deviceList.Set(std::move(devices), result == SDKERR_SUCCESS);
    return result;
}

void DeviceManager::UpdateDeviceInfoFromUlx() {
    GetDeviceInfoFromUlx(QVO_DEVICE_MIC);
    GetDeviceInfoFromUlx(QVO_DEVICE_SPEAKER);
}

tagSDKERR DeviceManager::GetMicDeviceList(tagQvoDeviceInfoNotify* devices) {
    return GetDeviceList(QVO_DEVICE_MIC, devices);
}

tagSDKERR DeviceManager::GetSpeakerDeviceList(tagQvoDeviceInfoNotify* devices) {
    return GetDeviceList(QVO_DEVICE_SPEAKER, devices);
}

tagSDKERR DeviceManager::GetCameraDeviceList(tagQvoDeviceInfoNotify* devices) {
    return GetDeviceList(QVO_DEVICE_CAMERA, devices);
}

tagSDKERR DeviceManager::GetDeviceList(uint32_t deviceType, tagQvoDeviceInfoNotify* devices) {
    if (m_devicePolicy) SwitchDevicePolicy();  // the application will choose a device from this engine's list
    const DeviceBaseDetail& detail = *Detail(deviceType);
    const std::vector<DeviceBaseInfo>& listed = detail.deviceList;
    if (!detail.deviceList.IsComplete()) return SDKERR_REFRESH_DEVICES;
    // The record has room for QVO_MAX_DEVICES entries. Further devices are left out, and
    // deviceCount gives the number copied.
    const size_t count = std::min<size_t>(listed.size(), QVO_MAX_DEVICES);
    for (size_t i = 0; i < count; ++i) {
        COPY_FIELDS(devices->devices[i], listed[i], index, name, deviceId, devicePath, soundDeviceType,
                    ulxSoundDeviceType, pt, extraInfo, extraValue1, extraValue2, connectType,
                    isWhiteListDevice);
        // The words that tell the kinds may be newer than the list.
        if (deviceType != QVO_DEVICE_CAMERA) {
            // Starts from the engine's stored answer and not from the stored type, so that the
            // present words are applied to the same answer as before.
            devices->devices[i].soundDeviceType =
                TypeByName(listed[i].name, listed[i].ulxSoundDeviceType, deviceType);
        }
    }
    devices->deviceCount = count;
    devices->isClosed = deviceType == QVO_DEVICE_CAMERA ? !m_camDetail.IsSeen() : !detail.IsOpen();
    devices->curUsingIndex = detail.CurrentIndex();
    return SDKERR_SUCCESS;
}

void DeviceManager::ListSoundDevices() {
    // The record is filled and dropped. The calls are made for what GetDeviceList does on the way,
    // such as switching to the policy of the engine in use.
    tagQvoDeviceInfoNotify devices{};
    GetMicDeviceList(&devices);
    GetSpeakerDeviceList(&devices);
}

std::string DeviceManager::PrintDeviceList(const tagQvoDeviceInfoNotify& devices, uint32_t deviceType) {
    static constexpr const char* kTitles[] = {
        "mic device:(count:", "speaker device:(count:", "camera device(count:"};
    static_assert(std::size(kTitles) == QVO_DEVICE_CAMERA + 1,
                  "one title for each tagQvoDeviceType, in its order");
    // A type beyond the table gets a title of its own, so the table is not read past its end.
    std::string text = deviceType < std::size(kTitles) ? kTitles[deviceType] : "invalid device:(count:";
    text +=
        std::to_string(devices.deviceCount) + ",usingindex:" + std::to_string(devices.curUsingIndex) + "):";
    // The count comes from the caller's record, so it is also limited to the size of the array.
    for (uint32_t i = 0; i < std::min<uint32_t>(devices.deviceCount, QVO_MAX_DEVICES); ++i) {
        const tagQvoDeviceInfo& device = devices.devices[i];
        text += "name:" + std::string(device.name) + ",index:" + std::to_string(device.index) + "; ";
    }
    return text;
}

void DeviceManager::PrintDetail(uint32_t deviceType, const char* tag) {
    // The text below is built from whole lists, so that work is skipped when Info is not logged.
    if (!LogStream::IsOn(LogStream::Info)) return;
    static constexpr const char* kTitles[] = {"mic", "spk", "camera"};
    static_assert(std::size(kTitles) == QVO_DEVICE_CAMERA + 1,
                  "one title for each tagQvoDeviceType, in its order");
    const DeviceBaseDetail& detail = *Detail(deviceType);
    std::string list;
    const std::vector<DeviceBaseInfo>& devices = detail.deviceList;
    for (const DeviceBaseInfo& device : devices) {
        list += "index:" + std::to_string(device.index) + ",name:" + HideOwnNames(device.name) +
                ",deviceId:" + HideDeviceId(device.deviceId) +
                ", isWhiteListDevice:" + std::to_string(device.isWhiteListDevice) + "; ";
    }
    // Orientation, mirroring and rotation exist only for the camera. Of defaultCapturePath only
    // the length is printed.
    std::string view;
    if (deviceType == QVO_DEVICE_CAMERA) {
        view = ",orientType:" + std::to_string(m_camDetail.orientType) +
               ",frontMirrorType:" + std::to_string(m_camDetail.frontMirrorType) +
               ",backMirrorType:" + std::to_string(m_camDetail.backMirrorType) +
               ",localMirrorType:" + std::to_string(m_camDetail.localMirrorType) +
               ",localRotation:" + std::to_string(m_camDetail.localRotation) +
               ",defaultCapturePath length:" + std::to_string(m_camDetail.defaultCapturePath.size());
    }
    LOG(Info) << "[" << tag << ":" << (m_currentPolicy == POLICY_RTC ? "RTC2" : "NMX") << "]"
              << kTitles[deviceType] << " device(count:" << detail.deviceList.size()
              << ")curUsingIndex:" << detail.CurrentIndex() << ",status:" << detail.status.load() << view
              << ",list:" << list;
}

// ---- Choosing devices ----

tagSDKERR DeviceManager::SetCamIndex(uint32_t index) {
    if (!m_devicePolicy) return SDKERR_MEDIA_NOT_READY;
    // Must come before the index is tested and sent on, because an index has a meaning only in the
    // list of the engine in use.
    SwitchDevicePolicy();
    LOG(Info) << "indexId = " << index
              << ", m_camDetail.deviceList.size() = " << m_camDetail.deviceList.size()
              << ", m_camDetail.curUsingIndex = " << m_camDetail.CurrentIndex()
              << ", m_camDetail.status = " << m_camDetail.status.load()
              << ", m_camDetail.position:" << m_camDetail.position;
    if (index >= m_camDetail.deviceList.size()) {
        LOG(Error) << "not found camera device";
        return SDKERR_DEVICE_NOT_FOUND;
    }

    tagSDKERR result = SDKERR_SUCCESS;
    if (!CurrentConf()) {
        // Outside a conference the choice is only recorded, and the engine is not asked to open
        // the camera.
        UseCamera(index);
    } else if (m_camDetail.status != kDeviceOpen) {
        // In a conference with the camera not open, the choice is recorded as well, and the
        // participants' side is told the state without opening anything.
        UseCamera(index);
        NotifyCameraState(m_camDetail.StateForApplication());
    } else {
        CloseFailedCamera();
        result = OpenCameraAt(index);
        // The camera is recorded only after the engine has accepted it. After a refusal
        // m_camDetail still names the old one, which the recovery below depends on.
        if (result == SDKERR_SUCCESS) {
            UseCamera(index);
            m_camDetail.runningModeOpen = IsSavingMode();
            NotifyCameraState(kDeviceOpen);
        } else {
            // The engine may film with the refused camera already, or may refuse to open the one that it
            // still films with.
            m_devicePolicy->SetDefaultCapture();
            // The state is told only if the camera cannot be started again. The caller gets the
            // error of the refused camera in either case.
            if (StartCamera() != SDKERR_SUCCESS) NotifyCameraState(m_camDetail.StateForApplication());
        }
        NoticeCameraState(m_camDetail.status);
    }
    // The engine keeps a rotation for each camera, and a join sets that of the camera in use. If the user has
    // never set one, the engine's own stays, because it may know how the computer is held.
    if (result == SDKERR_SUCCESS && m_camDetail.hasBeenTurned && !IsMobilePlatform()) {
        m_devicePolicy->SetCamRotation(index, m_camDetail.localRotation);
    }
    ReportDeviceList(QVO_DEVICE_CAMERA);
    return result;
}

// The index is not tested here, so callers must first make sure that it lies within the list.
// Position and connection type are copied along, so that they always belong to the camera in use.
void DeviceManager::UseCamera(uint32_t index) {
    const DeviceBaseInfo& camera = m_camDetail.deviceList[index];
    m_camDetail.Use(index);
    m_camDetail.position = static_cast<tagQvoCameraPosition>(camera.pt);
    m_camDetail.connectType = camera.connectType;
}

tagSDKERR DeviceManager::SetCamIndexForPreview(uint32_t index) {
    if (!HasPolicy()) return SDKERR_FAILED;
    // A preview whose camera cannot be chosen is no error, so callers need not test for it.
    if (!m_bCamPreviewSelectable) {
        LOG(Info) << "do nothing";
        return SDKERR_SUCCESS;
    }
    // A refusal by the engine is only logged. SDKERR_FAILED from this method means that there is
    // no policy.
    if (m_devicePolicy->SetCamIndexForPreview(index) != SDKERR_SUCCESS) {
        LOG(Error) << "SetCamIndexForPreview failed";
    }
    return SDKERR_SUCCESS;
}

tagSDKERR DeviceManager::SetMicIndex(uint32_t index) {
    if (!m_devicePolicy) return SDKERR_MEDIA_NOT_READY;
    SwitchDevicePolicy();
    // The pointer to a member lets UseSoundDevice serve microphone and speaker with the same
    // steps.
    return UseSoundDevice(QVO_DEVICE_MIC, index, &IDevicePolicy::SetMicIndex);
}

tagSDKERR DeviceManager::SetSpkIndex(uint32_t index) {
    if (!m_devicePolicy) return SDKERR_MEDIA_NOT_READY;
    SwitchDevicePolicy();
    return UseSoundDevice(QVO_DEVICE_SPEAKER, index, &IDevicePolicy::SetSpkIndex);
}

/// An index past the end means the first device. If the engine refuses a device, the old one stays in use.
tagSDKERR DeviceManager::UseSoundDevice(uint32_t deviceType, uint32_t index,
                                        tagSDKERR (IDevicePolicy::*choose)(uint32_t)) {
    DeviceBaseDetail& detail = *Detail(deviceType);
    LOG(Info) << "type = " << deviceType << ", indexId = " << index
              << ", devSize = " << detail.deviceList.size() << ", curUsingIndex = " << detail.CurrentIndex();
    if (detail.deviceList.empty()) {
        LOG(Error) << "not found sound device";
        return SDKERR_DEVICE_NOT_FOUND;
    }
    // Compared before Use changes the record. If no device is recorded, Find has no value, and
    // each index counts as another device.
    const bool isOtherDevice = detail.Find() != index;
    const tagSDKERR result = (m_devicePolicy.get()->*choose)(index);
    // The engine gets the index unchanged, and the record follows the rule above: index 5 in a
    // list of 3 is kept as 0.
    if (result == SDKERR_SUCCESS) detail.Use(index < detail.deviceList.size() ? index : 0);
    // A known failure belongs to the old device, so choosing the same device again does not clear
    // it.
    if (result == SDKERR_SUCCESS && isOtherDevice) ClearSoundFailure(deviceType);
    ReportDeviceList(deviceType);
    return result;
}

void DeviceManager::ClearSoundFailure(uint32_t deviceType) {
    const bool isMic = deviceType == QVO_DEVICE_MIC;
    // The error code 0 stands for no error. iAudioDevice is 1 for the microphone and 0 for the
    // speaker.
    const sorvik::nmx::SRTCAudioDeviceErrInfo none{
        .iAudioDevice = isMic, .iErrCode = 0, .values = {}, .text = {}};
    // AudioMix is told in each case, the application only if it has heard of a failure that now
    // has to be taken back.
    AudioMix::GetInstance().HandleSysApiErrNotify(none.iAudioDevice, none.iErrCode);
    const bool isTold =
        isMic ? CallbackToQvosdkHelper::HasMicFailed() : CallbackToQvosdkHelper::HasSpeakerFailed();
    if (isTold) CallbackToQvosdkHelper::OnAudioDeviceSysApiErrorNotify(none);
}

void DeviceManager::SetShareCameraId(uint32_t index) {
    LOG(Info) << "index = " << index;
    m_camDetail.shareCameraIndex = index;
}

bool DeviceManager::IsFrontCamera(uint32_t index) {
    return IsMobilePlatform() ? index != 0 : index == 1;
}

// ---- The next device, after one was unplugged ----

uint32_t DeviceManager::GetValidCamDevSerNum(const std::string& deviceId) const {
    const auto& cameras = m_camDetail.deviceList;
    // An empty id means that there was no camera before. Compared, it would match a camera whose
    // own id is empty.
    if (!deviceId.empty()) {
        const auto same =
            FindDevice(cameras, [&](const auto& camera) { return camera.deviceId == deviceId; });
        if (same) return *same;
    }
    // If the old camera is gone, one with "IR Camera" in its name is taken, and otherwise the
    // first. The result is 0 for an empty list too, so the caller must test for that.
    return FindDevice(cameras, [](const auto& camera) { return Contains(camera.name, "IR Camera"); })
        .value_or(0);
}

uint32_t DeviceManager::GetValidSpkDevNum(uint32_t index) const {
    constexpr std::string_view kStereo = "Stereo";
    constexpr std::string_view kDefault = "default: ";
    const auto& speakers = m_spkDetail.deviceList;
    LOG(Info) << "devNum=" << speakers.size() << ", index=" << index;
    // A place past the end means that the old speaker is no longer there. The first stereo device
    // replaces it, or the first device if none is stereo.
    if (index >= speakers.size()) {
        return FindDevice(speakers, [&](const auto& speaker) { return Contains(speaker.name, kStereo); })
            .value_or(0);
    }
    if (!Contains(speakers[index].name, kStereo)) return index;

    // A headset is in the list twice. While it plays stereo, its microphone is off, so its other entry is
    // used.
    const auto withoutDefault = [&](const std::string& name) {
        // "default: Headset" becomes "Headset". A name that consists of the prefix alone is kept,
        // as nothing would be left of it.
        return Contains(name, kDefault) && name.size() > kDefault.size() ? name.substr(kDefault.size())
                                                                         : name;
    };
    // For example, "default: Headphones (X Stereo)" becomes "Headphones (X Hands-Free)". The
    // search then finds an entry of that name with or without the prefix, because both sides are
    // stripped.
    std::string handsFreeName = withoutDefault(speakers[index].name);
    if (const size_t stereo = handsFreeName.find(kStereo); stereo != handsFreeName.npos) {
        handsFreeName.replace(stereo, kStereo.size(), "Hands-Free");
    }
    const auto found = FindDevice(
        speakers, [&](const auto& speaker) { return withoutDefault(speaker.name) == handsFreeName; });
    // If the headset has no such entry, the stereo one stays in use.
    return found.value_or(index);
}

/// `deviceId` may also be the camera's index, because an engine may use that.
const DeviceBaseInfo* DeviceManager::FindCamera(const std::string& deviceId) const {
    const auto& cameras = m_camDetail.deviceList;
    // Ids are tried on the whole list before any index, so an id that consists of digits is not
    // taken for an index.
    auto index = FindDevice(cameras, [&](const auto& camera) { return camera.deviceId == deviceId; });
    if (!index) {
        index =
            FindDevice(cameras, [&](const auto& camera) { return std::to_string(camera.index) == deviceId; });
    }
    // The pointer leads into the list and is valid only until the list is replaced.
    return index ? &cameras[*index] : nullptr;
}

bool DeviceManager::IsMainCameraGUID(const std::string& devicePath) const {
    const DeviceBaseInfo* camera = m_camDetail.Current();
    // Without a camera in use no path is the main one, not even an empty path.
    const bool isMain = camera && camera->devicePath == devicePath;
    LOG(Info) << (isMain ? "is" : "not") << " main camera guid: " << HideDeviceId(devicePath);
    return isMain;
}

// ---- Telemetry ----

void DeviceManager::AddUtEventDeviceList() {
    if (!m_devicePolicy) {
        LOG(Warn) << "m_devicePolicy is not init";
        return;
    }
    SwitchDevicePolicy();
    ReportDeviceList(QVO_DEVICE_SPEAKER);
    ReportDeviceList(QVO_DEVICE_MIC);
}

void DeviceManager::ReportDeviceList(uint32_t deviceType) {
    const DeviceBaseDetail& detail = *Detail(deviceType);
    const DeviceBaseInfo* current = detail.Current();
    std::string name = current ? current->name : "";
    // On a mobile platform the sound device in use is reported as "mobile", but the joined list
    // still has the devices' names.
    if (deviceType != QVO_DEVICE_CAMERA && IsMobilePlatform() && current) name = "mobile";
    UtEventNotify::AddUtEventCameraDeviceChange(deviceType, detail.deviceList.size(),
                                                JoinDeviceNames(detail.deviceList), name,
                                                current ? current->soundDeviceType : 0);
}

// ---- Types of sound devices ----

bool DeviceManager::IsModelFiltered() const {
    // A word needs to be only a part of the model's name. An empty list filters nothing.
    return ContainsAny(m_deviceModel, m_audioDeviceFilterList);
}

int32_t DeviceManager::CheckUlxSoundDeviceType(const std::string& name, const std::string& devicePath,
                                               uint32_t deviceType) {
    int32_t soundDeviceType = QVO_SOUND_DEVICE_UNKNOWN;
    // For a filtered model the engine is not asked. The unknown type then leaves the decision to
    // the words in TypeByName.
    if (!m_devicePolicy || IsModelFiltered()) return soundDeviceType;
    m_devicePolicy->GetUlxSoundDeviceType(deviceType, devicePath, &soundDeviceType);
    LOG(Info) << "pszName: " << HideOwnNames(name) << " ,ulxSoundDeviceType: " << soundDeviceType;
    return soundDeviceType;
}

int32_t DeviceManager::CheckSoundDeviceType(const std::string& name, const std::string& devicePath,
                                            uint32_t deviceType) {
    return TypeByName(name, CheckUlxSoundDeviceType(name, devicePath, deviceType), deviceType);
}

int32_t DeviceManager::TypeByName(const std::string& name, int32_t engineAnswer, uint32_t deviceType) const {
    if (deviceType != QVO_DEVICE_MIC && deviceType != QVO_DEVICE_SPEAKER) return QVO_SOUND_DEVICE_NONE;
    if (IsModelFiltered()) engineAnswer = QVO_SOUND_DEVICE_UNKNOWN;  // the filter may be newer
    constexpr int32_t kLastKnown = QVO_SOUND_DEVICE_UNKNOWN;
    // A built-in device, or a type above the last known one, is passed on unchanged without
    // looking at the words.
    if (engineAnswer == QVO_SOUND_DEVICE_BUILT_IN || engineAnswer > kLastKnown) return engineAnswer;

    const SoundDeviceWords& words = deviceType == QVO_DEVICE_MIC ? m_micWords : m_spkWords;
    // The order matters: a name with words of two kinds gets the first kind in this table, so
    // Bluetooth comes before earphone and earphone before external.
    const std::pair<int32_t, const std::vector<std::string>&> candidates[] = {
        {QVO_SOUND_DEVICE_BLUETOOTH, words.blueTooth},
        {QVO_SOUND_DEVICE_EARPHONE, words.earphone},
        {QVO_SOUND_DEVICE_EXTERNAL, words.external},
    };
    const bool isUndecided =
        engineAnswer == QVO_SOUND_DEVICE_NONE || engineAnswer == QVO_SOUND_DEVICE_UNKNOWN;
    int32_t soundDeviceType = QVO_SOUND_DEVICE_UNKNOWN;
    for (const auto& [candidate, names] : candidates) {
        // An undecided answer may become any of the three types. A definite one has to be
        // confirmed by the name: if the engine says earphone and the name has no earphone word,
        // the result is unknown.
        if ((isUndecided || engineAnswer == candidate) && ContainsAny(name, names)) {
            soundDeviceType = candidate;
            break;
        }
    }
    LOG(Info) << "matchSuccess: " << (soundDeviceType != QVO_SOUND_DEVICE_UNKNOWN)
              << " ,deviceType:" << deviceType << " ,pszName: " << HideOwnNames(name)
              << " ,soundDeviceType: " << soundDeviceType;
    return soundDeviceType;
}

void DeviceManager::SetAudioDeviceFilterList(const std::string& list) {
    m_audioDeviceFilterList = SplitFilterList(list);
    // Without a policy the list is only stored. TypeByName reads it at each call, so it takes
    // effect there all the same.
    if (m_devicePolicy) UpdateUlxDeviceTypeQueryAbility();
}

void DeviceManager::SetMicEarphoneFilterList(const std::string& list) {
    // This setter and the five below only store the words and report nothing. GetDeviceList
    // applies them the next time the application asks for a list.
    m_micWords.earphone = SplitFilterList(list);
}

void DeviceManager::SetMicBlueToothFilterList(const std::string& list) {
    m_micWords.blueTooth = SplitFilterList(list);
}

void DeviceManager::SetMicExternalFilterList(const std::string& list) {
    m_micWords.external = SplitFilterList(list);
}

void DeviceManager::SetSpeakerEarphoneFilterList(const std::string& list) {
    m_spkWords.earphone = SplitFilterList(list);
}

void DeviceManager::SetSpeakerBlueToothFilterList(const std::string& list) {
    m_spkWords.blueTooth = SplitFilterList(list);
}

void DeviceManager::SetSpeakerExternalFilterList(const std::string& list) {
    m_spkWords.external = SplitFilterList(list);
}

void DeviceManager::UpdateUlxDeviceTypeQueryAbility() {
    // Accounts of another mode leave here, so for them the new filter neither reaches the engine
    // nor leads to a report.
    if (GetLoginInfo().param->confMode != POLICY_NMX) {
        LOG(Info) << "account is not nmx";
        return;
    }
    if (!m_devicePolicy) {
        LOG(Warn) << "m_devicePolicy is not init";
        return;
    }
    // The engine's query is turned off for a filtered model, in line with CheckUlxSoundDeviceType,
    // which does not ask it then.
    const bool enable = !IsModelFiltered();
    LOG(Info) << "ulx device type query enable " << enable;
    m_devicePolicy->SetUlxDeviceTypeQueryEnable(enable);
    // Comes after the switch, so that the lists are read again under the new setting.
    ReportSoundDeviceAttributes();
}

void DeviceManager::ReportSoundDeviceAttributes() {
    // Both lists are read first, so that each index sent belongs to the list sent with it. The
    // last argument is true here, while the handlers for plugged devices pass false.
    UpdateDeviceInfoFromUlx();
    CallbackToQvosdkHelper::OnDevicesInfoChangedNotify(QVO_DEVICE_MIC, m_micDetail.deviceList,
                                                       m_micDetail.CurrentIndex(), true);
    CallbackToQvosdkHelper::OnDevicesInfoChangedNotify(QVO_DEVICE_SPEAKER, m_spkDetail.deviceList,
                                                       m_spkDetail.CurrentIndex(), true);
}
