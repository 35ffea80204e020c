/*
 * Builds usage events and sends them by one of two routes. A caller makes an `Event` and some
 * `Field`s; `UtSend` lets each field add its keys to one JSON body, turns that into text and
 * passes it to `UtSendText`. There `isDirect` chooses between the Track functions and
 * `CommonUtil`. On both routes an empty `indexName` means a plain event, and any other finishes
 * the timed event of that name.
 */
#include "util/UtSend.h"

#include "oko_track.h"
#include "qvo/result_codes.h"
#include "qvo_utils/common_util.h"
#include "util/Copy.h"
#include "util/Log.h"
#include "util/PublicUtil.h"
#include "util/UtContext.h"

namespace ut {
namespace {

const char* TextOrNull(const std::optional<std::string>& text) {
    return text ? text->c_str() : nullptr;
}

// `track` only points into `name`, `event` and `body`, so these must outlive the call. A missing
// result or conference id is passed as null here, while `SendThroughUtil` passes "0" and an empty
// text.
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
    // One field that cannot be copied stops the whole event, so no partly filled record is sent.
    if (errors) {
        LOG(Error) << "secure fun error: " << errors << ", event: " << event.name;
        return SDKERR_INVALID_ARGUMENT;
    }
    auto& util = commonutil::CommonUtil::getInst();
    if (event.indexName.empty()) return util.UTAddUserTrack(track);
    return util.UTFinishEvent(event.indexName.data(), static_cast<uint32_t>(event.indexName.size()), track);
}

// Has the signature of a group function so that a `Field` can hold it; the event name is not
// needed. The user id is masked before it enters the body, and an empty id leaves its key out.
void AddAccountKeys(UtText, Json::Value& body) {
    const UtContext::Account account = UtContext::Login();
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

// Unlike `Instant`, this does not set `addsConfKeys`, so a caller that wants those keys passes
// `ConfKeys()`.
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
        // Without a key, the value's own members are merged into the body. The value must be an
        // object or null, because `getMemberNames` accepts nothing else.
        for (const std::string& key : m_value.getMemberNames()) body[key] = m_value[key];
    }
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

// Has no key of its own, so `AddTo` merges its members: result 0 gives only `isSuccess`, while
// result 7 gives `isSuccess` and `reason`.
Field Outcome(int32_t result, const char* failure) {
    Json::Value members;
    members["isSuccess"] = Flag(result == 0);
    if (result != 0) members["reason"] = failure;
    return Field(std::move(members));
}

Field ConfKeys() {
    // Only the function is stored. It runs when `UtSend` builds the body, whereas `ConfId()` and
    // `Role()` read the state as soon as the field is made.
    return Field(&UtEventNotify::AddConfIdAndBreakoutIdForParam);
}
Field AccountKeys() {
    return Field(&AddAccountKeys);
}

}  // namespace ut

int UtSend(const ut::Event& event, std::initializer_list<ut::Field> fields) {
    Json::Value body;
    // Fields are added in the order given, so a later keyed field replaces an earlier value with
    // the same key.
    for (const ut::Field& field : fields) field.AddTo(event.name, body);
    if (event.addsConfKeys) UtEventNotify::AddConfIdAndBreakoutIdForParam(event.name, body);
    return UtSendText(event, PublicUtil::JsonToString(body));
}

// For a body that is already text. `addsConfKeys` has no effect here, because only `UtSend` reads
// it.
int UtSendText(const ut::Event& event, const std::string& body) {
    return event.isDirect ? ut::SendDirect(event, body) : ut::SendThroughUtil(event, body);
}
