/*
 * Rewrites a finished recording by copying its packets into a new MP4 file without decoding them,
 * either with all streams or with the sound alone. Both public methods go through RemuxWhole,
 * which lets Remux fill a temporary file and renames it after success. Remux decides which streams
 * are copied, and CopyPackets moves their packets. A flag of the caller can stop the work, and
 * results are 0 or a negative FFmpeg code.
 */
#include "confctrl/record/ffmpeg/RecordTranscoder.h"

#include <filesystem>
#include <vector>

#include "confctrl/record/ffmpeg/FfmpegPtr.h"
#include "confctrl/record/ffmpeg/OutputFile.h"
#include "oko_os_adapter/vesk.h"
#include "util/Log.h"

namespace {

// Marks a source stream without a counterpart in the target, where real indexes start at 0.
constexpr int kNotCopied = -1;

/// FFmpeg asks this before each piece that it reads or writes, and stops if it is true.
AVIOInterruptCB InterruptedBy(const std::atomic<bool>& isCutOff) {
    // The callback keeps a pointer to the flag, so the flag must outlive the contexts that use it.
    const auto isOn = [](void* flag) -> int { return *static_cast<const std::atomic<bool>*>(flag); };
    return {isOn, const_cast<std::atomic<bool>*>(&isCutOff)};
}

int CopyPackets(AVFormatContext& source, AVFormatContext& target, const std::vector<int>& targetIndexes) {
    const FfmpegPtr<AVPacket> packet(av_packet_alloc());
    if (!packet) return AVERROR(ENOMEM);
    int result = 0;
    while ((result = av_read_frame(&source, packet.get())) >= 0) {
        const auto index = static_cast<size_t>(packet->stream_index);
        // With video as stream 0 and sound as stream 1, a copy of the sound has the table {-1, 0}:
        // packets of stream 0 are dropped, those of stream 1 get index 0. An index beyond the
        // table belongs to a stream that was found after the table was built.
        if (index >= targetIndexes.size() || targetIndexes[index] == kNotCopied) {
            av_packet_unref(packet.get());
            continue;
        }
        packet->stream_index = targetIndexes[index];
        packet->pos = -1;
        // The muxer may have replaced the time base that Remux proposed, so the target's is read
        // here, after the header is written.
        av_packet_rescale_ts(packet.get(), source.streams[index]->time_base,
                             target.streams[packet->stream_index]->time_base);
        // The call takes over the packet's data and leaves the packet blank, so no unref is needed
        // on this path.
        if (int written = av_interleaved_write_frame(&target, packet.get()); written < 0) return written;
    }
    return result == AVERROR_EOF ? 0 : result;
}

/// Copies the streams of a file, or only its sound. The sound is copied to the end even if `isCutOff` becomes
/// true, because the user has no other file of it.
int Remux(const std::string& sourcePath, const std::string& targetPath, bool isSoundOnly,
          const std::atomic<bool>& isCutOff) {
    AVFormatContext* source = avformat_alloc_context();
    if (!source) return AVERROR(ENOMEM);
    if (!isSoundOnly) source->interrupt_callback = InterruptedBy(isCutOff);
    // The prefix keeps FFmpeg from taking a colon in the path for the end of a protocol's name. A
    // failed open frees the context itself, so its owner is created only afterwards.
    int result = avformat_open_input(&source, ("file:" + sourcePath).c_str(), nullptr, nullptr);
    if (result < 0) return result;
    const FfmpegPtr<AVFormatContext> sourceOwner(source);
    if (result = avformat_find_stream_info(source, nullptr); result < 0) return result;

    // Bytes go out through OutputFile, but for "faststart" the muxer opens the file once more by
    // this url to read it.
    const std::string url = "file:" + targetPath;
    AVFormatContext* target = nullptr;
    if (result = avformat_alloc_output_context2(&target, nullptr, "mp4", url.c_str()); result < 0)
        return result;
    const FfmpegPtr<AVFormatContext> targetOwner(target);
    // Must be set before OutputFile::Open, which copies it. It is empty if only the sound is
    // copied.
    target->interrupt_callback = source->interrupt_callback;

    std::vector<int> targetIndexes;
    for (unsigned i = 0; i < source->nb_streams; ++i) {
        const AVCodecParameters* parameters = source->streams[i]->codecpar;
        const bool isCopied = !isSoundOnly || parameters->codec_type == AVMEDIA_TYPE_AUDIO;
        AVStream* stream = isCopied ? avformat_new_stream(target, nullptr) : nullptr;
        targetIndexes.push_back(stream ? stream->index : kNotCopied);
        if (!stream) continue;
        if (result = avcodec_parameters_copy(stream->codecpar, parameters); result < 0) return result;
        // The source's tag may not suit MP4. With 0 the muxer chooses one.
        stream->codecpar->codec_tag = 0;
        stream->time_base = source->streams[i]->time_base;
    }
    OutputFile file;
    if (result = file.Open(*target, targetPath, &isCutOff); result < 0) return result;
    AVDictionary* options = nullptr;
    av_dict_set(&options, "movflags", "faststart", 0);
    result = avformat_write_header(target, &options);
    av_dict_free(&options);
    if (result < 0) return result;
    if (result = CopyPackets(*source, *target, targetIndexes); result < 0) return result;
    if (result = av_write_trailer(target); result < 0) return result;
    // Flushing returns nothing, so a failed write shows only in the error field read below.
    avio_flush(target->pb);
    // A flag that was set at any time before this makes the copy a failure, and RemuxWhole then
    // deletes the temporary file.
    if (isCutOff && !isSoundOnly) return AVERROR_EXIT;
    return target->pb->error < 0 ? target->pb->error : file.Close();
}

/// Writes a file beside the target and then puts it in the target's place, so that there is never half a
/// file.
int RemuxWhole(const std::string& source, const std::string& target, bool isSoundOnly,
               const std::atomic<bool>& isCutOff) {
    // "a/talk.mp4" gives "a/talk_temp.mp4". The same directory lets the rename work without
    // copying.
    const std::string unfinished = std::filesystem::path(target).replace_extension().string() + "_temp" +
                                   std::filesystem::path(target).extension().string();
    int result = Remux(source, unfinished, isSoundOnly, isCutOff);
    // If the user has deleted or renamed the recording meanwhile, it must not come back. The file for the
    // sound is a new one.
    if (result >= 0 && !isSoundOnly && !VESK_IsFileExist(target)) result = AVERROR(ENOENT);
    std::error_code error;
    if (result >= 0) std::filesystem::rename(unfinished, target, error);
    if (error) result = AVERROR(error.value());
    if (result < 0) VESK_Remove(unfinished);
    return result;
}

}  // namespace

int RecordTranscoder::TransCode(const std::string& path, const std::atomic<bool>& isCutOff) {
    // Source and target are the same file, which stays as it was unless the rename at the end
    // succeeds.
    const int result = RemuxWhole(path, path, false, isCutOff);
    LOG(Info) << "TransCodeByCmd end, result: " << result;
    return result;
}

int RecordTranscoder::AudioTransCode(const std::string& path, const std::string& audioPath,
                                     const std::atomic<bool>& isQuitting) {
    const int result = RemuxWhole(path, audioPath, true, isQuitting);
    LOG(Info) << "AudioTransCodeByCmd end, result: " << result;
    return result;
}
