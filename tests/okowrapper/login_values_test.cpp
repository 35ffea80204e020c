#include <gmock/gmock.h>

#include "conffactory/CallOkoWrapper.h"
#include "msgcenter/MsgMainThreadMgr.h"
#include "sim/world.h"
#include "sipreg/LoginInfo.h"
#include "support/filled_records.h"

namespace {

using testing::IsEmpty;

/// A login changes the number only with a new token. The servers are always those of the last login.
TEST(LoginValues, ChangeTheNumberOnlyWithANewToken) {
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

/// Returns the fields of the application's record that this request does not send to the server.
template <class Sent, class Record>
std::vector<std::string> FieldsNotSent(int (*request)(const Record&), const char* operation) {
    return Lost<Record>([&](const Record& record) {
        RunOnLogic("test", [&] { request(record); });
        return sim::World::Get().LastCall(operation)->As<Sent>();
    });
}

TEST(Requests, SendEveryFieldToTheServer) {
    EXPECT_THAT(
        FieldsNotSent<tagCONFCTRL_S_CHANGE_VMR_INFO>(&CallOkoWrapper::ChangeVmrInfo, "change_vmr_info"),
        IsEmpty());
    EXPECT_THAT(FieldsNotSent<tagCONFCTRL_S_ATTENDEE_WITH_PWD>(&CallOkoWrapper::AddAttendeeWithPwd,
                                                               "add_attendee_with_pwd"),
                IsEmpty());
}

}  // namespace
