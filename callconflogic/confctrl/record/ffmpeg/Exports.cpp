// What libqvo_record.so offers to RecordLibrary.

#include "confctrl/record/RecordLibrary.h"
#include "confctrl/record/ffmpeg/FfmpegRecordWriter.h"
#include "confctrl/record/ffmpeg/NamePicture.h"
#include "confctrl/record/ffmpeg/RecordTranscoder.h"

namespace {

struct Library final : RecordLibrary {
    std::unique_ptr<IFfmpegWriter> MakeWriter() const override { return std::make_unique<FfmpegWriter>(); }
    int TransCode(const std::string& path, const std::atomic<bool>& isCutOff) const override {
        return RecordTranscoder::TransCode(path, isCutOff);
    }
    int AudioTransCode(const std::string& path, const std::string& audioPath) const override {
        return RecordTranscoder::AudioTransCode(path, audioPath);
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
