// The state of the conference, as the service object offers it.

#include "qvo/service/conf_state.h"

#include <atomic>
#include <string>

#include "nmxadaptor/NMXAdaptor.h"
#include "qvo/capi/display.h"
#include "qvo_utils/private_manager.h"
#include "sdkimpl/AppendToList.h"
#include "sdkimpl/ServiceObjects.h"
#include "told/CallbackToQvosdkHelper.h"
#include "told/ConflogicDataConvert.h"
#include "told/JoinReports.h"
#include "told/UIDispatcher.h"
#include "util/Bounded.h"

namespace qvoconflogic {
namespace {

/// Logs the 1st, 11th, 21st ... call by which an application asks for statistics.
class CallLog {
public:
    // The default for where is evaluated at the call, so the log line names the getter that counts
    // and not this class.
    void Count(const char* label, std::source_location where = std::source_location::current()) {
        // The increment and the read are one atomic step, so two threads never get the same number
        // and a logged call is not reported twice. After 4294967295 the count goes on from 0.
        const uint32_t count = ++m_count;
        if (count % 10 == 1) {
            LOG_AT(where, Info) << label << "ConfServerType: " << CallbackToQvosdkHelper::GetConfServerType()
                                << ", count: " << count;
        }
    }

private:
    std::atomic<uint32_t> m_count{0};
};

/// Gets the statistics of the current conference's engine. Returns false if there are none.
bool GetQos(tagQvoRtcDialogStreamInfo& info, std::source_location where = std::source_location::current()) {
    // Read once, so that the check, the choice of engine function and the name in the error log
    // all refer to the same type even if the conference changes meanwhile.
    const uint32_t serverType = CallbackToQvosdkHelper::GetConfServerType();
    // For other server types neither engine is asked and info stays as the caller made it. Callers
    // use info only after a true result.
    if (serverType != QVOSDK::CONF_SERVER_NMX && serverType != QVOSDK::CONF_SERVER_RTC) return false;
    const bool isNmx = serverType == QVOSDK::CONF_SERVER_NMX;
    const int result = isNmx ? qvo_conf_get_nmx_qos_data(&info) : qvo_conf_get_rtc_qos_data(&info);
    if (result == 0) return true;
    // Logged at the place of the calling getter, which tells apart the several getters that share
    // this function.
    LOG_AT(where, Error) << (isNmx ? "qvo_conf_get_nmx_qos_data" : "qvo_conf_get_rtc_qos_data")
                         << " error! ret: " << result;
    return false;
}

// Builds one line for the debug log, with a semicolon after each item. An item begins like
// isLocalData=1,name=...,codecName=... and goes on with ,width=1280,height=720 and so on. An empty
// list gives an empty text.
std::string Summary(const QVOSDK::QvoList<QVOSDK::tagVideoQOSInfo>& list) {
    std::string text;
    for (uint32_t i = 0; i < list.size(); ++i) {
        // Made anew for each item, so that whatever get leaves unwritten is zero and not a value
        // of the item before.
        QVOSDK::tagVideoQOSInfo info{};
        list.get(i, &info);
        // Has to run before the texts are joined below, since that reads each of them up to its
        // terminating zero.
        EndTexts(info);  // the list may contain older items of the application
        // Appends to text by reference. The name carries its own separator, which is why each one
        // but the first begins with a comma.
        const auto number = [&](const char* name, uint32_t value) { text += name + std::to_string(value); };
        number("isLocalData=", info.isLocalData);
        // The participant's name goes through the word filter before it reaches the log; the codec
        // name and the resolution are written as they are.
        text += ",name=" + commonutil::CommonUtilPrivateManager::getInst().FilterWord(info.name);
        text += std::string(",codecName=") + info.codecName;
        number(",width=", info.width);
        number(",height=", info.height);
        text += std::string(",resolution=") + info.resolution;
        number(",bitRate=", info.bitRate);
        number(",frameRate=", info.frameRate);
        number(",packetLoss=", info.packetLoss);
        number(",delay=", info.delay);
        number(",jitter=", info.jitter);
        number(",userId=", info.userId);
        text += ';';
    }
    return text;
}

}  // namespace

// Answers the application's questions about the current conference and keeps no conference data
// itself. Most answers come from CallbackToQvosdkHelper by way of RunApi; the values of the second
// table below are read from it directly, and the barrage switch and the stream statistics come
// straight from the engine. A new getter should follow the group it belongs to, because the groups
// differ in how they are called and in how they treat null.
class ConfStateImpl final : public IConfState {
public:
    void SetConfStateNotifyCallback(QVOSDK::IQvoConfStateNotifyCallback* callback) override {
        UIDispatcher::GetInstance().Set(callback);
        // Posted only after the callback has been set, so that the task finds it in place. Setting
        // null just clears the slot, as there is nobody to tell.
        if (callback) PostToLogic("TellWhatWasMissed", &TellWhatWasMissed);
    }
    void SetPrivateConfStateNotifyCallback(QVOSDK::IQvoPrivateConfStateNotifyCallback* callback) override {
        UIDispatcher::GetInstance().Set(callback);
    }
    // The four video views share one callback type, so the type alone cannot choose the slot as it
    // does in the setters above. VideoView names it instead, and passing the wrong view would
    // replace another view's callback.
    void SetLocalVideoInfoNotifyCallback(QVOSDK::IQvoVideoInfoNotifyCallback* callback) override {
        Callback(VideoView::Local).Set(callback);
    }
    void SetMajorVideoInfoNotifyCallback(QVOSDK::IQvoVideoInfoNotifyCallback* callback) override {
        Callback(VideoView::Major).Set(callback);
    }
    void SetNormalVideoInfoNotifyCallback(QVOSDK::IQvoVideoInfoNotifyCallback* callback) override {
        Callback(VideoView::Normal).Set(callback);
    }
    void SetShareVideoInfoNotifyCallback(QVOSDK::IQvoVideoInfoNotifyCallback* callback) override {
        Callback(VideoView::Share).Set(callback);
    }

    // Single values and records: the rows of ConfStateValues.h.
#define QVO_STATE_GETTER(type, name, otherwise, value)           \
    type name() override {                                       \
        return RunApi(&CallbackToQvosdkHelper::name, otherwise); \
    }
    // Each row becomes an override that calls the helper's function of the same name, so a name
    // missing from the interface or from the helper does not compile. The third column is passed
    // to RunApi along with the function; the fourth is not used here. The macro is then redefined
    // with two parameters for the second table, whose getters call the helper on the caller's
    // thread without RunApi.
    QVO_CONF_STATE_VALUES(QVO_STATE_GETTER)
#undef QVO_STATE_GETTER
#define QVO_STATE_GETTER(name, value)          \
    unsigned int name() override {             \
        return CallbackToQvosdkHelper::name(); \
    }
    QVO_CONF_STATE_VALUES_AT_ONCE(QVO_STATE_GETTER)
#undef QVO_STATE_GETTER

    unsigned int GetConfBarrageSwitch() override {
        // The engine's return value is not looked at. If the call fails without writing, the
        // answer stays 0, which means off.
        unsigned int isOn = 0;
        qvo_conf_get_barrage_switch(&isOn);
        return isOn;
    }
    // Needs a lambda because of the argument. Capturing by reference relies on RunApi not
    // returning before the lambda is done; a posted call would have to copy the value.
    QVOSDK::AnnotationPermission GetAnnotationPermission(unsigned int isConfLevel) override {
        return RunApi([&] { return CallbackToQvosdkHelper::GetAnnotationPermission(isConfLevel); });
    }
    // NMXAdaptor::GetSystemInfo is handed over as a function, so the helper itself decides whether
    // and when to call it.
    QVOSDK::tagResourceUsageInfo GetResourceUsage(QVOSDK::tagResourceUsageInfoType type) override {
        return RunApi(
            [&] { return CallbackToQvosdkHelper::GetResourceUsage(type, &NMXAdaptor::GetSystemInfo); });
    }

    // Participants
    int GetAttendeeList(QVOSDK::QvoList<QVOSDK::tagAttendeeInfo>* list) override {
        // The list getters differ only in the helper function, which also fixes the item type, and
        // in an optional label for the log. Since AppendToList does the work for all of them, a
        // change there reaches every list in this class and the share list too.
        return AppendToList(list, &CallbackToQvosdkHelper::GetAttendeeList, "GetAttendeeList size:");
    }
    int GetVideoAttendeeList(QVOSDK::QvoList<QVOSDK::tagAttendeeInfo>* list) override {
        return AppendToList(list, &CallbackToQvosdkHelper::GetVideoAttendeeList,
                            "GetVideoAttendeeList size:");
    }
    int GetAudienceList(QVOSDK::QvoList<QVOSDK::tagAttendeeInfo>* list) override {
        return AppendToList(list, &CallbackToQvosdkHelper::GetAudienceList, "GetAudienceList size:");
    }
    int GetSpeakerList(QVOSDK::QvoList<QVOSDK::tagConfSpeaker>* list) override {
        return AppendToList(list, &CallbackToQvosdkHelper::GetSpeakerList, "GetSpeakerList size:");
    }
    int GetWaitingList(QVOSDK::QvoList<QVOSDK::tagAttendeeInfo>* list) override {
        return AppendToList(list, &CallbackToQvosdkHelper::GetWaitingList, "GetWaitingList size:");
    }
    void GetAllAttendeeList(QVOSDK::QvoList<QVOSDK::tagAttendeeInfo>* list) override {
        AppendToList(list, &CallbackToQvosdkHelper::GetAllAttendeeList);
    }
    // Both the return value and the record come from the helper; the record is written while
    // RunApi runs, so it has to stay valid only until this method returns.
    int GetAttendeeByUserId(unsigned int userId, QVOSDK::tagAttendeeInfo* attendee) override {
        return RunApi([&] { return CallbackToQvosdkHelper::GetAttendeeByUserId(userId, attendee); });
    }
    int GetWaitingRoomInfo(QVOSDK::tagWaitingRoomInfo* info) override {
        LOG(Info) << "in";
        QVO_REQUIRE(info);
        // The helper's result is dropped: past the null check the method returns SDKERR_SUCCESS in
        // every case, so the caller has to judge by the content of info.
        RunApi([&] { return CallbackToQvosdkHelper::GetWaitingRoomInfo(info); });
        LOG(Info) << "GetWaitingRoomInfo end";
        return SDKERR_SUCCESS;
    }

    // Other lists
    int GetConfSimuInterpret(QVOSDK::QvoList<QVOSDK::tagConfLanguageChannelInfo>* list) override {
        return AppendToList(list, &CallbackToQvosdkHelper::GetConfSimuInterpret);
    }
    int GetConfSubtitleLanguageSrc(QVOSDK::QvoList<QVOSDK::tagConfLanguageChannelInfo>* list) override {
        return AppendToList(list, &CallbackToQvosdkHelper::GetConfSubtitleLanguageSrc);
    }
    int GetConfSubtitleLanguageDst(QVOSDK::QvoList<QVOSDK::tagConfLanguageChannelInfo>* list) override {
        return AppendToList(list, &CallbackToQvosdkHelper::GetConfSubtitleLanguageDst);
    }
    int GetConfPermissionMode(QVOSDK::QvoList<QVOSDK::tagConfPermissionMode>* list) override {
        return AppendToList(list, &CallbackToQvosdkHelper::GetConfPermissionMode);
    }
    void GetLiveAddrTypeList(QVOSDK::QvoList<QVOSDK::tagLiveAddrTypeInfo>* list) override {
        AppendToList(list, &CallbackToQvosdkHelper::GetLiveAddrTypeList);
    }
    void GetSensitiveWordInfo(QVOSDK::QvoList<QVOSDK::tagSensitiveWordInfo>* list) override {
        AppendToList(list, &CallbackToQvosdkHelper::GetSensitiveWordInfo);
    }
    void GetSubConfListBeforeBreakoutConf(QVOSDK::QvoList<QVOSDK::tagBreakoutSubConfInfo>* list) override {
        AppendToList(list, &CallbackToQvosdkHelper::GetSubConfListBeforeBreakoutConf);
    }
    void GetSubConfListInBreakoutConf(QVOSDK::QvoList<QVOSDK::tagBreakoutSubConfInfo>* list) override {
        AppendToList(list, &CallbackToQvosdkHelper::GetSubConfListInBreakoutConf);
    }
    void GetAttendeesListBeforeBreakoutConf(
        QVOSDK::QvoList<QVOSDK::tagBreakoutConfAttendeeInfo>* list) override {
        AppendToList(list, &CallbackToQvosdkHelper::GetAttendeesListBeforeBreakoutConf);
    }
    void GetAttendeeListSupportBreakoutConf(
        QVOSDK::QvoList<QVOSDK::tagBreakoutConfAttendeeInfo>* list) override {
        AppendToList(list, &CallbackToQvosdkHelper::GetAttendeeListSupportBreakoutConf);
    }
    void GetAttendeeListInBreakoutConf(QVOSDK::QvoList<QVOSDK::tagBreakoutConfAttendeeInfo>* list) override {
        AppendToList(list, &CallbackToQvosdkHelper::GetAttendeeListInBreakoutConf);
    }

    // Composed pictures
    void GetCustomMultiInfo(QVOSDK::CustomMultiPicInfo* info) override {
        // With null there is nothing to fill, and a void method has no way to report it, so the
        // helper is not asked.
        if (info) RunApi([&] { CallbackToQvosdkHelper::GetCustomMultiInfo(info); });
    }
    void GetServerMultiPictureInfo(QVOSDK::tagServerMultiPicInfo* info) override {
        if (info) RunApi([&] { CallbackToQvosdkHelper::GetServerMultiPictureInfo(info); });
    }

    // Video windows
    QVOSDK::tagNameInfo GetVideoNameByUserId(unsigned int userId, unsigned int isMajorView) override {
        return RunApi([&] { return CallbackToQvosdkHelper::GetVideoNameByUserId(userId, isMajorView); });
    }
    unsigned int GetVideoIsMuteByUserId(unsigned int userId, unsigned int isMajorView) override {
        // The 0 is RunApi's second argument, as in the first table of values, where that column is
        // called otherwise. The getters here that return a record or an enumeration pass none.
        return RunApi([&] { return CallbackToQvosdkHelper::GetVideoIsMuteByUserId(userId, isMajorView); }, 0);
    }
    QVOSDK::tagAudioState GetVideoAudioStateByUserId(unsigned int userId, unsigned int isMajorView) override {
        return RunApi(
            [&] { return CallbackToQvosdkHelper::GetVideoAudioStateByUserId(userId, isMajorView); });
    }
    unsigned int GetVideoIsHandupByUserId(unsigned int userId, unsigned int isMajorView) override {
        return RunApi([&] { return CallbackToQvosdkHelper::GetVideoIsHandupByUserId(userId, isMajorView); },
                      0);
    }
    unsigned int GetVideoIsHighLightByUserId(unsigned int userId) override {
        return RunApi([&] { return CallbackToQvosdkHelper::GetVideoIsHighLightByUserId(userId); }, 0);
    }
    unsigned int GetVideoIsProcessCircle(unsigned int userId, unsigned int isMajorView) override {
        return RunApi([&] { return CallbackToQvosdkHelper::GetVideoIsProcessCircle(userId, isMajorView); },
                      0);
    }
    QVOSDK::StreamType GetVideoStreamType(unsigned int userId, unsigned int isMajorView) override {
        return RunApi([&] { return CallbackToQvosdkHelper::GetVideoStreamType(userId, isMajorView); });
    }
    unsigned int GetVideoNetQuality(unsigned int userId, unsigned int isMajorView) override {
        return RunApi([&] { return CallbackToQvosdkHelper::GetVideoNetQuality(userId, isMajorView); }, 0);
    }
    QVOSDK::tagTelCallStatusType GetVideoCallStatusByUserId(unsigned int userId) override {
        return RunApi([&] { return CallbackToQvosdkHelper::GetVideoCallStatusByUserId(userId); });
    }

    // Quality
    void GetAudioQOSInfo(QVOSDK::QvoList<QVOSDK::tagAudioQOSInfo>* list) override {
        // Checked before counting, so calls with a null list do not appear in the count.
        if (!list) return;
        // A static inside the method, so the audio, video and data getters each count for
        // themselves, over all threads and conferences.
        static CallLog calls;
        calls.Count("GetAudioQOSInfo ");
        tagQvoRtcDialogStreamInfo info{};
        // Without statistics the list stays as the application passed it, and the missing result
        // is not reported to the caller.
        if (GetQos(info)) ConflogicDataConvert::ConfLogicToQvoSDKRTCAudioQOSInfo(info, list);
    }
    void GetVideoQOSInfo(QVOSDK::QvoList<QVOSDK::tagVideoQOSInfo>* list) override {
        if (!list) return;
        static CallLog calls;
        calls.Count("GetVideoQOSInfo ");
        tagQvoRtcDialogStreamInfo info{};
        if (GetQos(info)) ConflogicDataConvert::ConfLogicToQvoSDKRTCVideoQOSInfo(info, list);
        // Reached without statistics too, so the logged items may then be only those the
        // application already had in its list.
        LOG(Debug) << "videoQOSInfoList->GetSize() = " << list->size() << ", " << Summary(*list);
    }
    // Asks the engine once and fills all three lists from that one answer, so they describe the
    // same moment, which three separate calls would not guarantee. Each list may be null and is
    // then left out. If there are no statistics, none of them is touched.
    void GetQOSInfo(QVOSDK::QvoList<QVOSDK::tagAudioQOSInfo>* audio,
                    QVOSDK::QvoList<QVOSDK::tagVideoQOSInfo>* video,
                    QVOSDK::QvoList<QVOSDK::tagDataConfStreamInfo>* data) override {
        tagQvoRtcDialogStreamInfo info{};
        if (!GetQos(info)) return;
        if (audio) ConflogicDataConvert::ConfLogicToQvoSDKRTCAudioQOSInfo(info, audio);
        if (video) ConflogicDataConvert::ConfLogicToQvoSDKRTCVideoQOSInfo(info, video);
        if (data) ConflogicDataConvert::CopyDataConfStreamInfo(info, data);
    }
    void GetDataConfQOSInfo(QVOSDK::tagDataConfQOSInfo* dataInfo) override {
        static CallLog calls;
        // Counted before the null check, unlike in the audio and video getters, so calls with null
        // are included here.
        calls.Count("");
        if (!dataInfo) return;
        *dataInfo = {};
        tagQvoRtcDialogStreamInfo info{};
        // The record was cleared above, so without statistics the caller gets zeros and not the
        // values of an earlier call.
        if (GetQos(info)) ConflogicDataConvert::CopyDataConfQOSInfo(info, dataInfo);
    }
};

// One object serves all callers, so its methods must not keep the state of a single caller.
IConfState& ConfStateObject() {
    static ConfStateImpl object;
    return object;
}

}  // namespace qvoconflogic
