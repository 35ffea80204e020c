// Adding and removing participants, their microphones and cameras, names and raised hands.

#include <span>
#include <utility>

#include "confctrl/CallConfController.h"
#include "confctrl/ConfCtrlManager.h"
#include "confctrl/ConfMemberManager.h"
#include "conffactory/CallOkoWrapper.h"
#include "conffactory/ConfReconnector.h"
#include "devicemgr/DeviceManager.h"
#include "msgcenter/ConfRequests.h"
#include "oko_confctrl/attendee_operations.h"
#include "oko_confctrl/conf_operations.h"
#include "people/ConfInfoRecord.h"
#include "people/CurrentConf.h"
#include "people/CurrentStay.h"
#include "people/ParticipantUserHelper.h"
#include "people/People.h"
#include "process/ModuleInitializer.h"
#include "qvo/capi/attendee_records.h"
#include "qvo/capi/display_records.h"
#include "qvo/notifications.h"
#include "qvo/sdk/attendee.h"
#include "qvo/sdk/ctrl_records.h"
#include "qvo/sdk/views.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sdkimpl/WithConf.h"
#include "telemetry/UtEventNotify.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Copy.h"
#include "util/LogValues.h"
#include "util/Settings.h"

namespace {

// The conference library names participants by this id and not by the user id.
// CallSecondaryDialing and RollCallAttendee take an empty result to mean that the user is unknown.
ParticipantId PidOf(uint32_t userId) {
    return ParticipantUserHelper::GetInstance().GetPidByUserId(userId);
}

// An enum that comes from a C caller can hold another number, so the renames test it before they
// branch on it.
bool IsKnown(tagQvoRenameType type) {
    return type == QVO_RENAME_IN_CONF || type == QVO_RENAME_IN_WAITING_ROOM;
}

}  // namespace

// ---- Coming and going ----

int ConfSDKInterfaceImpl::AddAttendee(const tagQvoAttendeeInfo* attendees, uint32_t count) {
    // The parameter types of the callback tell WithConf which parts of the conference to pass in,
    // and the callback runs only if there is a conference. The text in braces is the message for
    // the other case.
    return WithConf({"add_member fail, conf not exist"}, [&](ConfMemberManager& members) -> int {
        LOG(Info) << "in";
        // Adding nobody is a success, but only within a conference. Without one, the call fails
        // even with a count of 0.
        if (!attendees || count == 0) return SDKERR_SUCCESS;
        // The span only refers to the caller's array and owns nothing. AddMember gets a container
        // of its own, built from the two iterators.
        const std::span<const tagQvoAttendeeInfo> added(attendees, count);
        UtEventNotify::KeepRequest(added);
        return members.AddMember({added.begin(), added.end()});
    });
}

int ConfSDKInterfaceImpl::AddAttendeeByPwd(const tagQvoAddAttendeeWithPwdParam* param) {
    // Goes straight to the wrapper, without the test for a conference that the other requests of
    // this group make through WithConf.
    return CallOkoWrapper::AddAttendeeWithPwd(*param);
}

int ConfSDKInterfaceImpl::RemoveAttendee(uint32_t userId) {
    return WithConf({"add_member fail, conf not exist"}, [&](ConfMemberManager& members) -> int {
        // Tested inside the callback, so without a conference the caller learns of that and not of
        // the bad id.
        if (userId == 0) return SDKERR_INVALID_ARGUMENT;
        LOG(Info) << "remove_attendee in";
        return members.DelMember(userId);
    });
}

int ConfSDKInterfaceImpl::RemoveWaitingAttendee(uint32_t userId, uint32_t isRemoveAll) {
    // A userId of 0 is valid only together with isRemoveAll: (0, 1) removes all who wait, (7, 0)
    // removes one, and (0, 0) names nobody and is refused.
    if (userId == 0 && !isRemoveAll) {
        LOG(Error) << "userId is nullptr and isRemoveAll is false";
        return SDKERR_INVALID_ARGUMENT;
    }
    return WithConf(
        [&](ConfMemberManager& members) { return members.RemoveWaitingAttendee(userId, isRemoveAll); });
}

/// Only checks that there is a conference, because the server calls the participant by itself.
int ConfSDKInterfaceImpl::CallAttendee(const char*) {
    return WithConf([](IConference&) {
        LOG(Info) << "in";
        return SDKERR_SUCCESS;
    });
}

int ConfSDKInterfaceImpl::HangupAttendee(uint32_t userId) {
    return WithConf([&](ConfCtrlManager& control) { return control.HangupAttendee(userId); });
}

int ConfSDKInterfaceImpl::CallSecondaryDialing(const QVOSDK::tagSecondaryDialingInfo* info) {
    static constexpr const char* kTones[] = {"qvoconf_dial_0", "qvoconf_dial_1",    "qvoconf_dial_2",
                                             "qvoconf_dial_3", "qvoconf_dial_4",    "qvoconf_dial_5",
                                             "qvoconf_dial_6", "qvoconf_dial_7",    "qvoconf_dial_8",
                                             "qvoconf_dial_9", "qvoconf_dial_xing", "qvoconf_dial_jing"};

    // The tone is played on this device before the conference is looked up, so it sounds even if
    // the request then fails. keyCode 3 plays "qvoconf_dial_3" and 11 the last entry; from 12 on
    // no tone is played, but the code is still sent.
    if (info->keyCode < std::size(kTones))
        DeviceManager::GetInstance().StartRing(kTones[info->keyCode], 1, false, 0);
    return WithConf([&](ConfInfoRecord& detail) -> int {
        // Kept in a variable because it is tested first and then passed as a C string, which has
        // to stay valid during the library call.
        const std::string pid = PidOf(info->userId);
        if (pid.empty()) {
            LOG(Error) << "userid not found : " << info->userId;
            return SDKERR_INVALID_ARGUMENT;
        }
        return oko_confctrl_call_secondary_dialing(detail.confHandle, pid.c_str(), info->keyCode);
    });
}

int ConfSDKInterfaceImpl::RollCallAttendee(uint32_t userId) {
    return WithConf([&](ConfInfoRecord& detail) -> int {
        // An unknown user is refused here, so the library is not asked to call out an empty id.
        const std::string pid = PidOf(userId);
        if (pid.empty()) {
            LOG(Error) << "pid not found, return";
            return SDKERR_INVALID_ARGUMENT;
        }
        LOG_VALUES(Info, userId);
        return oko_confctrl_roll_call_attendee(detail.confHandle, pid.c_str());
    });
}

// ---- Microphones and cameras ----

int ConfSDKInterfaceImpl::MuteAttendee(uint32_t userId, uint32_t isMute) {
    return WithConf([&](ConfCtrlManager& control, ConfInfoRecord& detail) -> int {
        // This path is for the microphones of others. The user's own one is switched through
        // MediaSetMicMute.
        if (userId == detail.m_selfInfo.userId) {
            LOG(Error) << "can not operate myself";
            return SDKERR_INVALID_ARGUMENT;
        }
        LOG_VALUES(Info, userId, isMute);
        UtEventNotify::StartUtEvent("ut_index_conf_mute_attendee");
        return control.MuteAttendee(userId, isMute);
    });
}

int ConfSDKInterfaceImpl::MuteAll(uint32_t isMute, uint32_t allowUnmute) {
    return WithConf([&](ConfCtrlManager& control, ConfInfoRecord& detail) {
        LOG(Info) << "in";
        // allowUnmute counts only when muting. With (0, 1), UnmuteConf runs and the second value
        // is dropped.
        const tagSDKERR result = isMute ? control.MuteConf(allowUnmute) : control.UnmuteConf();
        // A request that went out only starts an event here. One that failed is recorded at once
        // together with its result.
        if (result == SDKERR_SUCCESS) {
            UtEventNotify::StartUtEvent("ut_index_mute_conf");
        } else {
            UtEventNotify::AddUtEventMuteConf(UtMuteTarget::Conf, detail.confStatus.confId, isMute, result,
                                              "", false);
        }
        return result;
    });
}

int ConfSDKInterfaceImpl::SetAllowAttendeeUnmute(uint32_t isAllow) {
    return WithConf({"forbid_attendee_unmute fail, conf not exist"},
                    [&](ConfCtrlManager& control) { return control.EnableAttendeeUnmute(isAllow); });
}

int ConfSDKInterfaceImpl::SetAutoMute(QVOSDK::tagTerminalType type, uint32_t isMute) {
    return WithConfHandle([&](uint32_t confHandle) {
        // Types up to TERMINAL_TYPE_2 keep their number and higher ones are sent as 0. The unary
        // plus turns the enum into a plain integer, so that both branches have an arithmetic type.
        const uint32_t confCtrlTerminalType = type <= QVOSDK::TERMINAL_TYPE_2 ? +type : 0;
        LOG_VALUES(Info, type, confCtrlTerminalType);
        UtEventNotify::AddUtEventSetAutoMute(type, isMute != 0);
        // The library call is an argument of Note, so the request has been made by the time Note
        // runs. The template argument names the event that brings the result, and it has to match
        // the request.
        return ConfRequests::Note<CONFCTRL_E_EVT_SET_AUTOMUTE_RESULT>(
            oko_confctrl_set_auto_mute(confHandle, confCtrlTerminalType, isMute));
    });
}

int ConfSDKInterfaceImpl::AllowAttendeeOpenCamera(uint32_t isAllow) {
    return WithConf([&](ConfCtrlManager& control, ConfInfoRecord& detail) {
        control.SetAllowAttendeeOpenCamera(isAllow);
        return ConfRequests::Note<CONFCTRL_E_EVT_ALLOW_ATTENDEE_OPEN_CAMERA_RESULT>(
            oko_confctrl_allow_attendee_open_camera(detail.confHandle, isAllow));
    });
}

int ConfSDKInterfaceImpl::InviteOpenCamera(int32_t userId, uint32_t isOpen) {
    return WithConf([&](ConfInfoRecord& detail) {
        // The id returned by PidOf is a temporary that lasts until the end of this whole
        // expression, which covers the library call. Storing only its c_str() in a variable first
        // would leave a dangling pointer.
        return ConfRequests::Note<CONFCTRL_E_EVT_INVITE_OPEN_CAMERA_RESULT>(
            oko_confctrl_invite_open_camera(detail.confHandle, PidOf(userId).c_str(), isOpen));
    });
}

int ConfSDKInterfaceImpl::RefuseOpenCamera(int32_t userId) {
    return WithConf([&](ConfInfoRecord& detail) {
        return ConfRequests::Note<CONFCTRL_E_EVT_REFUSE_OPEN_CAMERA_RESULT>(
            oko_confctrl_refuse_open_camera(detail.confHandle, PidOf(userId).c_str()));
    });
}

/// A refusal counts like closing the microphone: no host opens it without asking, and the library does not
/// open it by itself.
int ConfSDKInterfaceImpl::RefuseOpenMic(int32_t userId) {
    // This and the next two steps run before the conference is looked up, so the refusal holds on
    // this device even if the request cannot be sent.
    GetDevices().m_devicesToReopen.ForgetMic();
    CurrentWishes().isMicOpenedByUser = false;
    // It may be open by now, because a host has stopped asking since the request.
    if (GetDevices().m_micDetail.IsToStayOpen()) MediaSetMicMute(1, QVO_MIC_OPERATOR_SELF);
    return WithConf([&](ConfInfoRecord& detail) {
        return ConfRequests::Note<CONFCTRL_E_EVT_REFUSE_OPEN_MIC_RESULT>(
            oko_confctrl_refuse_open_mic(detail.confHandle, PidOf(userId).c_str()));
    });
}

int ConfSDKInterfaceImpl::SetTelCallStatus(QVOSDK::tagTelCallStatusType status) {
    IConfFactory& factory = *GetConfFactory();
    const uint32_t confHandle = factory.GetConfHandle();
    if (confHandle) {
        // The library is told only yes or no: TEL_CALL_ACTIVE is reported as true, any other
        // status as false.
        oko_confctrl_report_telcall_state(confHandle, status == QVOSDK::TEL_CALL_ACTIVE);
    } else {
        LOG(Error) << "confHandle is null";
    }
    // The microphone is also muted during a rejoin, and on the way to a breakout conference. Otherwise the
    // participants would hear the phone call. In a first join, ConfJoin mutes it, unless the user has
    // switched it since the request.
    const bool isMicSwitchedForJoin =
        CallConfController::AreDeviceChangesDeferred() && GetDevices().m_micDetail.isSwitched;
    // Stored whether or not there is a conference, and before HandleMicMuteSelf runs, so that code
    // which reads the setting finds the new status.
    GetSettings().telCallStatus = status;
    GetDevices().isMicOpenedOnThePhone = false;
    // One of these four conditions is enough to switch the microphone. With none of them, as when
    // no conference is open or expected, only the status is kept.
    if (CurrentConf() || confHandle || CallConfController::IsConfExpected() || isMicSwitchedForJoin)
        factory.HandleMicMuteSelf(status);
    // A missing conference is no error here, since the status has been stored in any case.
    return SDKERR_SUCCESS;
}

// ---- Names and hands ----

int ConfSDKInterfaceImpl::AttendeeChangeName(const char* newName, tagQvoRenameType renameType) {
    // The library's record sets the limit, less one byte for the terminating zero: an array of 64
    // bytes would allow 63. strlen counts bytes, so a name with characters of several bytes
    // reaches the limit with fewer characters.
    constexpr size_t kLongestName = sizeof tagCONFCTRL_S_RENAME_SITE_PARAM::newName - 1;
    // A name that is too long is refused and not cut short. These tests come before any wish is
    // changed, so a bad request leaves the earlier name and its pending answer as they were.
    if (!*newName || strlen(newName) > kLongestName || !IsKnown(renameType)) return SDKERR_INVALID_ARGUMENT;
    // The user has now asked for a name, so the next answer belongs to the user and not to a
    // rename that the library made by itself.
    CurrentWishes().isNameAnswerForLibrary = false;
    CurrentWishes().isNameAsked = true;
    const bool isWaiting = CallbackToQvosdkHelper::GetJoinStatus() == QVOSDK::JOIN_STATUS_WAITING_ROOM;
    // While the user waits to be let in, a rename for the conference is turned into one for the
    // waiting room. The branches below go by the changed type, so this has to come first.
    if (renameType == QVO_RENAME_IN_CONF && isWaiting) renameType = QVO_RENAME_IN_WAITING_ROOM;
    const bool isDuringRejoin = CurrentRejoin().IsBetweenConnections();
    // Three routes follow. During a rejoin, or outside a conference, the name is only stored;
    // within a conference it goes through ConfCtrlManager; in the waiting room the request is
    // built by hand. A rejoin takes the first route for either type, because there is no
    // connection to send on.
    if (isDuringRejoin || (renameType == QVO_RENAME_IN_CONF && !CurrentConf())) {
        LOG(Info) << "conf not exist.";  // the name is for the next conference
        tagQvoNameInfo name{};
        CopyText(name.confName, newName);
        ModuleInitializer::GetInstance().SetSelfConfName(&name);
        // Outside a conference and a rejoin no answer is owed later, so the name is stored and
        // nothing more is noted.
        if (isDuringRejoin || GetConfFactory()->IsInConf()) {
            // Of two renames during one rejoin, the first finds isNameResultDue false and sets it.
            // The second finds it true, so the UI gets the answer to the first now and one answer
            // stays due, for the newer name.
            CurrentWishes().name = newName;
            // This name replaces an earlier one whose answer is still due. The earlier request is answered
            // here.
            if (std::exchange(CurrentWishes().isNameResultDue, true))
                MsgCenter::NotifyUI(UIMSG_NOTIFY_RENAME_SITE_RESULT);
        }
        return SDKERR_SUCCESS;
    }
    if (renameType == QVO_RENAME_IN_CONF) {
        const int result =
            WithConf([&](ConfCtrlManager& control) { return control.AttendeeRename(newName, renameType); });
        // The wish changes only if the request was accepted, so a refused name does not replace
        // the one in use.
        if (result == SDKERR_SUCCESS) CurrentWishes().name = newName;
        return result;
    }
    // A user who waits has no conference object yet, so this route needs only the handle and takes
    // the participant id from the factory.
    const int result = WithConfHandle([&](uint32_t confHandle) {
        tagCONFCTRL_S_RENAME_SITE_PARAM param{};
        param.confHandle = confHandle;
        CopyText(param.participantId, GetConfFactory()->GetSelfPid());
        CopyText(param.newName, newName);
        param.renameType = renameType;
        return ConfRequests::Note<CONFCTRL_E_EVT_RENAME_SITE_RESULT>(oko_confctrl_rename_site(param));
    });
    // As above, a request that failed leaves the earlier wish in place.
    if (result == SDKERR_SUCCESS) CurrentWishes().name = newName;
    return result;
}

int ConfSDKInterfaceImpl::ChairManRename(uint32_t userId, const char* newName, tagQvoRenameType renameType) {
    // A state of 3 or more counts as having left: a member in state 2 can be renamed, one in state
    // 3 is refused.
    constexpr int32_t kHasLeft = 3;
    if (!IsKnown(renameType)) return SDKERR_INVALID_ARGUMENT;

    return WithConf([&](ConfCtrlManager& control) -> int {
        tagQvoMemberInfo member{};
        // The lookup stands to the left of the state test because it fills member. A user who is
        // not found is refused before state is read.
        if (renameType == QVO_RENAME_IN_CONF &&
            (!GetMemberOrAudienceInfo(userId, &member) || member.state >= kHasLeft)) {
            LOG(Error) << "fail, user leave conf";
            return SDKERR_INVALID_ARGUMENT;
        }
        tagQvoWaitingInfo waiting{};
        // Only the existence of the entry matters here; what is written to waiting is not used
        // afterwards.
        if (renameType == QVO_RENAME_IN_WAITING_ROOM && !GetWaitingMemberInfo(userId, &waiting)) {
            LOG(Error) << "fail, user not in waiting room";
            return SDKERR_INVALID_ARGUMENT;
        }
        LOG(Info) << "in";
        return control.ChairManRename(userId, newName, renameType);
    });
}

int ConfSDKInterfaceImpl::AllowAttendeeRename(uint32_t isAllow) {
    return WithConf([&](ConfCtrlManager& control) { return control.AllowAttendeeRename(isAllow); });
}

/// Raises or lowers the user's hand. During a rejoin or a move, the wish is kept for the conference that
/// follows.
static int RaiseOrLowerUserHand(uint32_t isHanding) {
    IConfFactory& factory = *GetConfFactory();
    const bool isInside = factory.GetConfObject() != nullptr;  // false while the user waits to be let in
    const RejoinState& rejoinState = CurrentRejoin();
    const bool isDuringRejoin = rejoinState.IsBetweenConnections();
    const bool isRejoiningLiveStream = rejoinState.GetReconnectInfo().rejoinParam->isLiveWebinarAudience != 0;
    // Someone who rejoins as audience of a live stream is excluded here, so that the request falls
    // through to the two branches below and is not merely kept.
    if (isDuringRejoin && !isRejoiningLiveStream) {
        // There is no connection to send on, so the wish is stored and the UI gets its success at
        // once. Lowering the hand stores false, which also cancels an earlier wish to raise it.
        CurrentWishes().hand.RestoreLater(isHanding != 0);
        MsgCenter::NotifyUI(UIMSG_NOTIFY_HANDS_UP_OR_DOWN_RESULT, SDKERR_SUCCESS, isHanding);
    } else if (isInside && factory.GetConfObject()->IsRejoiningToRaiseHand()) {
        // The user is leaving the live stream, where the request would be refused. After the join of the
        // conference, the hand is raised if the user still wants it.
        MsgCenter::NotifyUI(UIMSG_NOTIFY_HANDS_UP_OR_DOWN_RESULT, SDKERR_SUCCESS, isHanding);
    } else {
        const int result = WithConfHandle([&](uint32_t confHandle) {
            return oko_confctrl_handup(confHandle, isHanding != 0, factory.GetSelfPid().c_str());
        });
        // Leaves before the wishes change, so a request that could not be sent does not alter what
        // is restored later.
        if (result != SDKERR_SUCCESS) return result;
    }
    // Cleared first and set again only inside a conference or during a rejoin. Raising the hand in
    // the waiting room thus leaves wanted empty, while in a conference it becomes true and
    // lowering makes it false.
    CurrentWishes().hand.wanted.reset();  // in the waiting room, the hand counts only there
    if (isInside || isDuringRejoin) CurrentWishes().hand.wanted = isHanding != 0;
    // A lowered hand must not come up again after a later join, so a restore that is still pending
    // is cancelled.
    if (!isHanding) CurrentWishes().hand.RestoreLater(false);
    return SDKERR_SUCCESS;
}

int ConfSDKInterfaceImpl::AttendeeHandsup(uint32_t userId, uint32_t isHanding) {
    CurrentWishes().hand.isAnswerForLibrary = false;  // the next answer belongs to this request
    // After a break, the servers have given the user another id, which perhaps no list has named yet.
    const bool isHandOfUser = userId == 0 || userId == CallbackToQvosdkHelper::GetSelfUserId();
    IConfFactory& factory = *GetConfFactory();
    int result = SDKERR_SUCCESS;
    // Audience of such a webinar has to rejoin before a hand can be raised, so only raising takes
    // this branch. Lowering goes on to the branches below.
    if (factory.GetConfObject() && factory.Get3LWebinar() && isHanding) {
        result = ConfReconnector::ObstacleToRejoin();  // otherwise the user would lose the stream as well
        if (result == SDKERR_SUCCESS) {
            CurrentWishes().hand.wanted = true;  // ends if the next call or the servers refuse it
            factory.Handle3LWebinarAudienceHandsUp();
        }
    } else if (isHandOfUser) {
        result = RaiseOrLowerUserHand(isHanding);
    } else {
        // Reached only for the hand of another participant. In spite of its name,
        // AttendeeHandsupSelf is the call that raises that hand, and AttendeeHandsup runs if
        // isHanding is 0.
        result = WithConf([&](ConfCtrlManager& control) {
            LOG_VALUES(Info, userId, isHanding);
            return isHanding ? control.AttendeeHandsupSelf(userId) : control.AttendeeHandsup(userId);
        });
    }
    // Without a conference there is nothing to record. Other results are recorded, failures
    // included, with the conference id from the telemetry state, because a wish kept during a
    // rejoin has no open conference to ask.
    if (result != SDKERR_CONF_NOT_EXIST) {
        UtEventNotify::AddUtEventHandUpDown(UtEventNotify::State().confId, userId, isHanding, result);
    }
    return result;
}
