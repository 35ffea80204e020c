#pragma once

#include <gmock/gmock.h>

#include <sstream>
#include <string>
#include <vector>

#include "login/client_login.h"
#include "msgcenter/MsgMainThreadMgr.h"
#include "qvo/capi.h"
#include "qvo/service/service.h"
#include "sim/activity.h"
#include "sim/clock.h"
#include "sim/world.h"
#include "support/application.h"
#include "support/temp_folder.h"

using namespace std::chrono_literals;

/// A client that logs in by itself. The clock stands still unless a test moves it on.
class Client : public testing::Test {
protected:
    Client() {
        static const Library library;
        sim::Clock::TakeOver();
        Outcomes();
    }
    ~Client() override {
        qvo_conf_leave_conf();
        sim::Settle();
    }

    void LogIn() {
        login.LogIn();
        sim::Settle();
    }
    /// Waits until no thread has work left. Returns the outcomes of joins since the last call, each as its
    /// method and its result.
    std::vector<std::string> Outcomes() {
        sim::Settle();
        std::vector<std::string> outcomes;
        for (const std::string& text : application.Heard()) {
            std::istringstream words(text);
            std::string method, value;
            words >> method >> value;
            if (method.starts_with("OnJoinConf") || method.starts_with("OnConfEnded")) {
                outcomes.push_back(value == "{}" ? method : method + ' ' + value);
            }
        }
        return outcomes;
    }
    std::vector<std::string> OutcomesAfter(std::chrono::milliseconds time) {
        sim::Settle();
        sim::Clock::Advance(time);
        return Outcomes();
    }

private:
    /// Starts the library once in this process.
    struct Library {
        Library() {
            sim::AddSettler([] { MsgMainThreadMgr::GetInstance().WaitUntilIdle(); });
            QVOSDK::tagConfInitParam param{};
            const std::string cache = folder.Path() + '/';
            param.log_path = folder.Path().c_str();
            param.config_file_path = cache.c_str();
            EXPECT_EQ(qvoconflogic::ConfServiceMgr::GetConfService()->InitParam(&param), 0);
        }
        TempFolder folder;
    };

protected:
    sim::World& world = sim::World::Get();
    Application application;
    ClientLogin login;
};
