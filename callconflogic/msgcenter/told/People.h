#pragma once

#include <algorithm>
#include <unordered_map>
#include <vector>

#include "msgcenter/told/Told.h"
#include "util/Copy.h"
#include "util/OwnedRecord.h"

// Lists of people for the application, and how they follow the lists of the members subsystem.

namespace qvoconflogic {

/// Copies a field; true when it had another value.
template <class To, class From>
bool Take(To& to, const From& from) {
    if constexpr (copying::kIsText<To>) {
        const std::string_view text = copying::TextOf(from);
        if (copying::TextOf(to) == (text.size() < sizeof to ? text : std::string_view())) return false;
        CopyText(to, text);
        return true;
    } else {
        return std::exchange(to, static_cast<To>(from)) != to;
    }
}

/// TAKE_FIELDS(to, from, name, state, ...): copies the fields; true when one of them had another value.
#define TAKE_FIELDS(to, from, ...)                                                                       \
    [](auto& target, const auto& source) { return (0 QVO_FOR_EACH(QVO_TAKE_FIELD, __VA_ARGS__)) != 0; }( \
        to, from)
#define QVO_TAKE_FIELD(field) +Take(target.field, source.field)

/// The record of a participant, or of one of the audience, brought up to date. True when the application has
/// something new to see.
bool TakePerson(QVOSDK::tagAttendeeInfo& told, const tagQvoMemberInfo& member);
bool TakePerson(QVOSDK::tagAttendeeInfo& told, const tagQvoAudienceInfo& member);

/// Brings a list in line with people in their present order, at the cost of what has changed: records stay
/// where they are, or move, and only those of `changes` are compared. `take` brings a record up to date. True
/// when somebody came, went or moved, or when `take` says so.
template <class Person, class TakeFunc>
bool RefreshPeople(SharedItems<QVOSDK::tagAttendeeInfo>& told, const std::vector<const Person*>& people,
                   const PeopleChanges& changes, TakeFunc take) {
    std::vector<QVOSDK::tagAttendeeInfo>& items = told.Edit();
    const auto isSame = [](const QVOSDK::tagAttendeeInfo& item, const Person* person) {
        return item.userId == person->userId;
    };
    const auto begin = std::ranges::mismatch(items, people, isSame).in1;
    const size_t first = begin - items.begin();
    const bool isMoved = first != items.size() || first != people.size();
    std::unordered_map<uint32_t, QVOSDK::tagAttendeeInfo> moved;
    size_t last = first;
    if (isMoved) {
        const size_t common = std::min(items.size(), people.size()) - first;
        size_t behind = 0;
        while (behind < common &&
               isSame(items[items.size() - 1 - behind], people[people.size() - 1 - behind])) {
            ++behind;
        }
        const auto end = items.end() - behind;
        for (auto item = begin; item != end; ++item) moved.emplace(item->userId, *item);
        last = people.size() - behind;
        if (people.size() > items.size()) {
            items.insert(end, people.size() - items.size(), {});
        } else {
            items.erase(end - (items.size() - people.size()), end);
        }
    }

    bool isChanged = isMoved;
    for (size_t i = 0; i < people.size(); ++i) {
        bool isNew = false;
        if (i >= first && i < last) {
            const auto known = moved.find(people[i]->userId);
            isNew = known == moved.end();
            items[i] = isNew ? QVOSDK::tagAttendeeInfo{} : known->second;
        }
        if (isNew || changes.Has(people[i]->userId)) isChanged |= take(items[i], *people[i]);
    }
    return isChanged;
}

}  // namespace qvoconflogic
