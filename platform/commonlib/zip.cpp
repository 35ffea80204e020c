// Packs and unpacks archives.

#include "oko_commonlib/zip.h"

#include <sys/stat.h>
#include <unistd.h>
#include <zip.h>

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <memory>
#include <string>
#include <vector>

#include "commonlib/log.h"

namespace fs = std::filesystem;

namespace {

// Packs a file, or the regular files of a folder, into an archive, and unpacks an archive into a
// folder. Packing only registers the files with libzip, which reads them and writes the archive
// when it is closed. Unpacking first checks the names, types and sizes of all entries, so a
// refused archive leaves nothing on disk, and then writes them one by one. Both directions return
// 0 on success, and log the reason and return -1 on failure.
constexpr zip_int64_t kMostEntries = 10000;
constexpr uint64_t kMostBytes = uint64_t{1} << 30;  // unpacked, all files together

struct CloseArchive {
    // Gives up pending changes, so an early return while packing writes no archive. A successful
    // zip_close frees the archive itself, so the pointer must then be released instead.
    void operator()(zip_t* archive) const { zip_discard(archive); }
};
struct CloseFile {
    void operator()(zip_file_t* file) const { zip_fclose(file); }
    void operator()(FILE* file) const { std::fclose(file); }
};
using Archive = std::unique_ptr<zip_t, CloseArchive>;

struct Entry {
    zip_uint64_t index;
    std::string name;
    uint64_t size;
};

bool AddFile(zip_t* archive, const fs::path& file, const std::string& name) {
    // Offset 0 and length -1 stand for the whole file, which must still exist when zip_close reads
    // it.
    zip_source_t* const source = zip_source_file(archive, file.c_str(), 0, -1);
    if (source && zip_file_add(archive, name.c_str(), source, ZIP_FL_ENC_UTF_8) >= 0) return true;
    // The archive owns the source only once zip_file_add has succeeded. Until then it has to be
    // freed here.
    zip_source_free(source);
    return false;
}

bool AddFolder(zip_t* archive, const fs::path& folder, const fs::path& target) {
    std::error_code failure;
    fs::recursive_directory_iterator file(folder, failure);
    for (; !failure && file != fs::recursive_directory_iterator(); file.increment(failure)) {
        // symlink_status does not follow links, so they are left out. Folders get no entry of
        // their own either, so empty ones do not appear in the archive.
        if (!fs::is_regular_file(file->symlink_status(failure))) continue;
        if (fs::equivalent(*file, target, failure)) continue;  // an older archive that is being replaced
        // Names are relative to the packed folder: if that is "logs", the file "logs/a/b.txt"
        // becomes "a/b.txt".
        if (!AddFile(archive, *file, file->path().lexically_relative(folder))) return false;
    }
    return !failure;
}

/// Whether a file with this name stays inside the folder into which it is unpacked.
bool IsSafe(std::string_view name) {
    // The test for an empty name has to come first, since substr(1) throws on one. The last test
    // catches names such as "C:x".
    if (name.empty() || name.starts_with('/') || name.substr(1).starts_with(':')) return false;
    // Whole parts are compared, so "a..b" passes and "a/../b" does not.
    for (const fs::path& part : fs::path(name)) {
        if (part == "..") return false;
    }
    return true;
}

bool IsFileOrFolder(zip_t* archive, zip_uint64_t index) {
    zip_uint8_t system = 0;
    zip_uint32_t attributes = 0;
    if (zip_file_get_external_attributes(archive, index, 0, &system, &attributes) != 0) return false;
    // The upper 16 bits hold the Unix mode: 0xA1FF0000 gives 0xA000, a symbolic link, which is
    // refused. A type of 0 means that none was recorded.
    const uint32_t type = (attributes >> 16) & S_IFMT;
    return type == 0 || type == S_IFREG || type == S_IFDIR;
}

/// Reads the list of entries. Returns null, or the reason why the archive must not be unpacked.
const char* List(zip_t* archive, std::vector<Entry>& entries) {
    const zip_int64_t count = zip_get_num_entries(archive, 0);
    if (count > kMostEntries) return "too many entries";
    uint64_t bytesLeft = kMostBytes;
    for (zip_uint64_t i = 0; i < static_cast<zip_uint64_t>(count); ++i) {
        zip_stat_t stat;
        if (zip_stat_index(archive, i, 0, &stat) != 0 || !(stat.valid & ZIP_STAT_SIZE)) return "damaged";
        std::string name = stat.name;
        // Has to happen before IsSafe, which splits names at "/" and would take "..\x" for one
        // harmless part.
        std::replace(name.begin(), name.end(), '\\', '/');
        if (!IsSafe(name)) return "a name leads outside";
        if (!IsFileOrFolder(archive, i)) return "a link or device";
        // Comparing with what is left avoids a sum that could overflow. After an entry of 700 MiB,
        // 324 MiB are left, so another of 400 MiB is refused.
        if (stat.size > bytesLeft) return "too large";
        bytesLeft -= stat.size;
        entries.push_back({i, std::move(name), stat.size});
    }
    return nullptr;
}

/// Never writes more than the size that the archive has stated, even if the entry contains more.
bool Write(zip_file_t* file, uint64_t size, const fs::path& target) {
    // With "x", fopen never writes through a link, which another account may have put there.
    unlink(target.c_str());
    const std::unique_ptr<FILE, CloseFile> out(std::fopen(target.c_str(), "wbxe"));
    std::vector<char> buffer(64 * 1024);
    while (out) {
        const zip_int64_t count = zip_fread(file, buffer.data(), buffer.size());
        if (count < 0 || static_cast<uint64_t>(count) > size) return false;
        if (count == 0) break;
        size -= static_cast<uint64_t>(count);
        const auto length = static_cast<size_t>(count);
        if (std::fwrite(buffer.data(), 1, length, out.get()) != length) return false;
    }
    // An entry shorter than stated fails too. The flush brings late write errors to light, since
    // the result of fclose is not looked at.
    return out && size == 0 && std::fflush(out.get()) == 0;
}

bool Unpack(zip_t* archive, const Entry& entry, const fs::path& folder) {
    const fs::path target = folder / entry.name;
    std::error_code failure;
    // An archive need not list a folder before the files in it. For an entry "a/" the parent path
    // is "a" itself, so this call already creates it.
    fs::create_directories(target.parent_path(), failure);
    if (failure) return false;
    if (!target.has_filename()) return true;  // "folder/"

    const std::unique_ptr<zip_file_t, CloseFile> file(zip_fopen_index(archive, entry.index, 0));
    if (!file) return false;
    if (Write(file.get(), entry.size, target)) return true;
    // Does not leave a file behind that is cut off or longer than stated.
    fs::remove(target, failure);
    return false;
}

}  // namespace

int ZipCompressFile(const char* source, const char* target) {
    if (!source || !target) {
        PLATFORM_LOG(Error) << "a path is missing";
        return -1;
    }
    Archive archive(zip_open(target, ZIP_CREATE | ZIP_TRUNCATE, nullptr));
    if (!archive) {
        PLATFORM_LOG(Error) << "cannot write the archive";
        return -1;
    }
    std::error_code failure;
    const fs::path path(source);
    const bool isAdded = fs::is_directory(path, failure) ? AddFolder(archive.get(), path, target)
                                                         : AddFile(archive.get(), path, path.filename());
    // If there is no file to pack, no archive would be written.
    if (!isAdded || zip_get_num_entries(archive.get(), 0) == 0 || zip_close(archive.get()) != 0) {
        PLATFORM_LOG(Error) << "cannot pack: " << zip_strerror(archive.get());
        return -1;
    }
    archive.release();
    fs::permissions(target, fs::perms::owner_read | fs::perms::owner_write, failure);  // it may contain logs
    return 0;
}

int ZipDecompressFile(const char* source, const char* target) {
    if (!source || !target) {
        PLATFORM_LOG(Error) << "a path is missing";
        return -1;
    }
    const Archive archive(zip_open(source, ZIP_RDONLY, nullptr));
    if (!archive) {
        PLATFORM_LOG(Error) << "not an archive";
        return -1;
    }
    std::vector<Entry> entries;
    if (const char* const reason = List(archive.get(), entries)) {
        PLATFORM_LOG(Error) << "archive refused: " << reason;
        return -1;
    }
    // Entries unpacked before a failure stay on disk. If a name occurs twice, the later entry
    // replaces the earlier one.
    for (const Entry& entry : entries) {
        if (Unpack(archive.get(), entry, target)) continue;
        PLATFORM_LOG(Error) << "cannot unpack entry " << entry.index;
        return -1;
    }
    return 0;
}
