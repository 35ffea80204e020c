// Room devices, which are found by the service's pairing server, and interactive displays.

#include <fstream>

#include "oko_commonlib/base64.h"
#include "qvo/login_events.h"
#include "qvo/private.h"
#include "sipreg/client.h"
#include "support/http_server.h"
#include "util/Copy.h"

namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;
using testing::StartsWith;

// The trailing space belongs to the report: the application's text gets a space before each
// argument, and the last argument here is an empty text.
constexpr char kFailed[] = "OnStartQrCodePairResult 411000025 ";

// Signs a client in to a server of its own. A test sets `answer` before it starts a pairing and
// afterwards finds the last request in `request`.
class Pairing : public Client {
protected:
    Pairing() {
        tagQvoLoginParam param{};
        const std::string url = server.Url("");
        // This is an offset, not the port itself. With port 40123 the last colon is at 17, and the
        // text from 18 on is "40123". A search from the front would stop at the colon of the
        // scheme.
        const size_t port = url.rfind(':');
        CopyText(param.serverTrellanAddress, "localhost");
        param.serverTrellanPort = static_cast<uint32_t>(std::stoi(url.substr(port + 1)));
        const std::string certificate = devices.Path() + "/ca.pem";
        // The temporary stream is closed at the end of this statement, so the file is complete
        // before the client gets its path.
        std::ofstream(certificate) << server.Certificate();
        CopyText(param.tls.rootCertPath, certificate);
        CopyText(param.token, "token");
        CopyText(param.account, "+99100001");
        SdkPrivateCallConfManager::ConfigAndRegisterSip(param);
        sim::Settle();
    }

    /// Starts a pairing, and returns what the application hears when the service gives this answer.
    std::vector<std::string> Pair(const HttpServer::Answer& serviceAnswer) {
        answer = serviceAnswer;
        tagStartPairParam param{};
        CopyText(param.pairCode, "12&34");
        CopyText(param.filePath, devices.Path());
        CopyText(param.deviceUuid, "device-1");
        EXPECT_EQ(qvo_conf_start_qr_code_pair(&param), SDKERR_SUCCESS);
        return Heard();
    }
    std::vector<std::string> Heard() {
        sim::Settle();
        std::vector<std::string> heard = application.Heard();
        std::erase_if(heard, [](const std::string& text) { return text.find("Pair") == std::string::npos; });
        return heard;
    }

    // Members are built in this order and destroyed in reverse. The server comes last, so its
    // threads have ended before the answer and the request that they use are gone.
    TempFolder devices;
    HttpServer::Answer answer;
    HttpServer::Request request;
    HttpServer server{[this](const HttpServer::Request& received) {
                          request = received;
                          return answer;
                      },
                      HttpServer::Tls::Yes};
};

TEST_F(Pairing, StoresTheKeyOfTheDevice) {
    // The length is given because the text contains a zero byte: 5 dashes, a line feed, the zero,
    // 3 letters and 2 characters of line end make 12. Without it the string would stop after 6.
    const std::string key("-----\n\0key\r\n", 12);
    EXPECT_THAT(Pair({.body = "resultCode=0&IPAddress=192.0.2.9&pubKey=" + GLX_BASE64Encode(key)}),
                IsEmpty());
    std::ifstream file(devices.Path() + "/paircert.pem", std::ios::binary);
    EXPECT_EQ(std::string(std::istreambuf_iterator<char>(file), {}), key);

    EXPECT_EQ(request.path, "/ujv/rest/wireless-projection-code/rest/getterminalinfo");
    EXPECT_EQ(request.headers["authorization"], "Basic " + GLX_BASE64Encode("token"));
    // The & of the code has to arrive as %26, or it would end the field. The account follows the
    // device's id directly, with its + as %2B.
    EXPECT_THAT(request.body, StartsWith("PairCode=12%2634&IPAddress=&UniCode=device-1%2B99100001"));
}

TEST_F(Pairing, FailsAfterALogout) {
    SdkPrivateCallConfManager::NotifyLogOut(true);
    EXPECT_THAT(Pair({.body = "IPAddress=0.0.0.0"}), ElementsAre(kFailed));
    EXPECT_EQ(request.path, "");
}

TEST_F(Pairing, NeedsAKeyUnlessTheDeviceAcceptsPlainCommands) {
    EXPECT_THAT(Pair({.body = "IPAddress=0.0.0.0&resultCode=3"}), IsEmpty());
    EXPECT_THAT(Pair({.body = "IPAddress=192.0.2.9&pubKey=***"}), IsEmpty());
    EXPECT_THAT(Pair({.body = "IPAddress=192.0.2.9"}), ElementsAre(kFailed));
    EXPECT_THAT(Pair({.body = ""}), ElementsAre(kFailed));
    EXPECT_THAT(Pair({.status = 429, .body = "IPAddress=0.0.0.0"}), ElementsAre(kFailed));
    EXPECT_THAT(Pair({.isBroken = true}), ElementsAre(kFailed));
}

TEST_F(Pairing, EndsOnceWhenGivenUp) {
    answer = {.isBroken = true};
    tagStartPairParam param{};
    CopyText(param.pairCode, "1234");
    EXPECT_EQ(qvo_conf_start_qr_code_pair(&param), SDKERR_INVALID_ARGUMENT);
    EXPECT_EQ(qvo_conf_start_qr_code_pair_force(&param), SDKERR_SUCCESS);
    qvo_conf_end_qr_code_pair();
    // Both the broken answer and the end can finish this start. The test demands a single report
    // and leaves open which one.
    EXPECT_EQ(Heard().size(), 1u);
    qvo_conf_end_qr_code_pair();
    EXPECT_THAT(Heard(), ElementsAre("OnEndQrCodePairResult 411000032 "));
}

/// A start without a code is refused. It must not end the pairing that is under way.
TEST_F(Pairing, GoesOnWhenAnotherStartIsRefused) {
    answer = {.isBroken = true};
    tagStartPairParam param{};
    CopyText(param.filePath, devices.Path());
    CopyText(param.deviceUuid, "device-1");
    tagStartPairParam complete = param;
    CopyText(complete.pairCode, "1234");
    // Both starts run in one piece of work, with no wait between them that would let the first one
    // finish.
    RunOnLogic("test", [&] {
        EXPECT_EQ(qvo_conf_start_qr_code_pair(&complete), SDKERR_SUCCESS);
        EXPECT_EQ(qvo_conf_start_qr_code_pair(&param), SDKERR_INVALID_ARGUMENT);
    });
    EXPECT_THAT(Heard(), ElementsAre("OnStartQrCodePairResult 411000025 "));
    EXPECT_EQ(qvo_conf_start_qr_code_pair(&param), SDKERR_INVALID_ARGUMENT);
    qvo_conf_end_qr_code_pair();
    EXPECT_THAT(Heard(), ElementsAre("OnEndQrCodePairResult 411000032 "));
}

TEST_F(Pairing, EndsWithTheLogout) {
    EXPECT_THAT(Pair({.body = "IPAddress=0.0.0.0"}), IsEmpty());
    SdkPrivateCallConfManager::NotifyLogOut(true);
    EXPECT_THAT(Heard(), ElementsAre("OnStartQrCodePairResult 411000027 "));
    qvo_conf_end_qr_code_pair();
    EXPECT_THAT(Heard(), ElementsAre("OnEndQrCodePairResult 411000032 "));
}

/// The application gets no report when a pairing has started well. So the end of the pairing is reported as
/// the result of the start.
TEST_F(Pairing, EndIsReportedAsTheResultOfTheStart) {
    EXPECT_THAT(Pair({.body = "IPAddress=0.0.0.0"}), IsEmpty());
    qvo_conf_end_qr_code_pair();
    EXPECT_THAT(Heard(), ElementsAre("OnStartQrCodePairResult 411000027 "));
    qvo_conf_end_qr_code_pair();
    EXPECT_THAT(Heard(), ElementsAre("OnEndQrCodePairResult 411000032 "));
}

TEST_F(Pairing, DeviceJoinsOneConferenceAtATime) {
    world.AddConference({.id = "1"});
    // The first join stays open for 5 simulated seconds. The second is therefore refused at once,
    // and this is also reported, as 411000031. After the delay the first join gets its own result.
    world.DelayNext("get_conf_info", 5s);
    EXPECT_EQ(qvo_conf_join_pair_conf("1"), SDKERR_SUCCESS);
    EXPECT_EQ(qvo_conf_join_pair_conf("1"), SDKERR_FAILED);
    EXPECT_THAT(Heard(), ElementsAre("OnJoinPairConfResult 411000031 "));
    sim::Clock::Advance(5s);
    EXPECT_THAT(Heard(), ElementsAre("OnJoinPairConfResult 411000032 "));  // no device is paired
    EXPECT_EQ(qvo_conf_join_pair_conf("404"), SDKERR_SUCCESS);
    EXPECT_THAT(Heard(), ElementsAre("OnJoinPairConfResult 411000028 "));
}

TEST_F(Pairing, RequestsOfADisplayArePassedToTheLogin) {
    // The lambda is passed as a plain function and so cannot capture anything. It reaches the list
    // because the list is static.
    static std::vector<std::pair<int, int>> told;
    SdkPrivateCallConfManager::InitAndSetSipCallback(
        [](unsigned int event, int param1, int param2, void*, int) {
            if (event == LOGIC_EVENT_PAIR_SERVER) told.emplace_back(param1, param2);
        });
    EXPECT_EQ(qvo_init_pair_server({}, 5, 6), SDKERR_SUCCESS);
    EXPECT_EQ(qvo_uninit_pair_server(), SDKERR_SUCCESS);
    // Nothing waits here, so both events must have arrived when the second call returns. The 6 of
    // the start comes through as the second parameter.
    EXPECT_THAT(told, ElementsAre(std::pair(1, 6), std::pair(0, 0)));
}

}  // namespace
