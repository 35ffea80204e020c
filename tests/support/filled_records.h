#pragma once

#include <set>
#include <string>
#include <type_traits>
#include <vector>

#include "PeopleFields.h"
#include "util/Copy.h"
#include "util/OwnedRecord.h"
#include "util/Secret.h"

// For tests of functions that copy whole records. Each field of the original gets a different value, so the
// test names a field that is lost or swapped:
//
//     EXPECT_THAT(Lost<tagCONFCTRL_S_CONF_INCOMING_INFO>(toLocal), ElementsAre("confServerType"));

using namespace QVOSDK;

namespace records {

template <class Field>
concept Known = requires {
    sizeof(RecordFields<Field>);
};
template <class Field>
concept Number = std::is_arithmetic_v<Field> || std::is_enum_v<Field>;

template <class Field>
void Fill(Field& field, uint32_t& value) {
    if constexpr (copying::kIsText<Field>) {
        CopyText(field, std::to_string(++value));
    } else if constexpr (std::is_array_v<Field>) {
        for (auto& item : field) Fill(item, value);
    } else if constexpr (Known<Field>) {
        RecordFields<Field>::Visit(field, [&](const char*, auto& inner) { Fill(inner, value); });
    } else if constexpr (Number<Field>) {
        field = static_cast<Field>(++value);
    }
}

template <class Field>
std::string Show(const Field& field) {
    if constexpr (Number<Field>) {
        return std::to_string(+field);
    } else if constexpr (std::is_same_v<Field, SecretText>) {
        return std::string(field.view());
    } else if constexpr (copying::kIsText<Field> || std::is_same_v<Field, std::string>) {
        return std::string(copying::TextOf(field));
    } else if constexpr (std::is_array_v<Field>) {
        std::string items;
        for (const auto& item : field) items += Show(item) + ' ';
        return items;
    } else {
        return {};
    }
}

/// The names of the fields with their values, including those of records within the record.
using Values = std::set<std::pair<std::string, std::string>>;

template <class Record>
void Read(Values& values, const Record& record) {
    RecordFields<Record>::Visit(record, [&](const char* name, const auto& field) {
        if constexpr (Known<std::remove_cvref_t<decltype(field)>>) {
            Read(values, field);
        } else {
            values.emplace(name, Show(field));
        }
    });
}

template <class First, class Second>
std::vector<std::string> OnlyInFirst(const First& first, const Second& second) {
    Values fields;
    Values others;
    Read(fields, first);
    Read(others, second);
    std::vector<std::string> names;
    for (const auto& field : fields) {
        if (!others.contains(field)) names.push_back(field.first);
    }
    return names;
}

template <class Record>
const Record& Get(const Record& record) {
    return record;
}
template <class Record>
const Record& Get(const OwnedRecord<Record>& record) {
    return *record;
}

}  // namespace records

/// A record with a different value in every field, from 1001 on. Pointers are null.
template <class Record>
Record Filled() {
    Record record{};
    uint32_t value = 1000;
    records::Fill(record, value);
    return record;
}

/// The fields whose values do not arrive under the same name in a copy, in alphabetical order.
template <class Original, class Copy>
std::vector<std::string> Lost(Copy copy) {
    const auto original = Filled<Original>();
    return records::OnlyInFirst(original, records::Get(copy(original)));
}
/// The fields of a copy whose values differ from those of the original's fields with the same name.
template <class Original, class Copy>
std::vector<std::string> AddedFields(Copy copy) {
    const auto original = Filled<Original>();
    return records::OnlyInFirst(records::Get(copy(original)), original);
}
