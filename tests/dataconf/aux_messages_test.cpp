/*
 * Hands messages of the media engine to HandleAuxNativeSDKMsg and checks what the application
 * hears and which usage events are recorded. The shorter ways of sending all end in one that puts
 * the record on the heap, since the handler has to take that memory and clear the pointer. What it
 * returns are the reports caused by the message.
 */
#include <cstdlib>
#include <cstring>

#include "dataconf/in_data_conf.h"
#include "nmx_sdk/aux_messages.h"
#include "nmx_sdk/share.h"
#include "qvo/sdk/share_records.h"
#include "sharing/AuxMessages.h"
#include "sim/telemetry.h"

using namespace sorvik::nmx;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct EngineMessages : InDataConf {
    /// Sends a message with data in the engine's memory. Returns what the application is told.
    std::vector<std::string> Send(uint32_t type, uint32_t param1 = 0, uint32_t param2 = 0) {
        return Send(type, param1, param2, nullptr, 0);
    }
    template <class Record>
    std::vector<std::string> SendRecord(uint32_t type, const Record& record) {
        return Send(type, 0, 0, &record, sizeof record);
    }
    std::vector<std::string> Send(uint32_t type, uint32_t param1, uint32_t param2, const void* data,
                                  uint32_t length) {
        // The record is copied for each message because the handler becomes its owner; a pointer
        // to a local or literal must not get there.
        AuxNativeSdkMsg msg{type, param1, param2, Copy(data, length), length};
        HandleAuxNativeSDKMsg(&msg);
        EXPECT_EQ(msg.data, nullptr);
        return Heard();
    }
    static void* Copy(const void* data, uint32_t length) {
        return data ? std::memcpy(std::malloc(length), data, length) : nullptr;
    }
};

TEST_F(EngineMessages, AreReportedLikeThoseOfTheDataConference) {
    EXPECT_THAT(SendRecord(AUX_NATIVE_SDK_MSG_JOIN, AuxJoinInfo{7, 1, 0}),
                ElementsAre("OnShareConfJoinNotify 0   7 1 1"));
    // The first parameter selects the error code that the application gets: 1 and 2 lead to
    // different ones.
    EXPECT_THAT(Send(AUX_NATIVE_SDK_MSG_SCREEN_RENDER_FAIL, 1),
                ElementsAre("OnShareRenderScreenFailedNotify 411000107"));
    EXPECT_THAT(Send(AUX_NATIVE_SDK_MSG_SCREEN_RENDER_FAIL, 2),
                ElementsAre("OnShareRenderScreenFailedNotify 430100001"));
    EXPECT_THAT(SendRecord(AUX_NATIVE_SDK_MSG_APP_SHARING_STATE, uint32_t{9}),
                ElementsAre("OnShareConfAppSharingStateNotify 9"));
    // Only some reasons in the second parameter are passed on: 1002 becomes message 1, while 5
    // stays silent.
    EXPECT_THAT(Send(AUX_NATIVE_SDK_MSG_START_SHARE_FAILED, 0, 1002), ElementsAre("OnShareMessageNotify 1"));
    EXPECT_THAT(Send(AUX_NATIVE_SDK_MSG_START_SHARE_FAILED, 0, 5), IsEmpty());
    EXPECT_THAT(Send(AUX_NATIVE_SDK_MSG_CAPTURE_TYPE, 10), ElementsAre("OnShareCaptureTypeChange 2"));
    EXPECT_THAT(Send(AUX_NATIVE_SDK_MSG_ANNO_DYNAMIC_BG_CAP, 3),
                ElementsAre("OnAnnoDynamicBackgroundNotify 3"));
    // The value 3 is not only reported but also kept, so the application can ask for it later.
    uint32_t ability = 0;
    OnLogic([&] { front.GetAnnoDynamicBackground(&ability); });
    EXPECT_EQ(ability, 3u);
}

TEST_F(EngineMessages, EndOfAnUnknownUsersAnnotationIsIgnored) {
    EXPECT_THAT(SendRecord(AUX_NATIVE_SDK_MSG_STOP_ANNO_NOTIFY, AuxAnnoStop{{}, 999}), IsEmpty());
}

TEST_F(EngineMessages, MissingShortOrUnknownRecordsAreIgnored) {
    // Goes through known and unknown types alike. One byte is too short for the types that need a
    // record, so these must report nothing. Others may work with the parameters alone, so their
    // reports are not checked.
    for (uint32_t type = 0; type <= 80; ++type) {
        const std::vector<std::string> heard = Send(type, 0, 0, "x", 1);
        if (type == AUX_NATIVE_SDK_MSG_JOIN || type == AUX_NATIVE_SDK_MSG_SCREEN_SIZE ||
            type == AUX_NATIVE_SDK_MSG_APP_SHARING_STATE || type == 60) {
            EXPECT_THAT(heard, IsEmpty()) << type;
        }
        // The same type without a record, which the handler has to survive.
        Send(type);
    }
    HandleAuxNativeSDKMsg(nullptr);
}

TEST_F(EngineMessages, MeasurementsBecomeUsageEvents) {
    const AuxIdrRequest request{.mediaType = 1, .reason = 2, .ssrc = 3, .count = 4};
    // The inner record needs its own heap copy: SendRecord copies just the bytes of the outer one,
    // and these include the pointer.
    SendRecord(AUX_NATIVE_SDK_MSG_NMX_COMMON_TRACK,
               AuxCommonTrack{AuxCommonTrack::kIdrRequest, Copy(&request, sizeof request)});
    const auto events = sim::UserTracks("ut_event_sdk_send_key_frame_requst");
    ASSERT_EQ(events.size(), 1u);
    EXPECT_THAT(events[0].args, testing::HasSubstr("\"ssrc\":3"));
    // A measurement without its inner record must be survived as well.
    SendRecord(AUX_NATIVE_SDK_MSG_NMX_COMMON_TRACK, AuxCommonTrack{AuxCommonTrack::kTmmbr, nullptr});
}

}  // namespace
