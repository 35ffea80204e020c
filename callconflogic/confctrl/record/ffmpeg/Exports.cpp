// What libqvo_record.so offers to RecordLibrary.

#include <dlfcn.h>
#include <link.h>

extern "C" {
#include <libavutil/opt.h>
}

#include <algorithm>
#include <iterator>

#include "FfmpegCalls.h"
#include "confctrl/record/RecordLibrary.h"
#include "confctrl/record/ffmpeg/FfmpegPtr.h"
#include "confctrl/record/ffmpeg/FfmpegRecordWriter.h"
#include "confctrl/record/ffmpeg/NamePicture.h"
#include "confctrl/record/ffmpeg/RecordTranscoder.h"
#include "util/Log.h"

namespace {

struct FfmpegCall {
    const char* name;
    const void* address;
};
#define ROW(function) {#function, reinterpret_cast<const void*>(&function)},
const FfmpegCall kFfmpegCalls[] = {QVO_EVERY_FFMPEG_CALL(ROW)};
#undef ROW

#define FILE_NAME(library, version) "lib" library ".so." AV_STRINGIFY(version)
constexpr const char* kLinkedFiles[] = {
    FILE_NAME("avformat", LIBAVFORMAT_VERSION_MAJOR), FILE_NAME("avcodec", LIBAVCODEC_VERSION_MAJOR),
    FILE_NAME("avutil", LIBAVUTIL_VERSION_MAJOR), FILE_NAME("swresample", LIBSWRESAMPLE_VERSION_MAJOR)};
#undef FILE_NAME

/// Whether this is the function of one of the files that this library was linked with. The process may know
/// them by other names, such as "libavcodec.so".
bool IsLinked(const FfmpegCall& call) {
    return std::ranges::any_of(kLinkedFiles, [&](const char* file) {
        void* library = dlopen(file, RTLD_LAZY | RTLD_NOLOAD);
        const bool isThere = library && dlsym(library, call.name) == call.address;
        if (library) dlclose(library);
        return isThere;
    });
}

/// A process may contain another FFmpeg, as browsers do. If the functions of that one have no versions, the
/// linker prefers them, and the first call with a record of this FFmpeg would crash. Returns whether a
/// function is of the FFmpeg that this library was compiled for.
bool IsOwn(const FfmpegCall& call) {
    Dl_info own{};
    Dl_info found{};
    void* symbol = nullptr;
    dladdr(kFfmpegCalls, &own);
    if (!dladdr1(call.address, &found, &symbol, RTLD_DL_SYMENT)) return false;
    // The program itself may use the same function. Its address is then that of a jump in the program.
    const bool isJump = symbol && static_cast<const ElfW(Sym)*>(symbol)->st_shndx == SHN_UNDEF;
    return isJump || found.dli_fbase == own.dli_fbase || IsLinked(call);
}

struct Library final : RecordLibrary {
    std::unique_ptr<IFfmpegWriter> MakeWriter() const override {
        const auto foreign = std::ranges::find_if_not(kFfmpegCalls, &IsOwn);
        if (foreign == std::end(kFfmpegCalls)) return std::make_unique<FfmpegWriter>();
        LOG(Error) << "Another FFmpeg in this process has replaced " << foreign->name
                   << ". To record, link libqvo_record.so with a static FFmpeg (QVO_STATIC_FFMPEG)";
        return nullptr;
    }
    int TransCode(const std::string& path, const std::atomic<bool>& isCutOff) const override {
        return RecordTranscoder::TransCode(path, isCutOff);
    }
    int AudioTransCode(const std::string& path, const std::string& audioPath,
                       const std::atomic<bool>& isQuitting) const override {
        return RecordTranscoder::AudioTransCode(path, audioPath, isQuitting);
    }
    bool YuvName(const std::string& name, const I420View& target) const override {
        return DrawNamePicture(name, target);
    }
};

}  // namespace

/// What RecordLibrary::Load looks for.
extern "C" const RecordLibrary* QvoRecordLibrary() {
    static const Library library;
    return &library;
}
