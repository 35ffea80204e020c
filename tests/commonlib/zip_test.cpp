/*
 * Tests packing and unpacking through real files in a temporary folder. Pack and Unpack share one
 * archive path and one target, so each test either packs a source or writes an archive of its own
 * and then looks at what has arrived in the target. Archives that ZipCompressFile would not
 * produce are put together byte by byte by MakeArchive. Where a reason for a refusal matters, it
 * is read from the last line of the log.
 */
#include "oko_commonlib/zip.h"

#include <gmock/gmock.h>
#include <sys/stat.h>

#include <fstream>
#include <sstream>
#include <vector>

#include "sim/log_capture.h"
#include "support/temp_folder.h"

namespace {

namespace fs = std::filesystem;

std::string ReadFile(const fs::path& path) {
    std::ostringstream text;
    text << std::ifstream(path, std::ios::binary).rdbuf();
    return text.str();
}

// The parent folders are made first, as a stream does not create them.
void WriteFile(const fs::path& path, const std::string& text) {
    fs::create_directories(path.parent_path());
    std::ofstream(path, std::ios::binary) << text;
}

// Copies each number as it lies in memory, so its type decides the width of the field: uint16_t{0}
// adds two bytes, uint32_t{0} four. ZIP wants the low byte first, which this yields on a
// little-endian machine.
template <class... Numbers>
void Append(std::string& bytes, Numbers... numbers) {
    (bytes.append(reinterpret_cast<const char*>(&numbers), sizeof numbers), ...);
}

struct Entry {
    std::string name;
    uint32_t mode = S_IFREG | 0644;
    uint32_t size = 0;
};

/// Makes an archive that may be hostile. Its entries are empty, whatever size they claim to have.
std::string MakeArchive(const std::vector<Entry>& entries) {
    // An archive lists each entry twice: in a header before its data and again in a directory
    // after all the data. Both are built side by side and joined at the end.
    std::string files;
    std::string directory;
    for (const auto& [name, mode, size] : entries) {
        // Taken before the header is added, so it is the place where this entry's header begins.
        const auto offset = static_cast<uint32_t>(files.size());
        const auto length = static_cast<uint16_t>(name.size());
        constexpr uint16_t kVersion = 20;
        // The upper byte, 3, says that the archive was made on Unix. Only then do the upper 16
        // bits of the attributes, filled by `mode << 16` below, count as a file mode.
        constexpr uint16_t kMadeOnUnix = 3 << 8 | kVersion;
        // The fields that both headers have in common. The compressed size and the checksum are
        // zero, which is right for empty data; only `size` may claim something else.
        const auto appendCommon = [&, size = size](std::string& bytes) {
            Append(bytes, kVersion, uint16_t{0}, uint16_t{0}, uint32_t{0}, uint32_t{0}, uint32_t{0}, size,
                   length, uint16_t{0});
        };
        Append(files, 0x04034b50u);
        appendCommon(files);
        files += name;
        Append(directory, 0x02014b50u, kMadeOnUnix);
        appendCommon(directory);
        Append(directory, uint16_t{0}, uint16_t{0}, uint16_t{0}, mode << 16, offset);
        directory += name;
    }
    const auto count = static_cast<uint16_t>(entries.size());
    // The directory starts where the files end, so this must be read before the two are joined.
    const auto offset = static_cast<uint32_t>(files.size());
    files += directory;
    Append(files, 0x06054b50u, uint16_t{0}, uint16_t{0}, count, count,
           static_cast<uint32_t>(directory.size()), offset, uint16_t{0});
    return files;
}

class ZipTest : public testing::Test {
protected:
    int Pack(const fs::path& source) { return ZipCompressFile(source.c_str(), archive.c_str()); }
    int Unpack() { return ZipDecompressFile(archive.c_str(), target.c_str()); }

    const TempFolder folder;
    const fs::path archive = folder.Path() + "/archive.zip";
    // Its parent does not exist either, so unpacking has to make both folders.
    const fs::path target = folder.Path() + "/deep/target";
    const sim::LogCapture log;
};

TEST_F(ZipTest, PacksAndUnpacksFilesAndFolders) {
    const fs::path source = folder.Path() + "/source";
    const std::string large(300000, 'x');
    WriteFile(source / "a.txt", "first");
    WriteFile(source / "below/ü.bin", large);
    WriteFile(source / "empty", "");
    // The link must be left out and not followed, or a file from outside the folder would end up
    // in the archive.
    fs::create_symlink("/etc/passwd", source / "link");
    ASSERT_EQ(Pack(source), 0);
    EXPECT_EQ(fs::status(archive).permissions(), fs::perms::owner_read | fs::perms::owner_write);
    ASSERT_EQ(Unpack(), 0);
    EXPECT_EQ(ReadFile(target / "a.txt"), "first");
    EXPECT_EQ(ReadFile(target / "below/ü.bin"), large);
    EXPECT_TRUE(fs::exists(target / "empty"));
    EXPECT_FALSE(fs::exists(target / "link"));

    // A single file is stored under its bare name. Packing replaces the old archive, and unpacking
    // replaces the file left from before.
    WriteFile(source / "a.txt", "2nd");
    ASSERT_EQ(Pack(source / "a.txt"), 0);
    ASSERT_EQ(Unpack(), 0);
    EXPECT_EQ(ReadFile(target / "a.txt"), "2nd");
}

TEST_F(ZipTest, RefusesHostileArchives) {
    // A good entry comes first each time. As the target must not exist afterwards, all entries
    // have to be checked before the first one is written. Backslashes and drive letters count as
    // parts of a path on this platform too, and a pipe is refused like a link. Claimed sizes are
    // added up: 2^30 + 1 bytes in the first case that is too large.
    const std::pair<const char*, std::vector<Entry>> cases[] = {
        {"leads outside", {{"good"}, {"../x"}}},
        {"leads outside", {{"good"}, {"a/../../x"}}},
        {"leads outside", {{"good"}, {"a\\..\\..\\x"}}},
        {"leads outside", {{"good"}, {".."}}},
        {"leads outside", {{"good"}, {"/tmp/x"}}},
        {"leads outside", {{"good"}, {"\\x"}}},
        {"leads outside", {{"good"}, {"C:\\x"}}},
        {"link", {{"good"}, {"x", S_IFLNK | 0777}}},
        {"link", {{"good"}, {"x", S_IFIFO | 0666}}},
        {"too large", {{"good"}, {"x", S_IFREG, 1u << 30}, {"y", S_IFREG, 1}}},
        {"too large", {{"good"}, {"x", S_IFREG, 0xFFFFFFFE}}},
        {"too many", std::vector<Entry>(10001, {"x/"})},
    };
    for (const auto& [reason, entries] : cases) {
        WriteFile(archive, MakeArchive(entries));
        EXPECT_NE(Unpack(), 0) << entries.back().name;
        EXPECT_THAT(log.Lines().back().text, testing::HasSubstr(reason)) << entries.back().name;
        EXPECT_FALSE(fs::exists(target)) << entries.back().name;
    }
    // The two dots in "a..b" are part of a name and not a step upwards.
    WriteFile(archive, MakeArchive({{"good"}, {"folder/"}, {"a..b"}}));  // nothing in it is hostile
    EXPECT_EQ(Unpack(), 0);
    EXPECT_TRUE(fs::is_directory(target / "folder"));
    EXPECT_TRUE(fs::is_regular_file(target / "a..b"));
}

TEST_F(ZipTest, DoesNotUnpackThroughASymbolicLink) {
    const fs::path letter = folder.Path() + "/letter";
    WriteFile(letter, "Dear Olivia");
    fs::create_directories(target);
    // The link sits where the entry has to go. It must be replaced by a regular file, so that the
    // letter behind it keeps its text.
    fs::create_symlink(letter, target / "good");
    WriteFile(archive, MakeArchive({{"good"}}));
    EXPECT_EQ(Unpack(), 0);
    EXPECT_EQ(ReadFile(letter), "Dear Olivia");
    EXPECT_TRUE(fs::is_regular_file(fs::symlink_status(target / "good")));
}

TEST_F(ZipTest, RefusesAnEntryThatIsLargerThanItClaims) {
    WriteFile(folder.Path() + "/bomb", std::string(8 << 20, '\0'));
    ASSERT_EQ(Pack(folder.Path() + "/bomb"), 0);
    std::string bytes = ReadFile(archive);
    // In a directory record the uncompressed size is the four bytes from offset 24. They are set
    // to 10 although the data unpacks to 8 MiB, so the claim passes any check made beforehand and
    // the excess shows only while unpacking. No partial file may stay behind.
    constexpr size_t kSizeInDirectory = 24;
    const size_t directory = bytes.rfind("PK\x01\x02");
    ASSERT_NE(directory, bytes.npos);
    // The length is given because the bytes include zeros, at which the string would otherwise
    // end.
    bytes.replace(directory + kSizeInDirectory, 4, std::string("\x0A\0\0\0", 4));
    WriteFile(archive, bytes);
    EXPECT_NE(Unpack(), 0);
    EXPECT_FALSE(fs::exists(target / "bomb"));
}

TEST_F(ZipTest, ReportsFailures) {
    EXPECT_NE(Pack(folder.Path() + "/missing"), 0);
    EXPECT_FALSE(fs::exists(archive));
    // A folder without files leaves nothing to pack, which counts as a failure.
    fs::create_directories(folder.Path() + "/nothing inside");
    EXPECT_NE(Pack(folder.Path() + "/nothing inside"), 0);
    EXPECT_NE(Unpack(), 0);
    WriteFile(archive, "no archive");
    EXPECT_NE(Unpack(), 0);
    EXPECT_NE(ZipDecompressFile(nullptr, nullptr), 0);
    EXPECT_NE(ZipCompressFile(nullptr, nullptr), 0);
    // The archive is good this time, but a file has the name of the target folder.
    WriteFile(target, "a file in the way");
    WriteFile(archive, MakeArchive({{"good"}}));
    EXPECT_NE(Unpack(), 0);
}

}  // namespace
