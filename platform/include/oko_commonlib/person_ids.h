#pragma once

#include <concepts>
#include <string>
#include <string_view>

/// An id of a participant. A plain text has to be converted explicitly, and the type names the kind of id.
/// After that, the compiler does not accept it where another kind of id is expected.
template <class Kind>
class PersonId : public std::string {
public:
    PersonId() = default;
    explicit PersonId(std::string_view text) : std::string(text) {}
    template <class Other>
    PersonId(const PersonId<Other>&) = delete;
};

template <class Kind, class Other>
bool operator==(const PersonId<Kind>& left, const PersonId<Other>& right) {
    static_assert(std::same_as<Kind, Other>, "names of two kinds");
    return static_cast<const std::string&>(left) == static_cast<const std::string&>(right);
}

using ParticipantId = PersonId<struct AtTheServers>;
using EngineId = PersonId<struct InTheMediaEngine>;
