// Rejoining a conference after a crash: what is stored while it runs, and how that is used afterwards.

#include <charconv>

#include "confctrl/IConference.h"
#include "conffactory/AnonymousJoinConf.h"
#include "conffactory/ConfFactory.h"
#include "conffactory/CrashRecord.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_confctrl/operations.h"
#include "oko_os_adapter/vesk.h"
#include "people/ConfInfoRecord.h"
#include "qvo/sdk/join_records.h"
#include "telemetry/UtEventNotify.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Copy.h"
#include "util/Log.h"

namespace {

constexpr uint64_t kLongestAge = 240000;   // ms
constexpr uint32_t kSaveInterval = 15000;  // ms

/// How long ago the record was written, in milliseconds. If its time cannot be read, the result is much too
/// long.
uint64_t AgeOf(const PublicConfParam& param) {
    const char* end = param.time.data() + param.time.size();
    uint64_t time = 0;
    const auto [rest, error] = std::from_chars(param.time.data(), end, time);
    if (error != std::errc() || rest != end) time = 0;
    const uint64_t now = VESK_GetSystemTime();
    return now > time ? now - time : time - now;
}

}  // namespace

// ---- While the conference runs ----

tagSDKERR ConfFactory::ConfigPublicConfParamCache() {
    if (!m_conf) {
        LOG(Info) << "conf not exist";
        return SDKERR_CONF_NOT_EXIST;
    }
    // Repeated, because an old record is not used any more, and because some values may come later.
    if (m_timers && !m_timers->crashRecord.IsRunning()) m_timers->crashRecord.StartRepeating(kSaveInterval);
    const ConfStatus& status = m_conf->GetConfDetail().confStatus;
    PublicConfParam param;
    param.confUuid = status.confUuid;
    param.confId = status.confId;
    param.pid = m_conf->GetConfDetail().m_selfInfo.participantId;
    param.userUuid = NMXAdaptor::RtcGetUserId();
    if (param.confUuid.empty() || param.confId.empty() || param.pid.empty() || param.userUuid.empty()) {
        LOG(Info) << "panram empty";
        return SDKERR_FAILED;
    }
    const bool hasRole = status.confRole >= 0 && status.confRole <= 2;
    if (hasRole) param.confPwd = SecretText(status.ForRole(status.confRole));
    param.time = std::to_string(VESK_GetSystemTime());
    param.thirdUserId = AssignmentThirdUserid();
    param.quickAnonymous = AnonymousJoinConf::GetInstance().isQuickJoin ? "T" : "F";
    LOG(Info) << "confRole: " << status.confRole << ",confPwd is empty: " << param.confPwd.empty();
    CrashRecord::Write(std::move(param));
    return SDKERR_SUCCESS;
}

int ConfFactory::ClearPublicConfParamCache() {
    if (m_timers) m_timers->crashRecord.Stop();
    CrashRecord::Write({});
    return SDKERR_SUCCESS;
}

int ConfFactory::QueryPublicConfParamCache(PublicConfParam* param) {
    auto kept = CrashRecord::Read();
    if (!kept) return SDKERR_FAILED;
    *param = std::move(*kept);
    return SDKERR_SUCCESS;
}

// ---- After a crash ----

void ConfFactory::SetRejoinAbnormityLeavedConf(bool isEnabled) {
    LOG(Info) << "bEnabled: " << isEnabled;
    m_settings.isRejoinAfterCrashEnabled = isEnabled;
}

void ConfFactory::SetDisableCheckAbnormalLeaveMeetingInfo(bool isDisabled) {
    LOG(Info) << " bCheck: " << isDisabled;
    m_settings.isCrashCheckDisabled = isDisabled;
}

void ConfFactory::AutoStartRejoinAbnormityLeavedConf() {
    if (m_settings.isRejoinAfterCrashEnabled) return StartRejoinAbnormityLeavedConf(nullptr);
    LOG(Info) << "m_bEnableRejoinAbnormityLeavedConf is false";
}

void ConfFactory::CheckStartRejoinAbnormityLeavedConf(const QVOSDK::tagQvoCheckInfo* checkInfo) {
    if (!m_settings.isCrashCheckDisabled) return StartRejoinAbnormityLeavedConf(checkInfo);
    LOG(Info) << "m_bDisableCheckAbnormalLeaveMeetingInfo is true";
}

tagSDKERR ConfFactory::QueryAbnormalLeaveMeetingInfo(const std::string& thirdUserId,
                                                     QVOSDK::tagQvoQueryAbnormalLeaveConfInfo* info) {
    if (m_settings.isCrashCheckDisabled) {
        LOG(Info) << "m_bDisableCheckAbnormalLeaveMeetingInfo is true";
        return SDKERR_FAILED;
    }
    PublicConfParam param;
    const bool isKnown = QueryPublicConfParamCache(&param) == SDKERR_SUCCESS;  // the disk may be slow
    if (!isKnown || IsTooOld(param)) return SDKERR_FAILED;
    if (!IsOwnConf(param, thirdUserId)) return SDKERR_NOT_FOUND;
    CopyText(info->confId, param.confId);
    CopyText(info->confPwd, param.confPwd.view());
    return SDKERR_SUCCESS;
}

void ConfFactory::StartRejoinAbnormityLeavedConf(const QVOSDK::tagQvoCheckInfo* checkInfo) {
    if (IsInConfOrJoinProcess()) {
        LOG(Warn) << "already in conf or join process";
        return;
    }
    PublicConfParam param;
    QueryPublicConfParamCache(&param);
    if (param.confUuid.empty() || param.pid.empty()) {
        LOG(Error) << "confUuid or pid is null: " << param.confUuid << ", " << param.pid;
        return;
    }
    if (!IsOwnConf(param, checkInfo ? checkInfo->thirdUserId : "")) {
        // Without a user id, the user has not logged in yet, and the record may still turn out to be the
        // user's.
        const bool hasUserId = !NMXAdaptor::RtcGetUserId().empty();
        if (hasUserId) ClearPublicConfParamCache();
        return;
    }
    if (IsTooOld(param)) return;

    tagCONFCTRL_S_PARTICIPANT_IN_CONF_PARAM request{};
    CopyText(request.confUuid, param.confUuid);
    CopyText(request.participantId, param.pid);
    if (checkInfo) {
        CopyText(request.userUuid, param.userUuid);
        CopyText(request.confId, param.confId);
        COPY_FIELDS(request, *checkInfo, checkText1, checkText2, checkText3, checkText4, checkText5,
                    checkText6, checkValue1, checkValue2, checkValue3);
        request.isQuickAnonymous = param.quickAnonymous == "T";
        request.hasCheckInfo = 1;
    }
    UtEventNotify::StartUtEvent("ut_index_event_sdk_self_in_meeting");
    m_settings.askedConfId = param.confId;
    m_settings.askedConfPwd = param.confPwd;
    if (const int result = oko_confctrl_participant_in_conf(request)) {
        LOG(Error) << "the servers cannot be asked whether the user is still inside: " << result;
        m_settings.askedConfId.clear();
        m_settings.askedConfPwd = {};
    }
}

bool ConfFactory::IsTooOld(const PublicConfParam& param) {
    const uint64_t age = AgeOf(param);
    if (age <= kLongestAge) return false;
    ClearPublicConfParamCache();
    LOG(Error) << "diffTime is over: " << age;
    return true;
}

bool ConfFactory::IsOwnConf(const PublicConfParam& param, const std::string& thirdUserId) {
    return MatchUserUuid(NMXAdaptor::RtcGetUserId(), param.userUuid) ||
           MatchUserUuid(thirdUserId, param.thirdUserId);
}

void ConfFactory::HandleParticipantInConfResult(const OkoMsgData& msg) {
    const auto* info = Payload<tagCONFCTRL_S_PARTICIPANT_IN_CONF_RESULT>(msg);
    if (!info) {
        LOG(Error) << "msgData is null";
        return;
    }
    const std::string askedConfId = std::exchange(m_settings.askedConfId, {});
    if (askedConfId.empty()) {
        LOG(Warn) << "no question is pending for this answer";
        return;
    }
    const SecretText password = std::exchange(m_settings.askedConfPwd, {});
    // A user who is in a conference by now does not want to rejoin another, and the new conference's record
    // must stay. A ringing call does not count as a conference.
    if (!m_conf || m_call) CallbackToQvosdkHelper::OnAbnormalLeaveMeetingNotify(password, info);
    PublicConfParam param;
    if (!m_conf) QueryPublicConfParamCache(&param);
    if (param.confId == askedConfId) ClearPublicConfParamCache();
    UtEventNotify::FinishUtEventSelfInMeetingResult(static_cast<int32_t>(msg.param1), info);
}
