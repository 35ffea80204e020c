/*
 * Defines the orders of the participant lists, merges the server's partial changes into stored
 * records, and removes a userId from the lists. Records are ordered by tuples of their fields,
 * which the InOrder functions hand as comparisons to SortedContainer::Sorted; sorting happens only
 * when an order is asked for. Update looks up the stored record, changes a copy and adds that in
 * its place. An Order obtained earlier is therefore stale after Update or Delete.
 */
#include "people/SortedContainer.h"

#include <compare>
#include <cstring>
#include <tuple>

#include "qvo_utils/public_util.h"
#include "util/Copy.h"
#include "util/DataConvert.h"
#include "util/Log.h"
#include "util/PublicUtil.h"

namespace {

// ---- The orders. Each key ends with the userId, so no two are equal ----

struct Text {
    // A bare char array in a tuple would decay to a pointer and be compared by address. This
    // compares the characters, byte by byte, so "B" comes before "a". Only the pointer is kept, so
    // the record must outlive the key.
    const char* text;
    std::strong_ordering operator<=>(const Text& other) const { return strcmp(text, other.text) <=> 0; }
    bool operator==(const Text& other) const { return strcmp(text, other.text) == 0; }
};

// Turns an order round by swapping the operands. A flag of 1 comes before 0, because comparing 1
// with 0 here evaluates 0 <=> 1, which is less.
template <class Value>
struct Descending {
    Value value;
    std::strong_ordering operator<=>(const Descending& other) const { return other.value <=> value; }
    bool operator==(const Descending& other) const { return other.value == value; }
};

bool HasVideo(const tagQvoMemberInfo& member) {
    return PublicUtil::IsVideoMediaType(static_cast<uint8_t>(member.mediaType));
}

// The first field that differs decides. If priorityLevel and isSelf are equal, a member with state
// 0 comes before one with state 1, whatever their roles are, because state stands before role.
auto KeyA(const tagQvoMemberInfo& m) {
    return std::tuple(m.priorityLevel, Descending{m.isSelf}, m.state, Descending{m.role},
                      Descending{m.isCohost}, Descending{m.isSharing}, Descending{m.isBroadcasted},
                      Descending{m.isHandup}, m.isMute, Descending{HasVideo(m)}, Text{m.namePinyin},
                      Text{m.number}, m.clientDeviceType, m.userId);
}

// Unlike in KeyA, role and video count before state, and the time of joining before the name.
// addTime is compared as text, so times sort rightly only if they are written with equal width:
// "10" comes before "9".
auto KeyB(const tagQvoMemberInfo& m) {
    return std::tuple(m.priorityLevel, Descending{m.isSelf}, Descending{m.role}, Descending{HasVideo(m)},
                      m.state, Text{m.addTime}, Text{m.namePinyin}, Text{m.number}, m.clientDeviceType,
                      m.userId);
}

// Among equals so far, the greater allowSpeakTime comes first, and an empty one comes last.
auto KeyOf(const tagQvoAudienceInfo& a) {
    return std::tuple(Descending{a.isSelf}, Descending{a.speakable}, a.isMute, Descending{a.isHandup},
                      Descending{Text{a.allowSpeakTime}}, Text{a.orderKey}, Text{a.addTime}, Text{a.number},
                      a.clientDeviceType, a.userId);
}

auto KeyOf(const tagQvoWaitingInfo& w) {
    return std::tuple(Text{w.addTime}, w.clientDeviceType, w.userId);
}

// ---- Changes as the server reports them ----

/// An empty text means that the value has not changed.
template <size_t N>
int Renew(char (&to)[N], const char* from) {
    // The result is an error code that callers add up, so an unchanged text has to yield 0.
    return *from ? copying::Field(to, from) : 0;
}
template <class Value>
int Renew(Value& to, Value from, uint32_t isChanged) {
    if (isChanged) to = from;
    return 0;
}
int RenewChannel(uint32_t& to, uint32_t from) {
    // The raw value is compared with 37, before conversion. For 37 the converted value is computed
    // too, but dropped, and the stored channel stays.
    constexpr uint32_t kSameAsBefore = 37;
    return Renew(to, DataConvert::OkoInterpretLanguageToLocal(from), from != kSameAsBefore);
}

// Works for audience and waiting records alike, as both name these fields the same. One failed
// copy does not keep the others from being tried.
template <class Record, class Entry>
int RenewNames(Record& record, const Entry& entry) {
    return Renew(record.participantId, entry.participantId) + Renew(record.name, entry.name) +
           Renew(record.aliasCN, entry.aliasCN) + Renew(record.aliasEN, entry.aliasEN) +
           Renew(record.number, entry.number) + Renew(record.extendedField, entry.extendedField) +
           Renew(record.realNameAccount, entry.realNameAccount);
}

void LogErrors(int errors) {
    if (errors) LOG(Error) << "secure func return err: " << errors;
}

}  // namespace

// The index selects a view that keeps its sorted state between calls. Each index must therefore
// stay paired with one comparison: 0 with KeyA, 1 with KeyB.
const SortMemberMap::Order& SortMemberMap::InOrderA() const {
    return Sorted(0, [](const auto& a, const auto& b) { return KeyA(a) < KeyA(b); });
}
const SortMemberMap::Order& SortMemberMap::InOrderB() const {
    return Sorted(1, [](const auto& a, const auto& b) { return KeyB(a) < KeyB(b); });
}
const SortAudienceMap::Order& SortAudienceMap::InOrder() const {
    return Sorted(0, [](const auto& a, const auto& b) { return KeyOf(a) < KeyOf(b); });
}
const SortWaitingMap::Order& SortWaitingMap::InOrder() const {
    return Sorted(0, [](const auto& a, const auto& b) { return KeyOf(a) < KeyOf(b); });
}

// For a known participant only the userId of `record` is used; the rest comes from the stored
// record and `entry`.
void SortAudienceMap::Update(const tagCONFCTRL_S_AUDIENCE& entry, const tagQvoAudienceInfo& record) {
    const tagQvoAudienceInfo* known = Find(record.userId);
    Add(known ? Renewed(*known, entry) : record);
}

// Works on a copy and touches no list. The caller has to add the result for it to take effect.
tagQvoAudienceInfo SortAudienceMap::Renewed(const tagQvoAudienceInfo& record,
                                            const tagCONFCTRL_S_AUDIENCE& entry) {
    tagQvoAudienceInfo changed = record;
    LogErrors(RenewNames(changed, entry) + Renew(changed.clientCapabilities, entry.clientCapabilities) +
              (entry.orderKeyChanged ? Renew(changed.orderKey, entry.orderKey) : 0) +
              (entry.allowSpeakTimeChanged ? Renew(changed.allowSpeakTime, entry.allowSpeakTime) : 0));
    Renew(changed.isMute, entry.isMute, entry.isMuteChanged);
    Renew(changed.audioState, entry.audioState, entry.audioStateChanged);
    Renew(changed.isHandup, entry.isHandup, entry.isHandupChanged);
    Renew(changed.clientDeviceType, entry.clientDeviceType, entry.clientDeviceTypeChanged);
    Renew(changed.speakable, entry.speakable, entry.speakableChanged);
    RenewChannel(changed.listenChannel, entry.listenChannel);
    RenewChannel(changed.speakChannel, entry.speakChannel);
    RenewChannel(changed.originalLanguage, entry.originalLanguage);
    return changed;
}

void SortWaitingMap::Update(const tagCONFCTRL_S_WAITING& entry, const tagQvoWaitingInfo& record) {
    const tagQvoWaitingInfo* known = Find(record.userId);
    if (!known) {
        Add(record);
        return;
    }
    tagQvoWaitingInfo changed = *known;
    LogErrors(RenewNames(changed, entry));
    // These two have no flag for a change, so they are taken over each time: a 0 in `entry`
    // replaces a stored 1.
    changed.waitingState = entry.waitingState;
    changed.isHandup = entry.isHandup;
    Add(changed);
}

uint32_t SortAudienceMap::FindUserIdByRtcUserId(std::string_view rtcUserId) const {
    const Order& order = InOrder();
    // If several records have this id, the first in the sorted order wins. An empty id could match
    // a record without one, so it is rejected below.
    const auto found = std::ranges::find_if(
        order, [&](const tagQvoAudienceInfo* participant) { return participant->rtcUserId == rtcUserId; });
    if (!rtcUserId.empty() && found != order.end()) return (*found)->userId;
    LOG(Error) << "userId not find userid, rtc user id:" << rtcUserId;
    return 0;
}

void SortAudienceMap::PrintSortList() const {
    constexpr size_t kTooLong = 30;
    // A list of 29 is written, one of 30 is not. The check comes first, so that nothing is sorted
    // or put together in vain.
    if (Size() >= kTooLong || !LogStream::IsOn(LogStream::Info)) return;
    constexpr auto mask = &commonutil::PublicUtil::FilterSensitiveWord;
    std::string text;
    for (const tagQvoAudienceInfo* participant : InOrder()) {
        text += "name=" + mask(participant->name) + ",number=" + mask(participant->number) +
                ",participantId=" + participant->participantId +
                ",clientDeviceType=" + std::to_string(participant->clientDeviceType) +
                ",userId=" + std::to_string(participant->userId) +
                ",speakable=" + std::to_string(participant->speakable) +
                ",allowSpeakTime=" + participant->allowSpeakTime +
                ",isMute=" + std::to_string(participant->isMute) + ",userAgent=" + participant->userAgent +
                ';';
    }
    LOG(Info) << text;
}

MemberLists& MemberLists::Get() {
    static auto& lists = *new MemberLists;
    return lists;
}

void MemberLists::DeleteMember(uint32_t userId) {
    // Has to happen before the loop, which removes the participant from `offline` and would make
    // this test fail. The userId would then stay in leftInOrder.
    if (offline.IsExistMem(userId)) std::erase(leftInOrder, userId);
    for (SortMemberMap* list : {&all, &audio, &video, &offline, &handsUp, &realAudio}) list->Delete(userId);
}

// Leaves `special`, `sharer` and the two lists of rejoins as they are.
void MemberLists::Delete(uint32_t userId) {
    DeleteMember(userId);
    audience.Delete(userId);
    audienceHandsUp.Delete(userId);
    waiting.Delete(userId);
}
