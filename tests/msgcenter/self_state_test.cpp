// What the application is told about its user.

#include <gmock/gmock.h>

#include "oko_cfg.h"
#include "people/ConfInfoRecord.h"
#include "process/ConfFollower.h"
#include "qvo/sdk/permissions.h"
#include "support/application.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/EngineCommon.h"

namespace {

using qvoconflogic::CallbackToQvosdkHelper;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;
using testing::StartsWith;

// The tests change fields of the record directly and call Heard() to see which differences are
// reported. self refers into the record, so both always show the same state.
class UsersState : public testing::Test {
protected:
    // The first Heard() reports the initial state and throws the texts away. The tests therefore
    // start from a known state and see their own changes alone.
    UsersState() {
        record.m_confServerType = CONF_SERVER_NMX;
        self.userId = 5;
        strcpy(self.name, "Ulla");
        Heard();
    }
    std::vector<std::string> Heard() {
        RunOnLogic("test", [this] {
            CallbackToQvosdkHelper::OnSelfStateInfoChanged(
                record);  // the order in which a list of participants is handled
            CallbackToQvosdkHelper::OnConfStateInfoChanged(record);
        });
        return application.Heard();
    }

    Application application;
    ConfInfoRecord record;
    SelfInfo& self = record.m_selfInfo;
};

TEST_F(UsersState, IsReportedOncePerChange) {
    constexpr uint32_t kCfgAliasCN = 34;
    EXPECT_THAT(Heard(), IsEmpty());
    strcpy(self.aliasCN, "U");  // is reported with the next name
    EXPECT_THAT(Heard(), IsEmpty());
    strcpy(self.name, "Ursula");
    EXPECT_THAT(Heard(), ElementsAre("OnSelfNameChanged {}"));
    EXPECT_STREQ(application.Last<tagNameInfo>().aliasCN, "U");
    // The alias is also written to the global settings, where it is read back here.
    char alias[256] = {};
    OkoGetGlobalCfg(kCfgAliasCN, alias, sizeof alias);
    EXPECT_STREQ(alias, "U");

    self.forbidden = 1;
    EXPECT_THAT(Heard(), ElementsAre("OnSelfPermissionListChanged [1] 1"));
    self.isHandup = self.isInviteShare = 1;
    EXPECT_THAT(Heard(), ElementsAre("OnSelfHandupChanged 1", "OnSelfIsInviteShareChanged 1"));
    // The recording state of the conference is not enough for a report. It becomes a permission of
    // the user once the user is a cohost, two steps below.
    record.isRecordType = 1;  // only hosts may record
    EXPECT_THAT(Heard(), IsEmpty());
    self.isCohost = 1;
    EXPECT_THAT(Heard(), Contains("OnSelfHasCloudRecordPermissionChanged 1"));
}

/// The report of a permission also says whether the user has become host, or is no longer host. A cohost
/// counts as host.
TEST_F(UsersState, CohostCountsAsHost) {
    // Flips the recording permission on each call, because the wanted text appears when that
    // permission changes. Its last character is the flag for a change between host and non-host.
    // The result is '?' unless exactly one such text was heard.
    const auto become = [&](int32_t role, uint32_t isCohost) {
        self.role = role;
        self.isCohost = isCohost;
        self.hasLocalRecordPermission ^= 1;
        std::vector<std::string> heard = Heard();
        std::erase_if(heard, [](const std::string& text) { return !text.starts_with("OnSelfHasLocal"); });
        return heard.size() == 1 ? heard[0].back() : '?';
    };
    // The flag marks a change, not the current state. Becoming chairman gives 1, going from
    // chairman to cohost gives 0 because the user still counts as host, and becoming audience
    // gives 1 again.
    EXPECT_EQ(become(CONF_ROLE_CHAIRMAN, 0), '1');
    EXPECT_EQ(become(CONF_ROLE_ATTENDEE, 1), '0');
    EXPECT_EQ(become(CONF_ROLE_AUDIENCE, 0), '1');
}

// The new role leads to the meeting information being reported along with it, and the role itself
// must appear exactly once in the same batch.
TEST_F(UsersState, MeetingInfoIsReportedOnceToANewHost) {
    strcpy(record.confStatus.chairmanPwd, "secret");
    self.role = CONF_ROLE_CHAIRMAN;
    const std::vector<std::string> heard = Heard();
    EXPECT_THAT(heard, Contains("OnMeetingInfoChanged {}"));
    EXPECT_THAT(heard, Contains("OnSelfRoleChanged 1").Times(1));
    EXPECT_STREQ(application.Last<tagMeetingInfo>().chairmanPwd, "secret");

    const auto report = [&](bool force) {
        RunOnLogic("test", [&] { CallbackToQvosdkHelper::ReportMeetingInfo(record, force); });
        return application.Heard();
    };
    // Unchanged meeting information is skipped unless the caller forces the report.
    EXPECT_THAT(report(false), IsEmpty());
    EXPECT_THAT(report(true), ElementsAre("OnMeetingInfoChanged {}"));
}

// With CONF_SERVER_RTC the changed values are neither reported nor returned by the getter. After
// the switch back to CONF_SERVER_NMX the getter returns the permission, still without a report.
TEST_F(UsersState, IsKeptOnTheRtcEngine) {
    record.m_confServerType = CONF_SERVER_RTC;
    self.hasLocalRecordPermission = self.forbidden = 1;
    EXPECT_THAT(Heard(), IsEmpty());
    EXPECT_EQ(RunOnLogic("test", &CallbackToQvosdkHelper::GetSelfHasLocalRecordPermission), 0u);
    record.m_confServerType = CONF_SERVER_NMX;
    EXPECT_THAT(Heard(), IsEmpty());
    EXPECT_EQ(RunOnLogic("test", &CallbackToQvosdkHelper::GetSelfHasLocalRecordPermission), 1u);
}

TEST_F(UsersState, RoleReachesOtherLibrariesWithoutAListener) {
    RunOnLogic("test", &ConnectFollower);  // acts on reported changes
    constexpr uint32_t kCfgOwnRole = 107;
    // With the state listener gone, OnSelfRoleChanged itself cannot be heard. The meeting event
    // and the role in the global settings must come through regardless.
    application.Ignore<IQvoConfStateNotifyCallback>();
    self.role = CONF_ROLE_CHAIRMAN;
    RunOnLogic("test", [&] { CallbackToQvosdkHelper::OnSelfRoleChanged(record); });
    EXPECT_THAT(application.Heard(), ElementsAre(R"(OnConfEventInfoNotify {"event":"host_change"})"));
    EXPECT_EQ(OkoGetGlobalInt32CfgWithDefVal(kCfgOwnRole, 0), 1);
}

// The name decides whether there is a report: a new alias with the old name "Ulla" is ignored,
// while "Uta" is reported together with the flag that somebody else changed it.
TEST_F(UsersState, UnchangedNameIsNotReportedInTheWaitingRoom) {
    const auto rename = [&](const char* name, const char* alias) {
        RunOnLogic("test",
                   [=] { CallbackToQvosdkHelper::OnWaitingRoomSelfNameChanged(name, alias, alias, 1); });
        return application.Heard();
    };
    EXPECT_THAT(rename("Ulla", "new"), IsEmpty());
    EXPECT_THAT(rename("Uta", "new"), ElementsAre("OnSelfNameChanged {}"));
    EXPECT_EQ(application.Last<tagNameInfo>().isChangedByOther, 1u);
    EXPECT_THAT(rename("", ""), IsEmpty());  // this comes when the user's hand was raised
    // The empty name must not overwrite the stored one.
    EXPECT_EQ(OwnNameInConf(), "Uta");
    application.Ignore<IQvoConfStateNotifyCallback>();
    rename("Ute", "");
    EXPECT_EQ(OwnNameInConf(),
              "Ute");  // the user is let in with this name, whether or not the report is heard
}

}  // namespace
