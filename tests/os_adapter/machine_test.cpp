/*
 * Runs the VESK_ functions and path::MakeFolder against the real operating system: folders and
 * files, network addresses, text comparison, random texts, time zone, thread names and the
 * performance level. The tests of files share a fixture that gives each test a temporary folder,
 * and the others need no preparation. Two tests change the state of the process: the TZ variable
 * and the name of the calling thread keep their new values afterwards.
 */
#include <arpa/inet.h>
#include <gmock/gmock.h>
#include <unistd.h>

#include <cerrno>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <fstream>

#include "oko_os_adapter/vesk.h"
#include "util/Path.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Gives each test an empty folder and deletes it with its contents at the end. The member m_root
// is initialized before the constructor's body runs, so the body can already use it.
class Files : public testing::Test {
protected:
    Files() { std::filesystem::create_directory(m_root); }
    ~Files() override { std::filesystem::remove_all(m_root); }

    std::string Path(const std::string& name) const { return m_root + "/" + name; }
    std::string Write(const std::string& name, const std::string& text) const {
        // The temporary stream is closed at the end of this statement, so the text is in the file
        // before the path is returned. An existing file is overwritten.
        std::ofstream(Path(name)) << text;
        return Path(name);
    }

    // The process id keeps test processes that run at the same time out of each other's folders.
    const std::string m_root = testing::TempDir() + "os_adapter_" + std::to_string(getpid());
};

TEST_F(Files, FoldersAreCreatedWithTheirParents) {
    // "a/b/c" comes twice because MakeFolder must also succeed for a folder that exists. The other
    // names cover missing parents, a shared parent, a slash at the end, a double slash and
    // non-ASCII characters.
    for (const char* name : {"one", "a/b/c", "a/b/c", "a/b/d/", "会议//录制/"}) {
        SCOPED_TRACE(name);
        EXPECT_TRUE(path::MakeFolder(Path(name), 0755));
        EXPECT_TRUE(VESK_IsDir(Path(name)));
        EXPECT_EQ(VESK_MkDir(Path(name), 0755), -1) << "VESK_MkDir must refuse a folder that exists";
    }
    const std::string file = Write("file", "text");
    // A folder cannot be made where a file is, below a file, or from an empty path.
    for (const std::string& taken : {file, file + "/below", std::string()}) {
        SCOPED_TRACE(taken);
        // Cleared so that an error left by an earlier call cannot satisfy the check of
        // VESK_GetLastErr.
        errno = 0;
        EXPECT_FALSE(path::MakeFolder(taken, 0755));
        EXPECT_NE(VESK_GetLastErr(), 0);
    }
    // Only direct entries are listed, by name and in sorted order: "a" appears, but not "b" inside
    // it, nor "." and "..".
    EXPECT_THAT(VESK_ScanDir(m_root), ElementsAre("a", "file", "one", "会议"));
    EXPECT_THAT(VESK_ScanDir(Path("none")), IsEmpty());
}

TEST_F(Files, AreCopiedMeasuredAndRemoved) {
    const std::string source = Write("source", "text");
    // The target starts with 16 characters, so the size of 4 below shows that copying cuts off the
    // old rest.
    const std::string target = Write("target", "something longer");
    EXPECT_EQ(VESK_CopyFile(source, target), 0);
    VESK_STAT status{};
    ASSERT_EQ(VESK_Stat(target, &status), 0);
    EXPECT_EQ(status.size, 4u);
    EXPECT_NEAR(status.modified, time(nullptr), 100);
    EXPECT_EQ(VESK_Remove(source), 0);
    EXPECT_FALSE(VESK_IsFileExist(source));
    EXPECT_TRUE(VESK_IsFileExist(target));
    EXPECT_FALSE(VESK_IsDir(target));
    EXPECT_EQ(VESK_Remove(m_root), -1);  // not empty

    EXPECT_EQ(VESK_CopyFile(source, target), -1);
    // The source was removed above, hence ENOENT. The error must be read before another call can
    // change it.
    EXPECT_EQ(VESK_GetLastErr(), ENOENT);
    EXPECT_EQ(VESK_Stat(source, &status), -1);

    uint64_t bytes = 0;
    EXPECT_EQ(VESK_GetDiskFreeSpace(m_root, &bytes), 0);
    EXPECT_GT(bytes, 0u);
    EXPECT_EQ(VESK_GetDiskFreeSpace(source, &bytes), -1);
}

TEST(Addresses, AreDistinguishedFromNames) {
    enum Kind { kNone, kIpv4, kIpv6, kDomain };
    const std::pair<std::string, Kind> cases[] = {
        {"10.0.0.1", kIpv4},
        {"10.0.0.256", kNone},
        {"10.1", kNone},
        {"::1", kIpv6},
        {"2001:db8::7", kIpv6},
        {"[::1]", kNone},
        {"meeting.example.com", kDomain},
        {"localhost", kDomain},
        {"3com.example", kDomain},
        {"", kNone},
        {"a..b", kNone},
        {".example", kNone},
        {"example.com:443", kNone},
        {"https://example.com", kNone},
        {"two words", kNone},
        {std::string(64, 'a') + ".example", kNone},
    };
    for (const auto& [text, kind] : cases) {
        SCOPED_TRACE(text);
        EXPECT_EQ(VESK_IsIpv4(text), kind == kIpv4);
        EXPECT_EQ(VESK_IsIpv6(text), kind == kIpv6);
        EXPECT_EQ(VESK_IsDomain(text), kind == kDomain);
        // An IPv6 address is no valid input here and gives VESK_NO_ADDRESS, as names do.
        EXPECT_EQ(VESK_InetAddr(text) != VESK_NO_ADDRESS, kind == kIpv4);
    }
}

TEST(Addresses, AreConvertedToTextAndBack) {
    const uint32_t ipv4 = VESK_InetAddr("10.20.30.40");
    // The address is kept in network byte order. After ntohl its bytes read 0A, 14, 1E, 28, which
    // are 10, 20, 30 and 40.
    EXPECT_EQ(ntohl(ipv4), 0x0A141E28u);
    EXPECT_EQ(VESK_Inet_Ntop(AF_INET, &ipv4), "10.20.30.40");
    const uint8_t ipv6[16] = {0x20, 0x01, 0x0d, 0xb8, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 7};
    EXPECT_EQ(VESK_Inet_Ntop(AF_INET6, ipv6), "2001:db8::7");
    EXPECT_EQ(VESK_Inet_Ntop(-1, ipv6), "");
}

TEST(Texts, AreComparedWithoutCase) {
    // The result is exactly -1, 0 or 1, not a difference of characters, and changes its sign when
    // the texts are swapped. A text comes before a longer one that it begins.
    const std::tuple<const char*, const char*, int> cases[] = {
        {"en-US", "EN-us", 0}, {"", "", 0}, {"en", "en-us", -1}, {"zh", "EN", 1}};
    for (const auto& [one, other, order] : cases) {
        EXPECT_EQ(VESK_StriCmp(one, other), order) << one << " " << other;
        EXPECT_EQ(VESK_StriCmp(other, one), -order) << one << " " << other;
    }
}

TEST(Machine, RandomTextsFillTheirBuffer) {
    char one[10];
    char other[10];
    std::memset(one, '#', sizeof one);
    // The size includes the final zero: 9 gives eight characters, and the tenth byte must keep its
    // '#'.
    EXPECT_EQ(VESK_Gen_Sequence(one, 9), 0);
    EXPECT_EQ(VESK_Gen_Sequence(other, 9), 0);
    EXPECT_EQ(std::strlen(one), 8u);
    EXPECT_EQ(one[9], '#');
    EXPECT_STRNE(one, other);
    EXPECT_NE(VESK_Gen_Sequence(one, 0), 0);
    EXPECT_NE(VESK_Gen_Sequence(nullptr, 9), 0);
}

TEST(Machine, TimeZonesInTheEastAreNegative) {
    // In TZ the offset is what must be added to local time to reach UTC, so zones in the east have
    // a minus sign. VESK_GetTimezone follows this in minutes: -(5 * 60 + 30) = -330.
    setenv("TZ", "XYZ-5:30", 1);  // five and a half hours east
    EXPECT_EQ(VESK_GetTimezone(), -330);
    const time_t begin = 0;
    struct tm local {};
    EXPECT_EQ(VESK_LocalTime_S(&begin, &local), 0);
    // Time 0 is midnight UTC, which is 05:30 in this zone, or 330 minutes.
    EXPECT_EQ(local.tm_hour * 60 + local.tm_min, 330);
    EXPECT_EQ(VESK_LocalTime_S(nullptr, &local), -1);
}

TEST(Machine, LongThreadNamesAreCut) {
    EXPECT_EQ(VESK_PthreadSetName("a name that is too long"), 0);
    // Linux allows 16 bytes for a thread name including the final zero, so 15 characters remain,
    // the last of them a space.
    char name[16];
    pthread_getname_np(pthread_self(), name, sizeof name);
    EXPECT_STREQ(name, "a name that is ");
}

TEST(Machine, MoreCoresNeverLowerThePerformanceLevel) {
    // Starting at 9 makes that the lowest level allowed, even for 0 cores. As levels never fall
    // and 64 cores must give 12, all of them lie between 9 and 12.
    int last = 9;
    for (uint32_t cores = 0; cores <= 64; ++cores) {
        const int level = VESK_GetCpuPerformanceLevel(cores, cores, "");
        EXPECT_GE(level, last);
        last = level;
    }
    EXPECT_EQ(last, 12);
}

}  // namespace
