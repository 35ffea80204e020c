#include "meeting/user.h"
#include "qvo/capi/booking.h"
#include "qvo/service/conf_state.h"
#include "qvo/service/service.h"
#include "util/Copy.h"

// Whoever asks gets the answer to his own question, however many are under way.

namespace {

using sim::World;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;

class Questions : public testing::Test {
protected:
    std::vector<std::string> Heard(const std::string& method) {
        User::Wait();
        std::vector<std::string> heard = user.application->Heard();
        std::erase_if(heard, [&](const std::string& report) { return !report.starts_with(method); });
        return heard;
    }
    User user;
};

/// An application that has started the library and logged in with C functions alone.
TEST_F(Questions, AConferenceIsCreated) {
    tagQvoCreateConfInfo info{};
    CopyText(info.subject, "Planning");
    info.mediaType = QVO_CONF_MEDIA_AUDIO | QVO_CONF_MEDIA_VIDEO | QVO_CONF_MEDIA_DATA;
    EXPECT_EQ(qvo_conf_create_conf(&info), SDKERR_SUCCESS);
    EXPECT_THAT(Heard("OnCreateConfResult"), ElementsAre(StartsWith("OnCreateConfResult 0 ")));
}

TEST_F(Questions, EachBookingIsToldAsWhatItIs) {
    tagQvoBookConfInfo info{};
    CopyText(info.subject, "Planning");
    CopyText(info.startTime, "2031-01-02 10:00");
    info.confLen = 30;
    World::Get().BreakSignalling();  // the answers wait
    EXPECT_EQ(qvo_conf_book_conf(&info), SDKERR_SUCCESS);
    EXPECT_EQ(qvo_conf_book_ctd_conf(&info), SDKERR_SUCCESS);
    World::Get().HealSignalling();
    const auto heard = Heard("OnBook");
    EXPECT_EQ(heard.size(), 2u);
    EXPECT_THAT(heard, Contains(StartsWith("OnBookConfResult 0")));
    EXPECT_THAT(heard, Contains(StartsWith("OnBookCtdConfResult 0")));
}

/// A room device is to join, the user joins, and the application asks: all three want to know of conferences.
TEST_F(Questions, TheApplicationHearsOfItsOwnAlone) {
    const sim::Conference conf = World::Get().AddConference({.id = "1"});
    tagQvoGetConfInfoParam question{};
    CopyText(question.confId, "1");
    const auto ask = [&] { EXPECT_EQ(qvo_conf_get_conf_info(&question), SDKERR_SUCCESS); };

    ask();
    EXPECT_EQ(qvo_conf_join_pair_conf("1"), SDKERR_SUCCESS);
    EXPECT_EQ(Heard("OnQueryConfInfoResult").size(), 1u);
    EXPECT_EQ(qvo_conf_join_pair_conf("1"), SDKERR_SUCCESS) << "the first one has its answer";
    ask();
    EXPECT_EQ(Heard("OnQueryConfInfoResult").size(), 1u);

    user.Join(conf);
    EXPECT_THAT(Heard("OnQueryConfInfoResult"), IsEmpty());
}

qvoconflogic::IConfService& Service() {
    return *qvoconflogic::ConfServiceMgr::GetConfService();
}

/// The login tells it once, and the next meeting needs it as well.
TEST_F(Questions, WhetherAnnotationMayBeAskedForIsKnownInEachMeeting) {
    for (int meeting = 0; meeting < 2; ++meeting) {
        user.ExpectToJoinAndLeave(World::Get().AddConference());
        EXPECT_EQ(Service().GetConfState()->GetEnableRequestAnnotation(), 1u);
        EXPECT_EQ(Service().GetConfState()->GetEnableAnnotatorDynamicBackground(), 1u);
    }
}

}  // namespace
