#pragma once

#include <algorithm>
#include <cstdint>
#include <iterator>
#include <source_location>
#include <span>
#include <string>
#include <tuple>
#include <type_traits>
#include <utility>
#include <vector>

#include "msgcenter/MsgMainThreadMgr.h"
#include "util/Log.h"
#include "util/OwnedRecord.h"

// Brings events from a media engine's thread to the logic thread. An event copies its arguments, because the
// engine's memory is valid only during the call, and the engine never waits:
//
//     void onActiveSpeaker(const char* userId) override {
//         Event().To(&NMXNotifyImpl::HandleRtcNotifyActiveSpeaker, userId);
//     }

namespace engineevent {

inline const char* Text(const char* text) {
    return text ? text : "";
}

template <class Item>
std::span<const Item> List(const Item* items, uint32_t count) {
    return items ? std::span(items, count) : std::span<const Item>();
}

/// The engine may leave out the terminating zero of a text that fills its field. Only user ids are read as
/// texts.
template <class Record>
void EndUserId(Record& record) {
    if constexpr (requires { requires std::is_array_v<decltype(record.userId)>; }) {
        std::end(record.userId)[-1] = '\0';
    }
}

/// Copies an engine's record together with the list that it points to.
template <class Record>
OwnedRecord<Record> CopyList(const Record& source) {
    using Item = std::remove_cvref_t<decltype(*source.items)>;
    const std::span<const Item> items = List(source.items, source.size);
    OwnedRecord<Record> copy;
    *copy = source;
    copy->size = static_cast<uint32_t>(items.size());
    Item* target = copy.template NewArray<Item>(items.size());
    std::ranges::copy(items, target);
    for (Item& item : std::span(target, items.size())) EndUserId(item);
    copy->items = target;
    return copy;
}

/// Copies an argument for the task.
template <class Param, class Arg>
auto Keep(const Arg& arg) {
    if constexpr (std::is_same_v<Param, const std::string&>) {
        return std::string(Text(arg));
    } else if constexpr (requires { arg.begin(); }) {
        std::vector kept(arg.begin(), arg.end());
        for (auto& item : kept) EndUserId(item);
        return kept;
    } else {
        auto kept = arg;
        EndUserId(kept);
        return kept;
    }
}
/// Passes the copy on to the receiver.
template <class Arg>
const Arg& Give(const Arg& kept) {
    return kept;
}
template <class Record>
const Record& Give(const OwnedRecord<Record>& kept) {
    return *kept;
}

/// An event of an engine, on its way to the logic thread. The log names it after the method that the engine
/// has called.
class Event {
public:
    explicit Event(std::source_location where = std::source_location::current())
        : m_name(where.function_name()) {}

    /// Hands copies of the arguments to a receiver on the logic thread.
    template <class... Params, class... Args>
    void To(void (*receiver)(Params...), const Args&... args) const {
        Run([receiver, kept = std::tuple(Keep<Params>(args)...)] {
            std::apply([&](const auto&... arg) { receiver(Give(arg)...); }, kept);
        });
    }
    /// Runs `work` on the logic thread. `work` must own everything that it uses.
    template <class F>
    void Run(F work) const {
        PostToLogic(m_name, std::move(work));
    }

private:
    const char* m_name;
};

/// Returns false if the record is missing. The caller then has to drop the event.
inline bool HasRecord(const void* record, const char* failure = "info is null",
                      std::source_location where = std::source_location::current()) {
    if (!record) LOG_AT(where, Error) << failure;
    return record != nullptr;
}

}  // namespace engineevent
