#include <gmock/gmock.h>

#include "msgcenter/MsgMainThreadMgr.h"
#include "okowrapper/CallOkoWrapper.h"

namespace {

/// What is left out of a new login is the same as before; the servers are always those of the new one.
TEST(LoginValues, StayWhereANewLoginLeavesThemOut) {
    const auto login = [](const char* number, const char* token, const char* server) {
        tagQvoLoginParam param{};
        strcpy(param.number, number);
        strcpy(param.token, token);
        strcpy(param.server.addr, server);
        RunOnLogic("test", [&] { CallOkoWrapper::SetOkoCfgFromLogin({}, param); });
        return RunOnLogic("test", [] {
            return CallOkoWrapper::GetSelfBindNumber() + ' ' + CallOkoWrapper::GetServers().server.addr;
        });
    };
    EXPECT_EQ(login("100@example.com", "token", "first"), "100 first");
    EXPECT_EQ(login("200", "", "second"), "100 second");
    EXPECT_EQ(login("300", "token", "second"), "100 second");
    EXPECT_EQ(login("400", "other token", "second"), "400 second");
}

}  // namespace
