/*
 * Checks that HttpUtil sends requests without blocking and hands each answer to the callback of
 * its own request, on the logic thread. Tests start a local server, send through RunOnLogic and
 * call Settle, which waits until the callbacks have run. After that the test thread may read what
 * they recorded. HttpUtil is a singleton, so the login settings given to InitParam apply to the
 * requests that follow.
 */
#include "msgcenter/HttpUtil.h"

#include <gmock/gmock.h>

#include <fstream>
#include <latch>
#include <thread>

#include "msgcenter/MsgMainThreadMgr.h"
#include "qvo/private_records.h"
#include "sim/activity.h"
#include "sim/log_capture.h"
#include "support/http_server.h"
#include "support/temp_folder.h"
#include "util/Copy.h"

namespace {

using testing::ElementsAre;

class HttpUtilTest : public testing::Test {
protected:
    HttpUtilTest() {
        // Makes Settle wait for the logic thread too, as the callbacks run there. The lambda
        // captures nothing, so it may stay registered after the fixture is gone.
        sim::AddSettler([] { MsgMainThreadMgr::GetInstance().WaitUntilIdle(); });
    }

    // Returns what AsynSend says at once; the outcome arrives later in m_outcomes as result,
    // status and body. The callback uses this, so a test has to settle before it ends.
    int Send(const std::string& url, uint32_t noProxy = 0) {
        HttpReqParam request{.url = url, .body = "{}", .headerList = {{"A", "b"}}};
        request.noProxy = noProxy;
        request.callback = [this](int32_t result, uint32_t status, const std::string& body) {
            EXPECT_TRUE(MsgMainThreadMgr::IsLogicThread());
            m_outcomes.push_back(std::to_string(result) + " " + std::to_string(status) + " " + body);
        };
        return RunOnLogic("send", [&] { return HttpUtil::GetInstance().AsynSend(request); });
    }

    std::vector<std::string> m_outcomes;
};

TEST_F(HttpUtilTest, ReportsEachOutcomeOnce) {
    HttpServer server([](const HttpServer::Request& request) {
        // The path selects the status: "/404" without its slash is 404.
        return HttpServer::Answer{.status = std::stoi(request.path.substr(1)), .body = "body"};
    });
    for (const char* path : {"/200", "/404", "/429"}) {
        EXPECT_EQ(Send(server.Url(path)), 0);
        sim::Settle();
    }
    Send("http://localhost:1/");
    sim::Settle();
    // The body that came with 429 is not passed on. Without a connection the result is 7, and the
    // status still reads 200.
    EXPECT_THAT(m_outcomes, ElementsAre("0 200 body", "0 404 body", "0 429 ", "7 200 "));
}

TEST_F(HttpUtilTest, AnswersInAnotherOrderReachTheirRequests) {
    std::latch isQuickOneDone(1);
    HttpServer server([&](const HttpServer::Request& request) {
        // Holds back the first answer until the second request's callback has run. Sending the
        // requests strictly one after another would therefore never finish.
        if (request.path == "/slow") isQuickOneDone.wait();
        return HttpServer::Answer{.body = request.body};
    });
    int answers = 0;
    const auto send = [&](const char* path, const std::string& body) {
        HttpReqParam request{.url = server.Url(path), .body = body};
        // The path and body are copied, because send returns before the answer comes. The counter
        // and the latch are references and must live until Settle returns.
        request.callback = [&, path, body](int32_t, uint32_t, const std::string& answer) {
            // Comparing inside EXPECT_TRUE keeps the 10,000 letters out of a failure message.
            EXPECT_TRUE(answer == body) << path;
            // Counts down just once, since the latch starts at 1 and must not go below zero.
            if (++answers == 1) isQuickOneDone.count_down();
        };
        RunOnLogic("send", [&] { return HttpUtil::GetInstance().AsynSend(request); });
    };
    send("/slow", std::string(10000, 's'));
    send("/quick", "q");
    sim::Settle();
    EXPECT_EQ(answers, 2);
}

/// An answer may wait for the logic thread while that thread sends the next request, which may then get the
/// same handle.
TEST_F(HttpUtilTest, AnswersReachTheirRequestsWhenHandlesAreUsedAgain) {
    HttpServer server(
        [](const HttpServer::Request& request) { return HttpServer::Answer{.body = request.path}; });
    const auto ask = [&](const std::string& path) {
        HttpReqParam request{.url = server.Url(path), .body = "{}", .headerList = {{"A", "b"}}};
        request.callback = [=, this](int32_t, uint32_t, const std::string& body) {
            m_outcomes.push_back(path + " " + body);
        };
        EXPECT_EQ(HttpUtil::GetInstance().AsynSend(request), 0);
    };
    sim::LogCapture log;
    // Both requests are sent from one task, which keeps the logic thread busy. The first answer
    // arrives meanwhile, but its callback cannot run until the second request is out.
    RunOnLogic("send", [&] {
        ask("/first");
        while (!log.Contains("[resp]")) std::this_thread::yield();
        std::this_thread::sleep_for(std::chrono::milliseconds(50));  // until the answer is on its way
        ask("/second");
    });
    sim::Settle();
    EXPECT_THAT(m_outcomes, ElementsAre("/first /first", "/second /second"));
}

TEST_F(HttpUtilTest, UsesTheLoginsProxyAndLogsNoSecrets) {
    HttpServer server(
        [](const HttpServer::Request& request) { return HttpServer::Answer{.body = request.path}; },
        HttpServer::Tls::Yes);
    HttpServer proxy(
        [](const HttpServer::Request& request) { return HttpServer::Answer{.body = "by " + request.path}; });
    const TempFolder folder;
    // The temporary stream is closed at the end of this statement, so the certificate is complete
    // on disk before InitParam names the file.
    std::ofstream(folder.Path() + "/ca.pem") << server.Certificate();

    sim::LogCapture log;
    tagQvoLoginParam login{};
    CopyText(login.tls.rootCertPath, folder.Path() + "/ca.pem");
    CopyText(login.token, "secret-token");
    RunOnLogic("login", [&] { HttpUtil::GetInstance().InitParam(login); });
    Send(server.Url("/direct"));
    sim::Settle();

    const std::string address = proxy.Url("");
    CopyText(login.proxy.uri, "localhost");
    // Takes the digits after the last colon, because the scheme is followed by a colon as well. An
    // address that ends in ":8080" gives 8080.
    login.proxy.port = static_cast<uint32_t>(std::stoi(address.substr(address.rfind(':') + 1)));
    RunOnLogic("login", [&] { HttpUtil::GetInstance().InitParam(login); });
    // This host need not exist: the proxy answers itself, and it sees the whole URL instead of
    // just the path.
    Send("http://server.example/x");
    sim::Settle();
    // With noProxy set, the request goes straight to the server although the login names a proxy,
    // so the body lacks "by".
    Send(server.Url("/round"), 1);
    sim::Settle();
    EXPECT_THAT(m_outcomes, ElementsAre("0 200 /direct", "0 200 by http://server.example/x", "0 200 /round"));
    EXPECT_FALSE(log.Contains("secret-token"));
}

}  // namespace
