// Copies of records between the conference servers and the application. Each test names the fields that have
// another name, another number or no use in the copy. All others must arrive unchanged.

#include <gmock/gmock.h>

#include "people/ConfRecords.h"
#include "people/MemberRecords.h"
#include "people/SignatureInfo.h"
#include "support/application.h"
#include "support/filled_records.h"
#include "told/CallbackToQvosdkHelper.h"
#include "told/ConflogicDataConvert.h"
#include "told/PersonRecords.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// ToOko is overloaded, so its bare name can't be passed as an argument. The generic lambda puts
// off the choice of overload until a record is handed in, and one object can then serve each kind
// of request.
constexpr auto kToOko = [](const auto& record) { return ToOko(record); };
// The result keeps the form its overload gives it: an attendee comes back as a plain record, while
// lists and chat notices are reached through `->`.
constexpr auto kToLocal = [](const auto& record) { return ToLocal(record); };

/// Makes a function that fills a record return it.
template <auto Fill>
constexpr auto kFilledBy = [](const auto& original) {
    // Original and Copy are deduced from the signature of Fill, so a test names only the function.
    // This works for functions that return nothing and take the source first and the target
    // second. Functions with the target first, such as CopyAudienceToParticipant, need a lambda of
    // their own.
    return []<class Original, class Copy>(void (*fill)(const Original&, Copy&), const Original& from) {
        // The braces matter: fields that fill does not write then hold zero instead of random
        // memory, and the comparison gives the same answer on each run.
        Copy copy{};
        fill(from, copy);
        return copy;
    }(Fill, original);
};

// ElementsAre matches the whole list in order. A test therefore fails when another field gets
// lost, but also when a listed field begins to arrive, and new names must be put in at their
// alphabetical place.
TEST(RecordCopies, RequestsAreComplete) {
    // The fields role and type are listed although known numbers do pass.
    // UnknownRolesOfAttendeesBecomeZero shows which values are kept.
    EXPECT_THAT(Lost<tagQvoAttendeeInfo>(kToOko), ElementsAre("reserved2", "reserved3", "role", "type"));
    EXPECT_THAT(
        Lost<tagQvoCreateConfInfo>(kToOko),
        ElementsAre("allowGuestStartConf", "callId", "callInRestriction", "confFlag", "confLevel", "confMode",
                    "isAutoMute", "isCloseCam", "isCloseMic", "isCloseSpk", "isExperienceConf",
                    "isHardTerminalAutoMute", "isRecordConf", "joinBeforeHostTime", "numOfAttendee",
                    "reserved1", "reserved6", "useConfResource"));
    EXPECT_THAT(Lost<tagQvoBookConfInfo>(kToOko),
                ElementsAre("autoPublishSummary", "callInRestriction", "confFlag", "confLevel", "confMode",
                            "defaultSummaryState", "isAutoMute", "isExperienceConf", "isHardTerminalAutoMute",
                            "numOfAttendee", "reserved1"));
    EXPECT_THAT(Lost<tagQvoModifyConfInfo>(kToOko),
                ElementsAre("callInRestriction", "confFlag", "confLevel", "confMode", "isAutoMute",
                            "isHardTerminalAutoMute", "numOfAttendee", "reserved1"));

    // The list above names these four fields, yet being listed does not mean that nothing gets
    // across. Chosen small values show what happens to each: 3 in isRecordConf arrives under the
    // name recordType, 1 and 2 arrive under their own names, and the 4 becomes 0.
    tagQvoCreateConfInfo create{};
    create.isRecordConf = 3;
    create.useConfResource = 1;
    create.confLevel = 2;
    create.exConfigInfo.callInRestriction = 4;
    EXPECT_EQ(ToOko(create)->recordType, 3u);
    EXPECT_EQ(ToOko(create)->useConfResource, 1u);
    EXPECT_EQ(ToOko(create)->confLevel, 2u);
    // A restriction of 4 is not passed on as it is but replaced by 0, and the conversion still
    // gives a result.
    EXPECT_EQ(ToOko(create)->exConfigInfo.callInRestriction, 0);
}

// Both directions are checked because they accept different numbers. Going out, role 1 with type
// 11 is kept and role 2 with type 12 turns into two zeros. Coming in, role 1 with type 8 is kept
// and role 2 with type 9 turns into two zeros.
TEST(RecordCopies, UnknownRolesOfAttendeesBecomeZero) {
    tagQvoAttendeeInfo invited{};
    tagCONFCTRL_S_ATTENDEE listed{};
    // The same record is used for each call. Both fields are set anew each time, so nothing from
    // an earlier pair can influence the next one.
    const auto sent = [&](int32_t role, int32_t type) {
        invited.role = role;
        invited.type = type;
        return std::pair(ToOko(invited).role, ToOko(invited).type);
    };
    const auto received = [&](int32_t role, int32_t type) {
        listed.role = role;
        listed.type = type;
        return std::pair(ToLocal(listed).role, ToLocal(listed).type);
    };
    EXPECT_EQ(sent(1, 11), std::pair(1, 11));
    EXPECT_EQ(sent(2, 12), std::pair(0, 0));
    EXPECT_EQ(received(1, 8), std::pair(1, 8));
    EXPECT_EQ(received(2, 9), std::pair(0, 0));
}

TEST(RecordCopies, ConferencesAreComplete) {
    EXPECT_THAT(Lost<tagCONFCTRL_S_ATTENDEE>(kToLocal),
                ElementsAre("appId", "extendedField", "realNameAccount", "reserved3", "role", "type"));
    EXPECT_THAT(Lost<tagCONFCTRL_S_CONF_INFO>(kToLocal),
                ElementsAre("confServerType", "confType", "numOfAttendee", "numOfPoint", "numOfSubConf",
                            "reserved1"));
    EXPECT_THAT(Lost<tagCONFCTRL_S_CREATE_CONF_RESULT>(kToLocal), ElementsAre("confRole", "confServerType"));
    EXPECT_THAT(Lost<tagCONFCTRL_S_VMR_INFO>(kToLocal), ElementsAre("numOfSpecVmr"));
    // An empty list is the strictest form of the check: no field of this record may be renamed,
    // renumbered or dropped.
    EXPECT_THAT(Lost<tagCONFCTRL_S_BASIC_CONF_INFO>(kToLocal), IsEmpty());
    EXPECT_THAT(Lost<tagCONFCTRL_S_CONF_INCOMING_INFO>(kToLocal), ElementsAre("confServerType"));
    EXPECT_THAT(AddedFields<tagCONFCTRL_S_SIGNATURE_INFO>(&ToSignatureInfo),
                ElementsAre("confServerType", "confSubject", "isSupportE2E", "isSupportSecondaryDialing",
                            "joinStatus", "role", "sdpParams", "viewShare", "vmrConfId"));
}

TEST(RecordCopies, ParticipantsAreComplete) {
    EXPECT_THAT(Lost<tagCONFCTRL_S_PARTICIPANT>(kToLocal),
                ElementsAre("firstLanguage", "isUnregister", "listenChannel", "originalLanguage", "reserved1",
                            "reserved4", "reserved5", "role", "secondLanguage", "speakChannel", "viewPid",
                            "viewType"));
    EXPECT_THAT(Lost<tagCONFCTRL_S_AUDIENCE>(kToLocal),
                ElementsAre("allowSpeakTimeChanged", "audioStateChanged", "clientDeviceTypeChanged",
                            "isHandupChanged", "isMuteChanged", "listenChannel", "orderKeyChanged",
                            "originalLanguage", "role", "speakChannel", "speakableChanged"));
    EXPECT_THAT(Lost<tagCONFCTRL_S_WAITING>(kToLocal), IsEmpty());
    // CopyAudienceToParticipant takes its target first, so kFilledBy does not fit. The member
    // starts out zeroed, which keeps fields that the copy leaves alone from holding random values.
    EXPECT_THAT(Lost<tagQvoAudienceInfo>([](const tagQvoAudienceInfo& audience) {
                    tagQvoMemberInfo member{};
                    CopyAudienceToParticipant(member, audience);
                    return member;
                }),
                ElementsAre("allowSpeakTime", "mode", "orderKey", "speakable"));
    // One generic lambda serves members and audience alike, since both end up in the same kind of
    // record. The overload of TakeParticipant follows from the person passed in.
    const auto take = [](const auto& person) {
        tagAttendeeInfo told{};
        qvoconflogic::TakeParticipant(told, person);
        return told;
    };
    EXPECT_THAT(AddedFields<tagQvoMemberInfo>(take),
                ElementsAre("capability12", "clientDeviceType", "confMediaType", "email", "hasCapabilities",
                            "hasChipEncryptCapability", "interpretValue", "isSpeaking", "joinTime",
                            "reserved1", "reserved2", "reserved3", "reserved4", "reserved5", "reserved6",
                            "reservedText1", "role", "sms", "speakable", "type", "waitingState"));
    EXPECT_THAT(Lost<tagQvoAudienceInfo>(take),
                ElementsAre("addTime", "allowSpeakTime", "clientCapabilities", "clientDeviceType",
                            "excludeOriginalVoiceSubType", "isListenOriginalVoice", "listenChannel",
                            "mediaType", "mode", "orderKey", "originalLanguage", "participantId", "role",
                            "rtcUserId", "speakChannel"));
}

TEST(RecordCopies, EventsOfAConferenceAreComplete) {
    EXPECT_THAT(
        Lost<tagCONFCTRL_S_CONF_STATUS>([](const tagCONFCTRL_S_CONF_STATUS& reported) {
            // UpdateStatus writes into a status it is given instead of returning one. A new status
            // for each report keeps values of an earlier one from being taken for values that have
            // just arrived.
            ConfStatus status;
            UpdateStatus(status, reported);
            return status;
        }),
        ElementsAre("audienceCountMultiple", "audienceCountReal", "audienceListLimit", "audienceVideoLayout",
                    "clientRecordMode", "commercialStatus", "enableQosBroadcast",
                    "forbiddenMobileViewShareState", "historyValue", "interpretChannelCount",
                    "interpretChannels", "interruptSharePermission", "liveType", "participantCount",
                    "participants", "recordType", "showAudienceMode", "speakerAccountCount",
                    "speakerAccounts", "subtitleDstCount", "subtitleDstLanguages", "subtitleSrcCount",
                    "subtitleSrcLanguages", "updateType"));
    EXPECT_THAT(Lost<tagCONFCTRL_S_SUBTITLE>(kToLocal),
                ElementsAre("hasName", "isFinal", "language", "msg", "noSpeakerCheck", "participantId",
                            "reserved1", "sequence", "text"));
    EXPECT_THAT(Lost<tagCONFCTRL_S_NONCE_INFO>(kToLocal), IsEmpty());
    EXPECT_THAT(Lost<tagCONFCTRL_S_VOTE_INFO>(kToLocal), IsEmpty());
    EXPECT_THAT(Lost<tagCONFCTRL_S_SEND_CHAT_MESSAGE_RESULT>(kToLocal), IsEmpty());
}

/// The fields of the library's record that do not arrive in the application's when this report is made.
template <class Told, class Original>
std::vector<std::string> LostInReport(void (*report)(const Original*)) {
    // The application has to exist before the first report is made, because it is the one that
    // hears it. It stays alive for as long as Lost calls the lambda below.
    Application application;
    return Lost<Original>([&](const Original& original) {
        // The original is captured by reference and the result is read right afterwards, so the
        // report must have run to its end when RunOnLogic returns.
        RunOnLogic("test", [&] { report(&original); });
        // This can't be an ASSERT, which returns without a value and so does not compile in a
        // lambda that returns a record.
        EXPECT_FALSE(application.Heard().empty());
        return application.Last<Told>();
    });
}

// Only the application's record is named in the angle brackets. The library's record is deduced
// from the parameter of the callback, so a callback with another parameter type changes the record
// under test.
TEST(RecordCopies, ReportsAreComplete) {
    // The address does not lead to the web, so it is left out.
    EXPECT_THAT(LostInReport<tagVoteInfo>(&CallbackToQvosdkHelper::OnVoteInfoNotify),
                ElementsAre("reserved1", "returnDesc", "voteUrl"));
    EXPECT_THAT(LostInReport<tagRecordWhenEndInfo>(&CallbackToQvosdkHelper::OnRecordWhenEndConfNotify),
                IsEmpty());
    EXPECT_THAT(LostInReport<tagWaitingRoomInfo>(&CallbackToQvosdkHelper::OnWaitingRoomInfoNotify),
                ElementsAre("imType"));
    EXPECT_THAT(LostInReport<tagShowAudienceSizeInfo>(&CallbackToQvosdkHelper::OnAudienceInfoSizeChanged),
                IsEmpty());
}

// Most converters here fill a second argument and go through kFilledBy. Those passed by address
// alone already take one record and return the copy.
TEST(RecordCopies, RecordsForTheApplicationAreComplete) {
    EXPECT_THAT(AddedFields<tagQvoVmrInfo>(kFilledBy<&ConflogicDataConvert::ConfLogicToQvoSDKVmrInfo>),
                ElementsAre("allowGuestStartConf", "duration", "reserved5", "vmrType"));
    EXPECT_THAT(Lost<tagQvoBasicConfInfo>(kFilledBy<&ConflogicDataConvert::ConfLogicToQvoSDKBasicConfInfo>),
                ElementsAre("confLen", "mediaType", "pwdType", "result", "startTime"));
    EXPECT_THAT(
        Lost<tagQvoConflictConfInfo>(kFilledBy<&ConflogicDataConvert::ConfLogicToQvoSDKConfConflictInfo>),
        ElementsAre("isOpenCam", "isOpenMic", "isOpenSpk"));
    EXPECT_THAT(Lost<tagQvoPairedInfo>(kFilledBy<&ConflogicDataConvert::ConfLogicToQvoSDKPairedInfo>),
                ElementsAre("pairId"));
    EXPECT_THAT(Lost<tagQvoPairReqInfo>(kFilledBy<&ConflogicDataConvert::ConfLogicToQvoSDKPairReqInfo>),
                IsEmpty());
    EXPECT_THAT(
        Lost<tagQvoSubtitleInfo>(kFilledBy<&ConflogicDataConvert::ConfLogicToQvoSDKRealTimeSubtitleInfo>),
        ElementsAre("language"));
    EXPECT_THAT(Lost<tagQvoSubtitleInfoEx>(kFilledBy<&ConflogicDataConvert::ConfLogicToQvoSDKSubtitleInfo>),
                ElementsAre("language"));
    EXPECT_THAT(
        Lost<tagQvoSetCohostResult>(kFilledBy<&ConflogicDataConvert::ConfLogicToQvoSDKSetCohostResult>),
        ElementsAre("participantId"));
    EXPECT_THAT(Lost<tagQvoShareStateResult>(kFilledBy<&ConflogicDataConvert::ConfLogicToQvoSDKStateInfo>),
                ElementsAre("state"));
    EXPECT_THAT(Lost<tagQvoScreenShareInfo>(kFilledBy<&ConflogicDataConvert::QvoSDKToScreenShareInfo>),
                ElementsAre("shareType"));
    EXPECT_THAT(Lost<tagQvoWhiteBoardInfo>(kFilledBy<&ConflogicDataConvert::QvoSDKToWhiteBoradInfo>),
                IsEmpty());
    EXPECT_THAT(
        Lost<tagQvoRemoteControlStatus>(kFilledBy<&ConflogicDataConvert::QvoSDKToRemoteControlStatus>),
        IsEmpty());
    EXPECT_THAT(Lost<tagQvoDataMemberInfo>(kFilledBy<&ConflogicDataConvert::QvoSDKToDataMemberInfo>),
                IsEmpty());
    EXPECT_THAT(
        AddedFields<tagQvoConfInfo>(&ConflogicDataConvert::ConfLogicToQvoSDKConfDetailInfo),
        ElementsAre("allowGuestStartConfTime", "attendeeSize", "autoMuteMode", "capacitySize", "confLen",
                    "confType", "endDate", "endTime", "forbiddenScreenShots", "hardTerminalAutoMuteMode",
                    "isAutoRecord", "isVmr", "mediaType", "numOfSubConf", "plainEndDate", "plainStartDate",
                    "role", "startDate", "startTime", "utcEndTime", "utcStartTime"));
    EXPECT_THAT(Lost<tagQvoCreateConfResult>(&ConflogicDataConvert::ConfLogicToQvoSDKCreateConfResult),
                ElementsAre("createType", "endDate", "mediaType", "numOfPoint", "numOfSubConf",
                            "skipJoinRequest", "startDate"));
    EXPECT_THAT(Lost<tagQvoHistoryConfAttendeeList>(
                    &ConflogicDataConvert::ConfLogicToQvoSDKHistoryConfAttendeeResult),
                ElementsAre("numOfAttendee"));
}

// ---- Lists and what belongs to their entries ----

TEST(RecordCopies, OccurrencesStayWithTheirConference) {
    // Both conferences point into this one array: the first owns entries 0 and 1, the second
    // starts at entry 2. The numbers written as IDs show whose entry arrived. If the start of the
    // second were ignored, its first ID would be "0" and not "2".
    tagCONFCTRL_S_SUB_CYCLE_CONF_INFO occurrences[3] = {};
    for (uint32_t i = 0; i < 3; ++i) CopyText(occurrences[i].subConfID, std::to_string(i));
    tagCONFCTRL_S_CONF_LIST_INFO conferences[2] = {};
    conferences[0].numOfSubConf = 2;
    conferences[0].subConfInfo = occurrences;
    conferences[1].numOfSubConf = 1;
    conferences[1].subConfInfo = occurrences + 2;
    conferences[1].isWebinar = 1;
    conferences[1].cycleConfInfo.numOfPoint = 3;  // although there are no points
    // Both conferences get the same room, so a difference in the result must come from the
    // conversion. The ordinary conference keeps the room and the webinar arrives with an empty
    // one.
    for (auto& conference : conferences) CopyText(conference.vmrConferenceId, "room");
    const auto list = ToLocal(tagCONFCTRL_S_CONF_LIST{2, 2, 0, conferences});
    // The size is asserted before entries are read, so a list that is too short ends the test
    // instead of leading to a read past its end.
    ASSERT_EQ(list->current_count, 2u);
    // These are references into the converted list, which must therefore stay in a variable until
    // the last check.
    const tagQvoConfListInfo& repeated = list->confListInfo[0];
    const tagQvoConfListInfo& webinar = list->confListInfo[1];
    ASSERT_EQ(repeated.numOfSubConf, 2u);
    EXPECT_STREQ(repeated.subConfInfo[1].subConfID, "1");
    ASSERT_EQ(webinar.numOfSubConf, 1u);
    EXPECT_STREQ(webinar.subConfInfo[0].subConfID, "2");
    EXPECT_EQ(webinar.cycleConfInfo.numOfPoint, 0u);
    EXPECT_STREQ(repeated.vmrConferenceId, "room");
    EXPECT_STREQ(webinar.vmrConferenceId, "");
}

TEST(RecordCopies, ChatMessagesComeWithTheirReceivers) {
    tagCONFCTRL_S_CHAT_RECEIVER receivers[3] = {{"1", "Anna"}, {"2", "Ben"}, {"3", "Cem"}};
    // The vector zeroes its messages. The checks rely on this: the text filled in below has no
    // terminator of its own, and the second message has no receivers.
    std::vector<tagCONFCTRL_S_CHAT_MESSAGE> messages(2);
    messages[0].receiverSize = 3;
    messages[0].receivers = receivers;
    // Neither this 2 nor the message type 3 below is passed on: they arrive as 0 and
    // CHAT_MESSAGE_TYPE_0.
    messages[0].isPrivate = 2;
    messages[0].messageType = 3;
    // 9000 characters are the longest text that arrives whole. One more and the text arrives
    // empty, not cut to the limit, while the message itself stays in the list.
    std::memset(messages[0].content, 'x', 9000);
    std::memset(messages[1].content, 'x', 9001);  // one character too many
    // The pointer to the messages is left out and so is null, while the count already says 2. The
    // same notice is converted again once the pointer is set, and then the count of 2 is kept.
    tagCONFCTRL_S_LATEST_CHAT_MESSAGE_INFO notice{.messageSize = 2};
    EXPECT_EQ(ToLocal(notice)->messageSize, 0u) << "a count without messages must become zero";
    notice.messages = messages.data();
    const auto told = ToLocal(notice);
    ASSERT_EQ(told->messageSize, 2u);
    ASSERT_EQ(told->messages[0].receiverSize, 3u);
    // The last of the three receivers is checked, which shows that the whole array came along and
    // not just its first entry.
    EXPECT_STREQ(told->messages[0].receivers[2].name, "Cem");
    EXPECT_EQ(told->messages[0].isPrivate, 0u);
    EXPECT_EQ(told->messages[0].messageType, CHAT_MESSAGE_TYPE_0);
    EXPECT_EQ(std::strlen(told->messages[0].content), 9000u);
    EXPECT_STREQ(told->messages[1].content, "");
    // A message without receivers gets a null pointer, so readers must go by receiverSize before
    // they use it.
    EXPECT_EQ(told->messages[1].receivers, nullptr);
}

}  // namespace
