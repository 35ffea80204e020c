#include "confctrl/record/ffmpeg/OutputFile.h"

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>

#include "oko_os_adapter/vesk.h"
#include "util/Log.h"

namespace {

constexpr int kBufferSize = 256 << 10;  // large, because each write to a network drive takes its time
constexpr mode_t kFileMode = 0666;
constexpr uint64_t kPatienceMs = 10000;
// Ten seconds after its start, a recording without a file is stopped because no sound seems to come. The user
// has to be told before that the file cannot be written.
constexpr uint64_t kPatienceForBeginMs = 5000;
constexpr uint64_t kPatienceAtQuitMs = 2000;
constexpr uint32_t kPauseMs = 200;

bool IsDiskFull(int result) {
    return result == AVERROR(ENOSPC) || result == AVERROR(EDQUOT) || result == AVERROR(EFBIG);
}

}  // namespace

int OutputFile::Open(AVFormatContext& format, const std::string& path, const std::atomic<bool>* isQuitting) {
    m_file = open(path.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, kFileMode);
    if (m_file < 0) return AVERROR(errno);
    // The byte's type differs between the versions of FFmpeg.
    const auto write = [](void* self, auto* data, int size) {
        return static_cast<OutputFile*>(self)->Write(data, static_cast<size_t>(size));
    };
    const auto seek = [](void* self, int64_t position, int whence) -> int64_t {
        if (whence != SEEK_SET) return AVERROR(ENOSYS);
        return static_cast<OutputFile*>(self)->m_position = position;
    };
    auto* buffer = static_cast<uint8_t*>(av_malloc(kBufferSize));
    if (buffer) m_context = avio_alloc_context(buffer, kBufferSize, 1, this, nullptr, write, seek);
    if (!m_context) {
        av_free(buffer);
        return AVERROR(ENOMEM);
    }
    // Otherwise FFmpeg writes each packet by itself while it rewrites a recording.
    m_context->min_packet_size = kBufferSize;
    m_interrupt = format.interrupt_callback;
    m_isQuitting = isQuitting;
    format.pb = m_context;
    return 0;
}

int OutputFile::Close() {
    if (m_context) av_freep(&m_context->buffer);
    avio_context_free(&m_context);
    // A signal may interrupt the call, but not what it does.
    const int result = m_file >= 0 && close(m_file) != 0 && errno != EINTR ? AVERROR(errno) : 0;
    m_file = -1;
    m_position = 0;
    return result;
}

int OutputFile::Write(const uint8_t* data, size_t size) {
    uint64_t refusalTime = 0;  // of the first refusal, because the disk may take long for each
    for (;;) {
        if (m_interrupt.callback && m_interrupt.callback(m_interrupt.opaque)) return AVERROR_EXIT;
        const int result = WriteOnce(data, size);
        const uint64_t now = VESK_GetSysRunTimeEx();
        if (result >= 0) {
            if (refusalTime) LOG(Info) << "the disk writes again";
            m_position += static_cast<int64_t>(size);
            return result;
        }
        if (!refusalTime) {
            LOG(Warn) << "the disk refuses a write, err: " << result;
            refusalTime = now;
        }
        if (IsDiskFull(result) || now >= refusalTime + GetPatienceMs()) return result;
        VESK_SleepMs(kPauseMs);
    }
}

/// The whole piece is written again after a failure, because its first part may be lost as well.
int OutputFile::WriteOnce(const uint8_t* data, size_t size) const {
    for (size_t done = 0; done < size;) {
        const ssize_t written =
            pwrite(m_file, data + done, size - done, m_position + static_cast<int64_t>(done));
        if (written < 0 && errno == EINTR) continue;
        if (written <= 0) return written < 0 ? AVERROR(errno) : AVERROR(EIO);
        done += static_cast<size_t>(written);
    }
    return static_cast<int>(size);
}

uint64_t OutputFile::GetPatienceMs() const {
    if (m_isQuitting && *m_isQuitting) return kPatienceAtQuitMs;
    return m_position == 0 ? kPatienceForBeginMs : kPatienceMs;
}
