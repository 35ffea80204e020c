#pragma once

#include <algorithm>
#include <cerrno>
#include <cstddef>
#include <cstring>
#include <source_location>
#include <string>
#include <string_view>
#include <type_traits>

#include "util/Log.h"

// Copies between records. If a text does not fit into its field, the field stays empty. This is logged once
// for each copying statement.

namespace copying {

template <size_t N>
std::string_view TextOf(const char (&field)[N]) {
    return {field, strnlen(field, N)};
}
// A template, because for an array the compiler would prefer a plain const char* to the function above.
template <class Text>
concept Pointer = std::is_pointer_v<Text>;
template <class Text>
concept Class = std::is_class_v<Text>;

template <Pointer Text>
std::string_view TextOf(const Text& text) {
    return text ? std::string_view(text) : std::string_view();
}
template <Class Text>
std::string_view TextOf(const Text& text) {
    return text;
}

template <class T>
inline constexpr bool kIsText = false;
template <size_t N>
inline constexpr bool kIsText<char[N]> = true;

/// Returns 0, or an error if a text does not fit.
template <class To, class From>
int Field(To& to, const From& from) {
    if constexpr (kIsText<To>) {
        const std::string_view text = TextOf(from);
        const bool fits = text.size() < sizeof to;
        if (fits && !text.empty()) std::memmove(to, text.data(), text.size());
        to[fits ? text.size() : 0] = '\0';
        return fits ? 0 : ERANGE;
    } else if constexpr (std::is_array_v<To>) {
        static_assert(std::extent_v<To> == std::extent_v<From>);
        int errors = 0;
        for (size_t i = 0; i < std::extent_v<To>; ++i) errors += Field(to[i], from[i]);
        return errors;
    } else if constexpr (std::is_class_v<To> && kIsText<From>) {
        to = TextOf(from);
    } else if constexpr (std::is_class_v<To>) {
        to = from;
    } else {
        to = static_cast<To>(from);
    }
    return 0;
}

inline int Report(int errors, std::source_location where) {
    if (errors) LOG_AT(where, Error) << "secure func return err: " << errors;
    return errors;
}

}  // namespace copying

/// Copies one text into a field. Returns 0, or an error if the text does not fit.
template <size_t N, class Text>
int CopyText(char (&to)[N], const Text& from, std::source_location where = std::source_location::current()) {
    return copying::Report(copying::Field(to, from), where);
}

/// COPY_FIELDS(to, from, name, state, ...): copies the named fields from one record to another. They may be
/// texts, numbers or arrays. Returns 0, or the sum of the errors.
#define COPY_FIELDS(to, from, ...)                                                                          \
    copying::Report(                                                                                        \
        [](auto& target, const auto& source) { return 0 QVO_FOR_EACH(QVO_COPY_FIELD, __VA_ARGS__); }(to,    \
                                                                                                     from), \
        std::source_location::current())

#define QVO_COPY_FIELD(field) +copying::Field(target.field, source.field)

#define QVO_PARENS ()
#define QVO_REPEAT(...) QVO_REPEAT3(QVO_REPEAT3(QVO_REPEAT3(QVO_REPEAT3(__VA_ARGS__))))
#define QVO_REPEAT3(...) QVO_REPEAT2(QVO_REPEAT2(QVO_REPEAT2(QVO_REPEAT2(__VA_ARGS__))))
#define QVO_REPEAT2(...) QVO_REPEAT1(QVO_REPEAT1(QVO_REPEAT1(QVO_REPEAT1(__VA_ARGS__))))
#define QVO_REPEAT1(...) __VA_ARGS__
#define QVO_FOR_EACH(macro, ...) __VA_OPT__(QVO_REPEAT(QVO_FOR_EACH_STEP(macro, __VA_ARGS__)))
#define QVO_FOR_EACH_STEP(macro, first, ...) \
    macro(first) __VA_OPT__(QVO_FOR_EACH_AGAIN QVO_PARENS(macro, __VA_ARGS__))
#define QVO_FOR_EACH_AGAIN() QVO_FOR_EACH_STEP
