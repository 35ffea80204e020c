// Breakout conferences, the waiting room and the audience.

#include "confctrl/ConfCtrlManager.h"
#include "conffactory/JoinOutcome.h"
#include "oko_confctrl/request_records.h"
#include "people/BreakoutConfs.h"
#include "people/ConfInfoRecord.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sdkimpl/WithConf.h"
#include "telemetry/UtEventNotify.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Config.h"
#include "util/Copy.h"

namespace {

// The breakout id that stands for the main conference. JoinBreakoutConfById recognises a call back
// by it, and ReturnMainconf sets it itself.
constexpr char kMainConf[] = "0";

// The answer of those requests that report a missing conference as a missing breakout conference.
// Methods that do not pass it get the default result of WithConf.
constexpr NoConf kNoBreakout{.result = SDKERR_BREAKOUT_CONF_NOT_EXIST};

/// Asks the servers to let the user leave the present conference. The factory keeps the parameters of the
/// other one, and joins it when the servers have answered. They also accept a breakout conference that no
/// list has named yet.
int RequestMove(IConference& conf, const BreakoutJoinParam& join) {
    // The result is the same as for a user who is there already, so only the log tells the two
    // cases apart.
    if (JoinOutcome::GetInstance().IsOutcomeDue()) {
        LOG(Error) << "the user is still joining a conference";
        return SDKERR_CONF_EXIST;
    }
    const ConfInfoRecord& detail = conf.GetConfDetail();
    // Without breakout conferences, the id of the main conference is not known.
    const bool isMainWanted = join.breakoutId == kMainConf && join.confId.empty();
    // There are two ways to be there already: the ids match, or the main conference is wanted
    // without a known id and the user is not in a breakout conference. With breakout id "0" and an
    // empty confId, a user in the main conference stops here, while one in a breakout conference
    // goes on.
    if (join.confId == detail.confStatus.confId || (isMainWanted && !detail.IsBreakoutSubConf())) {
        LOG(Info) << "the user is there already";
        return SDKERR_CONF_EXIST;
    }
    // The braces set the whole structure to zero, so fields that are not filled below go out as
    // zero.
    tagCONFCTRL_S_PRE_LEAVE_CONF_PARAM param{};
    CopyText(param.preLeaveConfId, join.confId);
    CopyText(param.breakoutId, join.breakoutId);
    CopyText(param.participantId, GetConfFactory()->GetSelfPid());
    ConfCtrlManager* control = conf.GetConfCtrlMgr();
    // A conference can exist without a control manager. Then nothing is sent, and the request
    // fails like one without a conference.
    const tagSDKERR result = control ? control->PreLeaveConf(param) : tagSDKERR{SDKERR_CONF_NOT_EXIST};
    // The parameters are handed over only when the request to leave has succeeded. Otherwise the
    // factory would hold a conference to join although the present one is not being left.
    if (result == SDKERR_SUCCESS) GetConfFactory()->SetBreakoutJoinParam(&join);
    // Success means that leaving has been requested, not that the other conference has been
    // joined.
    return result;
}

}  // namespace

// ---- Moving to a breakout conference and back ----

int ConfSDKInterfaceImpl::JoinBreakoutConfById(const QVOSDK::tagJoinBreakoutConfByIdParam* param) {
    // The parameter type of the lambda selects what WithConf hands in: the conference itself here,
    // its control manager in most methods below.
    return WithConf(kNoBreakout, [&](IConference& conf) {
        // In saving mode the camera stays off in the new conference, whatever the caller asks for.
        // The conference id and password start empty and are filled from the list below.
        BreakoutJoinParam join{
            param->breakoutId, IsSavingMode() ? 0 : param->isCamOn, param->isMicOn, param->isSpkOn, {}, {},
            kJoinBreakout};
        if (join.breakoutId == kMainConf) join.joinType = kReturnToMain;  // a host has called the user back
        const auto subConfs = CallbackToQvosdkHelper::GetSubConfListInBreakoutConf();
        for (const QVOSDK::tagBreakoutSubConfInfo& subConf : *subConfs) {
            // The loop does not stop at a match, so if several entries had the same breakout id,
            // the last would count.
            if (join.breakoutId != subConf.breakoutId) continue;
            join.confId = subConf.breakoutConfId;
            join.confPwd = SecretText(subConf.breakoutConfPwd);
        }
        // This is logged but does not end the request, because a breakout conference may be wanted
        // before any list has named it. RequestMove then sends the breakout id with an empty
        // conference id.
        if (join.confId.empty() || join.confPwd.empty()) {
            LOG(Error) << "failed to find breakoutConfID or breakoutConfPWD, breakout id:" << join.breakoutId;
        }
        // Reported before the move is requested, so refused moves are reported too. The camera
        // value is the one the caller asked for, even if saving mode has turned it off in join.
        UtEventNotify::AddUtEventJoinBreakoutConfById(join.breakoutId, param->isCamOn != 0,
                                                      param->isMicOn != 0, param->isSpkOn != 0);
        return RequestMove(conf, join);
    });
}

// Needs no search in the list: the breakout id is fixed and BreakoutConfs supplies the conference
// id. If that id is empty, RequestMove decides by the breakout id. No password is set.
int ConfSDKInterfaceImpl::ReturnMainconf(const QVOSDK::tagReturnConfParam* param) {
    return WithConf(kNoBreakout, [&](IConference& conf) {
        const BreakoutJoinParam join{
            kMainConf, param->isCamOn, param->isMicOn, param->isSpkOn, BreakoutConfs::GetMainConfId(),
            {},        kReturnToMain};
        UtEventNotify::AddUtEventReturnMainConf(join.confId, param->isCamOn != 0, param->isMicOn != 0,
                                                param->isSpkOn != 0);
        return RequestMove(conf, join);
    });
}

// ---- Arranging breakout conferences ----

int ConfSDKInterfaceImpl::CreateBreakoutConf(const QVOSDK::tagCreateBreakoutConfParam* param) {
    // Checked before WithConf, so a missing parameter is reported as such even when there is no
    // conference.
    if (!param) {
        LOG(Error) << "param enterConfParam is null";
        return SDKERR_MISSING_PARAMETERS;
    }
    return WithConf(kNoBreakout, [&](ConfCtrlManager& control) { return control.CreateBreakoutConf(param); });
}

int ConfSDKInterfaceImpl::SetBreakoutConfBasicSetting(const QVOSDK::tagBreakoutConfBasicSetting* setting) {
    if (!setting) {
        LOG(Error) << "param enterConfParam is null";
        return SDKERR_BREAKOUT_CONF_NOT_EXIST;
    }
    return WithConf([&](ConfCtrlManager& control) { return control.SetBreakoutConfBasicSetting(setting); });
}

int ConfSDKInterfaceImpl::ControlBreakoutConf(QVOSDK::ControlBreakoutType type) {
    return WithConf([&](ConfCtrlManager& control) { return control.ControlBreakoutConf(type); });
}

// The pointer is handed on as it comes, as it is by the methods below that modify, delete and
// move. The result is that of the control manager.
int ConfSDKInterfaceImpl::AddBreakoutSubConf(const QVOSDK::tagAddBreakoutSubConfParam* param) {
    return WithConf([&](ConfCtrlManager& control) { return control.AddBreakoutSubConf(param); });
}

int ConfSDKInterfaceImpl::ModifyBreakoutSubConf(const QVOSDK::tagModifyBreakoutSubConfParam* param) {
    return WithConf([&](ConfCtrlManager& control) { return control.ModifyBreakoutSubConf(param); });
}

int ConfSDKInterfaceImpl::DeleteBreakoutSubConf(const QVOSDK::tagDeleteBreakoutSubConfParam* param) {
    return WithConf([&](ConfCtrlManager& control) { return control.DeleteBreakoutSubConf(param); });
}

int ConfSDKInterfaceImpl::MoveAttendeeBeforeBreakoutConf(
    const QVOSDK::tagMoveBeforeBreakoutConfAttendeeList* list) {
    return WithConf([&](ConfCtrlManager& control) { return control.MoveAttendeeBeforeBreakoutConf(list); });
}

int ConfSDKInterfaceImpl::MoveAttendeeInBreakoutConf(const QVOSDK::tagMoveBreakoutConfAttendeeInfo* info) {
    return WithConf(kNoBreakout,
                    [&](ConfCtrlManager& control) { return control.MoveAttendeeInBreakoutConf(info); });
}

int ConfSDKInterfaceImpl::AskHelp(const QVOSDK::tagAskHelpParam* param) {
    return WithConf(kNoBreakout, [&](ConfCtrlManager& control) { return control.AskHelp(param); });
}

int ConfSDKInterfaceImpl::AnswerHelp(const QVOSDK::tagAnswerHelpParam* param) {
    return WithConf(kNoBreakout, [&](ConfCtrlManager& control) { return control.AnswerHelp(param); });
}

// ---- The waiting room ----

int ConfSDKInterfaceImpl::OpenWaitingRoom(uint32_t isOpen) {
    return WithConf([&](ConfCtrlManager& control) { return control.OpenWaitingRoom(isOpen); });
}

int ConfSDKInterfaceImpl::AllowWaitingAttendeeEnter(uint32_t userId, uint32_t isAllowAll,
                                                    uint32_t isCurrentMeetingAllow) {
    // User id 0 names nobody, so it is accepted only together with isAllowAll. Both checks come
    // before WithConf and so apply without a conference too. For example, the values 0, 0, 0 and
    // 0, 1, 1 are refused, while 0, 1, 0 and 7, 0, 1 are passed on.
    if (userId == 0 && !isAllowAll) {
        LOG(Error) << "userId is nullptr and isAllowAll is false";
        return SDKERR_INVALID_ARGUMENT;
    }
    if (userId == 0 && isCurrentMeetingAllow == 1) {
        LOG(Error) << "userId is nullptr and isCurrentMeetingAllow is true";
        return SDKERR_INVALID_ARGUMENT;
    }
    return WithConf([&](ConfCtrlManager& control) {
        return control.AllowWaitingAttendeeEnter(userId, isAllowAll, isCurrentMeetingAllow);
    });
}

int ConfSDKInterfaceImpl::MoveToWaitingRoom(uint32_t userId) {
    // There is no way to move everybody at once here, so an id of 0 is refused outright.
    if (userId == 0) {
        LOG(Error) << "userId is nullptr";
        return SDKERR_INVALID_ARGUMENT;
    }
    return WithConf([&](ConfCtrlManager& control) { return control.MoveToWaitingRoom(userId); });
}

// ---- The audience of a webinar ----

int ConfSDKInterfaceImpl::AllowAudienceJoin(uint32_t isAllow) {
    LOG(Info) << "start, isAlllow:" << isAllow;
    return WithConf([&](ConfCtrlManager& control) {
        // Started inside the lambda, so that no event is opened when there is no conference, and
        // before the request, so that the event covers it. The two audience methods below do the
        // same.
        UtEventNotify::StartUtEvent("ut_index_allow_audience_join");
        return control.AllowAudienceJoin(isAllow);
    });
}

int ConfSDKInterfaceImpl::AllowAudienceSpeak(uint32_t userId, uint32_t isAllow) {
    LOG(Info) << "start, userId: " << userId << "isAlllow: " << isAllow;
    return WithConf([&](ConfCtrlManager& control) {
        UtEventNotify::StartUtEvent("ut_index_allow_audience_speak");
        return control.AllowAudienceSpeak(userId, isAllow);
    });
}

int ConfSDKInterfaceImpl::SetAudienceVideoLayout(tagQvoAudienceLayoutType viewMode) {
    LOG(Info) << "start, viewMode:" << viewMode;
    return WithConf([&](ConfCtrlManager& control) {
        UtEventNotify::StartUtEvent("ut_index_set_audience_video_layout");
        return control.SetAudienceVideoLayout(viewMode);
    });
}
