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
enum class Care { Nothing, Empty, Endless, Worst };
constexpr Care kCares[] = {Care::Nothing, Care::Empty, Care::Endless, Care::Worst};

constexpr int NumberOf(Care care) {
    return care == Care::Nothing ? 0 : care == Care::Worst ? -1 : 1;
}

template <class List>
concept TakesNull = requires(List& list) {
    list.push_back(nullptr);
};

template <class Field>
void Spoil(Field& field, Care care) {
    if constexpr (copying::kIsText<Field>) {
        if (care >= Care::Endless) std::ranges::fill(field, 'A');
    } else if constexpr (std::is_array_v<Field>) {
        for (auto& item : field) Spoil(item, care);
    } else if constexpr (records::Known<Field>) {
        RecordFields<Field>::Visit(field, [&](const char*, auto& inner) { Spoil(inner, care); });
    } else if constexpr (records::Number<Field>) {
        field = static_cast<Field>(care == Care::Empty ? 0 : NumberOf(care));
    }
}

/// Returns a record whose fields are filled as `care` says. Pointers in it are null.
template <class Record>
Record Spoilt(Care care) {
    Record record{};
    Spoil(record, care);
    return record;
}

/// The arguments of one call. They are freed when the function has returned.
class Arguments {
public:
    Arguments(Care care, bool hasArrays) : m_care(care), m_number(NumberOf(care)), m_hasArrays(hasArrays) {}

    template <class Argument>
    Argument Make() {
        using Target = std::remove_cvref_t<std::remove_pointer_t<Argument>>;
        if constexpr (records::Number<Argument>) {
            return static_cast<Argument>(m_hasArrays ? std::abs(m_number) : m_number);
        } else if constexpr (std::is_class_v<Argument>) {
            return Spoilt<Argument>(m_care);
        } else if constexpr (std::is_reference_v<Argument>) {
            return *Keep(Spoilt<Target>(m_care));
        } else if (m_care == Care::Nothing) {
            return nullptr;
        } else if constexpr (TakesNull<Target>) {
            return Keep(ListOfOne(static_cast<const Target*>(nullptr)));
        } else if constexpr (std::is_function_v<Target> || IsInterface<Target>()) {
            return nullptr;
        } else if constexpr (std::is_same_v<Argument, const char*>) {
            return Keep<std::string>(std::string(m_care >= Care::Endless ? 5000 : 0, 'A'))->c_str();
        } else if constexpr (records::Known<Target>) {
            return Keep(Spoilt<Target>(m_care));
        } else if constexpr (std::is_class_v<Target> && requires { Target{}; }) {
            return Keep(Target{});
        } else {
            return reinterpret_cast<Argument>(Keep<std::array<uint64_t, 64>>({}));
        }
    }

private:
    template <class Target>
    static constexpr bool IsInterface() {
        if constexpr (requires { sizeof(Target); }) return std::is_abstract_v<Target>;
        return false;
    }
    template <class Object>
    Object* Keep(Object object) {
        const auto kept = std::make_shared<Object>(std::move(object));
        m_kept.push_back(kept);
        return kept.get();
    }

    template <class Item>
    QVOSDK::QvoListImpl<Item> ListOfOne(const QVOSDK::QvoList<Item>*) const {
        const Item item = Spoilt<Item>(m_care);
        QVOSDK::QvoListImpl<Item> list;
        list.push_back(&item);
        return list;
    }

    const Care m_care;
    const int m_number;
    const bool m_hasArrays;
    std::vector<std::shared_ptr<void>> m_kept;
};

template <class Argument>
inline constexpr bool kIsArray = std::is_pointer_v<Argument> && !std::is_same_v<Argument, const char*>;

template <class... Args, class Function>
void CallWith(Function function, Care care) {
    Arguments arguments(care, (kIsArray<Args> || ...));
    function(arguments.Make<Args>()...);
}
template <class Result, class... Args>
void Call(Result (*function)(Args...), Care care) {
    CallWith<Args...>(function, care);
}
