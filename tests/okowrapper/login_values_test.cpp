#include <gmock/gmock.h>

#include "conffactory/CallOkoWrapper.h"
#include "msgcenter/MsgMainThreadMgr.h"
#include "sim/world.h"
#include "sipreg/LoginInfo.h"
#include "support/filled_records.h"

namespace {

using testing::IsEmpty;

/// A login changes the number only with a new token. The servers are always those of the last login.
TEST(LoginValues, StayWhereANewLoginLeavesThemOut) {
    const auto login = [](const char* number, const char* token, const char* server) {
        tagQvoLoginParam param{};
        strcpy(param.number, number);
        strcpy(param.token, token);
        strcpy(param.server.addr, server);
        RunOnLogic("test", [&] { CallOkoWrapper::SetOkoCfgFromLogin({}, param); });
        return RunOnLogic("test", [] {
            return GetLoginInfo().selfBindNumber + ' ' + CallOkoWrapper::GetServers().server.addr;
        });
    };
    EXPECT_EQ(login("100@example.com", "token", "first"), "100 first");
    EXPECT_EQ(login("200", "", "second"), "100 second");
    EXPECT_EQ(login("300", "token", "second"), "100 second");
    EXPECT_EQ(login("400", "other token", "second"), "400 second");
}

/// The fields of the application's record that do not reach the server in this request.
template <class Sent, class Record>
std::vector<std::string> LostOnTheWay(int (*request)(const Record&), const char* operation) {
    return Lost<Record>([&](const Record& record) {
        RunOnLogic("test", [&] { request(record); });
        return sim::World::Get().LastCall(operation)->As<Sent>();
    });
}

TEST(Requests, ReachTheServerWhole) {
    EXPECT_THAT(
        LostOnTheWay<tagCONFCTRL_S_CHANGE_VMR_INFO>(&CallOkoWrapper::ChangeVmrInfo, "change_vmr_info"),
        IsEmpty());
    EXPECT_THAT(LostOnTheWay<tagCONFCTRL_S_ATTENDEE_WITH_PWD>(&CallOkoWrapper::AddAttendeeWithPwd,
                                                              "add_attendee_with_pwd"),
                IsEmpty());
}

}  // namespace
