/*
 * Checks the network probes of DetectUtils against a simulated world: the port for the gateways,
 * the availability of the media server, and the details of the network. Requests start on the
 * logic thread and answer through callbacks, which the fixtures collect in lists. The simulation
 * answers by itself unless a test loses a call with LoseNext and then sends its own answer or lets
 * the time run out. The clock is taken over, so timeouts pass just when a test advances it.
 */
#include "confctrl/DetectUtils.h"
#include "conffactory/CallOkoWrapper.h"
#include "oko_confctrl/event_payloads.h"
#include "oko_nettools.h"
#include "process/ModuleInitializer.h"
#include "support/with_world.h"
#include "util/Copy.h"

namespace {

using namespace std::chrono_literals;
using sim::World;
using testing::ElementsAre;
using testing::IsEmpty;

// A request for network details gives up after this time. Elsewhere it is long enough to show that
// nothing more comes.
constexpr auto kTooLong = 15s;

class PortDetection : public WithWorld {
protected:
    PortDetection() { sim::Clock::TakeOver(); }

    /// Starts a request, and notes the ports that it reports.
    void Start(DetectGeneralReq request) {
        // This replaces a callback that the request may have. The list belongs to the fixture, so
        // it outlives the request.
        request.onPort = [this](bool isSuccess, uint32_t port) { ports.emplace_back(isSuccess, port); };
        Do([&] { DetectUtils::GetInstance().StartDetect(request); });
    }
    static uint32_t LastSn(std::string_view operation) {
        const auto call = World::Get().LastCall(operation);
        // The first argument of the call is its sequence number, and 0 stands for no call yet.
        // Answer sends it back, so that the answer belongs to the latest request.
        return call ? std::stoul(call->args.front()) : 0;
    }
    /// Sends the answer of conference control. It has an entry for each address, with 1 for each port that
    /// has answered and 0 for the others.
    void Answer(std::vector<std::vector<uint32_t>> entries) {
        // The entries and their ports must fit into the fixed arrays of the result.
        tagCONFCTRL_S_ANY_PORT_RESULT result{.sn = LastSn("detect_any_port"),
                                             .num = static_cast<uint32_t>(entries.size())};
        for (size_t i = 0; i < entries.size(); ++i) {
            result.entries[i].itemCount = static_cast<uint32_t>(entries[i].size());
            std::ranges::copy(entries[i], result.entries[i].itemStatus);
        }
        sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_DETECT_ANY_PORT_RESULT, 0, 0, result);
        // The callbacks have run when this returns, so a test can look at the ports at once.
        sim::Settle();
    }

    std::vector<std::pair<bool, uint32_t>> ports;
};

std::vector<std::string> Gateways(size_t count) {
    return std::vector<std::string>(count, "gateway.example.com");
}

TEST_F(PortDetection, TriesSixGatewaysAtMost) {
    for (const size_t count : {1, 6, 7}) {
        Start({.detectScene = DetectGeneralReq::kEnterConf, .zubAddrList = Gateways(count)});
        const auto param = World::Get().LastCall("detect_any_port")->As<AnyPortDetectParam>();
        // Seven gateways give six entries, while one and six are passed on in full. In the first
        // entry, port 10002 comes before 443.
        EXPECT_EQ(param.entryCount, std::min<size_t>(count, 6));
        EXPECT_EQ(param.entries[0].items[0].port, 10002u);
        EXPECT_EQ(param.entries[0].items[1].port, 443u);
    }
    // Without this, LastCall would still find the probe of the loop above.
    World::Get().ClearCalls();
    Start({.detectScene = DetectGeneralReq::kEnterConf});
    EXPECT_FALSE(World::Get().LastCall("detect_any_port"));
}

TEST_F(PortDetection, UsesThePortOfTheLastGatewayThatAnswers) {
    // Within one gateway the first open port wins, so {1, 1} gives 10002. Among gateways the last
    // with an open port wins: {1, 1}, {0, 1} gives 443, and a silent second gateway leaves the 443
    // of the first. No open port or no entry at all is a failure with port 0.
    const struct {
        std::vector<std::vector<uint32_t>> answers;
        std::pair<bool, uint32_t> told;
    } kCases[] = {
        {{{1, 1}}, {true, 10002}},
        {{{1, 1}, {0, 1}}, {true, 443}},
        {{{0, 1}, {0, 0}}, {true, 443}},
        {{{0, 0}}, {false, 0}},
        {{}, {false, 0}},
    };
    for (const auto& [answers, told] : kCases) {
        // The simulation would otherwise answer first, and the answer below would be the repeated
        // one.
        World::Get().LoseNext("detect_any_port");
        Start({.detectScene = DetectGeneralReq::kEnterConf, .zubAddrList = Gateways(2)});
        EXPECT_THAT(std::exchange(ports, {}), IsEmpty());
        Answer(answers);
        EXPECT_THAT(std::exchange(ports, {}), ElementsAre(told));
        Answer(answers);  // a repeated answer changes nothing
        EXPECT_THAT(ports, IsEmpty());
    }
    // The last two cases failed, and a failure leaves the port of the last success in place.
    EXPECT_EQ(OnLogic([] { return DetectUtils::GetInstance().GetCurrentPort(); }), 443u);
}

TEST_F(PortDetection, ReportsAnOpenNetworkWithoutGateways) {
    for (const uint32_t mode : {0, 1, 3}) {
        OnLogic([&] { DetectUtils::GetInstance().SetMediaFireWallMode(mode); });
        Start({.nostreamSecond = 40});
        // Without gateways there is nothing to probe, so 40 seconds without a stream are reported
        // at once as a success with no port. With 35 seconds nothing is reported, however long the
        // test waits.
        EXPECT_THAT(std::exchange(ports, {}), ElementsAre(std::pair(true, DetectUtils::kNoPort)));
        Start({.nostreamSecond = 35});
        sim::Clock::Advance(kTooLong);
        EXPECT_THAT(Told(), IsEmpty());
        EXPECT_THAT(ports, IsEmpty());
    }
}

TEST_F(PortDetection, ProbesTheMediaServerOverBothTransports) {
    std::vector<std::string> answers;
    const auto start = [&](const char* addr, uint32_t port, uint32_t tcpPort) {
        Do([&] {
            DetectUtils::GetInstance().StartDetect(
                {.detectScene = DetectGeneralReq::kMediaAvailability,
                 .detectAddr = addr,
                 .port = port,
                 .tcpPort = tcpPort,
                 .onResult = [&](const DetectGeneralReq& request, const AnyPortProbeResult& result) {
                     // The TCP port comes with protocol 1 and the other port with protocol 2. A
                     // TCP port of 0 leaves out that probe, and an empty address starts none.
                     for (const AnyPortProbeItem& item : result.items) {
                         answers.push_back(request.detectAddr + " " + std::to_string(item.port) + " " +
                                           std::to_string(item.transProtocol));
                     }
                 }});
        });
        // The callback writes to a local list, so the probe gets the time to finish before its
        // answers are taken.
        sim::Clock::Advance(1s);
        sim::Settle();
        return std::exchange(answers, {});
    };
    EXPECT_THAT(start("10.0.0.1", 5000, 443), ElementsAre("10.0.0.1 443 1", "10.0.0.1 5000 2"));
    EXPECT_THAT(start("10.0.0.1", 5000, 0), ElementsAre("10.0.0.1 5000 2"));
    EXPECT_THAT(start("", 5000, 443), IsEmpty());
}

/// Asks for the details of the network, and once more as soon as the first answer comes.
class NetworkDetails : public PortDetection {
protected:
    NetworkDetails() {
        OnLogic([] {
            DetectUtils::GetInstance().SetYelAddress("gateway.example.com");
            DetectUtils::GetInstance().SetMediaIp("10.0.0.1");
        });
    }
    void Start() {
        DetectUtils::GetInstance().StartDetectNetDetail(
            {.withMedia = true,
             .onDetails = [this](const DetectNetDetailReq&, const std::vector<DetectDetailInfo>& details) {
                 // An entry is added even if there are no details, so the size of the list counts
                 // the answers.
                 std::vector<int32_t>& parts = answers.emplace_back();
                 for (const DetectDetailInfo& detail : details) parts.push_back(detail.part);
                 // This starts the second request from within the callback of the first, which
                 // DetectUtils has to allow. The second answer finds a size of 2 and ends the
                 // chain.
                 if (answers.size() == 1) Start();
             }});
    }
    std::vector<std::vector<int32_t>> answers;
};

TEST_F(NetworkDetails, AreReportedWhenAllPartsAreMeasured) {
    Do([&] { Start(); });
    sim::Clock::Advance(5s);
    sim::Settle();
    EXPECT_THAT(answers, ElementsAre(ElementsAre(2, 3, 5), ElementsAre(2, 3, 5)));
}

TEST_F(NetworkDetails, AreReportedAfterFifteenSecondsAtTheLatest) {
    // Just the next probe is lost. The first request therefore runs into its time limit, while the
    // second can be answered.
    World::Get().LoseNext("detect_net");
    Do([&] { Start(); });
    sim::Clock::Advance(kTooLong - 1s);
    sim::Settle();
    EXPECT_THAT(answers, IsEmpty());
    sim::Clock::Advance(1s);
    sim::Settle();
    // The second request starts inside the first answer and may already be complete here, so one
    // or two answers are right.
    ASSERT_THAT(answers.size(), testing::Ge(1u));
    // A request that runs out of time still answers, with an empty list.
    EXPECT_THAT(answers[0], IsEmpty());
    sim::Clock::Advance(kTooLong);
    sim::Settle();
    EXPECT_EQ(answers.size(), 2u);
}

TEST_F(NetworkDetails, AreMeasuredOneByOneThroughATunnel) {
    // The login supplies one gateway, and the firewall mode is set after the configuration. These
    // settings lead to parts 1 and 3 instead of 2, 3 and 5.
    OnLogic([] {
        tagQvoLoginParam login{};
        login.zubNum = 1;
        CopyText(login.zubAddr[0].addr, "gateway.example.com");
        ModuleInitializer::GetInstance().MarkInitialised();
        CallOkoWrapper::SetOkoCfgFromLogin({}, login);
        DetectUtils::GetInstance().SetMediaFireWallMode(1);
    });
    Do([&] { Start(); });
    // The clock was not moved, so both requests finish without waiting for a timer.
    EXPECT_THAT(answers, ElementsAre(ElementsAre(1, 3), ElementsAre(1, 3)));
}

}  // namespace
