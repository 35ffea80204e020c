/*
 * Sends requests with the HTTP client to servers that run inside the tests, and checks answers,
 * errors, certificates, proxy logins and concurrency. Send starts a request without waiting; its
 * callback OnAnswer files the result in g_outcomes under the request's handle and then releases
 * the handle. Ask also waits for the activity to settle and takes the outcome out of the map.
 * Callbacks and Ask share the map under g_lock.
 */
#include <gmock/gmock.h>

#include <condition_variable>
#include <optional>
#include <utility>

#include "oko_httptrans.h"
#include "sim/activity.h"
#include "support/http_server.h"

namespace {

struct Outcome {
    // Stays -1, with calls at 0, until the callback has run, so that a missing callback is not
    // taken for a success.
    int32_t result = -1;
    std::optional<OkoHttpRsp> answer;
    OkoHttpTraceInfo trace{};
    int calls = 0;
};

std::mutex g_lock;
std::map<uint32_t, Outcome> g_outcomes;

int OnAnswer(uint32_t handle, int32_t result, const OkoHttpRsp* answer) {
    const std::lock_guard guard(g_lock);
    Outcome& outcome = g_outcomes[handle];
    outcome.result = result;
    // The pointer may be null; the outcome then has no answer, which is what the tests of failures
    // expect.
    if (answer) outcome.answer = *answer;
    // The trace is looked up by the handle, so this must come before the handle is released.
    EXPECT_EQ(HTTPAPI_GetTraceInfo(handle, &outcome.trace), 0);
    // Counted rather than flagged, so that Ask also notices a callback that came twice.
    ++outcome.calls;
    EXPECT_EQ(oko_http_release_handle(handle), 0);
    return 0;
}

uint32_t Send(OkoHttpSendParam param) {
    param.callback = &OnAnswer;
    uint32_t handle = 0;
    EXPECT_EQ(oko_http_asyn_send(param, &handle), 0);
    return handle;
}

Outcome Ask(const OkoHttpSendParam& param) {
    const uint32_t handle = Send(param);
    // The wait must come before the lock is taken: OnAnswer needs g_lock to file the outcome that
    // is awaited here.
    sim::Settle();
    const std::lock_guard guard(g_lock);
    const Outcome outcome = std::exchange(g_outcomes[handle], {});  // another request may get the handle
    EXPECT_EQ(outcome.calls, 1);
    return outcome;
}

TEST(Http, CarriesHeadersAndBodiesOfAnySize) {
    HttpServer server([](const HttpServer::Request& request) {
        HttpServer::Answer answer;
        answer.status = request.method == "POST" ? 201 : 400;
        // The server adds a blank at the end of the value; the client must report the header
        // without it.
        answer.headers = {{"Warning", request.headers.at("x-token") + " "}};
        answer.body = request.path + request.body;
        return answer;
    });
    const std::string body(10 << 20, 'b');
    OkoHttpSendParam param;
    param.url = server.Url("/a?b");
    param.body = body;
    // The answer is the path and the body, 4 + 10485760 bytes, and so stays below this limit of
    // 11534336.
    param.longestAnswer = 11 << 20;
    // The second value contains a line break, which would end the header and start another one if
    // it were sent as it is. The request must get its answer all the same.
    param.headers = {{"X-Token", std::string(3000, 't')}, {"Bad", "x\r\nInjected: 1"}};
    const Outcome outcome = Ask(param);
    // Stops the test on failure, because the lines below dereference the answer.
    ASSERT_EQ(outcome.result, 0);
    EXPECT_EQ(outcome.answer->statusCode, 201u);
    // EXPECT_EQ would print both texts of 10 MiB if they differed.
    EXPECT_TRUE(outcome.answer->body == "/a?b" + body);
    EXPECT_THAT(outcome.answer->headers,
                testing::Contains(testing::FieldsAre("Warning", std::string(3000, 't'))));
    EXPECT_EQ(outcome.trace.url, param.url);
    EXPECT_EQ(std::string(outcome.trace.requestId).size(), 32u);

    Ask(param);
    EXPECT_EQ(server.ConnectionCount(), 1u) << "both requests must use the same connection";
}

TEST(Http, ReportsWhyNoAnswerCame) {
    HttpServer server([](const HttpServer::Request& request) {
        HttpServer::Answer answer;
        answer.isSilent = request.path == "/silent";
        answer.isBroken = request.path == "/broken";
        // That is 1048577 bytes, one more than 1 MiB. The request leaves longestAnswer at its
        // default and must fail instead of delivering a part of the body.
        if (request.path == "/long") answer.body.resize((1 << 20) + 1);
        return answer;
    });
    std::string closed;
    {
        // The temporary server is destroyed at the end of this statement, which leaves an address
        // where nobody listens.
        closed = HttpServer([](const auto&) { return HttpServer::Answer(); }).Url();
    }

    // An empty address counts as a host that does not exist. The file URL must fail rather than
    // deliver the contents of a local file.
    struct Case {
        std::string url;
        int32_t result;
    } const cases[] = {{server.Url("/silent"), OKO_HTTP_REQUEST_TIMEOUT},
                       {server.Url("/broken"), OKO_HTTP_CONNECTION_LOST},
                       {server.Url("/long"), OKO_HTTP_FAILED},
                       {closed, OKO_HTTP_NOT_CONNECTED},
                       {"", OKO_HTTP_NO_SUCH_HOST},
                       {"file:///etc/hostname", OKO_HTTP_FAILED}};
    for (const Case& c : cases) {
        OkoHttpSendParam param;
        param.url = c.url;
        // Limits the wait for the server that stays silent; the other cases are expected to fail
        // for their own reasons.
        param.requestTimeout = 1;
        const Outcome outcome = Ask(param);
        EXPECT_EQ(outcome.result, c.result) << c.url;
        EXPECT_FALSE(outcome.answer) << c.url;
    }
}

TEST(Http, TrustsOnlyTheGivenCertificate) {
    HttpServer server([](const auto&) { return HttpServer::Answer(); }, HttpServer::Tls::Yes);
    OkoHttpSendParam param;
    param.url = server.Url();
    EXPECT_EQ(Ask(param).result, OKO_HTTP_CERTIFICATE_REFUSED);
    param.tlsCa = server.Certificate();
    EXPECT_EQ(Ask(param).result, 0);
    // Another name for the same machine is not in the certificate.
    param.url.replace(param.url.find("localhost"), 9, "127.0.0.1");
    EXPECT_EQ(Ask(param).result, OKO_HTTP_CERTIFICATE_REFUSED);
}

/// Another computer in the user's network may pretend to be the proxy.
TEST(Http, SendsTheProxysPasswordUnencryptedOnlyIfAllowed) {
    std::atomic<int> passwordsSeen{0};
    const auto ask = [&](const HttpServer::Request& request) {
        const auto login = request.headers.find("proxy-authorization");
        // Adds 1 for a Basic login, which is merely Base64 and so reveals the password to whoever
        // reads the request. Other kinds of login add 0.
        if (login != request.headers.end()) passwordsSeen += login->second.starts_with("Basic ");
        HttpServer::Answer answer;
        answer.status = login == request.headers.end() ? 407 : 200;
        answer.headers = {{"Proxy-Authenticate", "Basic realm=\"proxy\""}};
        return answer;
    };
    // Both servers play the proxy with the same handler and counter; they differ in whether the
    // connection to them is encrypted.
    HttpServer inClear(ask), encrypted(ask, HttpServer::Tls::Yes);
    const auto passwordsSeenBy = [&](HttpServer& proxy, bool isAllowed, const std::string& url) {
        const std::string address = proxy.Url("");
        oko_http_allow_proxy_password_in_clear(isAllowed);
        OkoHttpProxyParam way{.userName = "olivia", .password = "secret"};
        address.copy(way.uri, address.rfind(':'));
        way.port = static_cast<uint32_t>(std::stoi(address.substr(address.rfind(':') + 1)));
        OkoHttpSendParam param;
        param.url = url;
        param.tlsCa = encrypted.Certificate();
        param.proxyParam = &way;
        // The outcome is not looked at, because the handler forwards nothing and just plays the
        // login.
        Ask(param);
        // Also resets the counter for the next case.
        return passwordsSeen.exchange(0);
    };
    // For an https address the client first asks the proxy for a tunnel, and that request carries
    // the login. The password is therefore readable unless the connection to the proxy itself is
    // encrypted.
    for (const char* url : {"http://server.example/", "https://server.example/"}) {
        EXPECT_EQ(passwordsSeenBy(inClear, false, url), 0) << url;
        EXPECT_GT(passwordsSeenBy(inClear, true, url), 0) << url;
        EXPECT_GT(passwordsSeenBy(encrypted, false, url), 0) << url;
    }
}

TEST(Http, SlowAnswerDoesNotDelayOtherRequests) {
    // Declared before the server, so that they outlive the handler that refers to them.
    std::mutex lock;
    std::condition_variable changed;
    bool isQuickOneDone = false;
    HttpServer server([&](const HttpServer::Request& request) {
        std::unique_lock guard(lock);
        if (request.path == "/slow") {
            // Waiting releases the lock, so the handler of the quick request can enter. A client
            // that sent one request at a time would never get there, and the slow request would
            // fail.
            changed.wait(guard, [&] { return isQuickOneDone; });
        } else {
            isQuickOneDone = true;
            changed.notify_all();
        }
        return HttpServer::Answer();
    });
    OkoHttpSendParam param;
    param.url = server.Url("/slow");
    const uint32_t slow = Send(param);
    param.url = server.Url("/quick");
    EXPECT_EQ(Ask(param).result, 0);
    // The wait inside Ask covers the slow request too, so its outcome has been filed by now.
    EXPECT_EQ(g_outcomes[slow].result, 0);
}

}  // namespace
