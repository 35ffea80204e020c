#include <benchmark/benchmark.h>
#include <malloc.h>

#include "confctrl/ConfInfoRecord.h"
#include "confctrl/ConfMemberManager.h"
#include "confctrl/IConference.h"
#include "every_callback.h"
#include "msgcenter/UIDispatcher.h"
#include "oko_confctrl/events.h"

// What the people of a conference cost: from the server's event until the application has been called.

namespace {

using Participant = tagCONFCTRL_S_PARTICIPANT;

constexpr size_t kBurst = 1000;

/// Counts what it is told.
class Application final : public EveryCallback<Application> {
public:
    Application() { Register<true>(); }
    ~Application() { Register<false>(); }
    size_t lists = 0;

private:
    friend EveryCallback<Application>;

    template <bool isThere>
    void Register() {
        auto& dispatcher = UIDispatcher::GetInstance();
        dispatcher.Set<IQvoConfMgrResultCallback>(isThere ? this : nullptr);
        dispatcher.Set<IQvoConfMgrNotifyCallback>(isThere ? this : nullptr);
        dispatcher.Set<IQvoConfStateNotifyCallback>(isThere ? this : nullptr);
    }
    template <class... Args>
    void Hear(const char*, const Args&...) {
        lists += (std::is_same_v<Args, const tagAttendeeList*> + ... + 0);
    }
};

class Conference {
public:
    explicit Conference(uint32_t size) : m_people(size) {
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

    /// Something about one of them is now different.
    void Change(uint32_t Participant::*field) {
        m_random = (m_random * 48271 + 1) % m_people.size();
        m_people[m_random].*field ^= 1;
        m_changed[m_next] = m_people[m_random];
        Raise({&m_changed[m_next], 1});
        m_next = (m_next + 1) % m_changed.size();
    }
    static void Wait() {
        RunOnLogic("bench", [] {});
    }

private:
    void Raise(std::span<Participant> participants) {
        tagCONFCTRL_S_CONF_STATUS status{};
        status.participantCount = participants.size();
        status.participants = participants.data();
        MsgCenter::OnOkoConfctrlNotify(CONFCTRL_E_EVT_ATTENDEE_LIST_UPDATE_IND, 0, 0, &status, sizeof status);
    }

    std::vector<Participant> m_people;
    std::vector<Participant> m_changed = std::vector<Participant>(kBurst);  // on their way
    std::unique_ptr<IConference> m_conf;
    size_t m_random = 1;
    size_t m_next = 0;
};

/// With their hands people move to the front of the list and back; what they ask for changes nothing there.
void OneMemberChanges(benchmark::State& state, uint32_t Participant::*field) {
    Application application;
    Conference conference(state.range(0));
    application.lists = 0;
    for (auto _ : state) {
        conference.Change(field);
        Conference::Wait();
    }
    if (application.lists < static_cast<size_t>(state.iterations())) state.SkipWithError("changes were lost");
}
BENCHMARK_CAPTURE(OneMemberChanges, help, &Participant::askHelpStatus)
    ->Arg(10)
    ->Arg(100)
    ->Arg(1000)
    ->Arg(5000)
    ->UseRealTime();
BENCHMARK_CAPTURE(OneMemberChanges, hand, &Participant::isHandup)
    ->Arg(10)
    ->Arg(100)
    ->Arg(1000)
    ->Arg(5000)
    ->UseRealTime();

/// Events that come faster than the application is told.
void ManyChanges(benchmark::State& state) {
    Conference conference(state.range(0));
    for (auto _ : state) {
        for (size_t i = 0; i < kBurst; ++i) conference.Change(&Participant::isHandup);
        Conference::Wait();
    }
    state.SetItemsProcessed(state.iterations() * kBurst);
}
BENCHMARK(ManyChanges)->Arg(5000)->Unit(benchmark::kMillisecond)->UseRealTime();

/// A whole conference is reported at once. Without the server's side.
void Everybody(benchmark::State& state) {
    const auto used = [] { return mallinfo2().uordblks + mallinfo2().hblkhd; };
    Application application;
    for (auto _ : state) {
        const size_t before = used();
        Conference conference(state.range(0));
        const size_t server = (state.range(0) + kBurst) * sizeof(Participant);
        state.counters["bytes/member"] = static_cast<double>(used() - before - server) / state.range(0);
    }
}
BENCHMARK(Everybody)->Arg(5000)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
