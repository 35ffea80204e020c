// Random acts in a conference, also of and with the user. In the end, the application must know where each
// participant is, and in what state.

#include <map>
#include <random>

#include "conffactory/ConfReconnector.h"
#include "join/joining_user.h"
#include "support/stories.h"
#include "told/CallbackToQvosdkHelper.h"

namespace {

using namespace std::chrono_literals;
using qvoconflogic::CallbackToQvosdkHelper;
using sim::Participant;
using sim::Role;

// Plays a random story and compares two views of it. Act changes the conference and notes each act
// in m_story, while Real and Known describe the participants in the same words, once from the
// servers and once from the library's lists. The parameter holds the engine and the seed, and
// since all choices here draw from one generator, a seed repeats its story.
class AnyParticipant : public JoiningUser,
                       public testing::WithParamInterface<std::tuple<sim::MediaEngine, int>> {
protected:
    using People = std::map<std::string, std::string>;  // each participant's state, by name

    AnyParticipant() : JoiningUser(true) {}

    // The count must be at least 1, as 0 would wrap around to a huge upper limit. Any(4) gives 0
    // to 3, so a comparison with 0 is true once in four times.
    size_t Any(size_t count) { return std::uniform_int_distribution<size_t>(0, count - 1)(m_random); }
    // Names are not used twice, not even after renaming, so they can serve as keys of the maps.
    std::string NewName() { return "P" + std::to_string(++m_names); }

    /// A participant joins or does something, or the host does something with a participant.
    void Act() {
        // The host is left out because the acts need one who stays. The user remains a candidate,
        // as do participants in the waiting room.
        std::vector<Participant> people = m_conf.Participants();
        std::erase_if(people, [&](const Participant& one) {
            return one.Handle() == m_host.Handle() || !(one.IsPresent() || one.IsWaiting());
        });
        if (people.size() < 3 || Any(4) == 0) {
            const Role role = Any(2) ? Role::Attendee : Role::Audience;
            // Two of three get no number. The others draw from just four, so that several
            // participants can share one.
            const std::string number = Any(3) ? "" : "+4930" + std::to_string(Any(4));
            m_conf.Join({.name = NewName(), .role = role, .isGuest = Any(3) == 0, .number = number});
            m_story += "join\n";
            return;
        }
        Participant one = people[Any(people.size())];
        const std::pair<const char*, std::function<void()>> actions[] = {
            {"leave",
             [&] {
                 // The user stays in the conference, or there would be nothing left to compare for
                 // the rest of the story.
                 if (one.Handle() != m_conf.User().Handle()) one.Leave();
             }},
            {"rename", [&] { one.Rename(NewName()); }},
            {"raise hand", [&] { one.RaiseHand(); }},
            {"lower hand", [&] { one.LowerHand(); }},
            {"mute", [&] { m_host.Mute(one); }},
            {"unmute", [&] { one.Unmute(); }},
            {"share", [&] { one.StartShare(); }},
            {"stop sharing", [&] { one.StopShare(); }},
            {"let in", [&] { m_host.LetIn(one); }},
            {"to the waiting room", [&] { m_host.MoveToWaitingRoom(one); }},
            {"to the audience", [&] { m_host.SwitchRole(one, Role::Audience); }},
            {"to the attendees", [&] { m_host.SwitchRole(one, Role::Attendee); }},
            {"the connection breaks", [&] { world.BreakSignalling(); }},
        };
        const auto& [text, act] = actions[Any(std::size(actions))];
        // Noted before the act, because renaming would change the name.
        m_story += text + (" " + one.Name()) + '\n';
        act();
    }

    // Works for the servers' records and for both lists of the library. A muted attendee with a
    // raised hand who shares becomes "inside muted hand shares". Sharing is left out for the
    // audience on both sides.
    template <class Person>
    static std::string StateOf(const Person& person, bool isAudience) {
        return std::string(isAudience ? "audience" : "inside") + (person.isMute ? " muted" : "") +
               (person.isHandup ? " hand" : "") + (person.isSharing && !isAudience ? " shares" : "");
    }
    People Real() const {
        People people;
        // While the user is in the waiting room, the library should list nobody.
        if (!m_conf.User().IsPresent()) return people;
        for (const Participant& one : m_conf.Participants()) {
            const auto record = one.Record();
            if (one.IsPresent()) people[one.Name()] = StateOf(record, record.role == 2);
        }
        return people;
    }
    static People Known() {
        return OnLogic([] {
            People people;
            for (const auto& one : *CallbackToQvosdkHelper::GetAudienceList()) {
                // Texts are appended, not assigned. A participant who is wrongly in both lists
                // gets "audience" and "inside" in one text, which does not match the servers'
                // state.
                people[one.name] += StateOf(one, true);
            }
            for (const auto& one : *CallbackToQvosdkHelper::GetAttendeeList()) {
                if (one.state == 0) people[one.name] += StateOf(one, false);
            }
            return people;
        });
    }

    std::mt19937 m_random{static_cast<uint32_t>(std::get<1>(GetParam()))};
    int m_names = 0;
    std::string m_story;
    sim::Conference m_conf = world.AddConference({.engine = std::get<0>(GetParam()), .isWebinar = true});
    // Must be declared after m_conf, which it joins while the members are being initialized.
    Participant m_host = m_conf.Join({.name = "Harry", .role = Role::Host});
};

TEST_P(AnyParticipant, IsListedInTheStateThatTheServersKnow) {
    Join(m_conf.Id());
    sim::Settle();
    for (int step = 0; step < 60; ++step) {
        // Starts at 0, 1 or 2, which gives three, two or one acts. Nothing settles between them,
        // so their messages can overlap.
        for (size_t i = Any(3); i < 3; ++i) Act();
        // A broken connection has to work again before the comparison, or the library could not
        // know what it missed.
        world.HealSignalling();
        if (Any(20) == 0) {
            m_story += "rejoin\n";
            OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
        }
        sim::Settle();
        // The pause lets delayed work of the library become due, and the second Settle lets it
        // finish.
        sim::Clock::Advance(1s);
        sim::Settle();
        // Stops at the first difference and prints the whole story up to it.
        ASSERT_EQ(Known(), Real()) << m_story;
        m_story += "--\n";
    }
}

INSTANTIATE_TEST_SUITE_P(, AnyParticipant,
                         testing::Combine(testing::Values(sim::MediaEngine::Nmx, sim::MediaEngine::Rtc),
                                          StorySeeds(3)));

}  // namespace
