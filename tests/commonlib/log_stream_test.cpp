/*
 * Tests what LOG writes, both to files and to captures. Most tests point LogStream at a folder of
 * their own, log some lines and then read the files back or look at the same lines in a
 * LogCapture. The folder and the sensitive words are set through static functions and so are
 * shared by the whole process; a test that reads files has to set its folder first. Limits of the
 * process and the clock are changed to bring about a full disk.
 */
#include <gmock/gmock.h>
#include <sys/resource.h>

#include <csignal>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <thread>

#include "sim/clock.h"
#include "sim/log_capture.h"
#include "support/temp_folder.h"
#include "util/Log.h"

namespace {

using testing::ContainsRegex;
using testing::HasSubstr;
using testing::Not;

// A file that does not exist reads as an empty string. A check that some text is absent therefore
// says little unless another check finds text in the same file.
std::string ReadFile(const std::filesystem::path& path) {
    std::ostringstream text;
    text << std::ifstream(path).rdbuf();
    return text.str();
}

TEST(LogCapture, GoesOnWhenAnEarlierOneEnds) {
    auto earlier = std::make_unique<sim::LogCapture>();
    const sim::LogCapture later;
    // Ending a capture must take away only that capture, even if a later one was set up on top of
    // it.
    earlier.reset();
    LOG(Info) << "tick";
    EXPECT_TRUE(later.Contains("tick"));
}

// A member function, so that the log has a qualified name to show as the operation. The values
// cover types that streams treat in special ways: uint8_t must appear as a number and not as a
// character, and the level as its number.
struct Subject {
    static void Act(const char* name) {
        LOG(Warn) << "name: " << name << ", count: " << -3 << ", size: " << uint8_t{200} << ", on: " << true
                  << ", share: " << 0.5 << ", level: " << LogStream::Debug
                  << ", at: " << reinterpret_cast<void*>(0x1F);
    }
};

TEST(LogStream, WritesALineWithItsFields) {
    const TempFolder folder;
    const sim::LogCapture log;
    ASSERT_TRUE(LogStream::SetFolder(folder.Path() + "/made/on demand"));
    // The line break in the name must become a space, or one entry would take up two lines of the
    // file.
    Subject::Act("Ann\nBob");
    // A null string must be accepted too. Its line is the second of the three that are counted
    // below.
    Subject::Act(nullptr);
    LOG_FREQUENT(Info) << "tick";

    constexpr char kText[] = "name: Ann Bob, count: -3, size: 200, on: 1, share: 0.5, level: 3, at: 0x1f";
    const std::string written = ReadFile(folder.Path() + "/made/on demand/native_sdk.log");
    EXPECT_THAT(written, ContainsRegex("^20..-..-.. ..:..:..\\....? [0-9]+ warn native_sdk "
                                       "log_stream_test.cpp:[0-9]+ .*Subject::Act name: "));
    EXPECT_THAT(written, HasSubstr(std::string(kText) + "\n"));
    EXPECT_THAT(written, Not(HasSubstr("tick")));
    EXPECT_THAT(ReadFile(folder.Path() + "/made/on demand/native_sdk_frequency.log"), HasSubstr("tick"));

    const auto lines = log.Lines();
    ASSERT_EQ(lines.size(), 3u);
    EXPECT_EQ(lines[0].text, kText);
    EXPECT_EQ(lines[0].module, "native_sdk");
    EXPECT_EQ(lines[0].level, LogStream::Warn);
    EXPECT_EQ(lines[0].file, "log_stream_test.cpp");
    EXPECT_THAT(lines[0].operation, testing::EndsWith("Subject::Act"));
    EXPECT_EQ(lines[2].module, "native_sdk_frequency");
}

TEST(LogStream, KeepsOnlyTheNewestFiles) {
    const TempFolder folder;
    ASSERT_TRUE(LogStream::SetFolder(folder.Path()));
    // Eighty lines of a little over 1 MiB each are more than the log may keep. Between 40 and 62
    // MiB must remain, with the newest line among them.
    const std::string megabyte(1024 * 1024, 'x');
    constexpr int kMegabytes = 80;
    for (int i = 0; i < kMegabytes; ++i) LOG(Info) << "line " << i << ";" << megabyte;

    uintmax_t bytes = 0;
    for (const auto& file : std::filesystem::directory_iterator(folder.Path())) bytes += file.file_size();
    EXPECT_LT(bytes, 62 * megabyte.size());
    EXPECT_GT(bytes, 40 * megabyte.size());
    // The current file must begin with the head of a line, not with the middle of one that was cut
    // in two.
    EXPECT_THAT(ReadFile(folder.Path() + "/native_sdk.log").substr(0, 200), HasSubstr("line "));
    EXPECT_TRUE(ReadFile(folder.Path() + "/native_sdk.log").find("line 79;") != std::string::npos);
}

TEST(LogStream, IsReadableByTheUserAlone) {
    const TempFolder folder;
    const std::filesystem::path logs = folder.Path() + "/client/logs";
    ASSERT_TRUE(LogStream::SetFolder(logs));
    LOG(Info) << "who met whom";
    EXPECT_EQ(status(logs).permissions(), std::filesystem::perms::owner_all);
    EXPECT_EQ(status(logs / "native_sdk.log").permissions(),
              std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);
}

TEST(LogStream, DoesNotWriteThroughASymbolicLink) {
    namespace fs = std::filesystem;
    const TempFolder folder;
    const fs::path letter = folder.Path() + "/letter";
    std::ofstream(letter) << "Dear Olivia";
    // Kept for comparison, because restricting the log file's permissions could reach the letter
    // through the link as well.
    const fs::perms before = fs::status(letter).permissions();
    const fs::path logs = folder.Path() + "/logs";
    fs::create_directory(logs);
    fs::create_symlink(letter, logs / "native_sdk.log");
    ASSERT_TRUE(LogStream::SetFolder(logs));
    LOG(Info) << "who met whom";
    EXPECT_EQ(ReadFile(letter), "Dear Olivia");
    EXPECT_EQ(fs::status(letter).permissions(), before);
}

TEST(LogStream, KeepsTheOldFolderWhenANewOneIsRefused) {
    const TempFolder folder;
    std::ofstream(folder.Path() + "/file") << "no folder";
    ASSERT_TRUE(LogStream::SetFolder(folder.Path()));
    // An existing file, a path below a file and a folder in which no file can be created are all
    // refused, and logging goes on in the old folder. An empty path is accepted and ends the
    // writing to files.
    EXPECT_FALSE(LogStream::SetFolder(folder.Path() + "/file"));
    EXPECT_FALSE(LogStream::SetFolder(folder.Path() + "/file/below"));
    EXPECT_FALSE(LogStream::SetFolder("/proc/self"));
    LOG(Info) << "still here";
    EXPECT_THAT(ReadFile(folder.Path() + "/native_sdk.log"), HasSubstr("still here"));
    EXPECT_TRUE(LogStream::SetFolder(""));
    LOG(Info) << "to nobody";
    EXPECT_THAT(ReadFile(folder.Path() + "/native_sdk.log"), Not(HasSubstr("to nobody")));
}

TEST(LogStream, GoesOnWritingAfterTheDiskWasFull) {
    const TempFolder folder;
    sim::Clock::TakeOver();
    ASSERT_TRUE(LogStream::SetFolder(folder.Path()));

    // By default this signal ends a process that exceeds its file size limit. When it is ignored,
    // the write fails instead, much as on a full disk.
    std::signal(SIGXFSZ, SIG_IGN);
    rlimit usual{};
    getrlimit(RLIMIT_FSIZE, &usual);
    // Only the soft limit is lowered. The hard one stays, as an ordinary process could not raise
    // it again afterwards.
    const rlimit tight{8192, usual.rlim_max};
    setrlimit(RLIMIT_FSIZE, &tight);
    for (int i = 0; i < 1000; ++i) LOG(Info) << "a line of some length, number " << i;
    // The limit holds for the whole process, so it is lifted before anything else is written.
    setrlimit(RLIMIT_FSIZE, &usual);
    EXPECT_LE(std::filesystem::file_size(folder.Path() + "/native_sdk.log"), 8192u);

    // After a failure the stream gets a minute on the simulated clock before it has to write
    // again.
    sim::Clock::Advance(std::chrono::minutes(1));
    LOG(Info) << "there is room again";
    EXPECT_THAT(ReadFile(folder.Path() + "/native_sdk.log"), HasSubstr("there is room again"));
}

TEST(LogStream, NeverShowsSensitiveWords) {
    const sim::LogCapture log;
    // An empty word is found everywhere in a text, so it must have no effect.
    LogStream::AddSensitiveWord("");
    LogStream::AddSensitiveWord("proxy");
    // One word begins with the other. The longer one has to win, or ".example.com" would stay
    // readable after the mask.
    LogStream::AddSensitiveWord("proxy.example.com");
    // The second address is split between two pieces, so it can be found only in the finished
    // line.
    LOG(Info) << "from proxy to proxy.example"
              << ".com, "
              << "proxy.example.com";
    EXPECT_TRUE(log.Contains("from *** to ***, ***"));
    EXPECT_FALSE(log.Contains("example"));
}

TEST(LogStream, MasksPersonalTexts) {
    // Lengths count UTF-16 units, so an emoji counts as two. Up to three units are hidden
    // altogether, from four on the first stays, from six on the last as well, and fourteen leave
    // two and three: "ab", nine stars, "lmn". Units that are half a character or invalid are
    // hidden even where one would stay.
    const struct {
        std::string_view text;
        std::string_view masked;
    } cases[] = {
        {"", ""},
        {"a", "*"},
        {"abc", "***"},
        {"abcd", "a***"},
        {"abcde", "a****"},
        {"abcdef", "a****f"},
        {"abcdefghijklm", "a***********m"},
        {"abcdefghijklmn", "ab*********lmn"},
        {"张三", "**"},
        {"欧阳小明", "欧***"},
        {"ab\U0001F600cd", "a****d"},
        {"\U0001F600abcd", "*****d"},  // half of the first character would be readable
        {"\xFFwxyz", "*****"},
        {"abcde\xE5\xBC", "a*****"},
    };
    for (const auto& [text, masked] : cases) EXPECT_EQ(LogStream::FilterWord(text), masked) << text;
}

TEST(LogStream, WritesEveryLineOfManyThreads) {
    constexpr int kThreads = 8;
    constexpr int kLines = 500;
    const TempFolder folder;
    const sim::LogCapture log;
    ASSERT_TRUE(LogStream::SetFolder(folder.Path() + "/0"));
    std::vector<std::jthread> threads;
    for (int thread = 0; thread < kThreads; ++thread) {
        threads.emplace_back([thread] {
            for (int i = 0; i < kLines; ++i) LOG(Info) << "thread " << thread << " line " << i << ";";
        });
    }
    for (int i = 0; i < 50; ++i) {
        // The folder changes back and forth while the threads write, so a line that is lost or
        // torn during a change would spoil the count of 8 * 500 = 4000.
        ASSERT_TRUE(LogStream::SetFolder(folder.Path() + "/" + std::to_string(i % 2)));
        LogStream::AddSensitiveWord("secret " + std::to_string(i));
    }
    // Destroying a jthread joins it, so all lines are written before the files are read.
    threads.clear();

    const std::string written =
        ReadFile(folder.Path() + "/0/native_sdk.log") + ReadFile(folder.Path() + "/1/native_sdk.log");
    EXPECT_EQ(std::count(written.begin(), written.end(), '\n'), kThreads * kLines);
    EXPECT_EQ(log.Lines().size(), size_t{kThreads * kLines});
    EXPECT_EQ(log.Count(" line 499;"), size_t{kThreads});
}

}  // namespace
