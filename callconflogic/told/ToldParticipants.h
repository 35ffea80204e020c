#pragma once

#include <algorithm>
#include <cstdint>
#include <memory>
#include <span>
#include <unordered_map>
#include <unordered_set>
#include <utility>
#include <vector>

#include "qvo/sdk/attendee.h"
#include "util/SharedItems.h"

// How the application's lists of participants follow the lists in MemberLists.

namespace qvoconflogic {

/// Brings items into another order in place: item `i` becomes what item `from[i]` was.
template <class Item>
void Rearrange(std::span<Item> items, std::vector<size_t> from) {
    for (size_t start = 0; start < items.size(); ++start) {
        if (from[start] == start) continue;
        Item first = std::move(items[start]);
        size_t place = start;
        while (from[place] != start) {
            items[place] = std::move(items[from[place]]);
            place = std::exchange(from[place], place);
        }
        items[place] = std::move(first);
        from[place] = place;
    }
}

/// Moves the last item to the front, or the first one to the end.
template <class Item>
void MoveOne(std::span<Item> items, bool isToFront) {
    if (isToFront) {
        Item moved = std::move(items.back());
        std::move_backward(items.begin(), items.end() - 1, items.end());
        items.front() = std::move(moved);
    } else {
        Item moved = std::move(items.front());
        std::move(items.begin() + 1, items.end(), items.begin());
        items.back() = std::move(moved);
    }
}

/// A list of participants as the application was last told. Follow brings it up to date.
template <class Person>
class ToldParticipants {
    using Item = QVOSDK::tagAttendeeInfo;

public:
    const std::vector<Item>& operator*() const { return *m_items; }
    const std::vector<Item>* operator->() const { return &*m_items; }
    std::shared_ptr<const std::vector<Item>> Share() const { return m_items.Share(); }

    bool Has(uint32_t userId) const {
        return std::ranges::any_of(m_people, [=](const auto& person) { return person->userId == userId; });
    }

    /// Something about this participant has changed that is not in the record.
    void Touch(uint32_t userId) { m_touched.insert(userId); }

    /// Brings the list up to date with `people`, in this order. Records never change, so a record that is
    /// still at the same place is skipped: the cost depends on the number of changes. `take` updates an item.
    /// Returns true if a participant came, went or moved, or if `take` returned true.
    template <class People, class TakeFunc>
    bool Follow(const People& people, const std::vector<const Person*>& order, TakeFunc take) {
        const size_t first = std::ranges::mismatch(m_people, order, IsSame).in1 - m_people.begin();
        const size_t common = std::min(m_people.size(), order.size()) - first;
        size_t behind = 0;
        while (behind < common && IsSame(*(m_people.end() - 1 - behind), *(order.end() - 1 - behind)))
            ++behind;

        const size_t last = order.size() - behind;
        bool isChanged = false;
        if (first != last || order.size() != m_people.size()) {
            isChanged = Move(first, m_people.size() - behind, {order.begin() + first, order.begin() + last});
        }
        for (size_t i = first; i < last; ++i) {
            if (IsSame(m_people[i], order[i])) continue;
            m_people[i] = people.Share(order[i]->userId);
            isChanged |= take(m_items.Edit()[i], *order[i]);
        }
        for (const uint32_t userId : std::exchange(m_touched, {})) {
            const auto found = std::ranges::find(order, people.Find(userId));
            if (found != order.end()) isChanged |= take(m_items.Edit()[found - order.begin()], **found);
        }
        return isChanged;
    }

private:
    static bool IsSame(const std::shared_ptr<const Person>& known, const Person* person) {
        return known.get() == person;
    }

    /// Handles the most frequent change without comparing all records: one participant has moved from one end
    /// of this part of the list to the other. Returns false if anything else has changed.
    bool MoveWhoMoved(size_t first, size_t end, std::span<const Person* const> people) {
        const std::span known(m_people.begin() + first, m_people.begin() + end);
        if (known.size() != people.size() || people.size() < 2) return false;
        const bool isToFront = known.back()->userId == people.front()->userId;
        if (!isToFront && known.front()->userId != people.back()->userId) return false;
        const size_t others = people.size() - 1;
        if (!std::ranges::equal(known.subspan(isToFront ? 0 : 1, others),
                                people.subspan(isToFront ? 1 : 0, others), IsSame)) {
            return false;
        }
        MoveOne(known, isToFront);
        MoveOne(std::span(m_items.Edit()).subspan(first, people.size()), isToFront);
        return true;
    }

    /// Sorts the items of a part of the list as `people` are sorted, with empty items for newcomers. Returns
    /// false if no participant came, went or moved.
    bool Move(size_t first, size_t end, std::span<const Person* const> people) {
        if (MoveWhoMoved(first, end, people)) return true;
        const size_t room = std::max(end - first, people.size());
        std::unordered_map<uint32_t, size_t> places;
        for (size_t i = first; i < end; ++i) places.emplace(m_people[i]->userId, i - first);
        constexpr size_t kNone = ~size_t{0};
        std::vector<size_t> from(room, kNone);
        std::vector<bool> isTaken(room);
        for (size_t i = 0; i < people.size(); ++i) {
            const auto known = places.find(people[i]->userId);
            if (known != places.end()) isTaken[from[i] = known->second] = true;
        }

        std::vector<Item>& items = m_items.Edit(m_people.size() + first + room - end);
        items.insert(items.begin() + end, first + room - end, {});
        m_people.insert(m_people.begin() + end, first + room - end, {});
        bool isChanged = false;
        size_t free = 0;  // newcomers get the places of participants who left
        for (size_t& place : from) {
            if (place != kNone) continue;
            while (isTaken[free]) ++free;
            place = free++;
            isChanged = true;
            if (place >= end - first) continue;  // an empty one already
            items[first + place] = {};
            m_people[first + place].reset();
        }
        isChanged |= !std::ranges::is_sorted(from);
        Rearrange(std::span(items).subspan(first, room), from);
        Rearrange(std::span(m_people).subspan(first, room), from);
        items.erase(items.begin() + first + people.size(), items.begin() + first + room);
        m_people.erase(m_people.begin() + first + people.size(), m_people.begin() + first + room);
        return isChanged;
    }

    SharedItems<Item> m_items;
    std::vector<std::shared_ptr<const Person>> m_people;  // the participants in `m_items`
    std::unordered_set<uint32_t> m_touched;
};

}  // namespace qvoconflogic
