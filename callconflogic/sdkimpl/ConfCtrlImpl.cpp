// Control of the conference, as the service object offers it.

#include "qvo/service/conf_ctrl.h"

#include <functional>
#include <string>
#include <vector>

#include "qvo/capi/control.h"
#include "sdkimpl/ApiCall.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sdkimpl/ServiceObjects.h"
#include "told/CallbackToQvosdkHelper.h"
#include "told/UIDispatcher.h"
#include "util/Bounded.h"
#include "util/Copy.h"
#include "util/LogValues.h"

namespace qvoconflogic {
namespace {
/// A copy of the application's list; empty for a null pointer.
template <class Item>
std::vector<Item> CopyOf(const QVOSDK::QvoList<Item>* list) {
    // The size is read once, and the copy ends at the first item that the list fails to give. With
    // a size of 3 and a failure at index 1, the result holds one item.
    std::vector<Item> items;
    Item item{};
    // A null list counts as size 0, so the loop does not run and the pointer is not used again.
    const uint32_t size = list ? list->size() : 0;
    for (uint32_t i = 0; i < size && list->get(i, &item); ++i) {
        items.push_back(item);
        // Clears the buffer, so that a field which get() leaves unwritten cannot carry over from
        // the previous item.
        item = {};
    }
    return items;
}

// Joins one field of all items for a log line. The separator follows each value, also the last: 1
// and 2 give "1, 2, ", and no items give an empty text. The field must be of a type that
// std::to_string accepts.
template <class Item, class Field>
std::string FieldValues(const std::vector<Item>& items, Field Item::*field) {
    std::string text;
    for (const Item& item : items) text += std::to_string(item.*field) + ", ";
    return text;
}

}  // namespace

// Checks and logs arguments on the caller's thread, then mostly runs the matching
// ConfSDKInterfaceImpl method on the logic thread through RunApi and returns its result. RunApi
// waits, which is why the bodies may capture parameters by reference and pass on the application's
// pointers; with PostApi they would need copies. After shutdown RunApi returns its failure value
// instead. Callbacks bypass this path and go straight to UIDispatcher, and the two renaming
// methods call the exported C functions. The class has no data members.
class ConfCtrlImpl final : public IConfCtrl {
public:
    void SetConfCtrlResultCallback(QVOSDK::IQvoConfCtrlResultCallback* callback) override {
        // The type of the pointer selects which callback is set, so the four setters share one
        // call and differ only in their parameter. This happens on the caller's thread.
        UIDispatcher::GetInstance().Set(callback);
    }
    void SetConfCtrlNotifyCallback(QVOSDK::IQvoConfCtrlNotifyCallback* callback) override {
        UIDispatcher::GetInstance().Set(callback);
    }
    void SetPrivateConfCtrlResultCallback(QVOSDK::IQvoPrivateConfCtrlResultCallback* callback) override {
        UIDispatcher::GetInstance().Set(callback);
    }
    void SetPrivateConfCtrlNotifyCallback(QVOSDK::IQvoPrivateConfCtrlNotifyCallback* callback) override {
        UIDispatcher::GetInstance().Set(callback);
    }

    // Participants, and what the user sees of them

    int Rename(const QVOSDK::tagRenameParam* param) override {
        // Has to come first, as the lines below read the fields of param.
        QVO_REQUIRE(param);
        // An application can name its own user with -1 and need not know the real id.
        constexpr int32_t kSelf = -1;
        // Asked on the logic thread while the caller waits; the 0 is what the call yields after
        // shutdown.
        const uint32_t selfUserId = RunApi(&CallbackToQvosdkHelper::GetSelfUserId, 0);
        LOG_VALUES(Info, selfUserId, param->userId, param->renameType);
        // Owns the text, so that c_str() below is terminated and stays valid until the exported
        // function has returned.
        const std::string newName(copying::TextOf(param->newName));
        const auto renameType = static_cast<tagQvoRenameType>(param->renameType);
        // The user's own name and that of another participant take different calls. With an own id
        // of 7, both -1 and 7 lead to the change of one's own name, while 9 leads to the
        // chairman's renaming. The cast makes the comparison unsigned, like the id; -1 is tested
        // before it, in its signed form.
        if (param->userId == kSelf || static_cast<uint32_t>(param->userId) == selfUserId) {
            return qvo_conf_attendee_change_name(newName.c_str(), renameType);
        }
        return qvo_conf_chairman_rename(param->userId, newName.c_str(), renameType);
    }
    int AllowAttendeeRename(unsigned int isAllow) override {
        LOG_VALUES(Info, isAllow);
        // Not wrapped in RunApi here: the exported function is called on the caller's thread.
        return qvo_conf_allow_attendee_rename(isAllow);
    }
    tagSDKERR GeneralWatch(QVOSDK::QvoList<QVOSDK::tagGeneralWatchItemParam>* paramList) override {
        QVO_REQUIRE(paramList);
        using Item = QVOSDK::tagGeneralWatchItemParam;
        // Works on a copy because the next line changes the items, and the application's list must
        // stay as it was.
        std::vector<Item> watches = CopyOf(paramList);
        // Whatever the application put into renderView is discarded, so the implementation gets 0
        // in each item.
        for (Item& watch : watches) watch.renderView = 0;
        // Logged after the reset, so the renderView part shows only zeros, one for each item. An
        // empty list is logged with size 0 and still goes on to the implementation.
        LOG(Info) << "paramList->GetSize()" << watches.size()
                  << "log_render.str() = " << FieldValues(watches, &Item::render)
                  << "log_render_view.str() = " << FieldValues(watches, &Item::renderView)
                  << "log_userId.str() = " << FieldValues(watches, &Item::userId)
                  << "log_resolutionLevel.str() = " << FieldValues(watches, &Item::resolutionLevel)
                  << "log_watchType.str() = " << FieldValues(watches, &Item::watchType);
        return RunApi([&] { return ConfSDKInterfaceImpl::GeneralWatch(watches); });
    }
    tagSDKERR LocalRecordLayout(QVOSDK::tagRecordLayoutInfo* layoutInfo,
                                QVOSDK::QvoList<QVOSDK::tagRecordWndInfo>* wndList) override {
        // Only the layout is required. A null wndList is accepted and reaches the implementation
        // as an empty vector.
        QVO_REQUIRE(layoutInfo);
        const auto windows = CopyOf(wndList);
        return RunApi([&] { return ConfSDKInterfaceImpl::LocalRecordLayout(layoutInfo, windows); });
    }
    tagSDKERR SubscribeSubtitleLang(QVOSDK::tagTargetLanguageType dstLanType) override {
        LOG_VALUES(Info, dstLanType);
        return RunApi([&] { return ConfSDKInterfaceImpl::SubscribeSubtitleLang(dstLanType); });
    }
    tagSDKERR SetExtendConfDuration(unsigned int duration) override {
        LOG_VALUES(Info, duration);
        return RunApi([&] {
            // The first argument is fixed, so this method always extends by a duration; the caller
            // supplies just the amount.
            return ConfSDKInterfaceImpl::SetExtendConfDuration(QVO_EXTEND_CONF_BY_DURATION, duration);
        });
    }
    tagSDKERR SetAnnotationPermission(QVOSDK::AnnotationPermission permissionType,
                                      unsigned int value) override {
        LOG_VALUES(Info, permissionType);
        return RunApi([&] {
            // The cast keeps the number, so the enumerators of the public and the internal type
            // must have equal values. A new one has to be added to both. SetDevicePermission
            // relies on the same rule.
            return ConfSDKInterfaceImpl::SetAnnotationPermission(
                static_cast<tagQvoAnnotationPermission>(permissionType), value);
        });
    }
    tagSDKERR SetDevicePermission(QVOSDK::DevicePermission permissionType) override {
        LOG_VALUES(Info, permissionType);
        return RunApi([&] {
            return ConfSDKInterfaceImpl::SetDevicePermission(
                static_cast<tagQvoDevicePermission>(permissionType));
        });
    }

    // Breakout conferences

    int CreateBreakoutConf(const QVOSDK::tagCreateBreakoutConfParam* createBreakoutConfParam) override {
        // The test protects only the log line, which reads a field. A null pointer is not refused
        // at this point but handed on to Bounded, as in the breakout methods below that have no
        // check.
        if (createBreakoutConfParam) LOG_VALUES(Info, createBreakoutConfParam->breakoutType);
        return RunApi(
            [&] { return ConfSDKInterfaceImpl::CreateBreakoutConf(Bounded(createBreakoutConfParam)); });
    }
    int SetBreakoutConfBasicSetting(const QVOSDK::tagBreakoutConfBasicSetting* setting) override {
        return RunApi([&] { return ConfSDKInterfaceImpl::SetBreakoutConfBasicSetting(Bounded(setting)); });
    }
    int ControlBreakoutConf(QVOSDK::ControlBreakoutType type) override {
        return RunApi([&] { return ConfSDKInterfaceImpl::ControlBreakoutConf(type); });
    }
    int MoveAttendeeBeforeBreakoutConf(const QVOSDK::tagMoveBeforeBreakoutConfAttendeeList* list) override {
        // The list goes on as the application's own pointer, without Bounded. It must stay
        // unchanged until the call returns.
        return RunApi([&] { return ConfSDKInterfaceImpl::MoveAttendeeBeforeBreakoutConf(list); });
    }
    int AddBreakoutSubConf(const QVOSDK::tagAddBreakoutSubConfParam* param) override {
        return RunApi([&] { return ConfSDKInterfaceImpl::AddBreakoutSubConf(Bounded(param)); });
    }
    int ModifyBreakoutSubConf(const QVOSDK::tagModifyBreakoutSubConfParam* param) override {
        return RunApi([&] { return ConfSDKInterfaceImpl::ModifyBreakoutSubConf(Bounded(param)); });
    }
    int DeleteBreakoutSubConf(const QVOSDK::tagDeleteBreakoutSubConfParam* param) override {
        return RunApi([&] { return ConfSDKInterfaceImpl::DeleteBreakoutSubConf(Bounded(param)); });
    }
    int AskHelp(const QVOSDK::tagAskHelpParam* param) override {
        return RunApi([&] { return ConfSDKInterfaceImpl::AskHelp(Bounded(param)); });
    }
    int AnswerHelp(const QVOSDK::tagAnswerHelpParam* param) override {
        return RunApi([&] { return ConfSDKInterfaceImpl::AnswerHelp(Bounded(param)); });
    }
    int MoveAttendeeInBreakoutConf(const QVOSDK::tagMoveBreakoutConfAttendeeInfo* info) override {
        return RunApi([&] { return ConfSDKInterfaceImpl::MoveAttendeeInBreakoutConf(Bounded(info)); });
    }
    int SubscribeConfNotifys(int subscribeCollection, unsigned int isOpen) override {
        return RunApi(
            [&] { return ConfSDKInterfaceImpl::SubscribeConfNotifys(subscribeCollection, isOpen); });
    }
    int JoinBreakoutConfById(const QVOSDK::tagJoinBreakoutConfByIdParam* param) override {
        // Unlike most breakout methods, this one and ReturnMainconf refuse null on the caller's
        // thread with SDKERR_INVALID_ARGUMENT, so nothing is queued.
        QVO_REQUIRE(param);
        return RunApi([&] { return ConfSDKInterfaceImpl::JoinBreakoutConfById(Bounded(param)); });
    }
    int ReturnMainconf(const QVOSDK::tagReturnConfParam* param) override {
        QVO_REQUIRE(param);
        return RunApi([&] { return ConfSDKInterfaceImpl::ReturnMainconf(param); });
    }

    // Sharing, chat, projection

    int SupportMaxStream(unsigned int isSupport) override {
        return RunApi([&] { return ConfSDKInterfaceImpl::SupportMaxStream(isSupport); });
    }
    int RequestAnnotation(int userId) override {
        return RunApi([&] { return ConfSDKInterfaceImpl::RequestAnnotation(userId); });
    }
    int SetShareQosInfo(const QVOSDK::tagShareQosInfo* info) override {
        QVO_REQUIRE(info);
        return RunApi([&] { return ConfSDKInterfaceImpl::SetShareQosInfo(info); });
    }
    int SendChatMessage(const QVOSDK::tagSendChatMessageInfo* info) override {
        // QVO_REQUIRE would do the same but log "info is null"; the longer form exists for its own
        // text, which names the failed operation.
        QVO_REFUSE_IF(!info, "send fail, info is nullptr");
        return RunApi([&] { return ConfSDKInterfaceImpl::SendChatMessage(Bounded(info)); });
    }
    int QueryChatMessage(const QVOSDK::tagQueryChatMessageInfo* info) override {
        QVO_REFUSE_IF(!info, "query fail, info is nullptr");
        return RunApi([&] { return ConfSDKInterfaceImpl::QueryChatMessage(Bounded(info)); });
    }
    int SwitchProjectionToConf() override {
        return RunApi([] { return ConfSDKInterfaceImpl::SwitchProjectionToConf(); });
    }
    int SetAutoMute(QVOSDK::tagTerminalType type, unsigned int isMute) override {
        return RunApi([&] { return ConfSDKInterfaceImpl::SetAutoMute(type, isMute); });
    }
    int SetSpeakingState(QVOSDK::tagSpeakingStatus status) override {
        return RunApi([&] { return ConfSDKInterfaceImpl::SetSpeakingState(status); });
    }
    int SetShowDigitalMan(QVOSDK::tagDigitalManState state) override {
        return RunApi([&] { return ConfSDKInterfaceImpl::SetShowDigitalMan(state); });
    }
    int SetMultiShareType(QVOSDK::tagMultiShareType type) override {
        return RunApi([&] { return ConfSDKInterfaceImpl::SetMultiShareType(type); });
    }

    // Protection of sound and pictures

    int SetForbiddenScreenShotsEnable(QVOSDK::tagForbiddenScreenShotsEnableType type) override {
        return RunApi([&] { return ConfSDKInterfaceImpl::SetForbiddenScreenShotsEnable(type); });
    }
    int SetWaterMarkEnable(QVOSDK::tagWaterMarkEnableType type) override {
        return RunApi([&] { return ConfSDKInterfaceImpl::SetWaterMarkEnable(type); });
    }
    int SetDataGuardAudioEnable(unsigned int isEnabled) override {
        return RunApi([&] { return ConfSDKInterfaceImpl::SetDataGuardAudioEnable(isEnabled); });
    }
    int SetDataGuardVideoEnable(unsigned int isEnabled) override {
        return RunApi([&] { return ConfSDKInterfaceImpl::SetDataGuardVideoEnable(isEnabled); });
    }
    int SetCustomInfo(const char* customInfo) override {
        // Only null is refused; an empty text passes and reaches the implementation.
        QVO_REQUIRE(customInfo);
        return RunApi([&] { return ConfSDKInterfaceImpl::SetCustomInfo(customInfo); });
    }

    // The assistant

    int InviteIntelligentAssistant() override {
        return RunApi([] { return ConfSDKInterfaceImpl::InviteIntelligentAssistant(); });
    }
    int OperateIntelligentAssistant(QVOSDK::tagIntelligentAssistantOperation operation) override {
        return RunApi([&] { return ConfSDKInterfaceImpl::OperateIntelligentAssistant(operation); });
    }
    int SetQuestionAnswerMode(QVOSDK::tagQuestionAnswerMode mode) override {
        return RunApi([&] { return ConfSDKInterfaceImpl::SetQuestionAnswerMode(mode); });
    }
    int SetAudioRecordState(QVOSDK::tagAudioRecordState state) override {
        return RunApi([&] { return ConfSDKInterfaceImpl::SetAudioRecordState(state); });
    }
    int RequestInviteIntelligentAssistant() override {
        return RunApi([] { return ConfSDKInterfaceImpl::RequestInviteIntelligentAssistant(); });
    }
    int AnswerInviteIntelligentAssistantRequest(QVOSDK::tagAnswerParam* param) override {
        QVO_REFUSE_IF(!param, "param is null");
        // The parameter is not const, and the implementation gets the application's own object,
        // not a copy.
        return RunApi([&] { return ConfSDKInterfaceImpl::AnswerInviteIntelligentAssistantRequest(param); });
    }

    int ResetConfData() override {
        return RunApi([] { return ConfSDKInterfaceImpl::ResetConfData(); });
    }
    int RollCallAttendee(unsigned int userId) override {
        // User id 0 is refused here before the logic thread is involved, so the implementation is
        // not reached with it.
        QVO_REFUSE_IF(userId == 0, "param userid is 0");
        return RunApi([&] { return ConfSDKInterfaceImpl::RollCallAttendee(userId); });
    }
    int BroadcastMultiPicture(QVOSDK::tagBroadcastMultiPictureInfo* info) override {
        QVO_REFUSE_IF(!info, "param is null");
        return RunApi([&] { return ConfSDKInterfaceImpl::BroadcastMultiPicture(info); });
    }
    int SetTelCallStatus(QVOSDK::tagTelCallStatusType status) override {
        // Only the start of a phone call closes something, namely the microphone for the time
        // being. Any other status is passed on with Closes::Nothing.
        const bool isBegin = status == QVOSDK::TEL_CALL_ACTIVE;
        // The click is created here on the caller's thread, before the body is queued, and counts
        // until the logic thread has run or refused the body. Created inside the body, it would
        // not cover the wait in the queue. The status itself is forwarded in both cases.
        return RunApi(ClosingIf(isBegin, Closes::MicForNow,
                                [&] { return ConfSDKInterfaceImpl::SetTelCallStatus(status); }));
    }
    int CallSecondaryDialing(QVOSDK::tagSecondaryDialingInfo* info) override {
        QVO_REFUSE_IF(!info, "param is null");
        return RunApi([&] { return ConfSDKInterfaceImpl::CallSecondaryDialing(info); });
    }
    int RequestPermission(QVOSDK::tagPermissionPoint permissionPoint) override {
        return RunApi([&] { return ConfSDKInterfaceImpl::RequestPermission(permissionPoint); });
    }
    int AnswerPermissionRequest(QVOSDK::tagPermissionAnswerParam* param) override {
        QVO_REFUSE_IF(!param, "param is null");
        // The answer is read through the application's pointer on the logic thread; this works
        // because the caller is held until the body is done.
        return RunApi([&] { return ConfSDKInterfaceImpl::AnswerPermissionRequest(param); });
    }
    int SetConfRecordPictureLayoutConfig(QVOSDK::tagPictureLayoutConfig* config) override {
        QVO_REFUSE_IF(!config, "param is null");
        return RunApi([&] { return ConfSDKInterfaceImpl::SetConfRecordPictureLayoutConfig(config); });
    }
    int SetIsInWindowFolded(unsigned int isFolded) override {
        return RunApi([&] { return ConfSDKInterfaceImpl::SetIsInWindowFolded(isFolded); });
    }
};

IConfCtrl& ConfCtrlObject() {
    // Created on the first call, which the language makes safe for several threads at once. Every
    // caller gets this same object, so the reference may be kept while the process runs.
    static ConfCtrlImpl object;
    return object;
}

}  // namespace qvoconflogic
