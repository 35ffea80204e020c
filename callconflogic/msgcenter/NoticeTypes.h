#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <type_traits>
#include <vector>

/// Finds the record type of a notification. The table is in NoticeRecords.h. Only sources that send or read a
/// notification with a record include it, so a new row does not compile all others again.
namespace notices {

template <uint32_t msgId>
struct RecordOf {
    using Type = void;
};

/// The record type that a sender's argument points to.
template <class Data>
struct HeldBy {
    using Type = Data;
};
template <class Record>
struct HeldBy<Record*> {
    using Type = std::remove_const_t<Record>;
};
template <class Record>
struct HeldBy<std::shared_ptr<Record>> : HeldBy<Record*> {};
template <class Record>
struct HeldBy<std::span<Record>> : HeldBy<Record*> {};
template <class Record>
struct HeldBy<std::vector<Record>> : HeldBy<Record*> {};

}  // namespace notices

template <uint32_t msgId>
using NoticeRecord = typename notices::RecordOf<msgId>::Type;
template <class Data>
using NoticeHeldBy = typename notices::HeldBy<std::decay_t<Data>>::Type;
