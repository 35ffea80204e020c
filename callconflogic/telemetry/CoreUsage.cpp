// What all usage events share: the stored values, how events are sent, and the ids of the conference.

#include <json/value.h>

#include <algorithm>

#include "oko_confctrl/event_payloads.h"
#include "oko_track.h"
#include "qvo/capi/attendee_records.h"
#include "qvo_utils/common_util.h"
#include "qvo_utils/public_util.h"
#include "telemetry/OnLogicThread.h"
#include "telemetry/UtContext.h"
#include "telemetry/UtSend.h"
#include "util/Config.h"
#include "util/Copy.h"
#include "util/Log.h"
#include "util/PublicUtil.h"

namespace {

using commonutil::CommonUtil;

uint32_t Length(UtText text) {
    return static_cast<uint32_t>(text.size());
}

int AddStep(UtText indexName, UtText subEventName, bool isSuccess) {
    commonutil::tagQvoSubEventParam step{};
    step.isSuccess = isSuccess;
    if (CopyText(step.subEventName, subEventName)) return SDKERR_INVALID_ARGUMENT;
    return CommonUtil::getInst().UTAddSubEvent(indexName.data(), Length(indexName), step);
}

VESK_TIMEVAL Now() {
    VESK_TIMEVAL now{};
    VESK_GetTimeOfDay(&now);
    return now;
}

double MillisecondsSinceJoin(const VESK_TIMEVAL& time) {
    const VESK_TIMEVAL& start = UtEventNotify::State().joinConfStartTime;
    return static_cast<double>((time.sec - start.sec) * 1000 + (time.usec - start.usec) / 1000);
}

}  // namespace

UtState& UtEventNotify::State() {
    static auto& state = *new UtState;
    return state;
}

static const UtContext*& TheContext() {
    static const auto& none = *new UtContext;
    static const UtContext* context = &none;
    return context;
}
const UtContext& UtContext::Get() {
    return *TheContext();
}
void UtContext::Set(const UtContext& context) {
    TheContext() = &context;
}

// ---- How events are sent ----

int UtEventNotify::AddUtEvent(UtText eventName, int32_t result, UtText confId, const std::string& body) {
    return UtSendText(ut::Instant(eventName, result, confId),
                      AddConfIdAndBreakoutIdForString(eventName, body));
}

void UtEventNotify::StartUtEvent(UtText indexName) {
    CommonUtil::getInst().UTStartEvent(indexName.data(), Length(indexName));
}

int UtEventNotify::AddUtSubEventSucceeded(UtText indexName, UtText subEventName) {
    return AddStep(indexName, subEventName, true);
}
int UtEventNotify::AddUtSubEventFailed(UtText indexName, UtText subEventName) {
    return AddStep(indexName, subEventName, false);
}

int UtEventNotify::FinishUtEvent(UtText indexName, UtText eventName, int32_t result, UtText confId,
                                 const std::string& body) {
    return UtSendText(ut::Timed(indexName, eventName, result, confId), body);
}

void UtEventNotify::UploadUtData() {
    CommonUtil::getInst().UTUploadData();
}

// ---- Keys ----

void UtEventNotify::AddConfIdAndBreakoutIdForParam(UtText eventName, Json::Value& body) {
    if (!body.isObject()) {
        LOG(Info) << "enter add confId param errror";
        return;
    }
    const std::optional<UtContext::Conf> conf = UtContext::Get().CurrentConf();
    if (!conf || conf->confId.empty()) return;  // the user is still joining, and the id is not known yet
    const bool isInBreakout = !conf->mainConfId.empty();
    body["confId"] = isInBreakout ? conf->mainConfId : conf->confId;
    body["subConfId"] = isInBreakout ? Json::Value(conf->confId) : Json::Value();
    // An event may have named a breakout conference itself.
    if (!body.isMember("breakoutId")) body["breakoutId"] = conf->breakoutId;
    LOG(Info) << "add confId and breakoutId eventid:" << eventName << " confId:" << body["confId"].asCString()
              << " subConfId:" << (isInBreakout ? conf->confId : std::string())
              << " breakoutId:" << conf->breakoutId;
}

std::string UtEventNotify::AddConfIdAndBreakoutIdForString(UtText eventName, const std::string& body) {
    if (!UtContext::Get().CurrentConf()) {
        LOG(Info) << "not in conf";
        return body;
    }
    Json::Value value;
    if (commonutil::PublicUtil::SafeParseJson(body, value)) AddConfIdAndBreakoutIdForParam(eventName, value);
    return PublicUtil::JsonToString(value);
}

void UtEventNotify::AddAttendeeAccountsForParam(const tagQvoAttendeeInfo* attendees, uint32_t count,
                                                Json::Value& body) {
    if (attendees) ut::AddAttendees(ut::AccountsOf({attendees, count}), body);
}

const char* UtEventNotify::GetConfServerTypeStr(int32_t serverType) {
    switch (serverType) {
        case 0:
            return "MCU";
        case 1:
            return "NMX";
        case 5:
            return "RTC2";
        default:
            return "UNKNOW";
    }
}

const char* UtEventNotify::GetCurrentConfServerTypeStr() {
    return GetConfServerTypeStr(State().confServerType);
}
const char* UtEventNotify::GetJoinConfServerTypeStr() {
    return GetConfServerTypeStr(State().joinConfServerType);
}

// ---- The conference and the join ----

void UtEventNotify::SetConfId(const std::string& confId) {
    UtState& state = State();
    const std::string mainConfId = UtContext::Get().MainConfId();
    const bool isBreakout = !confId.empty() && !mainConfId.empty() && confId != mainConfId;
    state.confId = isBreakout ? mainConfId : confId;
    state.subConfId = isBreakout ? confId : std::string();
    state.tmmbrAtMax.clear();
    track_set_confid(state.confId.c_str());
    MediaTrack_SetConfId(confId.c_str());
    UtContext::Get().SetConfId(state.confId, state.subConfId);
}

int UtEventNotify::SetConfInfoParam(UtText first, UtText second) {
    const std::string texts[] = {std::string(first), std::string(second)};
    const TrackConfInfoParam info{texts[0].c_str(), texts[1].c_str()};
    return Track_SetConfInfoParam(&info);
}

void UtEventNotify::ForgetConf() {
    static_cast<UtJoinRecord&>(State()) = {};
    static_cast<UtConfRecord&>(State()) = {};
}

void UtEventNotify::SetConcPart(uint32_t concurrentParticipants) {
    State().concurrentParticipants = concurrentParticipants;
    LOG(Info) << "SetConcPart concurrentParticipants: " << concurrentParticipants;
}

void UtEventNotify::StartJoinConfTiming(int32_t joinType) {
    StartUtEvent("ut_index_join_conf_time_statistics");
    UtState& state = State();
    const bool isSameJoin = joinType == UT_JOIN_FROM_WAITING_ROOM || joinType == UT_JOIN_CONF_STATE;
    const bool isSameConf = isSameJoin || joinType == UT_JOIN_RECONNECT;
    if (!isSameJoin) static_cast<UtJoinRecord&>(state) = {};
    if (!isSameConf) {
        static_cast<UtConfRecord&>(state) = {};
        SetConfId({});  // a join by a link gets the conference's id later
    }
    state.joinConfType = joinType;
    state.joinConfStartTime = Now();
    state.confInfoNotifyTime = {};
    state.joinConfByRefreshNmx = false;
    state.faultNmxIds.clear();
    if (joinType == UT_JOIN_CREATE || joinType == UT_JOIN_CREATE_P2P) state.joinStatus = 0;
}

void UtEventNotify::MarkConfInfoNotifyTime() {
    State().confInfoNotifyTime = Now();
}

double UtEventNotify::GetJoinConfElapsedTime() {
    const VESK_TIMEVAL& start = State().joinConfStartTime;
    return start.sec == 0 && start.usec == 0 ? 0 : MillisecondsSinceJoin(Now());
}

double UtEventNotify::GetConfInfoNotifyElapsedTime() {
    const double elapsed = MillisecondsSinceJoin(State().confInfoNotifyTime);
    return elapsed < 0 || State().confInfoNotifyTime.sec == 0 ? -1 : elapsed;
}

void UtEventNotify::UpdateCurrentJoinConfState(UtText joinState) {
    OnLogicThread("UpdateCurrentJoinConfState", [joinState = std::string(joinState)] {
        LOG(Info) << joinState;
        State().joinConfState = joinState;
    });
}

void UtEventNotify::UpdatJoinConfCryptoSuiteType(uint32_t type) {
    OnLogicThread("UpdatJoinConfCryptoSuiteType", [type] {
        LOG(Info) << type;
        State().cryptoSuiteType = type;
    });
}

void UtEventNotify::UpdateCurrentNmxDomainUrls(UtText url) {
    std::string& urls = State().currentConfNmxDomainUrls;
    if (!urls.empty()) urls += ';';
    urls += url;
}

void UtEventNotify::UpdateIsYelLogined(bool isLogined) {
    State().isYelLogined = isLogined;
    LOG(Info) << "isYelLogined: " << isLogined;
}

void UtEventNotify::UpdateJoinConfAction(UtText action) {
    State().joinConfAction = action;
    LOG(Info) << action;
}

void UtEventNotify::SetIsAsynDetectMrcAddress(bool isAsync) {
    State().isAsynDetectMrcAddress = isAsync;
}

void UtEventNotify::AddUtEventArgsNotify(const tagCONFCTRL_S_UT_EVENT_ARGS& args) {
    const UtText action(args.actionType);
    const UtText key(args.argsKey);
    const UtText value(args.argsValue);
    if (action.empty() || key.empty() || value.empty()) {
        LOG(Error) << "param is null, actionType: " << action << ", argsKey: " << key
                   << ", argsValue: " << value;
        return;
    }
    State().eventArgs[std::string(action) + "_" + std::string(key)] = value;
}

// ---- Devices and the computer ----

bool UtEventNotify::CheckDeviceChange(int32_t deviceType, UtText deviceList) {
    auto& lists = State().deviceLists;
    if (deviceType < 0 || static_cast<size_t>(deviceType) >= std::size(lists)) {
        LOG(Warn) << "deviceType: " << deviceType;
        return false;
    }
    const bool isChanged = lists[deviceType] != deviceList;
    if (isChanged) lists[deviceType] = deviceList;
    LOG(Info) << "deviceType: " << deviceType << " ,bChangedRet: " << isChanged;
    return isChanged;
}

bool IsMobilePlatform() {
    constexpr int32_t kMobilePlatforms[] = {2, 3, 4, 5, 6, 7, 11, 12};
    return std::ranges::count(kMobilePlatforms, PublicUtil::GetPlatformType()) > 0;
}

void UtEventNotify::InitCfgNotifyCallback() {
    OkoGlobalCfgAddCallback(CFG_PERFORMANCE_INDICATOR, &PerformanceIndicatorCfgChanged);
    LOG(Info) << "add callback";
}

void UtEventNotify::PerformanceIndicatorCfgChanged(uint32_t id, const void* value, uint32_t size) {
    if (id != CFG_PERFORMANCE_INDICATOR) return;
    UtState::PerformanceIndicatorCfg cfg;
    if (value == nullptr || size < sizeof cfg) {
        LOG(Error) << "pBuffer is null";
        return;
    }
    std::memcpy(&cfg, value, sizeof cfg);
    OnLogicThread("PerformanceIndicatorCfgChanged", [cfg] {
        State().performanceIndicatorCfg = cfg;
        LOG(Info) << "interval: " << cfg.interval << ", cpuSpeedThreshold: " << cfg.cpuSpeedThreshold
                  << ", cpuSpeedPercentageThreshold: " << cfg.cpuSpeedPercentageThreshold
                  << ", recoveryInterval: " << cfg.recoveryInterval;
    });
}
