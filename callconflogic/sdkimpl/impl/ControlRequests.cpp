// Roles, permissions, pictures that all participants see, chat, documents, and settings of the whole
// conference.

#include <cstdlib>
#include <list>
#include <new>

#include "confctrl/ConfCtrlManager.h"
#include "conffactory/ConfFactory.h"
#include "conffactory/SipRegister.h"
#include "msgcenter/ConfRequests.h"
#include "oko_confctrl/attendee_operations.h"
#include "oko_confctrl/conf_operations.h"
#include "oko_confctrl/request_records.h"
#include "people/ConfInfoRecord.h"
#include "people/ParticipantUserHelper.h"
#include "qvo/sdk/chat.h"
#include "qvo/sdk/permissions.h"
#include "qvo/sdk/views.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sdkimpl/WithConf.h"
#include "telemetry/UtEventNotify.h"
#include "util/Copy.h"
#include "util/EngineCommon.h"
#include "util/LogValues.h"

namespace {

// Carries the application's requests about a running conference down to the conference control
// library. Most methods hand a lambda to WithConf or WithConfHandle, which supply the manager, the
// conference record or the handle that the lambda asks for. The lambda then calls ConfCtrlManager
// or an oko_confctrl function, often passing the return value through ConfRequests::Note together
// with the id of the matching result event. Some requests are also recorded with UtEventNotify,
// and those about documents go to the factory's Documents object without asking for a conference
// first.
ParticipantId PidOf(uint32_t userId) {
    return ParticipantUserHelper::GetInstance().GetPidByUserId(userId);
}

Documents& Docs() {
    return GetConfFactory()->Subjects().documents;
}

/// The servers tell the user's uuid with the list of participants. In the waiting room there is none yet, so
/// the id of the login takes its place.
std::string OwnUuidInConf() {
    // CurrentConf() may give null, so the pointer is tested before the record is read. The star in
    // front of the uuid reads its first character, which means that an empty uuid counts as not
    // listed and the login id is used.
    const ConfInfoRecord* conf = CurrentConf();
    const bool isListed = conf && *conf->m_selfInfo.userUuid;
    return isListed ? conf->m_selfInfo.userUuid : SipRegister::GetInstance().GetUserId();
}

/// Allocates zeroed items with calloc, because a lower library keeps and frees them. Returns null if `count`
/// is 0.
template <class Item>
Item* NewForLowerLibrary(size_t count) {
    // calloc may answer a request for zero bytes with either null or a unique pointer. Returning
    // early makes it certain that zero items give null.
    if (count == 0) return nullptr;
    // Memory that a library frees with free must come from the same allocator, so new would not do
    // here. The zeroing also leaves texts empty and pointers null until a caller fills them.
    void* items = std::calloc(count, sizeof(Item));
    // Throwing here means that callers need no test of their own: null can only mean that no items
    // were asked for.
    if (!items) throw std::bad_alloc();
    return static_cast<Item*>(items);
}

}  // namespace

// ---- Roles ----

int ConfSDKInterfaceImpl::RequestChairmanRight(const char* chairmanPwd) {
    return WithConf(
        [&](ConfCtrlManager& control) { return control.RequestChairmanRight(SecretText(chairmanPwd)); });
}

int ConfSDKInterfaceImpl::ReleaseChairmanRight() {
    return WithConf([](ConfCtrlManager& control) { return control.ReleaseChairmanRight(); });
}

int ConfSDKInterfaceImpl::RetrieveChairmanRight() {
    return WithConf([](ConfCtrlManager& control) { return control.RetrieveChairmanRight(); });
}

int ConfSDKInterfaceImpl::TransferChairmanRight(uint32_t userId) {
    return WithConf({" fail, conf not exist"},
                    [&](ConfCtrlManager& control) { return control.TransferChairmanRight(userId); });
}

int ConfSDKInterfaceImpl::SetCoHostRight(uint32_t userId, uint32_t isSet) {
    return WithConf([&](ConfCtrlManager& control) { return control.SetCoHostRight(userId, isSet); });
}

int ConfSDKInterfaceImpl::QvoConfSwitchRoleByChairman(uint32_t userId, tagQvoConfRole confRole) {
    return WithConf({"switch role fail, conf not exist"}, [&](ConfCtrlManager& control) {
        LOG(Info) << " start: userId: " << userId << ", confRole: " << confRole;
        return control.SwitchRoleByChairman(userId, confRole);
    });
}

// ---- Permissions ----

int ConfSDKInterfaceImpl::GrantAttendeePermission(uint32_t userId,
                                                  const std::list<tagQvoPermissionPoint>& points,
                                                  int32_t operation) {
    // An empty list succeeds before any conference is looked up, so it sends no request and
    // records no event, even outside a conference.
    if (points.empty()) return SDKERR_SUCCESS;
    return WithConf([&](ConfInfoRecord& detail) {
        // The library takes a count and a pointer to adjacent numbers, which a std::list cannot
        // offer. The vector has to live until the call below is done, because only its address is
        // passed.
        const std::vector<uint32_t> permissionPoints(points.begin(), points.end());
        // Kept in a variable because c_str() below points into it and the events need it again
        // afterwards.
        const std::string pid = PidOf(userId);
        LOG(Info) << "userId is" << userId << "pid is" << pid;
        const int result = ConfRequests::Note<CONFCTRL_E_EVT_GRANT_ATTENDEE_PERMISSION_RESULT>(
            oko_confctrl_grant_attendee_permission(
                detail.confHandle, pid.c_str(),
                {static_cast<uint32_t>(permissionPoints.size()), permissionPoints.data()},
                static_cast<uint32_t>(operation)));
        // One request covers all points, so each event carries the same result. Three points, for
        // instance, lead to one request and three events.
        for (const uint32_t point : permissionPoints) {
            UtEventNotify::AddUtEventCommonPermissionGrantAttendee(point, result, pid, operation);
        }
        return result;
    });
}

int ConfSDKInterfaceImpl::ConfPermissionSetMode(const std::list<tagQvoConfPermissionMode>& permissionModes) {
    // As with the permissions of an attendee, nothing to set counts as success, with or without a
    // conference.
    if (permissionModes.empty()) return SDKERR_SUCCESS;
    return WithConf([&](ConfInfoRecord& detail) {
        // Rebuilt as adjacent library records in the order of the list. The events further down
        // run over this converted copy too, so they report exactly the pairs that were sent.
        std::vector<tagCONFCTRL_S_PERMISSION_MODE> modes;
        for (const auto& mode : permissionModes) modes.push_back({mode.permissionType, mode.scope});
        const int result = ConfRequests::Note<CONFCTRL_E_EVT_SET_CONF_PERMISSION_MODE_RESULT>(
            oko_confctrl_set_conf_permission_mode(detail.confHandle,
                                                  {static_cast<uint32_t>(modes.size()), modes.data()}));
        for (const auto& mode : modes) {
            UtEventNotify::AddUtEventSetCommonPermissionMode(mode.permissionType, result, mode.scope);
        }
        return result;
    });
}

int ConfSDKInterfaceImpl::GetSelfPermissionList(std::list<tagQvoForbidden>& permissions) {
    return WithConf([&](ConfInfoRecord& detail) {
        constexpr uint32_t kMayRecordLocally = 1;
        // Adds one entry and does not clear the list, so a caller that reuses its list finds the
        // entry twice. Only the lowest bit of the mask counts: with a mask of 1 the flag becomes
        // false, with 0 or 2 it becomes true.
        permissions.push_back(
            {QVO_PERMISSION_LOCAL_RECORD, !(detail.m_selfInfo.forbidden & kMayRecordLocally)});
        return SDKERR_SUCCESS;
    });
}

int ConfSDKInterfaceImpl::RequestPermission(QVOSDK::tagPermissionPoint permissionPoint) {
    return WithConf([&](ConfInfoRecord& detail) {
        return GetConfFactory()->Subjects().permissions.Request(detail.confHandle, permissionPoint);
    });
}

int ConfSDKInterfaceImpl::AnswerPermissionRequest(const QVOSDK::tagPermissionAnswerParam* param) {
    return WithConf([&](ConfInfoRecord& detail) {
        // Starts zeroed, so a field that is not filled below goes out as 0.
        tagCONFCTRL_S_PERMISSION_ANSWER_PARAM answer{};
        // The application names a participant by user id and the library by pid, so this field has
        // to be translated while the others are copied as they are.
        CopyText(answer.participantId, PidOf(param->userId));
        COPY_FIELDS(answer, *param, permissionPoint, answer);
        return ConfRequests::Note<CONFCTRL_E_EVT_ANSWER_PERMISSION_RESULT>(
            oko_confctrl_answer_permission_request(detail.confHandle, answer));
    });
}

int ConfSDKInterfaceImpl::SetCameraPermission(int32_t permission) {
    return WithConf([&](ConfInfoRecord& detail) {
        return oko_confctrl_set_camera_permission(detail.confHandle, static_cast<uint32_t>(permission));
    });
}

int ConfSDKInterfaceImpl::SetChatPermission(QvoChatPermission permission) {
    return WithConf([&](ConfCtrlManager& control, ConfInfoRecord& detail) {
        LOG(Info) << "in";
        const tagSDKERR result = control.SetChatPermission(permission);
        // A success only starts an event here, whereas a failure is reported at once with the
        // conference id, the wanted permission and the error code.
        if (result == SDKERR_SUCCESS) {
            UtEventNotify::StartUtEvent("ut_index_mute_chat_conf");
        } else {
            UtEventNotify::AddUtEventMuteConf(UtMuteTarget::Chat, detail.confStatus.confId, permission,
                                              result, "SetChatPermission failed", false);
        }
        return result;
    });
}

int ConfSDKInterfaceImpl::SetCallInRestriction(tagQvoCallInRestrictionType restriction) {
    return WithConf([&](ConfCtrlManager& control) { return control.SetCallInRestriction(restriction); });
}

// ---- Pictures that all participants see ----

int ConfSDKInterfaceImpl::BroadcastAttendee(uint32_t userId, uint32_t isBroadcasting) {
    return WithConf([&](ConfCtrlManager& control, ConfInfoRecord& detail) {
        LOG_VALUES(Info, userId, isBroadcasting);
        // Any value other than 0 starts the broadcast and 0 cancels it. The event below is
        // recorded in both directions and also after a failure, which is why the result is kept
        // first.
        const tagSDKERR result =
            isBroadcasting ? control.BroadcastAttendee(userId) : control.CancelBroadcastAttendee(userId);
        UtEventNotify::AddUtEventBroadcastAttendee(detail.confStatus.confId, isBroadcasting, result, userId);
        return result;
    });
}

int ConfSDKInterfaceImpl::BroadcastAuxPic(uint32_t userId, uint32_t isBroadcastingAuxPic) {
    return WithConf([&](ConfCtrlManager& control, ConfInfoRecord& detail) {
        LOG_VALUES(Info, userId, isBroadcastingAuxPic);
        const tagSDKERR result =
            isBroadcastingAuxPic ? control.BroadcastAuxPic(userId) : control.CancelBroadcastAuxPic(userId);
        UtEventNotify::AddUtEventBroadcastAuxPic(detail.confStatus.confId, isBroadcastingAuxPic, result,
                                                 userId);
        return result;
    });
}

int ConfSDKInterfaceImpl::BroadcastMultiPicture(const QVOSDK::tagBroadcastMultiPictureInfo* info) {
    return WithConf([&](ConfInfoRecord& detail) {
        return oko_confctrl_broadcast_multi_picture(detail.confHandle, info->isBroadcasting,
                                                    info->multiPictureType);
    });
}

// ---- Chat ----

int ConfSDKInterfaceImpl::SendChatMessage(const QVOSDK::tagSendChatMessageInfo* info) {
    return WithConfHandle([&](uint32_t confHandle) {
        // The library keeps this record beyond the call and frees it later, so it must not be a
        // local variable, and nothing here may free it after sending.
        auto* message = NewForLowerLibrary<tagCONFCTRL_S_CHAT_MESSAGE>(1);
        COPY_FIELDS(*message, *info, senderUuid, senderName, senderAliasCN, senderAliasEN, senderText1,
                    messageId, content, reserved1, groupId);
        // The defaults have to follow the copying, because they test what the application has
        // filled in. Name and uuid are judged separately: a message with a name but no uuid keeps
        // its name and gets only the user's own uuid.
        if (!*message->senderName) CopyText(message->senderName, OwnNameInConf());
        if (!*message->senderUuid) CopyText(message->senderUuid, OwnUuidInConf());
        // Types above CHAT_MESSAGE_TYPE_2 are sent as 0. The unary plus turns the value into a
        // plain integer, so both branches of the choice are numbers.
        message->messageType = info->messageType <= QVOSDK::CHAT_MESSAGE_TYPE_2 ? +info->messageType : 0;
        // A missing array overrules the stated count. With receivers null and receiverSize 5 the
        // count becomes 0, so the loop below never reads through the null pointer.
        message->receiverSize = info->receivers ? info->receiverSize : 0;
        // Naming receivers makes a message private even if the flag is 0. Without receivers only
        // the exact value 1 does, so a flag of 2 alone leaves the message public. This relies on
        // the corrected count from the line above.
        message->isPrivate = info->isPrivate == 1 || message->receiverSize > 0;
        // The array passes to the library along with the message and so comes from the same
        // allocator. It stays null if there are no receivers.
        message->receivers = NewForLowerLibrary<tagCONFCTRL_S_CHAT_RECEIVER>(message->receiverSize);
        for (uint32_t i = 0; i < message->receiverSize; ++i) {
            COPY_FIELDS(message->receivers[i], info->receivers[i], userUuid, name);
        }
        return oko_confctrl_send_chat_message(confHandle, message);
    });
}

int ConfSDKInterfaceImpl::QueryChatMessage(const QVOSDK::tagQueryChatMessageInfo* info) {
    return WithConfHandle([&](uint32_t confHandle) {
        tagCONFCTRL_S_QUERY_CHAT_MESSAGE_PARAM query{};
        COPY_FIELDS(query, *info, groupId, sequence, isForward, messageSize);
        return oko_confctrl_query_chat_message(confHandle, query);
    });
}

// ---- The conference as a whole ----

int ConfSDKInterfaceImpl::LockConf(uint32_t isLock) {
    // The return type is written out because the returns need not have the same type, and a lambda
    // cannot deduce one type from two different ones.
    return WithConf([&](ConfInfoRecord& detail) -> int {
        // Tested before the event is started, so a request without a handle leaves no started
        // event behind.
        if (!detail.confHandle) return SDKERR_NO_CONF_HANDLE;
        UtEventNotify::StartUtEvent("ut_index_conf_lock_conf");
        return oko_confctrl_lockconf(detail.confHandle, isLock);
    });
}

int ConfSDKInterfaceImpl::SetExtendConfDuration(tagQvoExtendConfType type, uint32_t duration) {
    return GetConfFactory()->SetExtendConfDuration(type, duration);
}

int ConfSDKInterfaceImpl::SetDevicePermission(tagQvoDevicePermission permission) {
    return GetConfFactory()->SetDevicePermission(permission);
}

int ConfSDKInterfaceImpl::SetCustomInfo(const char* customInfo) {
    // The limit comes from the size of the status field, and the equals sign leaves room for the
    // closing zero: a field of N bytes admits N - 1. Bytes are counted, not characters, so text in
    // UTF-8 may reach the limit sooner. The text must not be null, and one that is too long is
    // refused even outside a conference.
    if (strlen(customInfo) >= sizeof ConfStatus::confText2048) return SDKERR_INVALID_ARGUMENT;
    return WithConfHandle([&](uint32_t confHandle) {
        return ConfRequests::Note<CONFCTRL_E_EVT_SET_CUSTOM_INFO_RESULT>(
            oko_confctrl_set_custom_info(confHandle, customInfo));
    });
}

int ConfSDKInterfaceImpl::CorpHasPstn() {
    // The value itself is returned, not an error code. It belongs to the login and not to a
    // conference, so it can be asked at any time.
    const uint32_t result = SipRegister::GetInstance().GetCorpResourceInfo().isPstn;
    LOG_VALUES(Info, result);
    return result;
}

// ---- Protection of sound and pictures ----

int ConfSDKInterfaceImpl::SetDataGuardAudioEnable(uint32_t isEnabled) {
    return WithConfHandle([&](uint32_t confHandle) {
        // The event id has to fit the library call inside the parentheses. The methods of this
        // group look nearly alike, so check both when copying one of them.
        return ConfRequests::Note<CONFCTRL_E_EVT_SET_DATA_GUARD_AUDIO_ENABLE_RESULT>(
            oko_confctrl_set_data_guard_audio_enable(confHandle, isEnabled));
    });
}

int ConfSDKInterfaceImpl::SetDataGuardVideoEnable(uint32_t isEnabled) {
    return WithConfHandle([&](uint32_t confHandle) {
        return ConfRequests::Note<CONFCTRL_E_EVT_SET_DATA_GUARD_VIDEO_ENABLE_RESULT>(
            oko_confctrl_set_data_guard_video_enable(confHandle, isEnabled));
    });
}

int ConfSDKInterfaceImpl::SetWaterMarkEnable(QVOSDK::tagWaterMarkEnableType type) {
    return WithConfHandle([&](uint32_t confHandle) {
        return ConfRequests::Note<CONFCTRL_E_EVT_SET_WATER_MARK_ENABLE_RESULT>(
            oko_confctrl_set_water_mark_enable(confHandle, type));
    });
}

int ConfSDKInterfaceImpl::SetForbiddenScreenShotsEnable(QVOSDK::tagForbiddenScreenShotsEnableType type) {
    return WithConfHandle([&](uint32_t confHandle) {
        return ConfRequests::Note<CONFCTRL_E_EVT_SET_FORBIDDEN_SCREEN_SHOTS_ENABLE_RESULT>(
            oko_confctrl_set_forbidden_screen_shots_enable(confHandle, type));
    });
}

// ---- The conference's documents ----

int ConfSDKInterfaceImpl::CreateConfDoc(const tagQvoCreateFolderParam* param) {
    // The conference is named by the id in the parameters and not by the handle of the current
    // one, so this works without WithConf.
    tagCONFCTRL_S_CREATE_CONF_DOC_PARAM request{};
    COPY_FIELDS(request, *param, confId, permissionType, name);
    return static_cast<int>(Docs().CreateConfDoc(request));
}

int ConfSDKInterfaceImpl::DelDocFolder(const tagQvoDeleteFileParam* param) {
    return static_cast<int>(Docs().DelDocFolder(param->folderGuid));
}

int ConfSDKInterfaceImpl::GetDocFileList(const tagQvoQueryFileListsParam* param) {
    tagCONFCTRL_S_DOC_QUERY_FILE_LIST_PARAM request{};
    COPY_FIELDS(request, *param, folderGuid, queryValue1, queryValue3, queryValue4, queryValue5, queryValue6);
    return static_cast<int>(Docs().GetDocFileList(request));
}

int ConfSDKInterfaceImpl::QueryDocAccessUrl(const tagQvoQueryDocAccessUrlParam* param) {
    return GetConfFactory()->QueryDocAccessUrl(param);
}

int ConfSDKInterfaceImpl::ApplyDocOperateRight(const tagQvoApplyDocOperRightParam* param) {
    tagCONFCTRL_S_DOC_OPERATE_RIGHT_PARAM request{};
    COPY_FIELDS(request, *param, appType, confId, isAnonymous);
    return static_cast<int>(Docs().ApplyDocOperateRight(request));
}
