#pragma once

#include <cstdint>
#include <span>
#include <string>

struct tagOkoRecordBitmap;
struct tagQvoRecordQualityParam;
namespace QVOSDK {
struct tagRecordLayoutInfo;
struct tagRecordWndInfo;
}  // namespace QVOSDK
namespace sorvik::nmx {
struct SRTCAudioFrame;
struct SRTCCaptureInfo;
struct SRTCEncodedVideoFrame;
struct SRTCVideoFrame;
struct tagLocalRecordEncoderResult;
}  // namespace sorvik::nmx

enum LocalRecordStatus : uint32_t {
    LOCAL_RECORD_STATUS_INIT = 0,   ///< nothing recorded since the conference began
    LOCAL_RECORD_STATUS_START = 1,  ///< recording
    LOCAL_RECORD_STATUS_END = 2,    ///< the last recording has ended
    LOCAL_RECORD_STATUS_PAUSE = 3,
    LOCAL_RECORD_STATUS_RESUME = 4,  ///< recording again after a pause
    LOCAL_RECORD_STATUS_ERROR = 5,
};
/// False during a pause.
inline bool IsRecording(LocalRecordStatus status) {
    return status == LOCAL_RECORD_STATUS_START || status == LOCAL_RECORD_STATUS_RESUME;
}

/// Why a recording is stopped.
enum RecordStopReason : uint32_t {
    RECORD_STOP_BY_USER = 0,
    RECORD_STOP_LEAVE_CONF = 1,
    RECORD_STOP_ROLE_CHANGED = 2,
    RECORD_STOP_DISK_FULL = 3,
    RECORD_STOP_CREATE_FILE_FAILED = 4,
    RECORD_STOP_NO_AUDIO = 5,
    RECORD_STOP_ALLOCATE_FAILED = 6,
    RECORD_STOP_WAITING_ROOM = 7,
    RECORD_STOP_IO_DELAY = 8,
    RECORD_STOP_IO_ERROR = 9,
    RECORD_STOP_CREATE_FOLDER_FAILED = 10,
    RECORD_STOP_SEGMENT = 12,  ///< another recording begins at once
    RECORD_STOP_ENCODER_FAILED = 13,
};

/// Records the current conference to MP4 files on this computer. While it runs, the recorder itself looks up
/// who is shown, who shares and who speaks.
///
/// Logic thread only, except GetRecordStatus and the receivers of frames.
class LocalRecorder {
public:
    // ---- The recording ----
    /// The file is opened with the first sound that arrives. A call that the status does not allow is logged
    /// and has no effect. If the disk is slow, the recording begins when the disk has answered. Before that,
    /// `tellEngine` gets its folder, with a separator at the end.
    static void StartLocalRecord(void (*tellEngine)(const std::string& folder) = nullptr);
    /// Returns at once; the file is completed in the background.
    static void StopLocalRecord(RecordStopReason reason);
    static void PauseLocalRecord();
    static void ResumeLocalRecord();
    static LocalRecordStatus GetRecordStatus();  ///< any thread
    static const char* GetRecordStatusName(LocalRecordStatus status);
    /// The status for the conference: 1 recording, 2 paused, 0 neither.
    static uint32_t GetClientRecordStatus();
    static void ReportClientRecordStatus(uint32_t confHandle, uint32_t clientRecordStatus);

    // ---- The conference ----
    /// 1 for the NMX engine, 5 for the RTC engine. Ignored while a recording runs.
    static void SetConfServiceType(uint32_t confServiceType);
    static void SetConfHandle(uint32_t confHandle);
    /// The folder is named after these, and usage events contain them.
    static void SetConfInfo(const std::string& subject, const std::string& confId);
    static void SetSelfUserInfo(uint32_t userId);
    /// The conference has ended: forgets it, and passes the names of its recordings to the history. Stop the
    /// recording first.
    static void UnInit();

    // ---- Settings ----
    static void SetRecordPath(const std::string& path);
    static void SetCpuLevel(int32_t level);  ///< 11 and 12 record in 1080p, from the next start on
    static void SetRecordQuailty(const tagQvoRecordQualityParam& quality);
    static uint32_t SetEnableAudioRecordFile(uint32_t enable);  ///< an audio file beside each recording
    /// Which pictures are recorded and how they are arranged, now and in later recordings of the conference.
    static void UpdateLocalRecordLayout(const QVOSDK::tagRecordLayoutInfo* layout,
                                        std::span<const QVOSDK::tagRecordWndInfo> windows);

    // ---- Folders ----
    /// The next recording begins a new folder.
    static void ClearConfRecordDirectory();

    // ---- Frames ----
    static void EnableNmxVideoRawCallback();
    static void DisableNmxVideoRawCallback();
    static void EnableRtcRawCallback();  ///< the RTC engine's frames are not recorded
    static void DisableRtcRawCallback();
    /// Tells whether shared content is expected from now on.
    static void SetIsRecordData(bool isRecordData);
    /// The participant who shares a whiteboard, by the engine's number.
    static void SetWebShareUserNo(uint64_t userNo);
    static uint32_t HandleLocalRecordEncoderResult(const sorvik::nmx::tagLocalRecordEncoderResult* result);

    // ---- Receivers of frames. Any thread ----
    static void NMXRawDataCaptureVideoFrameOutputCallback(const sorvik::nmx::SRTCCaptureInfo* capture,
                                                          const sorvik::nmx::SRTCVideoFrame* frame);
    static void NMXRawDataRenderVideoFrameOutputCallback(const char* rtcUserId,
                                                         const sorvik::nmx::SRTCVideoFrame* frame);
    static void NMXRawDataMixedAudioFrameOutputCallback(const sorvik::nmx::SRTCAudioFrame* frame);
    /// The recording's own video, when the engine encodes it.
    static void NMXRawDataEncodeVideoFrameOutputCallback(const sorvik::nmx::SRTCEncodedVideoFrame* frame);
    /// Shared content, from the data conference or the engine.
    static void DataRecordCallback(uint32_t componentId, const tagOkoRecordBitmap* bitmap);

    /// Waits until all that was recorded is in its file, and the files of stopped recordings are complete.
    /// Then they are rewritten, so that players find any moment at once. An application that quits does not
    /// wait for this last step, nor long for a disk that refuses to write. Any thread.
    static void WaitForFiles(bool isQuitting);
};
