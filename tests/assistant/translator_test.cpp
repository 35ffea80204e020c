/*
 * Runs TranslatorText against a local HTTPS server for tokens, the simulated conference servers
 * and the simulated clock. A task asks the server for a token; with one in hand it calls
 * start_kvt_wss, and without one it asks again later. Tests follow this through the requests that
 * the handler stores, the calls in world and the usage events in the telemetry. The translator is
 * created, used and destroyed inside OnLogic, while the handler guards its own work with `lock`.
 */
#include "assistant/TranslatorText.h"

#include <condition_variable>
#include <fstream>

#include "joined_user.h"
#include "msgcenter/HttpUtil.h"
#include "qvo/private_records.h"
#include "sim/confctrl.h"
#include "sim/log_capture.h"
#include "sim/telemetry.h"
#include "support/http_server.h"
#include "support/temp_folder.h"
#include "util/Copy.h"

namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::IsEmpty;

/// The user is in a conference that is to be translated. A server gives tokens for the translation.
class Translator : public JoinedUser {
protected:
    Translator() {
        // The server's own certificate becomes the root certificate of the login. It has to be on
        // disk before HttpUtil is given the path, or the TLS connection to the server could not be
        // verified.
        std::ofstream(folder.Path() + "/ca.pem") << server.Certificate();
        tagQvoLoginParam login{};
        CopyText(login.tls.rootCertPath, folder.Path() + "/ca.pem");
        OnLogic([&] {
            HttpUtil::GetInstance().InitParam(login);
            translator.emplace();
        });
        // Joining has left calls and telemetry behind; without this the counts in the tests would
        // not start from zero.
        world.ClearCalls();
        sim::ClearTelemetry();
    }
    ~Translator() override {
        // This runs before any member is destroyed, so the translator goes while the server and
        // the folder still exist.
        OnLogic([&] { translator.reset(); });
    }

    TranslatorBindInfo Info() const {
        TranslatorBindInfo info{
            .bindText2 = "second", .taskUuid = "task", .wssUrl = "wss://kvt.example:8443/a/b"};
        info.acURL = server.Url("/token");
        info.localAuthAppId = "app";
        // The quotation mark shows whether the credential is escaped when it is put into the JSON
        // body.
        info.credential = SecretText("se\"cret");
        return info;
    }
    void Start(const TranslatorBindInfo& info) {
        OnLogic([&] { translator->StartTask(info); });
        sim::Settle();
    }
    void Say(const std::string& notice) {
        // The terminator is sent as part of the data, hence the extra byte.
        sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_RECV_HIS_MSG_NOTIFY, 0, 0, notice.c_str(), notice.size() + 1);
        sim::Settle();
    }
    /// "stage result" of each usage event since the last call.
    static std::vector<std::string> Events() {
        std::vector<std::string> events;
        for (const sim::UserTrack& track : sim::UserTracks("ut_event_sdk_ai_interpret")) {
            Json::Value args;
            std::istringstream(track.args) >> args;
            events.push_back(args["stage"].asString() + ' ' + *track.resultCode);
        }
        sim::ClearTelemetry();
        return events;
    }

    std::mutex lock;
    std::condition_variable answered;
    bool mayAnswer = false;
    std::vector<std::string> requests;
    std::string answer = R"({"result":"token"})";
    int status = 200;
    const HttpServer::Handler handler = [&](const HttpServer::Request& request) {
        std::unique_lock guard(lock);
        // The request is stored before the wait, so one to /slow is on record even while its
        // answer is held back. Waiting releases the lock, which lets a test set mayAnswer. Other
        // paths are answered at once.
        requests.push_back(request.headers.at("content-type") + ' ' + request.body);
        answered.wait(guard, [&] { return mayAnswer || request.path != "/slow"; });
        return HttpServer::Answer{.status = status, .body = answer};
    };
    // Declared after all that the handler uses. Members are destroyed in reverse order, so the
    // server goes before the lock and the answer do.
    HttpServer server{handler, HttpServer::Tls::Yes};
    TempFolder folder;
    std::optional<TranslatorText> translator;
};

TEST_F(Translator, OpensItsLinkWithAToken) {
    sim::LogCapture log;
    Start(Info());
    EXPECT_THAT(requests,
                ElementsAre(R"(application/json;charset=UTF-8 {"appId":"app","credential":"se\"cret"})"));
    const auto link = world.LastCall("start_kvt_wss")->As<tagCONFCTRL_S_START_WSS_PARAM>();
    EXPECT_STREQ(link.serverParam.confMngServer.server_addr, "kvt.example");
    EXPECT_EQ(link.serverParam.confMngServer.server_port, 8443);
    EXPECT_STREQ(link.urlPath, "/a/b");
    EXPECT_STREQ(link.taskUuid, "task");
    EXPECT_STREQ(link.localAuthAppId, "app");
    EXPECT_STREQ(link.bindText2, "second");
    EXPECT_FALSE(log.Contains("se\"cret"));
    EXPECT_THAT(Events(), ElementsAre("socketStatus 0"));

    // The same task again changes nothing: no second token is requested. A task with another
    // address does start over, and since its address names no port, 443 is used.
    Start(Info());
    EXPECT_EQ(requests.size(), 1u);
    TranslatorBindInfo other = Info();
    other.wssUrl = "wss://kvt.example/a";
    other.useProxy = 1;
    Start(other);
    EXPECT_EQ(requests.size(), 2u);
    EXPECT_EQ(world.LastCall("start_kvt_wss")
                  ->As<tagCONFCTRL_S_START_WSS_PARAM>()
                  .serverParam.confMngServer.server_port,
              443);
}

TEST_F(Translator, KeepsAskingUntilItGetsAToken) {
    // Each of these comes with status 200 but holds no usable token: nothing, no JSON, no object,
    // a result that is no string, and an empty one.
    const char* const kAnswers[] = {"", "no json", "[]", R"({"result":5})", R"({"result":""})"};
    TranslatorBindInfo info = Info();
    answer = kAnswers[0];
    Start(info);
    // Each round checks the outcome of the previous answer and then sets the next. One request
    // from Start and five from the rounds make six; the event of the sixth is still unread and
    // comes first in the list further down.
    for (const char* next : kAnswers) {
        EXPECT_THAT(Events(), ElementsAre("getToken 1"));
        answer = next;
        sim::Clock::Advance(60s);
        sim::Settle();
    }
    EXPECT_EQ(requests.size(), 6u);
    EXPECT_EQ(Count("start_kvt_wss"), 0u);
    answer = R"({"result":"token"})";
    sim::Clock::Advance(60s);
    EXPECT_EQ(Count("start_kvt_wss"), 1u);

    // Nothing is expected to listen on port 1, and an empty address cannot be asked at all. Both
    // count as a failed token request, and neither may end the conference.
    info.acURL = "https://localhost:1/";
    Start(info);
    info.acURL = "";
    Start(info);
    EXPECT_THAT(Events(), ElementsAre("getToken 1", "socketStatus 0", "getToken 1", "getToken 1"));
    EXPECT_THAT(Outcomes(), Not(testing::Contains(testing::StartsWith("OnConfEnded"))));
}

TEST_F(Translator, TriesAgainWhenItsLinkIsNotReadyInTime) {
    // Settling after each step lets a timer that has run out set the next one before the clock
    // moves on.
    const auto after = [](std::chrono::seconds time) {
        sim::Clock::Advance(time);
        sim::Settle();
    };
    world.LoseNext("start_kvt_wss");
    Start(Info());
    after(30s);
    after(60s);
    EXPECT_EQ(Count("start_kvt_wss"), 2u);
    // The second start was answered, so ten more minutes bring no third.
    after(10min);
    EXPECT_EQ(Count("start_kvt_wss"), 2u);
}

TEST_F(Translator, TakesNoTokenFromARefusal) {
    status = 401;
    // The body would pass for a token, so only the status can make the translator refuse it.
    answer = R"({"result":"invalid credential"})";
    Start(Info());
    EXPECT_THAT(Events(), ElementsAre("getToken 1"));
    EXPECT_EQ(Count("start_kvt_wss"), 0u);
}

TEST_F(Translator, SendsItsCredentialOverTlsOnly) {
    // This server shares the handler, so a request that reached it would show up in `requests`.
    HttpServer plain(handler);
    TranslatorBindInfo info = Info();
    info.acURL = plain.Url("/token");
    Start(info);
    EXPECT_THAT(Events(), ElementsAre("getToken 1"));
    EXPECT_THAT(requests, IsEmpty());
}

TEST_F(Translator, HandlesTheNoticesOfTheService) {
    Start(Info());
    Events();
    // A retry of 0s means that the notice leaves the link alone. A failed authentication is
    // retried after one second, any other error after sixty.
    const struct {
        const char* notice;
        std::vector<std::string> events;
        std::chrono::seconds retry;
    } kCases[] = {
        {"", {}, 0s},
        {"no json", {}, 0s},
        {"[1]", {}, 0s},
        {R"({"msgType":"text","data":{"message":"hello"}})", {"hisNotify 0"}, 0s},
        {R"({"msgType":7,"data":"x"})", {"hisNotify 0"}, 0s},
        {R"({"msgType":"close"})", {"hisNotify 1"}, 0s},
        {R"({"msgType":"error","data":{"message":"token: auth fail"}})", {"hisNotify 1"}, 1s},
        {R"({"msgType":"error"})", {"hisNotify 1"}, 60s},
    };
    for (const auto& [notice, events, retry] : kCases) {
        world.ClearCalls();
        Say(notice);
        EXPECT_EQ(Events(), events) << notice;
        EXPECT_EQ(Count("stop_kvt_wss"), retry > 0s) << notice;
        // Stops 1 ms short of the retry, so that the start is seen to come neither early nor late:
        // for 1 s the clock moves 999 ms and then 1 ms. Without a retry a whole minute has to pass
        // quietly.
        sim::Clock::Advance(retry > 0s ? retry - 1ms : 60s);
        EXPECT_EQ(Count("start_kvt_wss"), 0u) << notice;
        sim::Clock::Advance(1ms);
        EXPECT_EQ(Count("start_kvt_wss"), retry > 0s) << notice;
        // Drops the event of the new link, which would otherwise be counted in the next case.
        Events();
    }
    // The last case has left one stop on record, so the second one is due to this event.
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_KVT_WEBSOCKT_STATUS_NOTIFY, 5, 1);
    EXPECT_EQ(Count("stop_kvt_wss"), 2u);
}

TEST_F(Translator, IgnoresTheTokenOfATaskThatHasEnded) {
    TranslatorBindInfo info = Info();
    info.acURL = server.Url("/slow");
    const auto letAnswer = [&](bool may) {
        std::lock_guard guard(lock);
        mayAnswer = may;
        answered.notify_all();
    };

    // The task ends while the server still holds its answer back, so the token arrives when nobody
    // wants it any more.
    OnLogic([&] {
        translator->StartTask(info);
        translator->EndTask();
    });
    letAnswer(true);
    EXPECT_EQ(Count("start_kvt_wss"), 0u);

    letAnswer(false);
    // The second task replaces the first, whose answer is still held. Only the second may open a
    // link, hence one start after both answers.
    OnLogic([&] {
        translator->StartTask(info);
        translator->StartTask(Info());
    });
    letAnswer(true);
    EXPECT_EQ(Count("start_kvt_wss"), 1u);

    letAnswer(false);
    // Now the translator itself is gone when the answer comes. The calls were not cleared, so the
    // count has to stay at one.
    OnLogic([&] {
        translator->StartTask(info);
        translator.reset();
    });
    letAnswer(true);
    EXPECT_EQ(Count("start_kvt_wss"), 1u);
}

}  // namespace
