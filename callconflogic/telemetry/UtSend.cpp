#include "telemetry/UtSend.h"

#include "oko_track.h"
#include "qvo/capi/attendee_records.h"
#include "qvo_utils/common_util.h"
#include "qvo_utils/public_util.h"
#include "telemetry/UtContext.h"
#include "util/Copy.h"
#include "util/Log.h"
#include "util/PublicUtil.h"

namespace ut {
namespace {

const char* TextOrNull(const std::optional<std::string>& text) {
    return text ? text->c_str() : nullptr;
}

int SendDirect(const Event& event, const std::string& body) {
    const std::string name(event.name);
    const TrackUserTrackParam track{.type = "1",
                                    .eventName = name.c_str(),
                                    .resultCode = TextOrNull(event.result),
                                    .confId = TextOrNull(event.confId),
                                    .args = body.c_str()};
    if (event.indexName.empty()) return Track_AddUserTrack(&track);
    return Track_FinishEvent(std::string(event.indexName).c_str(), &track);
}

int SendThroughUtil(const Event& event, const std::string& body) {
    commonutil::tagQvoUtilSpecialParam track{};
    const int errors = copying::Field(track.type, "1") + copying::Field(track.eventName, event.name) +
                       copying::Field(track.resultCode, event.result.value_or("0")) +
                       copying::Field(track.confId, event.confId.value_or("")) +
                       copying::Field(track.args, body);
    if (errors) {
        LOG(Error) << "secure fun error: " << errors << ", event: " << event.name;
        return SDKERR_INVALID_ARGUMENT;
    }
    auto& util = commonutil::CommonUtil::getInst();
    if (event.indexName.empty()) return util.UTAddUserTrack(track);
    return util.UTFinishEvent(event.indexName.data(), static_cast<uint32_t>(event.indexName.size()), track);
}

void AddAccountKeys(UtText, Json::Value& body) {
    const UtContext::Account account = UtContext::Get().Login();
    if (!account.appUserId.empty()) {
        body["thirdAccount"] = PublicUtil::MaskString(account.appUserId, PublicUtil::MASK_SECOND_TO_FOURTH);
    }
    if (!account.appId.empty()) body["appId"] = account.appId;
}

}  // namespace

Event Instant(UtText name, int32_t result, UtText confId) {
    return {
        .name = name, .result = std::to_string(result), .confId = std::string(confId), .addsConfKeys = true};
}

Event Timed(UtText indexName, UtText name, int32_t result, UtText confId) {
    return {.name = name,
            .indexName = indexName,
            .result = std::to_string(result),
            .confId = std::string(confId)};
}

Event Direct(UtText name) {
    return {.name = name, .isDirect = true};
}

Event Direct(UtText name, int32_t result, UtText confId) {
    return {.name = name, .result = std::to_string(result), .confId = std::string(confId), .isDirect = true};
}

Event DirectTimed(UtText indexName, UtText name) {
    return {.name = name, .indexName = indexName, .isDirect = true};
}

Event DirectTimed(UtText indexName, UtText name, int32_t result) {
    return {.name = name, .indexName = indexName, .result = std::to_string(result), .isDirect = true};
}

void Field::AddTo(UtText eventName, Json::Value& body) const {
    if (m_group) {
        m_group(eventName, body);
    } else if (m_key) {
        body[m_key] = m_value;
    } else {
        for (const std::string& key : m_value.getMemberNames()) body[key] = m_value[key];
    }
}

std::string Masked(UtText text) {
    return commonutil::PublicUtil::FilterSensitiveWord(text);
}

Field ConfId() {
    return {"confId", UtEventNotify::State().confId};
}
Field Role() {
    return {"role", UtEventNotify::State().selfRole};
}
Field IsWebinar() {
    return {"isWebinar", UtEventNotify::State().isWebinar};
}
Field ConfServerType() {
    return {"confServerType", UtEventNotify::GetJoinConfServerTypeStr()};
}
Field ConfMode() {
    return {"confMode", UtEventNotify::GetCurrentConfServerTypeStr()};
}

Field IsSuccess(int32_t result) {
    return {"isSuccess", Flag(result == 0)};
}

Field Outcome(int32_t result, const char* failure) {
    Json::Value members;
    members["isSuccess"] = Flag(result == 0);
    if (result != 0) members["reason"] = failure;
    return Field(std::move(members));
}

Field PingFigures(const UtPingResult& ping) {
    const auto text = [&](uint32_t figure) { return ping.state != 0 ? std::to_string(figure) : "NA"; };
    return Field(Body({{"cloudDelayTime", text(ping.cloudDelayTime)},
                       {"cloudLossPacket", text(ping.cloudLossPacket)},
                       {"sbcDelayTime", text(ping.sbcDelayTime)},
                       {"sbcLossPacket", text(ping.sbcLossPacket)}}));
}

Field ConfKeys() {
    return Field(Field::Group(&UtEventNotify::AddConfIdAndBreakoutIdForParam));
}
Field AccountKeys() {
    return Field(Field::Group(&AddAccountKeys));
}

Attendees AccountsOf(std::span<const tagQvoAttendeeInfo> attendees) {
    Attendees accounts;
    for (const tagQvoAttendeeInfo& attendee : attendees) {
        const std::string_view thirdAccount = copying::TextOf(attendee.thirdAccount);
        const std::string_view corpId = copying::TextOf(attendee.orgId);
        if (thirdAccount.empty() && corpId.empty()) continue;
        accounts.thirdAccounts +=
            PublicUtil::MaskString(thirdAccount, PublicUtil::MASK_SECOND_TO_FOURTH) + ";";
        accounts.corpIds.append(corpId).append(";");
    }
    return accounts;
}

void AddAttendees(const Attendees& attendees, Json::Value& body) {
    if (attendees.thirdAccounts.empty()) return;
    Json::Value extended = body;
    extended["attendeeThirdAccounts"] = attendees.thirdAccounts;
    extended["attendeeCorpIds"] = attendees.corpIds;
    constexpr size_t kMaxBody = sizeof(commonutil::tagQvoUtilSpecialParam::args);
    if (PublicUtil::JsonToString(extended).size() < kMaxBody) body = std::move(extended);
}

Field AttendeeAccounts(Attendees attendees) {
    return Field([attendees = std::move(attendees)](UtText, Json::Value& body) {
        if (body.isMember("appId")) AddAttendees(attendees, body);
    });
}

Json::Value Body(std::initializer_list<Field> fields) {
    Json::Value body;
    for (const Field& field : fields) field.AddTo({}, body);
    return body;
}

}  // namespace ut

int UtSend(const ut::Event& event, std::initializer_list<ut::Field> fields) {
    Json::Value body;
    for (const ut::Field& field : fields) field.AddTo(event.name, body);
    if (event.addsConfKeys) UtEventNotify::AddConfIdAndBreakoutIdForParam(event.name, body);
    return UtSendText(event, PublicUtil::JsonToString(body));
}

int UtSendText(const ut::Event& event, const std::string& body) {
    return event.isDirect ? ut::SendDirect(event, body) : ut::SendThroughUtil(event, body);
}
