#pragma once

#include <array>
#include <cstring>
#include <source_location>
#include <string>
#include <string_view>
#include <type_traits>

#include "told/UIDispatcher.h"
#include "util/Copy.h"
#include "util/Log.h"

/// Compares new values with what the application has been told, keeps those that have changed, and reports
/// them to the application. One line of the log then names all changes.
///
///     static constexpr ChangeRow<ConfStatus> kRows[] = {
///         Change<&ConfStatus::isLocked, &IQvoConfStateNotifyCallback::OnConfIsLockedChanged>(), ...};
///     ChangeReport report;
///     report.Run(told, now, kRows);
class ChangeReport;

/// One field of a record, and what is to happen when it changes.
template <class Record>
struct ChangeRow {
    using Action = void (*)(ChangeReport& report, std::string_view note, Record& told, const Record& now);
    /// For a record that was reset: sets the fields whose values have ended back to what the application
    /// knows.
    using Resumption = void (*)(Record& told, const Record& heard, const Record& now);
    std::string_view note;
    Action compare;
    Resumption resume = nullptr;
};

class ChangeReport {
public:
    explicit ChangeReport(const char* title = "", const char* module = logging::kFrequentModule,
                          std::source_location where = std::source_location::current())
        : m_title(title), m_module(module), m_where(where) {}
    ~ChangeReport() {
        if (!m_notes.empty()) QVO_LOG(m_module, Info, LogSite::At(m_where)) << m_title << m_notes;
    }
    ChangeReport(const ChangeReport&) = delete;
    ChangeReport& operator=(const ChangeReport&) = delete;

    /// Notes a change that was found elsewhere.
    void Note(std::string_view note) {
        m_notes += note;
        m_isChanged = true;
    }

    /// Keeps a changed value, and returns whether it has changed. If the note ends with a colon, the new
    /// value follows it in the log. If it contains "old", both values are logged: "oldRole:" becomes
    /// "oldRole:1, newRole:3".
    template <class Told, class Now>
    bool Keep(std::string_view note, Told& told, const Now& now) {
        if (IsSame(told, now)) return false;
        Note(note);
        if constexpr (std::is_integral_v<Told> || std::is_enum_v<Told>) {
            NoteValues(note, static_cast<int64_t>(told), static_cast<int64_t>(now));
        }
        copying::Report(copying::Field(told, now), m_where);
        return true;
    }

    template <class Record, size_t N>
    void Run(Record& told, const std::type_identity_t<Record>& now, const ChangeRow<Record> (&rows)[N]) {
        for (const ChangeRow<Record>& row : rows) row.compare(*this, row.note, told, now);
    }

    /// For a record that was reset. A value that is at its default now would not count as changed, although
    /// the application knows another one. So it is set back to what the application knows, and Run then
    /// reports its end.
    template <class Record, size_t N>
    static void Resume(Record& told, const std::type_identity_t<Record>& heard,
                       const std::type_identity_t<Record>& now, const ChangeRow<Record> (&rows)[N]) {
        for (const ChangeRow<Record>& row : rows) {
            if (row.resume) row.resume(told, heard, now);
        }
    }
    /// For rows: the same for the fields that the row compares.
    template <class Record, auto... Fields>
    static void ResumeFields(Record& told, const Record& heard, const Record& now) {
        static const Record fresh{};
        const auto resume = [](auto& value, const auto& before, const auto& next, const auto& start) {
            if (IsSame(value, start) && IsSame(next, start)) copying::Field(value, before);
        };
        (resume(told.*Fields, heard.*Fields, now.*Fields, fresh.*Fields), ...);
    }

    bool IsChanged() const { return m_isChanged; }

private:
    template <class Told, class Now>
    static bool IsSame(const Told& told, const Now& now) {
        if constexpr (copying::kIsText<Told>) {
            const std::string_view text = copying::TextOf(now);
            return copying::TextOf(told) == (text.size() < sizeof told ? text : std::string_view());
        } else if constexpr (std::is_class_v<Told>) {
            static_assert(std::is_same_v<Told, Now> && std::has_unique_object_representations_v<Told>);
            return memcmp(&told, &now, sizeof told) == 0;
        } else {
            return told == static_cast<Told>(now);
        }
    }

    void NoteValues(std::string_view note, int64_t told, int64_t now) {
        const size_t old = note.rfind("old");
        if (old != note.npos) {
            m_notes += std::to_string(told) + ", new";
            m_notes += note.substr(old + 3);
        }
        if (old != note.npos || note.ends_with(':') || note.ends_with(": ")) m_notes += std::to_string(now);
    }

    const char* m_title;
    const char* m_module;
    std::source_location m_where;
    std::string m_notes;
    bool m_isChanged = false;
};

namespace change {

/// The name of a member or a function: "OnConfIsLockedChanged". Of TellFlag<method> it is the method's.
template <auto Entity>
constexpr std::string_view NameOf() {
    std::string_view name = __PRETTY_FUNCTION__;
    name = name.substr(0, name.find_first_of(">;", name.find("Entity = ")));
    return name.substr(name.find_last_of(": &") + 1);
}

/// ", " and the name, at compile time.
template <auto Entity>
struct Note {
    static constexpr std::string_view kName = NameOf<Entity>();
    static constexpr auto kText = [] {
        std::array<char, kName.size() + 2> text{',', ' '};
        std::copy(kName.begin(), kName.end(), text.begin() + 2);
        return text;
    }();
    static constexpr std::string_view kView{kText.data(), kText.size()};
};

}  // namespace change

/// A row that compares a field, keeps a new value, and passes it to a method of the application's callback
/// object or to a function. Without a note, the log names this method or function, or else the field.
template <auto Field, auto Tells = nullptr>
class Change {
    static constexpr bool kIsTold = !std::is_null_pointer_v<decltype(Tells)>;
    static constexpr std::string_view OwnNote() {
        if constexpr (kIsTold) {
            return change::Note<Tells>::kView;
        } else {
            return change::Note<Field>::kView;
        }
    }

public:
    constexpr explicit Change(std::string_view note = OwnNote()) : m_note(note) {}

    template <class Record>
    constexpr operator ChangeRow<Record>() const {
        return {m_note,
                [](ChangeReport& report, std::string_view note, Record& told, const Record& now) {
                    if (!report.Keep(note, told.*Field, now.*Field)) return;
                    if constexpr (std::is_member_function_pointer_v<decltype(Tells)>) {
                        Tell(Tells, now.*Field);
                    } else if constexpr (kIsTold) {
                        Tells(now.*Field);
                    }
                },
                &ChangeReport::ResumeFields<Record, Field>};
    }

private:
    std::string_view m_note;
};

/// For rows: hands over whether the value is not 0.
template <auto Method>
void TellFlag(uint32_t value) {
    Tell(Method, value != 0);
}
/// For rows: hands over whether the value is 1.
template <auto Method>
void TellIsOne(uint32_t value) {
    Tell(Method, value == 1);
}
