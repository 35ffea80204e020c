/*
 * Calls a function with bad arguments that are made from its parameter types alone. Call takes the
 * types from a function pointer, and CallWith lets one Arguments object make a value for each of
 * them. Records are filled field by field through Garble, which descends into arrays and inner
 * records. Whatever a pointer refers to is owned by the Arguments object, so it lives until the
 * function has returned.
 */
#pragma once

#include <algorithm>
#include <array>
#include <cmath>
#include <memory>
#include <vector>

#include "qvo/sdk/list.h"
#include "support/filled_records.h"

/// Arguments as a careless application may pass them: null pointers, empty records, texts without a
/// terminating zero, and all of these with meaningless numbers.
enum class BadInput { Null, Empty, Unterminated, Worst };
constexpr BadInput kBadInputs[] = {BadInput::Null, BadInput::Empty, BadInput::Unterminated, BadInput::Worst};

// Null gives 0, Worst gives -1, and the other two give 1. So an empty record, whose own numbers
// are 0, can come with a count of one.
constexpr int NumberOf(BadInput input) {
    return input == BadInput::Null ? 0 : input == BadInput::Worst ? -1 : 1;
}

template <class List>
concept TakesNull = requires(List& list) {
    list.push_back(nullptr);
};

template <class Field>
void Garble(Field& field, BadInput input) {
    if constexpr (copying::kIsText<Field>) {
        // This also overwrites the last character, so no terminating zero is left. The comparison
        // relies on the order of the enumerators: Worst has to come after Unterminated.
        if (input >= BadInput::Unterminated) std::ranges::fill(field, 'A');
    } else if constexpr (std::is_array_v<Field>) {
        for (auto& item : field) Garble(item, input);
    } else if constexpr (records::Known<Field>) {
        RecordFields<Field>::Visit(field, [&](const char*, auto& inner) { Garble(inner, input); });
    } else if constexpr (records::Number<Field>) {
        field = static_cast<Field>(input == BadInput::Empty ? 0 : NumberOf(input));
    }
}

/// Returns a record whose fields are filled as `input` says. Pointers in it are null.
template <class Record>
Record BadRecord(BadInput input) {
    Record record{};
    Garble(record, input);
    return record;
}

/// The arguments of one call. They are freed when the function has returned.
class Arguments {
public:
    Arguments(BadInput input, bool hasArrays)
        : m_input(input), m_number(NumberOf(input)), m_hasArrays(hasArrays) {}

    template <class Argument>
    Argument Make() {
        using Target = std::remove_cvref_t<std::remove_pointer_t<Argument>>;
        if constexpr (records::Number<Argument>) {
            // A number beside a pointer may be the length of an array, and just one item is kept
            // for it. So -1 becomes 1 here, while a function without such pointers does get the
            // -1.
            return static_cast<Argument>(m_hasArrays ? std::abs(m_number) : m_number);
        } else if constexpr (std::is_class_v<Argument>) {
            return BadRecord<Argument>(m_input);
        } else if constexpr (std::is_reference_v<Argument>) {
            return *Keep(BadRecord<Target>(m_input));
        } else if (m_input == BadInput::Null) {
            return nullptr;
        } else if constexpr (TakesNull<Target>) {
            return Keep(ListOfOne(static_cast<const Target*>(nullptr)));
        } else if constexpr (std::is_function_v<Target> || IsInterface<Target>()) {
            return nullptr;
        } else if constexpr (std::is_same_v<Argument, const char*>) {
            // Even the long text ends with a zero, because its length cannot be told from the
            // pointer.
            return Keep<std::string>(std::string(m_input >= BadInput::Unterminated ? 5000 : 0, 'A'))->c_str();
        } else if constexpr (records::Known<Target>) {
            return Keep(BadRecord<Target>(m_input));
        } else if constexpr (std::is_class_v<Target> && requires { Target{}; }) {
            return Keep(Target{});
        } else {
            // A type that is not known here gets 64 * 8 = 512 zeroed bytes to point to.
            return reinterpret_cast<Argument>(Keep<std::array<uint64_t, 64>>({}));
        }
    }

private:
    template <class Target>
    static constexpr bool IsInterface() {
        // A type that is merely declared has no size, and is_abstract must not be asked about it.
        if constexpr (requires { sizeof(Target); }) return std::is_abstract_v<Target>;
        return false;
    }
    template <class Object>
    Object* Keep(Object object) {
        const auto kept = std::make_shared<Object>(std::move(object));
        // A shared pointer to void still destroys the object as its real type. The object has its
        // own place on the heap, so growth of the vector does not move it.
        m_kept.push_back(kept);
        return kept.get();
    }

    template <class Item>
    QVOSDK::QvoListImpl<Item> ListOfOne(const QVOSDK::QvoList<Item>*) const {
        const Item item = BadRecord<Item>(m_input);
        QVOSDK::QvoListImpl<Item> list;
        list.push_back(&item);
        return list;
    }

    const BadInput m_input;
    const int m_number;
    const bool m_hasArrays;
    std::vector<std::shared_ptr<void>> m_kept;
};

template <class Argument>
inline constexpr bool kIsArray = std::is_pointer_v<Argument> && !std::is_same_v<Argument, const char*>;

template <class... Args, class Function>
void CallWith(Function function, BadInput input) {
    Arguments arguments(input, (kIsArray<Args> || ...));
    function(arguments.Make<Args>()...);
}
template <class Result, class... Args>
void Call(Result (*function)(Args...), BadInput input) {
    CallWith<Args...>(function, input);
}
