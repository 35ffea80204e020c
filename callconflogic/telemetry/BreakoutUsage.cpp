// Usage events about breakout conferences, votes, languages, the assistant, and what the servers tell about
// pictures.

#include "oko_confctrl/event_payloads.h"
#include "oko_confctrl/request_records.h"
#include "oko_track.h"
#include "telemetry/UtSend.h"
#include "util/Log.h"

using namespace ut;

namespace {

std::string SettingText(const tagCONFCTRL_S_BREAKOUT_SETTING_PARAM& setting) {
    const std::pair<const char*, uint32_t> values[] = {
        {"allowReturn:", setting.allowReturn},
        {"autoStop:", setting.autoStop},
        {"countdownSeconds:", setting.countdownSeconds},
        {"duration:", setting.duration},
        {"forceMove:", setting.forceMove},
        {"stopConfirm:", setting.stopConfirm},
        {"stopCountdown:", setting.stopCountdown},
        {"freeAccess:", setting.freeAccess},
    };
    std::string text;
    for (const auto& [name, value] : values) text += name + std::to_string(value);
    return text;
}

Field OpenDevices(bool isCamOn, bool isMicOn, bool isSpkOn) {
    return Field(Body({{"isCamOn", isCamOn}, {"isMicOn", isMicOn}, {"isSpkOn", isSpkOn}}));
}

int SendVote(int32_t result, const UtVote& vote, UtText event, Field more) {
    return UtSend(Instant("ut_event_sdk_vote_service"), {{"confId", vote.confId},
                                                         {"pid", vote.pid},
                                                         {"result", result},
                                                         {"reason", vote.reason},
                                                         {"event", event},
                                                         more});
}

}  // namespace

int UtEventNotify::AddUtEventCreateBreakoutConf(int32_t groupNumber, int32_t breakoutType,
                                                UtText defaultName) {
    return UtSend(Instant("ut_event_sdk_create_breakout_conf"), {ConfId(),
                                                                 {"groupNumber", groupNumber},
                                                                 {"breakoutType", breakoutType},
                                                                 {"defaultNmae", defaultName}});
}

int UtEventNotify::AddUtEventControlBreakoutConf(int32_t controlType) {
    return UtSend(Instant("ut_event_sdk_control_breakout_conf"),
                  {ConfId(), {"contrlBreakoutType", controlType}});
}

int UtEventNotify::AddUtEventAddBreakoutSubconf(UtText breakoutName) {
    return UtSend(Instant("ut_event_sdk_add_breakout_subconf"), {ConfId(), {"breakoutName", breakoutName}});
}

int UtEventNotify::AddUtEventModifyBreakoutSubconf(UtText breakoutId, UtText breakoutName) {
    return UtSend(Instant("ut_event_sdk_modify_breakout_subconf"),
                  {ConfId(), {"breakoutId", breakoutId}, {"breakoutName", breakoutName}});
}

int UtEventNotify::AddUtEventDeleteBreakoutSubconf(UtText breakoutId) {
    return UtSend(Instant("ut_event_sdk_delete_breakout_subconf"), {ConfId(), {"breakoutId", breakoutId}});
}

int UtEventNotify::AddUtEventSetBreakoutConfBasicInfo(const tagCONFCTRL_S_BREAKOUT_SETTING_PARAM& setting,
                                                      UtText bye) {
    return UtSend(Instant("ut_event_sdk_set_breakout_conf_basic_info"),
                  {ConfId(), {"basicSettingStr", SettingText(setting)}, {"setBye", bye}});
}

int UtEventNotify::AddUtEventMoveAttendeeBeforeBreakoutConf(
    std::span<const tagCONFCTRL_S_ADJUST_BREAKOUT_ITEM> attendees) {
    for (const auto& attendee : attendees) {
        UtSend(Instant("ut_event_sdk_move_attendee_before_breakout_conf"),
               {ConfId(),
                {"callNumber", LogStream::FilterWord(attendee.callNumber)},
                {"userAgent", attendee.userAgent},
                {"targetBreakoutNumber", attendee.targetBreakoutNumber}});
    }
    return SDKERR_SUCCESS;
}

int UtEventNotify::AddUtEventMoveAttendeeInBreakoutConf(const tagCONFCTRL_S_MOVE_BREAKOUT_PARAM& move) {
    return UtSend(Instant("ut_event_sdk_move_attendee_in_breakout_conf"),
                  {ConfId(),
                   {"userInfo", "callNumber:" + Masked(move.callNumber) + "userAgent:" + move.userAgent},
                   {"moveType", move.moveType},
                   {"targetBreakoutId", move.targetBreakoutId},
                   {"targetBreakoutName", move.targetBreakoutName},
                   {"operatorName", move.operatorName}});
}

int UtEventNotify::AddUtEventJoinBreakoutConfById(UtText breakoutId, bool isCamOn, bool isMicOn,
                                                  bool isSpkOn) {
    return UtSend(Instant("ut_event_sdk_join_breakout_conf_by_id"),
                  {ConfId(), {"breakoutId", breakoutId}, OpenDevices(isCamOn, isMicOn, isSpkOn)});
}

int UtEventNotify::AddUtEventReturnMainConf(UtText mainConfId, bool isCamOn, bool isMicOn, bool isSpkOn) {
    return UtSend(Instant("ut_event_sdk_return_main_conf"),
                  {ConfId(), {"mainconfId", mainConfId}, OpenDevices(isCamOn, isMicOn, isSpkOn)});
}

int UtEventNotify::FinishUtEventOperateBreakoutConfResult(UtText operateName, int32_t result,
                                                          UtText extraInfo) {
    return UtSend(Instant("ut_event_sdk_operate_breakout_conf_result"),
                  {ConfId(), {"operateName", operateName}, {"result", result}, {"extrInfo", extraInfo}});
}

int UtEventNotify::AddUtEventAskHelp(const UtAskHelp& help) {
    return UtSend(Instant("ut_event_sdk_ask_help"), {ConfId(),
                                                     {"askHelpType", help.askHelpType},
                                                     {"askerBreakoutId", help.askerBreakoutId},
                                                     {"askerName", help.askerName},
                                                     {"pid", help.pid}});
}

int UtEventNotify::AddUtEventAnswerHelp(int32_t answerHelpType, UtText askerBreakoutId) {
    return UtSend(Instant("ut_event_sdk_answer_help"),
                  {ConfId(), {"answerHelpType", answerHelpType}, {"askerBreakoutId", askerBreakoutId}});
}

int UtEventNotify::AddUtEventInitVote(int32_t result, const UtVote& vote, bool isExistVote, UtText h5Url) {
    if (result == 0) return SDKERR_SUCCESS;
    return SendVote(result, vote, "Init vote", Field(Body({{"isExistVote", isExistVote}, {"h5Url", h5Url}})));
}

int UtEventNotify::AddUtEventGetVoteNonce(int32_t result, const UtVote& vote, UtText nonce) {
    return SendVote(result, vote, "get vote nonce", {"nonce", Masked(nonce)});
}

int UtEventNotify::AddUtEventAiInterpret(int32_t result, UtText action, const Json::Value& body) {
    return UtSend(Instant("ut_event_sdk_ai_interpret", result, action), {Field(body)});
}

int UtEventNotify::AddUtEventInterpreterConfirm(int32_t result) {
    return AddUtEvent("ut_event_sdk_interpreter_confirm", result, {}, {});
}

int UtEventNotify::AddUtEventOpenSubtitle(UtText confId, bool isOpen, int32_t srcLang, int32_t dstLang,
                                          int32_t result) {
    return UtSend(Instant("ut_event_sdk_open_subtitle", result),
                  {{"confId", confId},
                   {"open", isOpen},
                   {"srcLang", srcLang},
                   {"dstLang", dstLang},
                   ConfMode(),
                   Outcome(result, "oko_confctrl_open_subtitle failed")});
}

int UtEventNotify::AddUtEventOpenSummary(bool isOpenSummary, bool autoPublishSummary) {
    return UtSend(Instant("ut_event_sdk_open_summary"),
                  {ConfId(), {"isOpenSummary", isOpenSummary}, {"autoPublishSummary", autoPublishSummary}});
}

int UtEventNotify::AddUtEventAuditTask(const tagCONFCTRL_S_IMAGE_AUDIT_RESULT& audit) {
    return UtSend(Instant("ut_event_audit_task", static_cast<int32_t>(audit.code), "AuditResult"),
                  {ConfId(),
                   {"result", audit.auditResult},
                   {"fileId", audit.fileId},
                   {"taskId", ""},
                   {"operation", audit.operation}});
}

int UtEventNotify::AddUtEventCorpTrustActionCount(UtText goalAppId) {
    char currentAppId[513] = {};
    GetOrignalCorpTrustAppId(currentAppId, sizeof currentAppId);
    return UtSend(Direct("ut_event_sdk_corp_trust_action_count"),
                  {{"currentCorpTrustAppId", currentAppId}, {"goalCorpTrustAppId", goalAppId}});
}

int UtEventNotify::AddUtEventSetExtendFieldResult(int32_t result) {
    if (result == 0) return SDKERR_SUCCESS;
    return UtSend(Instant("ut_event_sdk_set_extend_field_result"), {ConfId(), {"result", result}});
}
