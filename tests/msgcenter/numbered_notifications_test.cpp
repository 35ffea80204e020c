// Which callback object hears a numbered notification, and with which values.

#include <gmock/gmock.h>

#include "people/ConfInfoRecord.h"
#include "qvo/capi/data_records.h"
#include "qvo/notifications.h"
#include "support/application.h"
#include "told/CallbackToQvosdkHelper.h"
#include "told/UIDispatcher.h"

namespace {

using qvoconflogic::CallbackToQvosdkHelper;
using testing::ElementsAre;
using testing::IsEmpty;

// Each test sends notifications by number through UIDispatcher and compares the texts that
// Application recorded. A text shows a record just as {}, so the tests that care about the fields
// of a record read them with Last().
class NumberedNotifications : public testing::Test {
protected:
    // Dispatches on the logic thread, then collects the recorded texts. Heard() also empties the
    // record, so each result belongs to this one notification. With the default data the
    // notification comes without a record.
    std::vector<std::string> HeardAfter(uint32_t id, int result = 0, uint32_t param = 0,
                                        const NotifyData& data = {}) {
        RunOnLogic("test", [&] { UIDispatcher::GetInstance().Notify(id, result, param, data, 1); });
        return application.Heard();
    }

    Application application;
};

// Text that cannot be parsed is treated differently from text that names another command. A
// cut-off text or a null pointer is still reported, with empty fields, while valid JSON that is no
// object or has another command_seq is dropped.
TEST_F(NumberedNotifications, OnlyJoinCommandsOfPairedDevicesAreReported) {
    // In the second case the confId has 16 digits and the password is a number. Both arrive as
    // empty strings, not shortened or converted, and the report is sent all the same.
    const struct {
        const char* json;
        bool isTold;
        const char* confId;
        const char* password;
    } kCases[] = {
        {R"({"command_seq":"WEB_JoinConfAPI","param":{"confId":"987654321","confPas":"1234"}})", true,
         "987654321", "1234"},
        {R"({"command_seq":"WEB_JoinConfAPI","param":{"confId":"1234567890123456","confPas":7}})", true, "",
         ""},
        {R"({"command_seq":"WEB_JoinConfAPI","param":[]})", true, "", ""},
        {R"({"command_seq":"WEB_Other"})", false, "", ""},
        {R"({"command_seq":5})", false, "", ""},
        {R"([1])", false, "", ""},
        {R"({"command)", true, "", ""},
        {nullptr, true, "", ""},
    };
    for (const auto& [json, isTold, confId, password] : kCases) {
        const auto heard = HeardAfter(UIMSG_NOTIFY_PAIR_UNIVERSAL_INFO, 3, 0, json);
        if (!isTold) {
            EXPECT_THAT(heard, IsEmpty()) << json;
            continue;
        }
        EXPECT_THAT(heard, ElementsAre("OnPairUniversalInfoNotify {}"));
        const auto info = application.Last<tagPairUniversalInfo>();
        EXPECT_EQ(info.result, 3u);
        EXPECT_STREQ(info.confId, confId);
        EXPECT_STREQ(info.confPwd, password);
    }
}

// The code 420000009 is translated to code 1 with reason 2. The code 7 has no such translation and
// passes through as 7 with reason 0.
TEST_F(NumberedNotifications, SayWhyAShareHasStopped) {
    const auto stop = [&](uint32_t param) {
        EXPECT_THAT(HeardAfter(UIMSG_NOTIFY_DATACONF_SHOW_CONTROL, 0, param),
                    ElementsAre("OnDataShareStopNotify {}"));
        const auto info = application.Last<tagDataShareStopInfo>();
        return std::pair<uint32_t, uint32_t>(info.code, info.reason);
    };
    EXPECT_EQ(stop(420000009), std::pair(1u, 2u));
    EXPECT_EQ(stop(7), std::pair(7u, 0u));
}

TEST_F(NumberedNotifications, NeedTheCallbackObjectOfTheirKind) {
    const tagAudioQualityInfo quality{};
    EXPECT_THAT(HeardAfter(UIMSG_NOTIFY_AUDIO_QUALITY, 0, 0, &quality),
                ElementsAre("OnAudioQualityNotify {}"));
    application
        .Ignore<IQvoConfCtrlNotifyCallback>();  // the object that hears this report is still registered
    EXPECT_THAT(HeardAfter(UIMSG_NOTIFY_AUDIO_QUALITY, 0, 0, &quality), IsEmpty());
}

// The result 4 comes while nobody listens, so it has to be stored and repeated when the callback
// object is registered.
TEST_F(NumberedNotifications, OfDevicesReachALateListener) {
    application.Ignore<IQvoConfDeviceNotifyCallback>();
    EXPECT_THAT(HeardAfter(UIMSG_NOTIFY_BP_RESULT_NOTIFY, 4), IsEmpty());
    application.Listen<IQvoConfDeviceNotifyCallback>();
    EXPECT_THAT(application.Heard(), testing::Contains("OnVirtualBackgroundErrorNotify 4"));

    // An object that is registered later hears only the last state.
    HeardAfter(UIMSG_NOTIFY_BP_RESULT_NOTIFY, 5);
    // HeardAfter has already taken the text for 5, so whatever is recorded below comes from
    // registering again. The stored 4 must have been replaced by then.
    application.Ignore<IQvoConfDeviceNotifyCallback>();
    application.Listen<IQvoConfDeviceNotifyCallback>();
    EXPECT_THAT(application.Heard(), testing::Not(testing::Contains("OnVirtualBackgroundErrorNotify 4")));
}

// The result argument carries the number of shares and the data carries the shares themselves. Two
// shares give "[2]", but a count of 2 without data gives no report.
TEST_F(NumberedNotifications, OfSharesDoNotReachAPausedAudience) {
    const tagQvoScreenShareInfo shares[2] = {};
    const NotifyData data{std::span<const tagQvoScreenShareInfo>(shares)};
    EXPECT_THAT(HeardAfter(UIMSG_NOTIFY_AUX_RECEIVE_DATA_SHARE, 2, 0, data),
                ElementsAre("OnAuxDataSharingListNotify [2]"));
    EXPECT_THAT(HeardAfter(UIMSG_NOTIFY_AUX_RECEIVE_DATA_SHARE, 2), IsEmpty());

    // The test sets both the audience role and the pause before it expects silence. The texts that
    // these two calls cause are thrown away by the Heard() that follows.
    RunOnLogic("test", [] {
        ConfInfoRecord record;
        record.m_selfInfo.role = CONF_ROLE_AUDIENCE;
        CallbackToQvosdkHelper::OnSelfRoleChanged(record);
        CallbackToQvosdkHelper::HandleIsPause(1);
    });
    application.Heard();
    EXPECT_THAT(HeardAfter(UIMSG_NOTIFY_AUX_RECEIVE_DATA_SHARE, 2, 0, data), IsEmpty());
    EXPECT_THAT(HeardAfter(UIMSG_NOTIFY_DATACONF_SHOW_WB), IsEmpty());
}

// With both management objects registered the plain function hears nothing. Removing one of them
// is enough to send the results to the function.
TEST_F(NumberedNotifications, GoToTheFunctionUnlessBothManagementObjectsExist) {
    // The lambda becomes a plain function pointer and so cannot capture anything. It can reach the
    // vector because that is static.
    static std::vector<uint32_t> seen;
    UIDispatcher::GetInstance().SetUiNotifyCallback(
        [](unsigned int id, int, unsigned int, const void*, unsigned int) { seen.push_back(id); });
    HeardAfter(UIMSG_NOTIFY_CREATECONF_RESULT);
    EXPECT_THAT(seen, IsEmpty());
    application.Ignore<IQvoConfMgrNotifyCallback>();
    HeardAfter(UIMSG_NOTIFY_CREATECONF_RESULT);
    HeardAfter(UIMSG_NOTIFY_LOCK_CONF_RESULT);
    EXPECT_THAT(seen, ElementsAre(UIMSG_NOTIFY_CREATECONF_RESULT, UIMSG_NOTIFY_LOCK_CONF_RESULT));
    // UIDispatcher outlives the test, so the function has to be taken out again or it would go on
    // collecting ids in later tests.
    UIDispatcher::GetInstance().SetUiNotifyCallback(nullptr);
}

// Without a record the first two notifications are still reported, with result 0 and empty
// records. The last two have nothing to tell without one and are dropped.
TEST_F(NumberedNotifications, MayLackTheirRecord) {
    EXPECT_THAT(HeardAfter(UIMSG_NOTIFY_LOCAL_RECORD_GRANT_ATTENDEE_RESULT),
                ElementsAre("OnGrantLocalRecordPermissionResult 0  {}"));
    EXPECT_THAT(HeardAfter(UIMSG_NOTIFY_GET_VMR_LIST_RESULT), ElementsAre("OnGetVmrListResult 0  {} {}"));
    EXPECT_THAT(HeardAfter(UIMSG_NOTIFY_SWITCH_ROLE_NOTIFY), IsEmpty());
    EXPECT_THAT(HeardAfter(UIMSG_NOTIFY_QOS_INFO_CHANGE_NOTIFY), IsEmpty());
}

}  // namespace
