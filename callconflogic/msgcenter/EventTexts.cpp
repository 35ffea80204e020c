/*
 * Ends the texts of an event's record in place. EndEventTexts finds the record type that belongs
 * to the event and hands it to End, which treats the record's own fields first and its lists
 * afterwards. EndListTexts and EndTextsOf call each other to go down from list to list, guided by
 * the table kLists, which tells them which count belongs to which pointer. This has to run before
 * the texts are read, since reading a text without its zero would run past its field.
 */
#include "msgcenter/EventTexts.h"

#include <concepts>
#include <span>
#include <tuple>

#include "oko_confctrl/event_records.h"
#include "util/Bounded.h"

namespace {

/// The members of a record that have the address and the length of a list.
template <class Owner, class Record>
struct List {
    using Item = Record;
    Item* Owner::*items;
    uint32_t Owner::*count;

    // The address of an inherited member names the base class as Owner, so a record that derives
    // from Owner has this list too.
    template <class Field>
    static constexpr bool IsIn() {
        return std::derived_from<Field, Owner>;
    }
};

// A record with several lists needs a row for each: tagCONFCTRL_S_BREAKOUT_SETTING_INFO has two.
// The count must be the one for its pointer, because it limits how many items are written to.
constexpr std::tuple kLists{
    List{&tagCONFCTRL_S_BREAKOUT_SETTING_INFO::subConfs, &tagCONFCTRL_S_BREAKOUT_SETTING_INFO::subConfCount},
    List{&tagCONFCTRL_S_BREAKOUT_SETTING_INFO::attendees,
         &tagCONFCTRL_S_BREAKOUT_SETTING_INFO::attendeeCount},
    List{&tagCONFCTRL_S_BREAKOUT_ATTENDEE_LIST::attendees, &tagCONFCTRL_S_BREAKOUT_ATTENDEE_LIST::count},
    List{&tagCONFCTRL_S_BREAKOUT_SUBCONF_LIST::subConfs, &tagCONFCTRL_S_BREAKOUT_SUBCONF_LIST::subConfCount},
    List{&tagCONFCTRL_S_WAITING_ROOM_MANAGER_LIST::managers, &tagCONFCTRL_S_WAITING_ROOM_MANAGER_LIST::count},
    List{&tagCONFCTRL_S_CHAT_MESSAGE::receivers, &tagCONFCTRL_S_CHAT_MESSAGE::receiverSize},
    List{&tagCONFCTRL_S_LATEST_CHAT_MESSAGE_INFO::messages,
         &tagCONFCTRL_S_LATEST_CHAT_MESSAGE_INFO::messageSize},
    List{&tagCONFCTRL_S_QUERY_CHAT_MESSAGE_RESULT::messages,
         &tagCONFCTRL_S_QUERY_CHAT_MESSAGE_RESULT::messageSize},
    List{&tagCONFCTRL_S_DOC_FILE_LIST::docFileInfo, &tagCONFCTRL_S_DOC_FILE_LIST::numOfDoc},
    List{&tagCONFCTRL_S_CONF_LIST_INFO::subConfInfo, &tagCONFCTRL_S_CONF_LIST_INFO::numOfSubConf},
    List{&tagCONFCTRL_S_CONF_LIST::confListInfo, &tagCONFCTRL_S_CONF_LIST::current_count},
    List{&tagCONFCTRL_S_CONF_INFO::attendees, &tagCONFCTRL_S_CONF_INFO::numOfAttendee},
    List{&tagCONFCTRL_S_BOOK_CYCLE_CONF_RESULT::subConfInfo,
         &tagCONFCTRL_S_BOOK_CYCLE_CONF_RESULT::numOfSubConf},
    List{&tagCONFCTRL_S_VMR_INFO::specVmrInfo, &tagCONFCTRL_S_VMR_INFO::numOfSpecVmr},
    List{&tagCONFCTRL_S_HISTORY_CONF_LIST::confInfo, &tagCONFCTRL_S_HISTORY_CONF_LIST::numOfConf},
    List{&tagCONFCTRL_S_HISTORY_CONF_ATTENDEE::attendees,
         &tagCONFCTRL_S_HISTORY_CONF_ATTENDEE::numOfAttendee},
    List{&tagCONFCTRL_S_AUDIENCE_LIST::audiences, &tagCONFCTRL_S_AUDIENCE_LIST::updateCount},
    List{&tagCONFCTRL_S_WAITING_LIST::waitings, &tagCONFCTRL_S_WAITING_LIST::updateCount},
    List{&tagCONFCTRL_S_DYNAMIC_LANGUAGE_LIST::languages, &tagCONFCTRL_S_DYNAMIC_LANGUAGE_LIST::count},
    List{&tagCONFCTRL_S_CONF_STATUS::subtitleSrcLanguages, &tagCONFCTRL_S_CONF_STATUS::subtitleSrcCount},
    List{&tagCONFCTRL_S_CONF_STATUS::subtitleDstLanguages, &tagCONFCTRL_S_CONF_STATUS::subtitleDstCount},
    List{&tagCONFCTRL_S_CONF_STATUS::interpretChannels, &tagCONFCTRL_S_CONF_STATUS::interpretChannelCount},
    List{&tagCONFCTRL_S_CONF_STATUS::participants, &tagCONFCTRL_S_CONF_STATUS::participantCount},
    List{&tagCONFCTRL_S_CONF_STATUS::speakerAccounts, &tagCONFCTRL_S_CONF_STATUS::speakerAccountCount},
    List{&tagCONFCTRL_S_ADD_ATTENDEE_RESULT::attendees, &tagCONFCTRL_S_ADD_ATTENDEE_RESULT::count},
    List{&tagCONFCTRL_S_APP_NOTIFY_LIST::items, &tagCONFCTRL_S_APP_NOTIFY_LIST::count},
    List{&tagCONFCTRL_S_AVATRIX_ROOM_LIST::rooms, &tagCONFCTRL_S_AVATRIX_ROOM_LIST::count},
    List{&tagCONFCTRL_S_SENSITIVE_WORD_LIST::sensitive_words, &tagCONFCTRL_S_SENSITIVE_WORD_LIST::count},
    List{&tagCONFCTRL_S_INTERPRETER_GROUP::interpreters, &tagCONFCTRL_S_INTERPRETER_GROUP::count},
    List{&tagCONFCTRL_S_INTERPRETER_GROUP_LIST::groups, &tagCONFCTRL_S_INTERPRETER_GROUP_LIST::count},
    List{&tagCONFCTRL_S_VIRTUAL_HUMAN_DRIVE_LIST::items, &tagCONFCTRL_S_VIRTUAL_HUMAN_DRIVE_LIST::count},
    List{&tagCONFCTRL_S_SPEAKER_SPEECH::contents, &tagCONFCTRL_S_SPEAKER_SPEECH::count},
    List{&tagCONFCTRL_S_SPEAKER_SPEECH_LIST::speakers, &tagCONFCTRL_S_SPEAKER_SPEECH_LIST::count},
};

// True only where RecordFields<Type> is a complete type, since sizeof is ill-formed otherwise.
// Numbers, for example, are left out this way.
template <class Type>
constexpr bool kIsRecord = requires {
    sizeof(RecordFields<Type>);
};

// Compares the item type exactly, but accepts a row of a base class of Record.
template <class Record, class Item>
constexpr bool HasList() {
    return std::apply(
        [](auto... list) {
            return ((list.template IsIn<Record>() && std::same_as<typename decltype(list)::Item, Item>) ||
                    ...);
        },
        kLists);
}

// Declared ahead because EndTextsOf calls it for each item, while its own body calls EndTextsOf.
template <class Record>
void EndListTexts(Record& record);

template <class Record, class Owner, class Item>
void EndTextsOf(const List<Owner, Item>& list, Record& record) {
    // Each row of kLists is tried on each record, so rows of unrelated types must compile to
    // nothing.
    if constexpr (std::derived_from<Record, Owner>) {
        Item* const items = record.*list.items;
        // A null list counts as empty whatever its count says: null with a count of 3 gives a span
        // of 0 items.
        for (Item& item : std::span(items, items ? record.*list.count : 0)) {
            EndTexts(item);
            EndListTexts(item);
        }
    }
}

/// Ends the texts in the lists that the record points to, and in the lists of those records.
template <class Record>
void EndListTexts(Record& record) {
    std::apply([&](const auto&... list) { (EndTextsOf(list, record), ...); }, kLists);
    RecordFields<Record>::Visit(record, []<class Field>(const char*, Field& field) {
        // A record held by value has no row in kLists for its holder, so its lists are reached
        // only through this call.
        if constexpr (kIsRecord<Field>) EndListTexts(field);
        // Makes the build fail if a record gets a pointer to another record without a row in
        // kLists. Otherwise the texts behind that pointer would silently stay as they came.
        if constexpr (std::is_pointer_v<Field> && kIsRecord<std::remove_pointer_t<Field>>) {
            static_assert(HasList<Record, std::remove_pointer_t<Field>>(), "a list that is missing above");
        }
    });
}

template <class Record>
void End(const MsgPayload& data) {
    // An event whose record type is not a class, such as void or a number, has no fields to visit.
    if constexpr (std::is_class_v<Record>) {
        // Without a record of this type in the payload, nothing is done.
        if (auto* record = data.As<Record>()) {
            EndTexts(*record);
            EndListTexts(*record);
        }
    }
}

}  // namespace

template <uint32_t event>
void EndEventTexts(const MsgPayload& data) {
    End<typename OkoEvent<event>::Record>(data);
}

// The template's body is visible only here, so each event in the list is instantiated for callers
// elsewhere to link to. The macro needs only the id; the name goes unused.
#define QVO_END_TEXTS(id, name) template void EndEventTexts<id>(const MsgPayload& data);
OKO_CONFCTRL_EVENTS(QVO_END_TEXTS)
#undef QVO_END_TEXTS
