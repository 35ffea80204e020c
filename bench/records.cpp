// The cost of converting the report of a whole conference from the server's records to the library's. For
// comparison, the converted report is also copied.

#include <benchmark/benchmark.h>
#include <malloc.h>

#include "people/MemberRecords.h"

namespace {

struct Converted {
    ConfStatus status;
    std::vector<tagQvoMemberInfo> members;
};

/// What the server reports about this many participants.
class Report {
public:
    explicit Report(size_t size) : m_participants(size) {
        for (size_t i = 0; i < size; ++i) {
            tagCONFCTRL_S_PARTICIPANT& participant = m_participants[i];
            const auto set = [number = std::to_string(i)](auto& field, std::string text) {
                text += number;
                text.copy(field, sizeof field - 1);
            };
            set(participant.participantId, "00000000-0000-0000-0000-00000000");
            set(participant.name, i % 2 ? "Olivia Guest " : "李娜 ");
            set(participant.number, "+99300000");
            set(participant.rtcUserId, "rtc");
            set(participant.userUuid, "account");
            set(participant.clientCapabilities, "1,2,4,7,8,10,11,12,14,23,24,37,40,4");
        }
        m_status.participantCount = static_cast<uint32_t>(size);
        m_status.participants = m_participants.data();
    }

    Converted Convert() const {
        Converted converted;
        UpdateStatus(converted.status, m_status);
        converted.members.reserve(m_participants.size());
        for (const tagCONFCTRL_S_PARTICIPANT& participant : m_participants)
            converted.members.push_back(ToLocal(participant));
        return converted;
    }

private:
    std::vector<tagCONFCTRL_S_PARTICIPANT> m_participants;
    tagCONFCTRL_S_CONF_STATUS m_status{};
};

/// Measures the time and the memory that it takes to make a converted report.
template <class Make>
void MakeReports(benchmark::State& state, Make make) {
    const auto usedBytes = [] { return mallinfo2().uordblks + mallinfo2().hblkhd; };
    const size_t before = usedBytes();
    const Converted kept = make();
    state.counters["bytes/member"] = static_cast<double>(usedBytes() - before) / state.range(0);
    for (auto _ : state) benchmark::DoNotOptimize(make());
}

void ConvertConference(benchmark::State& state) {
    const Report report(state.range(0));
    MakeReports(state, [&] { return report.Convert(); });
}
BENCHMARK(ConvertConference)->Arg(1000)->Unit(benchmark::kMicrosecond);

void CopyConference(benchmark::State& state) {
    const Converted converted = Report(state.range(0)).Convert();
    MakeReports(state, [&] { return converted; });
}
BENCHMARK(CopyConference)->Arg(1000)->Unit(benchmark::kMicrosecond);

}  // namespace
