/*
 * Records synthetic sound and moving pictures with the FFmpeg writer, then opens the resulting
 * files and measures length, pitch, picture times and brightness. To imitate bad drives, the
 * program defines pwrite and close itself and makes them fail as often as global counters say.
 * Most tests go through the same steps: open, record, destroy the writer, read the file. The file
 * is complete only after the writer is destroyed, and tests that read it earlier do so to see what
 * a crash would leave behind. Tests with long waits let a simulated clock run.
 */
#include <dlfcn.h>
#include <gmock/gmock.h>
#include <sys/resource.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <csignal>
#include <filesystem>
#include <thread>

#include "confctrl/record/RecordLibrary.h"
#include "confctrl/record/ffmpeg/FfmpegPtr.h"
#include "record/mp4_file.h"
#include "sim/clock.h"
#include "support/temp_folder.h"
#include "telemetry/UtEventParams.h"

namespace {

// These are atomic because the two functions below serve the whole process, whichever thread calls
// them.
std::atomic<int> g_writes = 0;
std::atomic<int> g_refusals = 0;
// No open file has the number -1, so no file counts as lost before the first write.
std::atomic<int> g_written = -1;  // the last file that was written to
std::atomic<int> g_lostFiles = 0;
std::atomic<int> g_closeError = EDQUOT;

}  // namespace

/// Takes the place of the system's function. The disk refuses as many writes as `g_refusals` says, each after
/// a part of it.
extern "C" ssize_t pwrite(int file, const void* data, size_t size, off_t position) {
    ++g_writes;
    g_written = file;
    const bool isRefused = g_refusals > 0;
    // The direct system call avoids calling this function again. A refused write of 4096 bytes
    // leaves 2048 on the disk, so the writer has to repeat it from the same position, not append.
    const long written = syscall(SYS_pwrite64, file, data, isRefused ? size / 2 : size, position);
    if (!isRefused) return written;
    --g_refusals;
    // Set after the system call, which may change errno itself.
    errno = EIO;
    return -1;
}

/// The same. A full network drive may accept all writes and refuse only the end. This happens to as many
/// files as `g_lostFiles` says.
extern "C" int close(int file) {
    // The thread sanitizer has a function of its own, and has to know which files are closed.
    static const auto next = reinterpret_cast<int (*)(int)>(dlsym(RTLD_NEXT, "close"));
    // Only the file that was written to last can be lost. Closing other files, such as one that is
    // only read, works as usual.
    const bool isLost = g_lostFiles > 0 && file == g_written;
    // The file is really closed even if a failure is reported, so no descriptor is leaked.
    const int result = next(file);
    if (!isLost) return result;
    --g_lostFiles;
    errno = g_closeError;
    return -1;
}

namespace {

constexpr uint32_t kWidth = 320;
constexpr uint32_t kHeight = 180;
constexpr uint32_t kPicturesPerSecond = 16;

/// A grey picture with a white bar, which moves from left to right.
I420Picture MovingBar(double progress, uint32_t width = kWidth, uint32_t height = kHeight) {
    I420Picture picture(width, height);
    YuvUtil::YuvClear(picture.View());
    // The colour planes have half the size, so the bar must begin at an even column. At a quarter
    // of the way, 300 * 0.25 = 75 becomes 74.
    const auto x = static_cast<uint32_t>(progress * (width - 20)) & ~1U;
    YuvUtil::YuvClear(picture.View().Part({x, 0, 20, height}), {235, 128, 128});
    return picture;
}

class Writer : public testing::Test {
protected:
    // Returns 0, or a negative value with the failed step in m_failedStep. Resolution and preset
    // are always replaced, so tests that need other values call InitFfmpegWriter themselves.
    int Open(IFfmpegWriter::Params params = {}) {
        if (params.path.empty()) params.path = Path();
        params.resolution = {kWidth, kHeight, 1000000};
        params.quality.presetIndex = 1;
        return m_writer->InitFfmpegWriter(params, m_times, m_failedStep);
    }
    std::string Path() const { return m_folder.Path() + "/meeting_1.tmp"; }

    /// Records sound in pieces of 10 ms, and fewer pictures.
    void Record(double seconds, uint32_t sampleRate = 16000) {
        const uint32_t piece = sampleRate / 100;
        const auto pieces = static_cast<uint32_t>(seconds * 100);
        for (uint32_t i = 0; i < pieces; ++i) {
            // The tone goes on at sample i * piece, so there is no jump between two pieces that
            // could disturb the measured pitch.
            m_writer->WriteAudioFrame(Tone(440, sampleRate, i * piece, piece), sampleRate);
            // The integer division 100 / 16 gives 6, so there is a picture every 60 milliseconds.
            // Four seconds have 400 pieces and 67 pictures.
            if (i % (100 / kPicturesPerSecond) == 0) {
                m_writer->WriteVideoFrame(std::as_const(*Bar(i, pieces)).View());
            }
        }
    }

    static std::shared_ptr<I420Picture> Bar(uint32_t i, uint32_t count) {
        return std::make_shared<I420Picture>(MovingBar(static_cast<double>(i) / count));
    }

    // Members are destroyed in reverse order, so the folder outlives the writer that may still
    // have a file open in it.
    const TempFolder m_folder;
    std::string m_error;
    // Needs m_error, which therefore has to be declared before it.
    const std::unique_ptr<IFfmpegWriter> m_writer = RecordLibrary::Load(m_error)->MakeWriter();
    UtFfmpegInitTime m_times;
    std::string m_failedStep;
};

TEST_F(Writer, WritesSoundAndPicturesThatPlay) {
    ASSERT_EQ(Open(), 0);
    Record(4);
    // The duration is in milliseconds and must be asked for while the writer is still open.
    EXPECT_NEAR(m_writer->GetDuration(), 4000, 70);
    EXPECT_EQ(m_writer->DestroyFfmpegWriter(), 0);

    const Mp4File file(Path());
    ASSERT_TRUE(file.hasVideo && file.hasAudio);
    EXPECT_EQ(file.colourSpace, "smpte170m");
    EXPECT_NEAR(file.SoundSeconds(), 4, 0.2);
    EXPECT_NEAR(file.Pitch(), 440, 5);
    ASSERT_GT(file.pictures.size(), 55u);  // including the last ones that the encoder held back
    EXPECT_NEAR(file.pictures.back().time, 4, 0.2);
    const auto& middle = file.pictures[file.pictures.size() / 2];
    // Halfway, the bar covers columns 150 to 169 and so the centre at 160. Column 10 is white only
    // at the start.
    EXPECT_GT(middle.LumaAt(kWidth / 2, kHeight / 2), 200);
    EXPECT_LT(middle.LumaAt(10, kHeight / 2), 60);
    EXPECT_GT(file.pictures.front().LumaAt(10, kHeight / 2), 200);
}

/// The second picture may come much later.
TEST_F(Writer, BeginsWithTheFirstPicture) {
    IFfmpegWriter::Params params{.path = Path(), .resolution = {kWidth, kHeight, 1000000}};
    ASSERT_EQ(m_writer->InitFfmpegWriter(params, m_times, m_failedStep), 0);
    m_writer->WriteVideoFrame(std::as_const(*Bar(0, 2)).View());
    // Two seconds of sound in one piece separate the first picture from the next. The first one
    // must still be at time 0.
    m_writer->WriteAudioFrame(Tone(440, 16000, 0, 32000), 16000);
    Record(1);
    m_writer->DestroyFfmpegWriter();
    EXPECT_NEAR(Mp4File(Path()).pictures.front().time, 0, 0.1);
}

TEST_F(Writer, LeavesAFileThatPlaysWhenTheProcessDies) {
    ASSERT_EQ(Open(), 0);
    Record(40);  // key frames come every 250 pictures
    // The writer is still open, so the copy has just what a dying process would leave on the disk.
    std::filesystem::copy_file(Path(), m_folder.Path() + "/crashed.mp4");
    const Mp4File file(m_folder.Path() + "/crashed.mp4");
    EXPECT_GT(file.pictures.size(), 200u);
    EXPECT_GT(file.SoundSeconds(), 10);

    // Another 60 seconds, with sound only. Of the 100 seconds up to here, the copy may lack the
    // last part that is not yet written, but the finished file may not.
    for (uint32_t i = 0; i < 6000; ++i) m_writer->WriteAudioFrame(Tone(440, 16000, i * 160, 160), 16000);
    std::filesystem::copy_file(Path(), m_folder.Path() + "/later.mp4");
    EXPECT_GT(Mp4File(m_folder.Path() + "/later.mp4").SoundSeconds(), 70);  // although there were no pictures
    m_writer->DestroyFfmpegWriter();
    const Mp4File whole(Path());
    EXPECT_NEAR(whole.SoundSeconds(), 100, 0.2);
    EXPECT_NEAR(whole.Pitch(), 440, 5);
}

TEST_F(Writer, KeepsPitchAndLengthWhenTheSampleRateChanges) {
    ASSERT_EQ(Open(), 0);
    Record(1, 16000);
    // If these samples were taken for 16000 a second, this second would last three and the next
    // one two, which makes six instead of three in all.
    Record(1, 48000);
    Record(1, 32000);
    m_writer->DestroyFfmpegWriter();
    const Mp4File file(Path());
    EXPECT_NEAR(file.SoundSeconds(), 3, 0.2);
    EXPECT_NEAR(file.Pitch(), 440, 10);
}

TEST_F(Writer, FitsPicturesOfAnotherShape) {
    ASSERT_EQ(Open(), 0);
    for (uint32_t i = 0; i < 100; ++i) {
        m_writer->WriteAudioFrame(Tone(440, 16000, i * 160, 160), 16000);
        I420Picture square(100, 100);
        YuvUtil::YuvClear(square.View(), {200, 128, 128});
        m_writer->WriteVideoFrame(square.View());
    }
    m_writer->DestroyFfmpegWriter();
    const Mp4File file(Path());
    ASSERT_FALSE(file.pictures.empty());
    // The square is enlarged to 180x180 and centred, so it covers columns 70 to 249. Column 20
    // lies in the dark border.
    EXPECT_GT(file.pictures[0].LumaAt(kWidth / 2, kHeight / 2), 180);
    EXPECT_LT(file.pictures[0].LumaAt(20, kHeight / 2), 30);
}

TEST_F(Writer, DropsPicturesThatAreAheadOfTheSound) {
    ASSERT_EQ(Open(), 0);
    Record(1);
    // The sound stands still at one second, for which there are already 17 pictures. Nearly all of
    // these 100 have to be dropped.
    for (int i = 0; i < 100; ++i) m_writer->WriteVideoFrame(std::as_const(*Bar(0, 1)).View());
    m_writer->DestroyFfmpegWriter();
    EXPECT_LE(Mp4File(Path()).pictures.size(), 20u);
}

/// H.264 packets as the engine's own encoder makes them: each begins with a description of the stream.
std::vector<std::pair<std::vector<uint8_t>, bool>> EncodedByTheEngine(uint32_t count) {
    FfmpegPtr<AVCodecContext> encoder(avcodec_alloc_context3(avcodec_find_encoder(AV_CODEC_ID_H264)));
    encoder->width = kWidth;
    encoder->height = kHeight;
    encoder->time_base = {1, 15};
    encoder->pix_fmt = AV_PIX_FMT_YUV420P;
    encoder->gop_size = 15;
    // Without B-frames the packets come out in the order of the pictures, so packet i belongs to
    // picture i.
    encoder->max_b_frames = 0;
    avcodec_open2(encoder.get(), nullptr, nullptr);
    const FfmpegPtr<AVFrame> frame(av_frame_alloc());
    frame->format = AV_PIX_FMT_YUV420P;
    frame->width = kWidth;
    frame->height = kHeight;
    av_frame_get_buffer(frame.get(), 0);
    const FfmpegPtr<AVPacket> packet(av_packet_alloc());
    std::vector<std::pair<std::vector<uint8_t>, bool>> packets;
    const auto receive = [&] {
        // Ends when the encoder wants another picture or is finished. The bytes are copied because
        // the packet is used again for the next one.
        while (avcodec_receive_packet(encoder.get(), packet.get()) == 0) {
            packets.push_back(
                {{packet->data, packet->data + packet->size}, (packet->flags & AV_PKT_FLAG_KEY) != 0});
        }
    };
    for (uint32_t i = 0; i < count; ++i) {
        // The encoder may still hold a reference to the last picture, which must not be
        // overwritten.
        av_frame_make_writable(frame.get());
        const I420Picture bar = MovingBar(static_cast<double>(i) / count);
        YuvUtil::YuvCopy(bar.View(), {frame->data[0], frame->data[1], frame->data[2], frame->linesize[0],
                                      frame->linesize[1], kWidth, kHeight});
        frame->pts = i;
        avcodec_send_frame(encoder.get(), frame.get());
        receive();
    }
    // An empty frame tells the encoder that no more will come, so that it hands out what it held
    // back.
    avcodec_send_frame(encoder.get(), nullptr);
    receive();
    return packets;
}

TEST_F(Writer, WritesVideoThatTheEngineEncoded) {
    ASSERT_EQ(Open({.useSelfVideoEncode = true}), 0);
    const auto packets = EncodedByTheEngine(45);
    // It cannot be decoded without a key frame and has to be left out. The file therefore has 45
    // pictures and not 46.
    m_writer->WriteVideoPacket(packets[1].first, packets[1].second);  // there was no key frame yet
    for (uint32_t i = 0; i < 45; ++i) {
        // One picture lasts 16000 / 15 samples, about 1067, so 45 of them make three seconds.
        m_writer->WriteAudioFrame(Tone(440, 16000, i * 1067, 1067), 16000);
        m_writer->WriteVideoPacket(packets[i].first, packets[i].second);
    }
    EXPECT_EQ(m_writer->DestroyFfmpegWriter(), 0);
    const Mp4File file(Path());
    EXPECT_EQ(file.pictures.size(), 45u);
    EXPECT_EQ(file.colourSpace, "smpte170m");
    EXPECT_NEAR(file.SoundSeconds(), 3, 0.2);
    ASSERT_FALSE(file.pictures.empty());
    // Picture 22 has its bar at columns 146 to 165, which includes the centre.
    EXPECT_GT(file.pictures[22].LumaAt(kWidth / 2, kHeight / 2), 200);
}

TEST_F(Writer, KeepsTheFileWhenRewritingIsInterrupted) {
    ASSERT_EQ(Open(), 0);
    Record(4);
    m_writer->DestroyFfmpegWriter();
    const auto size = std::filesystem::file_size(Path());
    const RecordLibrary& library = *RecordLibrary::Load(m_error);
    std::atomic<bool> isCutOff = true;
    // The flag is set from the start, so the rewriting stops early. The film must keep its size
    // and no second file may stay in the folder.
    EXPECT_LT(library.TransCode(Path(), isCutOff), 0);
    EXPECT_EQ(std::filesystem::file_size(Path()), size);
    const std::filesystem::directory_iterator files(m_folder.Path());
    EXPECT_EQ(std::distance(begin(files), end(files)), 1);
    isCutOff = false;
    EXPECT_EQ(library.TransCode(Path(), isCutOff), 0);
    EXPECT_NEAR(Mp4File(Path()).SoundSeconds(), 4, 0.2);
}

/// A busy computer composes few pictures. Then fragments of the file end before the next picture.
TEST_F(Writer, AllowsRewritingOfAFileWithFewPictures) {
    const IFfmpegWriter::Params params{
        .path = Path(), .resolution = {kWidth, kHeight, 1000000}, .sampleRate = 48000};
    ASSERT_EQ(m_writer->InitFfmpegWriter(params, m_times, m_failedStep), 0);
    const std::vector<int16_t> silence(4800);
    const I420Picture picture = MovingBar(0);
    for (int i = 0; i < 2600; ++i) {  // each step is a tenth of a second
        m_writer->WriteAudioFrame(silence, 48000);
        // For eight seconds three of four steps have a picture, then there is one every five
        // seconds.
        if (i < 80 ? i % 4 != 1 : i % 50 == 0) m_writer->WriteVideoFrame(picture.View());
    }
    m_writer->DestroyFfmpegWriter();
    const std::atomic<bool> isCutOff = false;
    // Counts only the writes of the rewriting, not those of the recording.
    g_writes = 0;
    EXPECT_EQ(RecordLibrary::Load(m_error)->TransCode(Path(), isCutOff), 0);
    EXPECT_LT(g_writes, 20) << "each write to a network drive takes its time";
}

TEST_F(Writer, NamesTheStepThatFails) {
    EXPECT_LT(Open({.path = m_folder.Path() + "/missing/meeting_1.tmp"}), 0);
    EXPECT_EQ(m_failedStep, "avio_open ");
    // This device can be opened but refuses each write, so the failure comes one step later, at
    // the header.
    EXPECT_LT(Open({.path = "/dev/full"}), 0);
    EXPECT_EQ(m_failedStep, "avformat_write_header ");
    // After a failed start there is no file. Sound is ignored then, and ending the writer is no
    // error.
    m_writer->WriteAudioFrame(Tone(440, 16000, 0, 160), 16000);
    EXPECT_EQ(m_writer->DestroyFfmpegWriter(), 0);
    EXPECT_EQ(Open(), 0);  // the same writer can be used afterwards
}

TEST_F(Writer, RepeatsAWriteThatANetworkDriveRefuses) {
    ASSERT_EQ(Open(), 0);
    g_refusals = 1;
    Record(25);  // the file grows every twenty seconds
    // Zero shows that the refusal really happened and was overcome. The same is checked for the
    // end of the recording and for the rewriting.
    EXPECT_EQ(g_refusals, 0);
    g_refusals = 1;
    EXPECT_EQ(m_writer->DestroyFfmpegWriter(), 0);
    EXPECT_EQ(g_refusals, 0);
    EXPECT_NEAR(Mp4File(Path()).SoundSeconds(), 25, 0.2);
    g_refusals = 1;
    const std::atomic<bool> isCutOff = false;
    EXPECT_EQ(RecordLibrary::Load(m_error)->TransCode(Path(), isCutOff), 0);
    EXPECT_EQ(g_refusals, 0);
    EXPECT_NEAR(Mp4File(Path()).SoundSeconds(), 25, 0.2);
}

TEST_F(Writer, NoticesThatANetworkDriveHasLostTheFile) {
    ASSERT_EQ(Open(), 0);
    Record(4);
    g_lostFiles = 1;
    EXPECT_LT(m_writer->DestroyFfmpegWriter(), 0);
    EXPECT_EQ(g_lostFiles, 0);

    ASSERT_EQ(Open(), 0);
    Record(4);
    EXPECT_EQ(m_writer->DestroyFfmpegWriter(), 0);
    const auto size = std::filesystem::file_size(Path());
    // While rewriting, the last file written to is the new one, so this loses the new file and not
    // the film.
    g_lostFiles = 1;
    const std::atomic<bool> isCutOff = false;
    EXPECT_LT(RecordLibrary::Load(m_error)->TransCode(Path(), isCutOff), 0);
    EXPECT_EQ(std::filesystem::file_size(Path()), size) << "the lost file must not replace the film";

    ASSERT_EQ(Open(), 0);
    Record(4);
    g_lostFiles = 1;
    g_closeError = EINTR;
    EXPECT_EQ(m_writer->DestroyFfmpegWriter(), 0) << "a signal has come, but the file is complete";
    EXPECT_EQ(g_lostFiles, 0);
}

// Makes simulated time run in steps of 100 milliseconds, so that the pauses between repeated
// writes take hardly any real time. The caller has to keep the result: when the jthread is
// destroyed, it stops and joins the thread.
std::jthread LetTimePass() {
    sim::Clock::TakeOver();
    return std::jthread([](const std::stop_token& end) {
        while (!end.stop_requested()) sim::Clock::Advance(std::chrono::milliseconds(100));
    });
}

TEST_F(Writer, GivesUpANetworkDriveThatStaysAway) {
    const std::jthread time = LetTimePass();
    ASSERT_EQ(Open(), 0);
    // These seconds reach the disk before the trouble begins, so there is something that must
    // still play at the end.
    Record(25);
    // More refusals than the writer has patience for. Some must be left at the end, otherwise it
    // would have tried until the drive came back.
    g_refusals = 1000;
    Record(45);
    EXPECT_GE(m_writer->GetWriteResult(), 90);
    EXPECT_LT(m_writer->DestroyFfmpegWriter(), 0);
    EXPECT_GT(g_refusals, 0);
    EXPECT_GT(Mp4File(Path()).SoundSeconds(), 10);
}

TEST_F(Writer, GivesUpANetworkDriveSoonerWhileTheUserWaits) {
    constexpr int kAllRefused = 1000;
    constexpr int kTriesInASecond = 5;
    const std::jthread time = LetTimePass();
    g_refusals = kAllRefused;
    EXPECT_LT(Open(), 0);
    // Fewer than 40 tries at five a second mean that opening fails within eight seconds, before
    // the user is told anything.
    EXPECT_LT(kAllRefused - g_refusals, 8 * kTriesInASecond)
        << "after ten seconds, the user is told that there is no sound";
    // The counter is global and would also refuse the next opening.
    g_refusals = 0;

    const std::atomic<bool> isQuitting = true;
    // The writer gets the address of the flag, which therefore has to live until the writer is
    // destroyed. With the flag set, the patience is halved to fewer than 20 tries, or four
    // seconds.
    ASSERT_EQ(Open({.isQuitting = &isQuitting}), 0);
    Record(5);
    g_refusals = kAllRefused;
    EXPECT_LT(m_writer->DestroyFfmpegWriter(), 0);
    EXPECT_LT(kAllRefused - g_refusals, 4 * kTriesInASecond) << "the application cannot quit before";
    g_refusals = 0;
}

TEST_F(Writer, WritesTheSoundAlthoughTheApplicationQuits) {
    ASSERT_EQ(Open(), 0);
    Record(4);
    m_writer->DestroyFfmpegWriter();
    const std::string sound = m_folder.Path() + "/meeting_1.m4a";
    const std::atomic<bool> isQuitting = true;
    // A set flag does not cut off this step, unlike the one given to TransCode: the sound file is
    // still written in full.
    EXPECT_EQ(RecordLibrary::Load(m_error)->AudioTransCode(Path(), sound, isQuitting), 0);
    EXPECT_NEAR(Mp4File(sound).SoundSeconds(), 4, 0.2);
}

TEST_F(Writer, KeepsWhatWasWrittenBeforeTheDiskIsFull) {
    // Writing beyond the size limit raises this signal, which would end the process. When it is
    // ignored, the write just fails with an error.
    std::signal(SIGXFSZ, SIG_IGN);
    ASSERT_EQ(Open(), 0);
    Record(25);
    rlimit limit{};
    getrlimit(RLIMIT_FSIZE, &limit);
    // Leaves room for 1000 more bytes, so the next larger write fails. Only the soft limit is
    // lowered, because an ordinary process could not raise the hard one again.
    const rlimit small{std::filesystem::file_size(Path()) + 1000, limit.rlim_max};
    setrlimit(RLIMIT_FSIZE, &small);
    Record(45);
    const int errorRate = m_writer->GetWriteResult();
    const int result = m_writer->DestroyFfmpegWriter();
    // The limit holds for all files of the process, so it is restored before the results are
    // checked.
    setrlimit(RLIMIT_FSIZE, &limit);
    EXPECT_GE(errorRate, 90);
    EXPECT_LT(result, 0);
    EXPECT_GT(Mp4File(Path()).SoundSeconds(), 10);
}

}  // namespace
