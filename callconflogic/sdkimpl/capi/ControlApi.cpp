// C functions that control the conference.

#include "qvo/capi/control.h"

#include "qvo/capi/document.h"
#include "sdkimpl/ApiCall.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sharing/AuxDataConfMang.h"
#include "util/Bounded.h"
#include "util/LogValues.h"

// ---- Participants ----

int qvo_conf_add_attendee(const tagQvoAttendeeInfo* attendees, unsigned int num_of_attendee) {
    LOG(Info) << "num_of_attendee: " << num_of_attendee;
    return RunApi([&] { return ConfSDKInterfaceImpl::AddAttendee(attendees, num_of_attendee); });
}

int qvo_conf_add_attendee_with_pwd(const tagQvoAddAttendeeWithPwdParam* param) {
    LOG(Info) << "in";
    QVO_REFUSE_IF(!param, "param is NULL");
    return RunApi([&] { return ConfSDKInterfaceImpl::AddAttendeeByPwd(Bounded(param)); });
}

int qvo_conf_call_attendee(const char* attendeeNum) {
    QVO_REFUSE_IF(!attendeeNum, "param attendeeNum is nullptr");
    LOG(Info) << "attendeeNum: " << LogStream::FilterWord(attendeeNum);
    return RunApi([&] { return ConfSDKInterfaceImpl::CallAttendee(attendeeNum); });
}

int qvo_conf_hangup_attendee(unsigned int userId) {
    LOG(Info) << "in";
    QVO_REFUSE_IF(userId == 0, "param attendeeNum is 0");
    return RunApi([&] { return ConfSDKInterfaceImpl::HangupAttendee(userId); });
}

int qvo_conf_remove_attendee(unsigned int userId) {
    LOG(Info) << "in";
    return RunApi([&] { return ConfSDKInterfaceImpl::RemoveAttendee(userId); });
}

int qvo_conf_attendee_change_name(const char* newName, tagQvoRenameType renameType) {
    QVO_REFUSE_IF(!newName, "newName is nullptr");
    LOG(Info) << "renameType: " << renameType;
    return RunApi([&] { return ConfSDKInterfaceImpl::AttendeeChangeName(newName, renameType); });
}

int qvo_conf_chairman_rename(unsigned int userId, const char* newName, tagQvoRenameType renameType) {
    QVO_REFUSE_IF(userId == 0, "userId is nullptr");
    QVO_REFUSE_IF(!newName, "newName is nullptr");
    LOG(Info) << "renameType: " << renameType;
    return RunApi([&] { return ConfSDKInterfaceImpl::ChairManRename(userId, newName, renameType); });
}

int qvo_conf_allow_attendee_rename(unsigned int isAllow) {
    LOG(Info) << "isAllow: " << isAllow;
    return RunApi([&] { return ConfSDKInterfaceImpl::AllowAttendeeRename(isAllow); });
}

int qvo_conf_attendee_handsup(unsigned int userId, unsigned int isHanding) {
    LOG_VALUES(Info, userId, isHanding);
    return RunApi([&] { return ConfSDKInterfaceImpl::AttendeeHandsup(userId, isHanding); });
}

int qvo_conf_mute_attendee(unsigned int userId, unsigned int isMute) {
    LOG_VALUES(Info, userId, isMute);
    QVO_REFUSE_IF(userId == 0, "param attendeeNum is 0");
    return RunApi([&] { return ConfSDKInterfaceImpl::MuteAttendee(userId, isMute); });
}

int qvo_conf_mute_all(unsigned int isMute, unsigned int allowUnmute) {
    LOG(Info) << "isMute: " << isMute << ", allowUnmute" << allowUnmute;
    return RunApi([&] { return ConfSDKInterfaceImpl::MuteAll(isMute, allowUnmute); });
}

int qvo_conf_set_allow_attendee_unmute(unsigned int allow_unmute) {
    LOG(Info) << "allow_unmute: " << allow_unmute;
    return RunApi([&] { return ConfSDKInterfaceImpl::SetAllowAttendeeUnmute(allow_unmute); });
}

int qvo_conf_invite_open_camera(int userId, unsigned int isOpen) {
    LOG(Info) << "userId = " << userId << " isOpen = " << isOpen;
    return RunApi([&] { return ConfSDKInterfaceImpl::InviteOpenCamera(userId, isOpen); });
}

int qvo_conf_allow_attendee_open_camera(unsigned int isAllow) {
    LOG(Info) << "isAllow = " << isAllow;
    return RunApi([&] { return ConfSDKInterfaceImpl::AllowAttendeeOpenCamera(isAllow); });
}

int qvo_conf_refuse_open_camera(int userId) {
    LOG(Info) << "start!";
    return RunApi([&] { return ConfSDKInterfaceImpl::RefuseOpenCamera(userId); });
}

int qvo_conf_refuse_open_mic(int userId) {
    LOG(Info) << "start!";
    return RunApi([&] { return ConfSDKInterfaceImpl::RefuseOpenMic(userId); });
}

int qvo_conf_broadcast_attendee(unsigned int userId, unsigned int isBroadcasting) {
    LOG_VALUES(Info, userId, isBroadcasting);
    QVO_REFUSE_IF(userId == 0, "param attendeeNum is 0");
    return RunApi([&] { return ConfSDKInterfaceImpl::BroadcastAttendee(userId, isBroadcasting); });
}

int qvo_conf_broadcast_aux_pic(unsigned int userId, unsigned int isBroadcastingAuxPic) {
    LOG_VALUES(Info, userId, isBroadcastingAuxPic);
    QVO_REFUSE_IF(userId == 0, "param attendeeNum is 0");
    return RunApi([&] { return ConfSDKInterfaceImpl::BroadcastAuxPic(userId, isBroadcastingAuxPic); });
}

// ---- Roles ----

int qvo_conf_request_chairman_right(const char* chairmanPwd) {
    LOG(Info) << "in";
    QVO_REFUSE_IF(!chairmanPwd, "param chairmanPwd is nullptr");
    return RunApi([&] { return ConfSDKInterfaceImpl::RequestChairmanRight(chairmanPwd); });
}

int qvo_conf_release_chairman_right() {
    LOG(Info) << "in";
    return RunApi([] { return ConfSDKInterfaceImpl::ReleaseChairmanRight(); });
}

int qvo_conf_retrieve_chairman_right() {
    LOG(Info) << "in";
    return RunApi([] { return ConfSDKInterfaceImpl::RetrieveChairmanRight(); });
}

int qvo_conf_transfer_chairman_right(unsigned int userId) {
    LOG(Info) << "in";
    QVO_REFUSE_IF(userId == 0, "param attendeeNum is 0");
    return RunApi([&] { return ConfSDKInterfaceImpl::TransferChairmanRight(userId); });
}

int qvo_conf_set_cohost_right(unsigned int userId, unsigned int isSetCoHost) {
    LOG(Info) << "isSetCoHost: " << isSetCoHost;
    QVO_REFUSE_IF(userId == 0, "param attendeeNum is 0");
    return RunApi([&] { return ConfSDKInterfaceImpl::SetCoHostRight(userId, isSetCoHost); });
}

int qvo_conf_switch_role_by_chairman(unsigned int userId, tagQvoConfRole confRole) {
    LOG(Info) << "in";
    QVO_REFUSE_IF(userId == 0, "param userId is 0");
    return RunApi([&] { return ConfSDKInterfaceImpl::QvoConfSwitchRoleByChairman(userId, confRole); });
}

// ---- Locks, waiting room and audience ----

int qvo_conf_lock_conf(unsigned int is_lock) {
    LOG(Info) << "is_lock: " << is_lock;
    return RunApi([&] { return ConfSDKInterfaceImpl::LockConf(is_lock); });
}

int qvo_conf_lock_share(unsigned int is_lock, unsigned int cancelCurrentShare, unsigned int isLockShareEx) {
    LOG(Info) << "is_lock: " << is_lock << " cancelCurrentShare: " << cancelCurrentShare
              << " isLockShareEx: " << isLockShareEx;
    return RunApi(
        [&] { return ConfSDKInterfaceImpl::LockShare(is_lock, cancelCurrentShare, isLockShareEx); });
}

int qvo_conf_open_waiting_room(unsigned int isOpen) {
    LOG(Info) << "isOpen: " << isOpen;
    return RunApi([&] { return ConfSDKInterfaceImpl::OpenWaitingRoom(isOpen); });
}

int qvo_conf_allow_waiting_attendee_enter(unsigned int userId, unsigned int isAllowAll,
                                          unsigned int isCurrentMeetingAllow) {
    LOG(Info) << "isAllowAll: " << isAllowAll << ", isCurrentMeetingAllow" << isCurrentMeetingAllow;
    return RunApi([&] {
        return ConfSDKInterfaceImpl::AllowWaitingAttendeeEnter(userId, isAllowAll, isCurrentMeetingAllow);
    });
}

int qvo_conf_remove_waiting_attendee(unsigned int userId, unsigned int isRemoveAll) {
    LOG(Info) << "isRemoveAll: " << isRemoveAll;
    return RunApi([&] { return ConfSDKInterfaceImpl::RemoveWaitingAttendee(userId, isRemoveAll); });
}

int qvo_conf_move_to_waiting_room(unsigned int userId) {
    LOG(Info) << "in";
    return RunApi([&] { return ConfSDKInterfaceImpl::MoveToWaitingRoom(userId); });
}

int qvo_conf_allow_audience_join(unsigned int isAllow) {
    LOG(Info) << "isAlllow:" << isAllow;
    return RunApi([&] { return ConfSDKInterfaceImpl::AllowAudienceJoin(isAllow); });
}

int qvo_conf_allow_audience_speak(unsigned int userId, unsigned int isAllow) {
    LOG(Info) << "userId: " << userId << "isAlllow: " << isAllow;
    QVO_REFUSE_IF(userId == 0, "param userId is 0");
    return RunApi([&] { return ConfSDKInterfaceImpl::AllowAudienceSpeak(userId, isAllow); });
}

int qvo_conf_set_audience_video_layout(tagQvoAudienceLayoutType viewMode) {
    LOG(Info) << "viewMode:" << viewMode;
    return RunApi([&] { return ConfSDKInterfaceImpl::SetAudienceVideoLayout(viewMode); });
}

int qvo_conf_set_call_in_restriction(tagQvoCallInRestrictionType restriction) {
    LOG(Info) << "restriction: " << restriction;
    return RunApi([&] { return ConfSDKInterfaceImpl::SetCallInRestriction(restriction); });
}

// ---- Permissions ----

int qvo_conf_permission_set_mode(std::list<tagQvoConfPermissionMode> permissionModes) {
    LOG(Info) << "start";
    return RunApi([&] { return ConfSDKInterfaceImpl::ConfPermissionSetMode(permissionModes); });
}

int qvo_conf_grant_attendee_permission(unsigned int userId, std::list<tagQvoPermissionPoint> permissionPoints,
                                       int operation) {
    LOG(Info) << "start";
    return RunApi(
        [&] { return ConfSDKInterfaceImpl::GrantAttendeePermission(userId, permissionPoints, operation); });
}

int qvo_conf_get_self_permission(std::list<tagQvoForbidden>& permissions) {
    LOG(Info) << "start";
    return RunApi([&] { return ConfSDKInterfaceImpl::GetSelfPermissionList(permissions); });
}

int qvo_conf_set_camera_permission(int permission) {
    LOG(Info) << "start!";
    return RunApi([&] { return ConfSDKInterfaceImpl::SetCameraPermission(permission); });
}

int qvo_conf_set_chat_permission(QvoChatPermission permission) {
    LOG(Info) << "in";
    return RunApi([&] { return ConfSDKInterfaceImpl::SetChatPermission(permission); });
}

int qvo_conf_modify_interrupt_share_permission(tagQvoInterruptSharePermission permission) {
    LOG(Info) << "permission:" << permission;
    return RunApi([&] { return ConfSDKInterfaceImpl::ModifyInterruptSharePermission(permission); });
}

// ---- The conference's documents ----

int qvo_conf_create_conf_doc(const tagQvoCreateFolderParam* folderParam) {
    QVO_REQUIRE(folderParam);
    return RunApi([&] { return ConfSDKInterfaceImpl::CreateConfDoc(Bounded(folderParam)); });
}

int qvo_conf_apply_doc_operate_right(const tagQvoApplyDocOperRightParam* param) {
    QVO_REQUIRE(param);
    return RunApi([&] { return ConfSDKInterfaceImpl::ApplyDocOperateRight(Bounded(param)); });
}

int qvo_conf_delete_doc_folder(const tagQvoDeleteFileParam* param) {
    LOG(Info) << "in";
    QVO_REQUIRE(param);
    return RunApi([&] { return ConfSDKInterfaceImpl::DelDocFolder(Bounded(param)); });
}

int qvo_conf_get_doc_file_list(const tagQvoQueryFileListsParam* param) {
    LOG(Info) << "in";
    QVO_REQUIRE(param);
    return RunApi([&] { return ConfSDKInterfaceImpl::GetDocFileList(Bounded(param)); });
}

int qvo_conf_query_doc_access_url(const tagQvoQueryDocAccessUrlParam* param) {
    QVO_REQUIRE(param);
    return RunApi([&] { return ConfSDKInterfaceImpl::QueryDocAccessUrl(Bounded(param)); });
}

// ---- Annotation and sharing ----

int qvo_conf_response_annotation_request(int result) {
    return RunApi([=] { return ConfSDKInterfaceImpl::ResponseAnnotationRequest(result); });
}

int qvo_conf_set_show_annotator_name(unsigned int bShowName) {
    LOG(Info) << "bShowName:" << bShowName;
    return RunApi([&] { AuxDataConfMang::GetInstance()->SetShowAnnotatorName(bShowName); });
}

int qvo_conf_start_multi_screen_share(QvoWindowHandle shareHwnd, unsigned int index, unsigned int shareAudio,
                                      unsigned int isQualityFirst) {
    LOG(Info) << "index:" << index << ",shareAudio:" << shareAudio << ",isQualityFirst:" << isQualityFirst;
    return RunApi([&] {
        return ConfSDKInterfaceImpl::StartMultiScreenShare(shareHwnd, index, shareAudio, isQualityFirst);
    });
}

int qvo_conf_set_data_share_param(unsigned int isWatching,
                                  tagQvoGeneralWatchResolutionLevel resolutionLevel) {
    LOG(Info) << "isWatching:" << isWatching << ", resolutionLevel:" << resolutionLevel;
    return RunApi([&] { return ConfSDKInterfaceImpl::SetDataShareWatchParam(isWatching, resolutionLevel); });
}
