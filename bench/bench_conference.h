#pragma once

#include <memory>
#include <span>
#include <string>
#include <vector>

#include "confctrl/IConference.h"
#include "conffactory/ConfFactory.h"
#include "listener.h"
#include "msgcenter/MsgCenter.h"
#include "oko_confctrl/event_payloads.h"
#include "oko_confctrl/events.h"
#include "people/ConfInfoRecord.h"

// Conferences of any size, without the simulated world.

using Participant = tagCONFCTRL_S_PARTICIPANT;

constexpr size_t kBurst = 1000;

/// An application that only counts the reports that it gets.
class Counter final : public Listener<Counter> {
public:
    size_t reports = 0;
    size_t lists = 0;    ///< lists of participants
    int64_t people = 0;  ///< participants in the last list

private:
    friend EveryCallback<Counter>;

    template <class... Args>
    void Hear(const char*, const Args&... args) {
        ++reports;
        (Count(args), ...);
    }
    void Count(const tagAttendeeList* list) {
        ++lists;
        people = list->attendeeSize;
    }
    template <class Other>
    void Count(const Other&) {}
};

/// A conference object, and the server that reports its participants.
class Conference {
public:
    explicit Conference(uint32_t size) : m_people(size) {
        GetConfFactory();  // the owner of conferences has to exist first
        RunOnLogic("bench", [&] { m_conf = MakeConference(true, CONF_SERVER_NMX); });
        for (uint32_t i = 0; i < size; ++i) {
            Participant& person = m_people[i];
            const std::string number = std::to_string(i + 1);
            ("p" + number).copy(person.participantId, sizeof person.participantId - 1);
            ("+993" + number).copy(person.number, sizeof person.number - 1);
            ("Guest " + number).copy(person.name, sizeof person.name - 1);
            ("rtc" + number).copy(person.rtcUserId, sizeof person.rtcUserId - 1);
            std::string_view("1,2,4,7,8,10,11,12,14,23,24,37,40,42").copy(person.clientCapabilities, 64);
            person.mediaType = 2;
            person.isMute = 1;
            person.isSelf = i == 0;
        }
        Raise(m_people);
        Wait();
    }
    ~Conference() {
        RunOnLogic("bench", [&] {
            m_conf->Close();
            m_conf.reset();
        });
    }

    /// Changes this field of one participant, and reports that.
    void Change(uint32_t Participant::*field) {
        m_random = (m_random * 48271 + 1) % m_people.size();
        m_people[m_random].*field ^= 1;
        m_changed[m_next] = m_people[m_random];
        Raise({&m_changed[m_next], 1});
        m_next = (m_next + 1) % m_changed.size();
    }
    /// Reports the state of the conference, without participants.
    static void Report(tagCONFCTRL_S_CONF_STATUS& status) {
        MsgCenter::OnOkoConfctrlNotify(CONFCTRL_E_EVT_ATTENDEE_LIST_UPDATE_IND, 0, 0, &status, sizeof status);
    }
    static void Wait() {
        RunOnLogic("bench", [] {});
    }

private:
    void Raise(std::span<Participant> participants) {
        tagCONFCTRL_S_CONF_STATUS status{};
        status.participantCount = participants.size();
        status.participants = participants.data();
        status.updateType = participants.size() < m_people.size();
        Report(status);
    }

    std::vector<Participant> m_people;
    // The library reads the participants of a report later, so those of the last `kBurst` reports are kept.
    std::vector<Participant> m_changed = std::vector<Participant>(kBurst);
    std::unique_ptr<IConference> m_conf;
    size_t m_random = 1;
    size_t m_next = 0;
};
