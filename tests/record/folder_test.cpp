/*
 * Checks on a real disk how a recording gets its folder and file names, and which old temporary
 * files are removed. Most tests give a RecordFolder a subject and a conference id, ask for the
 * next file below a fresh temporary root, and compare the folder part of the answer. For one root,
 * a RecordFolder keeps its name until Clear, so tests that need a newly built name make a new
 * object or call Clear. The last test is about LocalRecordUtil alone: it sets the age of files and
 * looks at which remain.
 */
#include <gmock/gmock.h>
#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <fstream>

#include "confctrl/record/RecordFolder.h"
#include "sim/clock.h"
#include "sim/telemetry.h"
#include "support/temp_folder.h"
#include "util/LocalRecordUtil.h"

namespace {

namespace fs = std::filesystem;
using testing::EndsWith;
using testing::HasSubstr;
using testing::MatchesRegex;
using testing::Not;

/// The folder of the next file, with a separator at the end.
std::string FolderIn(const std::string& root, RecordFolder& folder) {
    const fs::path file = folder.NextFile(root);
    // Appending an empty path adds the separator: /r/x/meeting_1 becomes /r/x/.
    return file.empty() ? "" : file.parent_path() / "";
}

void Touch(const fs::path& path) {
    fs::create_directories(path.parent_path());
    std::ofstream(path) << "x";
}

TEST(RecordFolder, IsNamedAfterTheConferenceWithoutUnsafeCharacters) {
    const TempFolder root;
    RecordFolder folder;
    // Separators, punctuation and control characters are dropped, but dots and the space stay, so
    // this becomes "....etc abcd" and the id becomes 1234. Without slashes, the dots cannot lead
    // out of the root.
    folder.SetConfInfo("../../etc: a\\b;\t<c>\n|d|?", "12/34");
    const std::string path = FolderIn(root.Path(), folder);
    EXPECT_TRUE(fs::is_directory(path));
    // The first parent_path() only removes the separator at the end, the second one the folder's
    // name.
    EXPECT_EQ(fs::path(path).parent_path().parent_path(), root.Path());
    EXPECT_THAT(path, MatchesRegex(".*/[0-9]{8} [0-9]{2}\\.[0-9]{2}\\.[0-9]{2} \\.\\.\\.\\.etc abcd 1234/"));
    folder.SetConfInfo("renamed", "12/34");
    EXPECT_EQ(FolderIn(root.Path(), folder), path);  // the conference is the same
    folder.Clear();
    EXPECT_THAT(FolderIn(root.Path(), folder), HasSubstr("renamed"));
}

TEST(RecordFolder, IsNamedAfterTheLocalTime) {
    sim::Clock::TakeOver();
    const TempFolder root;
    const auto pathIn = [&](const char* zone) {
        // The zone is set before the folder is made, and a new RecordFolder builds its own name.
        // The two zones are nine hours apart.
        setenv("TZ", zone, 1);
        RecordFolder folder;
        folder.SetConfInfo("a", "1");
        return FolderIn(root.Path(), folder);
    };
    EXPECT_NE(pathIn("UTC0"), pathIn("XYZ-9"));
}

TEST(RecordFolder, ShortensALongSubject) {
    const TempFolder root;
    RecordFolder folder;
    std::string subject = "x";
    // Each of these characters has three bytes in UTF-8, which makes 301 bytes with the x. A file
    // name may usually have 255 bytes.
    for (int i = 0; i < 100; ++i) subject += "会";
    folder.SetConfInfo(subject, "1234");
    const std::string path = FolderIn(root.Path(), folder);
    EXPECT_THAT(path, EndsWith("会 1234/"));
    // A cut between characters wastes at most two of the 255 bytes, so a name of 250 or less would
    // have lost more than necessary.
    EXPECT_GT(fs::path(path).parent_path().filename().string().size(), 250u);
    EXPECT_EQ(fs::status(path).permissions(), fs::perms::owner_all);
}

/// The application gets the path in a record of limited size.
TEST(RecordFolder, ShortensTheSubjectInADeepFolder) {
    const TempFolder root;
    std::string deep = root.Path();
    while (deep.size() < 300) deep += "/folder of a project";
    RecordFolder folder;
    folder.SetConfInfo(std::string(300, 's'), "1234");
    const std::string path = FolderIn(deep, folder);
    EXPECT_THAT(path, EndsWith("s 1234/"));
    // The loop above makes the root 300 to 319 bytes long. The subject gets what is left, so that
    // the whole path has 511 bytes whatever the root's length.
    EXPECT_EQ(path.size(), 511u);
}

TEST(RecordFolder, IsNotCreatedWithATooLongName) {
    const TempFolder root;
    RecordFolder folder;
    // The subject can be shortened but the id is not, so 300 digits make a name that the file
    // system refuses.
    folder.SetConfInfo("!", std::string(300, '1'));
    EXPECT_EQ(FolderIn(root.Path(), folder), "");
    RecordFolder().TakePlace(folder);
    const auto events = sim::UserTracks("ut_event_sdk_special_charstr_in_makedir_fail");
    ASSERT_EQ(events.size(), 1u);
    EXPECT_THAT(events[0].args, HasSubstr("\"specialChar\":\"!\""));
}

/// Other participants know the subject and the time of the conference, so they could guess the folder's name.
TEST(RecordFolder, IsNeverAFolderThatAnotherAccountCreated) {
    // The name contains the time. On a real clock a new second could make the names differ, and
    // the checks for a different folder would pass by chance.
    sim::Clock::TakeOver();
    const TempFolder root, others;
    const auto pathOf = [&](const char* subject) {
        RecordFolder folder;
        folder.SetConfInfo(subject, "1");
        // Without the separator at the end, the calls below act on the entry itself, also when it
        // is a symbolic link.
        return fs::path(FolderIn(root.Path(), folder)).parent_path();
    };
    const fs::path path = pathOf("Plans");
    EXPECT_EQ(pathOf("Plans"), path) << "the folder belongs to the user";
    fs::remove(path);
    // The link leads to a folder of the same user, so looking at the owner of the link's target is
    // not enough to refuse it.
    fs::create_directory_symlink(others.Path(), path);
    EXPECT_NE(pathOf("Plans"), path);

    fs::remove(path);
    fs::create_directory(path);
    if (chown(path.c_str(), 12345, 12345) != 0)
        GTEST_SKIP() << "only root can make a folder for another account";
    EXPECT_NE(pathOf("Plans"), path);
}

TEST(RecordFolder, NeverReusesTheNameOfAFile) {
    const TempFolder root;
    RecordFolder folder;
    folder.SetConfInfo("a", "1");
    const std::string path = FolderIn(root.Path(), folder);
    Touch(path + "meeting_2.tmp");  // left by a crash
    Touch(path + "meeting_3.mp4");
    // Both endings count as taken, so the number after 3 follows. No file is made here, yet the
    // next call gives 5, because the folder counts the names it has handed out.
    EXPECT_EQ(folder.NextFile(root.Path()), path + "meeting_4");
    EXPECT_EQ(folder.NextFile(root.Path()), path + "meeting_5");
    const TempFolder other;
    EXPECT_THAT(folder.NextFile(other.Path()), EndsWith("/meeting_1"))
        << "the application has changed the path";
}

TEST(LocalRecordUtil, RemovesOnlyItsOwnFilesAfterAWeek) {
    const TempFolder root;
    const TempFolder elsewhere;
    const auto age = [](const fs::path& path, std::chrono::seconds by) {
        Touch(path);
        // The time is set after the file is written, as writing would make the file young again.
        fs::last_write_time(path, fs::file_time_type::clock::now() - by);
    };
    constexpr auto kWeek = std::chrono::hours(24 * 7);
    const fs::path base = root.Path();
    age(base / "conference" / "old.qvotmp", kWeek + std::chrono::minutes(1));
    age(base / "young.qvotmp", kWeek - std::chrono::minutes(1));
    age(base / "old.tmp", 2 * kWeek);
    // A number stands between the prefix and the ending here. The next file has words there, so it
    // may be the user's own and is kept.
    age(base / "meeting_12_temp.mp4", 2 * kWeek);
    age(base / "meeting_with Ann_temp.mp4", 2 * kWeek);
    age(base / "old.QVOTMP", 2 * kWeek);
    age(base / "old.qvotmp.mp4", 2 * kWeek);
    age(fs::path(elsewhere.Path()) / "old.qvotmp", 2 * kWeek);
    // The old file behind this link would be removed if the search followed links out of the root.
    fs::create_directory_symlink(elsewhere.Path(), base / "link");

    LocalRecordUtil::DelOutOfDateFile(root.Path());
    EXPECT_FALSE(fs::exists(base / "conference" / "old.qvotmp"));
    EXPECT_FALSE(fs::exists(base / "meeting_12_temp.mp4"));
    for (const char* kept : {"young.qvotmp", "old.tmp", "old.QVOTMP", "old.qvotmp.mp4", "link/old.qvotmp",
                             "meeting_with Ann_temp.mp4"}) {
        EXPECT_TRUE(fs::exists(base / kept)) << kept;
    }
}

}  // namespace
