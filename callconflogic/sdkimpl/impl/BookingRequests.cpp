// Creating, booking, changing and looking up conferences.

#include "confctrl/ConfCtrlManager.h"
#include "conffactory/CallOkoWrapper.h"
#include "conffactory/ConfFactory.h"
#include "conffactory/ConfReconnector.h"
#include "conffactory/Join.h"
#include "conffactory/JoinOutcome.h"
#include "devicemgr/DeviceManager.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_conf_sdk/sharing.h"
#include "people/CurrentConf.h"
#include "people/CurrentStay.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sdkimpl/WithConf.h"
#include "sharing/AuxDataConfMang.h"
#include "telemetry/JoinTiming.h"
#include "util/Config.h"
#include "util/LogValues.h"

namespace {

/// The settings that are logged for bookings and modifications.
std::string CommonSettings(const auto& info) {
    // The parameter is a template so that both the booking and the modification structure fit;
    // each must have an exConfigInfo of this type and a concurrentParticipants that std::to_string
    // accepts. The text starts with a comma because BookConf and ModifyConf append it to settings
    // they have already written to the same log line.
    const tagQvoConfExConfigInfo& settings = info.exConfigInfo;
    return ", allowGuestStartConf:" + std::to_string(settings.allowGuestStartConf) +
           ", joinBeforeHostTime:" + std::to_string(settings.joinBeforeHostTime) +
           ", forbidScreenShots:" + std::to_string(settings.forbidScreenShots) +
           ", supportMultiShare:" + std::to_string(settings.supportMultiShare) +
           ", concurrentParticipants: " + std::to_string(info.concurrentParticipants);
}

}  // namespace

// ---- Conferences that start now ----

int ConfSDKInterfaceImpl::CreateConf(const tagQvoCreateConfInfo* info) {
    // A nonzero code refuses the request and goes back to the caller unchanged. The check comes
    // first, so that a refused request neither starts the join timing nor overwrites the
    // participant count held for telemetry.
    if (const tagSDKERR refusal = GetConfFactory()->PrepareForOwnJoin()) return refusal;
    // The timing starts before the factory is called, so that the factory's own work on the
    // request is counted in it.
    jointiming::Start(UT_JOIN_CREATE);
    LOG(Info) << "CreateConf. concurrentParticipants: " << info->concurrentParticipants;
    UtEventNotify::SetConcPart(info->concurrentParticipants);
    return GetConfFactory()->CreateConf(info);
}

// Takes the same steps in the same order as CreateConf, but times the join under a kind of its own
// and uses the factory's P2P path.
int ConfSDKInterfaceImpl::CreateP2PConf(const tagQvoCreateConfInfo* info) {
    if (const tagSDKERR refusal = GetConfFactory()->PrepareForOwnJoin()) return refusal;
    jointiming::Start(UT_JOIN_CREATE_P2P);
    LOG(Info) << "CreateP2PConf. concurrentParticipants: " << info->concurrentParticipants;
    UtEventNotify::SetConcPart(info->concurrentParticipants);
    return GetConfFactory()->CreateP2PConf(info);
}

// ---- Conferences for later ----

int ConfSDKInterfaceImpl::BookConf(const tagQvoBookConfInfo* info) {
    const tagQvoConfExConfigInfo& settings = info->exConfigInfo;
    LOG(Info) << "isSendNotify:" << settings.isSendNotify << ", isSendSms:" << settings.isSendSms
              << ", isSendCalendarNotify:" << settings.isSendCalendarNotify
              << ", isOpenWaitingRoom:" << settings.isOpenWaitingRoom << CommonSettings(*info);
    // Telemetry gets the request and the participant count before the factory gets the booking, so
    // both are in place however soon an answer comes.
    UtEventNotify::KeepRequest(*info);
    UtEventNotify::SetConcPart(info->concurrentParticipants);
    return GetConfFactory()->BookConf(info);
}

// Unlike BookConf, this sets no participant count for telemetry, so a count set by an earlier
// request is left as it is.
int ConfSDKInterfaceImpl::BookCtdConf(const tagQvoBookConfInfo* info) {
    LOG(Info) << "isSendNotify:" << info->exConfigInfo.isSendNotify
              << ", isSendSms:" << info->exConfigInfo.isSendSms;
    UtEventNotify::KeepRequest(*info);
    return GetConfFactory()->BookCtdConf(info);
}

// The participant count lies one level deeper than in BookConf, inside bookBaseInfo. Only this
// count goes to telemetry; the request itself is not handed to KeepRequest.
int ConfSDKInterfaceImpl::BookCycleConf(const tagQvoBookCycleConfParam* param) {
    const uint32_t concurrentParticipants = param->bookBaseInfo.concurrentParticipants;
    LOG(Info) << "concurrentParticipants: " << concurrentParticipants;
    UtEventNotify::SetConcPart(concurrentParticipants);
    return GetConfFactory()->BookCycleConf(param);
}

// Follows BookConf step by step. The one extra value in the log, isUseServerAutoInvite, belongs to
// the request itself and not to its exConfigInfo.
int ConfSDKInterfaceImpl::ModifyConf(const tagQvoModifyConfInfo* info) {
    const tagQvoConfExConfigInfo& settings = info->exConfigInfo;
    LOG(Info) << "isSendCalendarNotify:" << settings.isSendCalendarNotify
              << ", isSendNotify:" << settings.isSendNotify << ", isSendSms:" << settings.isSendSms
              << ", isOpenWaitingRoom:" << settings.isOpenWaitingRoom
              << ", isUseServerAutoInvite:" << info->isUseServerAutoInvite << CommonSettings(*info);
    UtEventNotify::KeepRequest(*info);
    UtEventNotify::SetConcPart(info->concurrentParticipants);
    return GetConfFactory()->ModifyConf(info);
}

// Mirrors BookCycleConf, with the participant count taken from modifyBaseInfo.
int ConfSDKInterfaceImpl::ModifyCycleConf(const tagQvoModifyCycleConfParam* param) {
    const uint32_t concurrentParticipants = param->modifyBaseInfo.concurrentParticipants;
    LOG(Info) << "concurrentParticipants: " << concurrentParticipants;
    UtEventNotify::SetConcPart(concurrentParticipants);
    return GetConfFactory()->ModifyCycleConf(param);
}

int ConfSDKInterfaceImpl::ModifySubCycleConf(const QVOSDK::tagModifySubCycleConfParam* param) {
    return GetConfFactory()->ModifySubCycleConf(param);
}

// Cancelling goes to the factory's bookings subject, not to the factory itself, as do the two VMR
// requests below. Its result has a type of its own, which is why it is cast to the int of this
// interface.
int ConfSDKInterfaceImpl::CancelConf(const char* confId, uint32_t flag) {
    LOG(Info) << "in";
    return static_cast<int>(GetConfFactory()->Subjects().bookings.CancelConf(confId, flag));
}

int ConfSDKInterfaceImpl::CancelCycleConf(const QVOSDK::tagCancelCycleConfParam* param) {
    return GetConfFactory()->CancelCycleConf(param);
}

int ConfSDKInterfaceImpl::CancelSubCycleConf(const QVOSDK::tagCancelSubCycleConfParam* param) {
    return GetConfFactory()->CancelSubCycleConf(param);
}

int ConfSDKInterfaceImpl::ChangeVmrInfo(const tagQvoChangeVmrInfo* vmrInfo) {
    // Only the address is logged, not the contents. The cast to a void pointer makes the log print
    // it as an address. The structure is passed on by reference, so vmrInfo must not be null.
    LOG(Info) << "vmrInfo: " << static_cast<const void*>(vmrInfo);
    return static_cast<int>(GetConfFactory()->Subjects().bookings.ChangeVmrInfo(*vmrInfo));
}

int ConfSDKInterfaceImpl::GetVmrList() {
    return static_cast<int>(GetConfFactory()->Subjects().bookings.GetVmrList());
}

// ---- Looking them up ----

int ConfSDKInterfaceImpl::GetConfInfo(const tagQvoGetConfInfoParam* param) {
    LOG(Info) << "in";
    return GetConfFactory()->GetConfInfo(param);
}

// The range is passed on as it comes: nothing here checks that beginTime lies before endTime. The
// same holds for the local history below.
int ConfSDKInterfaceImpl::QueryHistoryConflist(uint64_t beginTime, uint64_t endTime) {
    LOG(Info) << " beginTime: " << beginTime << " endTime:" << endTime;
    return GetConfFactory()->QueryHistoryConflist(beginTime, endTime);
}

int ConfSDKInterfaceImpl::QueryLocalHistoryConflist(uint64_t beginTime, uint64_t endTime) {
    LOG(Info) << "beginTime: " << beginTime << " endTime:" << endTime;
    return GetConfFactory()->QueryLocalHistoryConflist(beginTime, endTime);
}

int ConfSDKInterfaceImpl::QueryHistoryConfAttendee(const char* confUuid) {
    LOG(Info) << "confUuid: " << confUuid;
    return GetConfFactory()->QueryHistoryConfAttendee(confUuid);
}

int ConfSDKInterfaceImpl::QueryHistoryConfRecordFile(const char* confUuid) {
    LOG(Info) << "confUuid: " << confUuid;
    return GetConfFactory()->QueryHistoryConfRecordFile(confUuid);
}

// Only confId and localRecordFile are taken from the parameter; its other fields have no effect
// here.
int ConfSDKInterfaceImpl::UpdateHistoryConfInfo(const tagQvoHistoryConfInfoParam* param) {
    return GetConfFactory()->UpdateLocalConfRecordFile(param->confId, param->localRecordFile);
}

// ---- Rejoining a conference after a crash ----

int ConfSDKInterfaceImpl::CheckAbnormalLeaveMeetingInfo(const QVOSDK::tagQvoCheckInfo* checkInfo) {
    // What the check finds does not show in the return value: the caller gets SDKERR_SUCCESS in
    // every case.
    GetConfFactory()->CheckStartRejoinAbnormityLeavedConf(checkInfo);
    return SDKERR_SUCCESS;
}

int ConfSDKInterfaceImpl::QueryAbnormalLeaveMeetingInfo(const char* thirdUserId,
                                                        QVOSDK::tagQvoQueryAbnormalLeaveConfInfo* info) {
    return GetConfFactory()->QueryAbnormalLeaveMeetingInfo(thirdUserId, info);
}

// ---- The running conference ----

void ConfSDKInterfaceImpl::ClearConfInfo() {
    LOG(Info) << "in";
    // These calls empty the ids held for telemetry and by the NMX adaptor. They do not leave a
    // conference or touch its own record.
    UtEventNotify::SetConfId("");
    NMXAdaptor::SetMainRoomId("");
    UtEventNotify::SetConfInfoParam("", "");
}

int ConfSDKInterfaceImpl::SetConfRunningMode(QVOSDK::tagConfRunningMode mode) {
    // Read before the next line overwrites it. The old mode is needed twice: to see whether
    // anything changes, and to remember the mode a join was answered under.
    const auto previousMode = static_cast<uint32_t>(Cfg(CFG_CONF_RUNNING_MODE));
    // Stored before anything else happens, so that whatever is called below and reads this setting
    // finds the new mode.
    OkoSetGlobalInt32Cfg(CFG_CONF_RUNNING_MODE, static_cast<int32_t>(mode));
    // During a join, while the user waits to be let in, or while a call rings, there is no conference yet
    // that could be rejoined.
    const bool isInConf = CurrentConf() != nullptr;
    LOG(Info) << "mode: " << mode << " ,IsInConf: " << isInConf;
    // Setting the same mode again ends here, before cameras, devices or a rejoin are touched.
    if (mode == previousMode) return SDKERR_SUCCESS;
    // It matters only in saving mode whether a window is folded.
    CurrentWishes().shareParams.erase(AS_PARAM_RENDER_FRAME_MODE);
    // In saving mode, the rejoin closes the camera. It is also closed if the user is rejoining already or
    // moving to a breakout conference, or if the rejoin has to wait.
    const bool isRejoiningOrMoving = CurrentRejoin().IsBetweenConnections() ||
                                     (isInConf && (GetConfFactory()->IsJoinUnanswered() ||
                                                   ConfReconnector::GetInst().MustWait(REJOIN_RUNNING_MODE)));
    // The camera is closed here only on the way into saving mode. Going back to another mode does
    // not open it at this point.
    if (isRejoiningOrMoving && mode == QVOSDK::CONF_RUNNING_SAVING) {
        DeviceManager& devices = DeviceManager::GetInstance();
        devices.m_camDetail.isSwitched = true;
        devices.OpenCamera(kDeviceClosed, true);
    }
    // Without a conference there is nothing to re-encode, rejoin or tell the others. The mode is
    // stored already, and only the effects are resumed, if the new mode is not the saving one.
    if (!isInConf) {
        if (!IsSavingMode()) DeviceManager::GetInstance().ResumeEffects();
        return SDKERR_SUCCESS;
    }

    NMXAdaptor::RtcSetVideoEncParam();
    DeviceManager::GetInstance().ReapplyUserDeviceConfig();
    ConfFactory& factory = *GetConfFactory();
    // While the outcome of a join is due, no rejoin is asked for. The mode is noted on the join
    // instead, which relies on GetJoin() giving a join in this state.
    if (JoinOutcome::GetInstance().IsOutcomeDue()) {
        std::optional<int32_t>& modeAtAnswer = factory.GetJoin()->runningModeAtAnswer;
        // An unanswered join has no mode to compare with yet, so the note is cleared. Once it is
        // answered, the first change stores the old mode and later ones leave it: going from A to
        // B and then to C keeps A.
        if (factory.IsJoinUnanswered()) {
            modeAtAnswer.reset();
        } else if (!modeAtAnswer) {
            modeAtAnswer = static_cast<int32_t>(previousMode);
        }
    } else {
        ConfReconnector::GetInst().RejoinWhenPossible(REJOIN_RUNNING_MODE);
    }
    // Reached only with a conference, whether a rejoin was requested or the join's outcome is
    // still due.
    AuxDataConfMang::GetInstance()->SetConfRunningMode(mode);
    return SDKERR_SUCCESS;
}

int ConfSDKInterfaceImpl::SubscribeConfNotifys(int32_t subscribeCollection, uint32_t isOpen) {
    // Without a conference the lambda does not run and the given code is returned. The cast keeps
    // the bits of the collection, so -1 arrives as 4294967295.
    return WithConf(NoConf{.result = SDKERR_BREAKOUT_CONF_NOT_EXIST}, [&](ConfCtrlManager& control) {
        return control.SubscribeConfNotifys(static_cast<uint32_t>(subscribeCollection), isOpen);
    });
}
