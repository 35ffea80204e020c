/*
 * Checks that the texts of conference control events cannot hand the application an address of a
 * local file. For the events of the list, Fill writes such an address into the texts of a record,
 * following arrays, inner records and pointers. EndEventTexts then works on that same record, and
 * FindLetters walks it in the same way to collect the address fields that are not empty.
 */
#include <gmock/gmock.h>

#include "msgcenter/EventTexts.h"
#include "oko_confctrl/event_records.h"
#include "qvo/capi.h"
#include "sim/confctrl.h"
#include "support/application.h"
#include "support/filled_records.h"

namespace {

constexpr char kLetter[] = "file:///home/olivia/letter";

/// Gives every text the same value, and every list one item.
template <class Field>
void Fill(Field& field) {
    // Has to come before the test for arrays, because a text field can be an array too and would
    // otherwise be filled character by character.
    if constexpr (copying::kIsText<Field>) {
        CopyText(field, kLetter);
    } else if constexpr (std::is_array_v<Field>) {
        for (auto& item : field) Fill(item);
    } else if constexpr (records::Known<Field>) {
        RecordFields<Field>::Visit(field, [](const char*, auto& inner) { Fill(inner); });
    } else if constexpr (records::Number<Field>) {
        // Counts become 1 like other numbers, which agrees with the single item that a pointer
        // gets below.
        field = static_cast<Field>(1);
    } else if constexpr (std::is_pointer_v<Field> && records::Known<std::remove_pointer_t<Field>>) {
        field = sim::NewInner<std::remove_pointer_t<Field>>(1);
        Fill(*field);
    }
}

/// Addresses to which the library itself connects.
bool IsOfServer(const std::string& name) {
    // Compares whole names, so a field that merely contains one of these is still checked.
    return std::set<std::string>{"proxyServerUrl", "serverUrl", "siteUrl", "regionUrl"}.contains(name);
}

template <class Field>
void FindLetters(const std::string& name, Field& field, std::set<std::string>& found) {
    if constexpr (copying::kIsText<Field>) {
        // An address is recognised by its field name alone, and the search respects case: "Uri" or
        // "Url" must occur in it.
        const bool isAddress = name.find("Uri") != name.npos || name.find("Url") != name.npos;
        if (isAddress && !IsOfServer(name) && *field) found.insert(name);
    } else if constexpr (std::is_array_v<Field>) {
        // Items of an array, and records behind a pointer, are searched under the name of the
        // outer field. Fields of a record bring their own names.
        for (auto& item : field) FindLetters(name, item, found);
    } else if constexpr (records::Known<Field>) {
        RecordFields<Field>::Visit(field,
                                   [&](const char* inner, auto& value) { FindLetters(inner, value, found); });
    } else if constexpr (std::is_pointer_v<Field> && records::Known<std::remove_pointer_t<Field>>) {
        FindLetters(name, *field, found);
    }
}

template <uint32_t event>
void ExpectNoLetter(const char* name) {
    using Record = typename OkoEvent<event>::Record;
    if constexpr (records::Known<Record>) {
        // The record starts zeroed, so fields of a kind that Fill passes over are null or 0.
        const auto record = std::make_unique<Record>();
        Fill(*record);
        // The payload borrows the record instead of copying it, so the changes can be seen in
        // `record` afterwards.
        EndEventTexts<event>(MsgPayload::Borrow(record.get(), sizeof *record));
        std::set<std::string> found;
        FindLetters("", *record, found);
        EXPECT_THAT(found, testing::IsEmpty()) << name;
    }
}

/// The application opens these addresses or passes them on.
TEST(EventAddresses, LeadToPagesOfTheWebOnly) {
#define EXPECT_NO_LETTER(id, name) ExpectNoLetter<id>(#name);
    OKO_CONFCTRL_EVENTS(EXPECT_NO_LETTER)
#undef EXPECT_NO_LETTER
}

}  // namespace
