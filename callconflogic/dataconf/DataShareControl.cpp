// DataShareService: remote control of the shared screen. One member at a time has it, and is marked in the
// list of members.

#include "dataconf/DataConference.h"
#include "msgcenter/NoticeRecords.h"
#include "qvo/notifications.h"
#include "telemetry/UtEventNotify.h"
#include "util/Copy.h"
#include "util/LogValues.h"

namespace {

/// The numbers of these events in usage events.
enum ControlType : int32_t {
    kOwnReleased = 0,
    kOwnGranted = 1,
    kOwnTaken = 2,
    kRejected = 3,
    kOtherGranted = 4,
    kOtherReleased = 5,
    kOtherRequests = 6,
};

// The actions have their own numbers, apart from ControlType: 4 is kReject here but kOtherGranted
// there. An action without a name here, such as 2, matches no branch in the handlers and changes
// nothing.
enum Action : uint32_t { kRelease = 0, kGrant = 1, kRequest = 3, kReject = 4 };

}  // namespace

int DataShareService::RequestRemoteControl() {
    const int result = DataConfSdkWrapper::RequestRemoteControl(m_conf.handle);
    // While this mark is set, QuitRemoteControl reports a rejection if the share ends before an
    // answer comes. A user who already has the control waits for nothing, so the mark stays off.
    m_hasAskedForControl = result == 0 && !m_selfHasControl;
    return result;
}

// Only records the permission and asks the library. The control itself begins when the message
// with kGrant reaches HandlePrivilegeOnOwnShare, which looks for the permission. A refusal takes
// the control back instead.
int DataShareService::GrantRemoteControl(uint32_t dataUserId, bool isGranted) {
    if (!isGranted) return TakeControlBack(dataUserId);
    // The library accepts this also for a participant who has left since the request.
    if (!m_conf.members.FindMember(dataUserId)) return SDKERR_FAILED;
    const int result =
        DataConfSdkWrapper::GrantRemoteControlRightToAttendee(m_conf.handle, dataUserId, isGranted);
    if (result != 0) return result;
    // Entered only after the library has accepted the call, so a failed grant leaves no permission
    // behind.
    m_allowedToControl.insert(dataUserId);
    // TakeControlBack notes the participant in m_takenBackFrom just before it arms
    // m_takeBackAgain. It is stopped only for that same participant, whose new grant it would
    // otherwise work against.
    if (dataUserId == m_takenBackFrom) m_takeBackAgain.Stop();
    return result;
}

// Asks the library to end the control but leaves the state as it is: that changes with the
// kRelease message or in QuitRemoteControl. HandlePrivilegeOnOwnShare relies on the result, where
// 0 means that the request was accepted.
int DataShareService::TakeControlBack(uint32_t dataUserId) {
    m_takenBackFrom = dataUserId;
    const int result = DataConfSdkWrapper::ReleaseRemoteControl(m_conf.handle, dataUserId);
    m_takeBackAgain.After(static_cast<tagSDKERR>(result));
    return result;
}

int DataShareService::RejectRemoteControl(uint32_t dataUserId) {
    // Withdrawn first, so that a grant which still arrives for this participant counts as not
    // allowed and is taken back.
    m_allowedToControl.erase(dataUserId);
    const int result = DataConfSdkWrapper::RejectRemoteControl(m_conf.handle, dataUserId);
    // A participant who already controls the screen is not stopped by a rejected request, so the
    // control is taken back as well. The caller gets the result of the rejection only.
    if (IsController(dataUserId)) TakeControlBack(dataUserId);
    return result;
}

void DataShareService::EndControlOfOwnShare() {
    // The permissions are emptied before anyone is told, so a grant that arrives later finds none.
    const auto allowed = std::exchange(m_allowedToControl, {});
    // The set holds each number once, so nobody is told twice. With permissions for 7, 7 and 9,
    // and 9 as the controller, 7 gets one notice, 9 is skipped, and the control is then taken back
    // from 9.
    for (const uint32_t dataUserId : std::set<uint32_t>(allowed.begin(), allowed.end())) {
        const DataMemberInfo* member = m_conf.members.FindMember(dataUserId);
        if (!member || IsController(dataUserId)) continue;
        ShowUIRemoteNotify(QVO_REMOTE_CONTROL_ENDED, false, false, *member);  // before it has begun
    }
    if (m_otherHasControl) TakeControlBack(m_controllerUserID);
}

/// On the user's own share, the control belongs to a participant.
int DataShareService::ReleaseRemoteControl() {
    if (m_otherHasControl) return TakeControlBack(m_controllerUserID);
    // The user's own control is given back under the user's own number. The state stays until
    // HandleOwnPrivilege receives the kRelease message.
    return DataConfSdkWrapper::ReleaseRemoteControl(m_conf.handle, m_conf.selfUserId);
}

// The message has the kind of privilege in param1, the action in param2 and the affected member's
// number as payload. It is handled in one of three ways: it is about the user, about another
// member on the user's own share, or about another member while someone else shares.
void DataShareService::HandlePriviledgeState(const OkoMsgData& msg) {
    const auto* userId = Payload<uint32_t>(msg);
    if (msg.param1 != kPrivilegeControl || !userId) return;
    const DataMemberInfo* member = m_conf.members.FindMember(*userId);
    if (!member) return;
    LOG(Info) << "cbkData->param2 = " << msg.param2 << ", m_selfUserID = " << m_conf.selfUserId
              << ", memInfo.userID = " << member->dataUserId << ", m_shareOwnerID = " << m_sharerId;
    // Tested before IsSelfSharing, so a message about the user never reaches the code for other
    // members.
    if (*userId == m_conf.selfUserId) {
        HandleOwnPrivilege(msg.param2, *member);
    } else if (IsSelfSharing()) {
        HandlePrivilegeOnOwnShare(msg.param2, *member);
    } else if (msg.param2 == kGrant && m_selfHasControl) {
        // Only one member has the control at a time, so a grant to somebody else means that the
        // user has lost it.
        LOG(Info) << "self control permission be robbed";
        SetRemoteControlState(false, false, 0);
        ReportRemoteControl(kOwnTaken);
        ShowUIRemoteNotify(QVO_REMOTE_CONTROL_ENDED, false, true, *member);
    } else if (msg.param2 == kReject && !m_selfHasControl) {  // otherwise another request was granted
        LOG(Info) << "self request control permission be rejected";
        SetRemoteControlState(false, false, 0);
        ReportRemoteControl(kRejected);
        ShowUIRemoteNotify(QVO_REMOTE_CONTROL_REJECTED, false, true, *member);
    }
}

void DataShareService::HandleOwnPrivilege(uint32_t action, const DataMemberInfo& self) {
    if (action == kRelease) {
        // A release also ends a request that is still waiting for its answer, so either mark is
        // enough to go on.
        if (!m_selfHasControl && !m_hasAskedForControl) return;  // the control has ended with the share
        LOG(Info) << "self control permission be released";
        ReportRemoteControl(kOwnReleased);
        SetRemoteControlState(false, false, 0);
        ShowUIRemoteNotify(QVO_REMOTE_CONTROL_ENDED, false, true, self);
    } else if (action == kGrant) {
        if (!IsRecvScreenSharing()) return LOG(Info) << "the share has ended meanwhile";
        LOG(Info) << "self get control permission";
        ReportRemoteControl(kOwnGranted);
        SetRemoteControlState(true, false, self.dataUserId);
        const DataMemberInfo* sharer = m_conf.members.FindMember(m_sharerId);
        if (!sharer) return LOG(Error) << "not found share owener info.";
        // The notice names the sharer, whose screen the user now controls. The notice for the end,
        // above, names the user instead.
        ShowUIRemoteNotify(QVO_REMOTE_CONTROL_STARTED, true, true, *sharer);
    }
}

void DataShareService::HandlePrivilegeOnOwnShare(uint32_t action, const DataMemberInfo& other) {
    if (action == kGrant) {
        // A permission is good for one grant: erasing by iterator removes a single entry. If 7 was
        // allowed once, the first kGrant for 7 uses that up. A repeated kGrant is still accepted
        // while 7 is the controller, but one for 8 without a permission is taken back.
        const auto permission = m_allowedToControl.find(other.dataUserId);
        const bool isAllowed = permission != m_allowedToControl.end();
        if (isAllowed) m_allowedToControl.erase(permission);
        if (!isAllowed && !IsController(other.dataUserId)) {
            // The server gives the control without the user's consent, or so late that it would be for
            // another share or window. The participant who had the control has lost it.
            LOG(Warn) << "the user has not allowed this control, userID: " << other.dataUserId;
            if (TakeControlBack(other.dataUserId) == 0) return QuitRemoteControl();
            // The participant keeps the control for now. So the user has to know of it, and can end the
            // share.
        }
        LOG(Info) << "other get control permission";
        ReportRemoteControl(kOtherGranted);
        SetRemoteControlState(false, true, other.dataUserId);
        ShowUIRemoteNotify(QVO_REMOTE_CONTROL_STARTED, false, false, other);
    } else if (action == kRelease) {
        // Once the control has ended, m_controllerUserID is 0, so a late release from member 7 is
        // ignored and the end is not told twice.
        if (other.dataUserId != m_controllerUserID) return;  // another participant has the control now
        LOG(Info) << "other control permission be released";
        ReportRemoteControl(kOtherReleased);
        SetRemoteControlState(false, false, 0);
        ShowUIRemoteNotify(QVO_REMOTE_CONTROL_ENDED, false, false, other);
    } else if (action == kRequest) {
        LOG(Info) << "other request control permission, shareType: " << m_conf.own.Request().Type();
        // A camera cannot be controlled.
        const bool isCamera = m_conf.own.Request().Type() == DATA_SHARE_CAMERA;
        // The request is refused here without asking the user, and the usage event is kRejected
        // instead of kOtherRequests.
        if (isCamera || !m_conf.canBeControlled) {
            ReportRemoteControl(kRejected);
            DataConfSdkWrapper::RejectRemoteControl(m_conf.handle, other.dataUserId);
            return;
        }
        ReportRemoteControl(kOtherRequests);
        // A request changes no state. The answer comes through GrantRemoteControl or
        // RejectRemoteControl.
        ShowUIRemoteNotify(QVO_REMOTE_CONTROL_REQUESTED, false, false, other);
    }
}

/// A member who has lost the connection cannot give the control back, so it ends here.
void DataShareService::HandleUserLeave(uint32_t dataUserId) {
    // Without this, a later member with the same number would inherit the permission.
    m_allowedToControl.erase(dataUserId);
    if (dataUserId == m_controllerUserID) QuitRemoteControl();
}

/// Ends the control, because the share has ended or the controller has left.
void DataShareService::QuitRemoteControl() {
    // A request without an answer ends as a rejection, because no control has begun that could be
    // reported as ended. If the sharer is no longer listed, the notice carries an empty member.
    if (m_hasAskedForControl) {
        LOG(Info) << "the request for control will not be answered";
        const DataMemberInfo* sharer = m_conf.members.FindMember(m_sharerId);
        SetRemoteControlState(false, false, 0);
        ReportRemoteControl(kRejected);
        return ShowUIRemoteNotify(QVO_REMOTE_CONTROL_REJECTED, false, true,
                                  sharer ? *sharer : DataMemberInfo());
    }
    // After a first call all the marks are cleared, so a repeated call ends here and sends
    // nothing.
    if (!m_selfHasControl && !m_otherHasControl) return;
    // Which side has the control, and who the controller is, must be read before
    // SetRemoteControlState clears both.
    const bool isSelf = m_selfHasControl;
    const DataMemberInfo* member = m_conf.members.FindMember(isSelf ? m_conf.selfUserId : m_controllerUserID);
    LOG(Info) << (isSelf ? "self control permission released" : "other control permission be released");
    ReportRemoteControl(isSelf ? kOwnReleased : kOtherReleased);
    SetRemoteControlState(false, false, 0);
    ShowUIRemoteNotify(QVO_REMOTE_CONTROL_ENDED, false, isSelf, member ? *member : DataMemberInfo());
}

// Sets the whole state of the control in one place, including the mark in the list of members. A
// controller of 0 stands for nobody.
void DataShareService::SetRemoteControlState(bool selfHasControl, bool otherHasControl, uint32_t controller) {
    // Any outcome, whether grant, rejection or end, also settles a request that was waiting.
    m_hasAskedForControl = false;
    m_selfHasControl = selfHasControl;
    m_otherHasControl = otherHasControl;
    // The old mark goes before the new one is set. If the controller stays the same, say 7 and
    // again 7, the reverse order would leave 7 without a mark.
    m_conf.members.SetRemoteController(m_controllerUserID, false);
    m_conf.members.SetRemoteController(controller, true);
    m_controllerUserID = controller;
}

void DataShareService::ShowUIRemoteNotify(uint32_t status, bool isGrantedToSelf, bool isSelf,
                                          const DataMemberInfo& member) {
    tagQvoRemoteControlStatus info{};
    info.status = status;
    // ToRecord is used for the name because it prefers the one from the list of participants,
    // while the member's own name may be cut or empty.
    COPY_FIELDS(info, member.ToRecord(), number, name);
    info.isGrantedToSelf = isGrantedToSelf;
    info.isSelf = isSelf;
    // This is the number in the data conference, not the one from GetUserId.
    info.userId = member.dataUserId;
    MsgCenter::NotifyUI<UIMSG_NOTIFY_DATACONF_REMOTECONTROL_STATUS>(0, 0, &info);
}

void DataShareService::ReportRemoteControl(int32_t controlType) const {
    UtEventNotify::AddUtEventRemoteControl(controlType, m_conf.stay->way.info.confId);
}
