/*
 * Feeds hand-filled server records to ToLocal and UpdateStatus and compares the members, speakers
 * and conference status that come out. ToLocal returns a new record, whereas UpdateStatus writes
 * into a status that already holds values, so what it keeps and what it clears matters too. No
 * conference is joined. Two tests still reach beyond their own records: one sets the language in
 * the settings, and one lets ParticipantUserHelper give out a user id before the speakers are
 * converted.
 */
#include "people/MemberRecords.h"

#include <gmock/gmock.h>

#include "devicemgr/DeviceManager.h"
#include "people/ParticipantUserHelper.h"
#include "sim/log_capture.h"
#include "util/Settings.h"

namespace {

TEST(MemberRecords, SortNamesByTheirPronunciation) {
    tagCONFCTRL_S_PARTICIPANT participant{};
    strcpy(participant.name, "Li Na");
    strcpy(participant.aliasCN, "李 娜");
    strcpy(participant.aliasEN, "Nana Li");
    struct Row {
        const char* language;
        const char* shown;
        const char* sortedAs;
    };
    // Case does not matter in the language, and de-de, which has no alias of its own, gets
    // aliasCN. The sort key follows the shown text, in lower case and without the space: "Nana Li"
    // gives nanali.
    for (const Row& row :
         {Row{"zh-cn", "李 娜", "lina"}, {"EN-US", "Nana Li", "nanali"}, {"de-de", "李 娜", "lina"}}) {
        GetSettings().localLanguage = row.language;
        const tagQvoMemberInfo member = ToLocal(participant);
        EXPECT_STREQ(member.displayName, row.shown) << row.language;
        EXPECT_STREQ(member.namePinyin, row.sortedAs) << row.language;
    }
}

TEST(MemberRecords, SortNamesOfDifferentScripts) {
    std::string before;
    for (const char* name :
         {"Άννα", "Dora", "Émile", "emma", "Łukasz", "Maria", "Özil", "Șerban", "Ưng", "Анна", "борис",
          "Вера", "Євген", "Іван", "Максим", "Яна", "さくら", "김민준", "박서연"}) {
        tagCONFCTRL_S_PARTICIPANT participant{};
        strcpy(participant.name, name);
        const std::string key = ToLocal(participant).namePinyin;
        // Keys must rise strictly, so two names with the same key fail too.
        EXPECT_LT(before, key) << name;
        before = key;
    }
}

TEST(MemberRecords, SortALongNameByItsBeginning) {
    tagCONFCTRL_S_PARTICIPANT participant{};
    // 80 characters of three UTF-8 bytes are 240 bytes, and at five letters each a whole key would
    // have 400. Only its beginning is compared, so the key may be cut.
    for (int i = 0; i < 80; ++i) strcat(participant.name, "中");
    EXPECT_THAT(ToLocal(participant).namePinyin, testing::StartsWith("zhongzhong"));
}

TEST(MemberRecords, LeaveOutATextThatDoesNotFit) {
    tagCONFCTRL_S_PARTICIPANT participant{};
    memset(participant.rtcUserId, 'x', 128);
    strcpy(participant.name, "Anna");
    participant.isInterpreter = 1;
    participant.listenChannel = 38;
    sim::LogCapture log;
    const tagQvoMemberInfo member = ToLocal(participant);
    // The text is dropped whole, not cut, with one logged error, and the other fields are still
    // converted.
    EXPECT_STREQ(member.rtcUserId, "");
    EXPECT_STREQ(member.name, "Anna");
    EXPECT_EQ(log.Count("secure func return err: "), 1u);
    EXPECT_EQ(member.interpreterState, 1u);
    EXPECT_EQ(member.listenChannel, 1u);
}

TEST(MemberRecords, KeepOnlyTheMainSpeakers) {
    tagQvoMemberInfo anna{};
    strcpy(anna.participantId, "anna");
    const uint32_t userId = ParticipantUserHelper::GetInstance().GenerateUserId(anna);
    // The count is far beyond the array, so it has to be limited before the entries are read; two
    // remain.
    tagCONFCTRL_S_SPEAKER_LIST list{.speakerSize = 0xFFFFFFFF};
    strcpy(list.speakers[0].participantId, "none");
    list.speakers[0].volume = 5;
    strcpy(list.speakers[1].participantId, "anna");
    const tagQvoSpeakerInfoList speakers = ToLocal(list);
    EXPECT_EQ(speakers.speakerSize, 2u);
    // "none" has no user id. Its volume 5 is not taken over, but the entry keeps its place, so
    // anna stays at index 1.
    EXPECT_EQ(speakers.speakers[0].volume, 0u);
    EXPECT_EQ(speakers.speakers[1].userId, userId);
}

TEST(MemberRecords, CopyTheStatusFromTheServers) {
    ConfStatus status;
    status.isP2PConf = 1;
    std::vector<tagCONFCTRL_S_LANGUAGE> languages(40);
    for (uint32_t i = 0; i < languages.size(); ++i) {
        languages[i] = {.language = i + 1, .channel = i};
        strcpy(languages[i].name, "Klingon");
    }
    tagCONFCTRL_S_CONF_STATUS reported{};
    reported.interpretChannels = reported.subtitleSrcLanguages = languages.data();
    reported.interpretChannelCount = reported.subtitleSrcCount = languages.size();
    // The pointer is null, so the count 5 must become 0, or readers of the status would expect
    // five entries.
    reported.subtitleDstCount = 5;  // without a list
    reported.interruptSharePermission = 2;
    reported.forbiddenMobileViewShareState = 7;
    reported.clientRecordMode = 9;
    strcpy(reported.audienceVideoLayout, "GalleryVideoLayout");
    UpdateStatus(status, reported);
    EXPECT_EQ(status.interpretChannels.count, QVOSDK::kMaxConfLanguages);
    EXPECT_EQ(status.interpretChannels.channels[30].channel, 30u);
    EXPECT_EQ(status.subtitleSrcLanguages.languages[30].channel, 0u);
    // Index 9 is language 10, whose name is left out; index 19 is language 20, which keeps it.
    EXPECT_STREQ(status.subtitleSrcLanguages.languages[9].name, "");
    EXPECT_STREQ(status.subtitleSrcLanguages.languages[19].name, "Klingon");
    EXPECT_EQ(status.subtitleDstLanguages.count, 0u);
    // Values outside the known range are replaced, each field in its own way: 2 becomes 0, 7
    // becomes -1, 9 becomes 3.
    EXPECT_EQ(status.interruptSharePermission, 0u);
    EXPECT_EQ(status.forbiddenMobileViewShareState, -1);
    EXPECT_EQ(status.clientRecordMode, 3u);
    EXPECT_EQ(status.audienceVideoLayout, 1u);
    EXPECT_EQ(status.isP2PConf, 1u);

    languages[19].language = 1;  // the conference no longer gives this language a name of its own
    UpdateStatus(status, reported);
    EXPECT_STREQ(status.subtitleSrcLanguages.languages[19].name, "");

    ConfInfoRecord record;
    record.confStatus = status;
    record.m_mrcIp = "192.0.2.1";
    record.m_confSecretText = SecretText("secret");
    record.Reset();
    // Reset takes the status back to its defaults, which are not zero throughout, but keeps the
    // address and the secret.
    EXPECT_EQ(record.confStatus.interpretChannels.count, 0u);
    EXPECT_EQ(record.confStatus.viewShareState, -1);
    EXPECT_EQ(record.m_mrcIp, "192.0.2.1");
    EXPECT_STREQ(record.m_confSecretText.c_str(), "secret");
}

}  // namespace
