#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "confctrl/record/RecordPolicy.h"
#include "qvo/sdk/recording.h"

enum RecordStopReason : uint32_t;

/// What a recording needs from the rest of the library, and what it reports. Tests replace it. Logic thread
/// only.
class RecordContext {
public:
    static RecordContext& Get();
    static void Replace(RecordContext* context);  ///< for tests; null for the library itself

    virtual ~RecordContext() = default;

    // ---- The conference ----
    virtual bool IsInConf();
    virtual bool IsSvcConf();  ///< every participant's video comes as a stream of its own
    /// Stops the recording through the conference, which then also reports that to the servers.
    virtual void StopLocalRecord(RecordStopReason reason);
    virtual bool IsRejoining();
    /// Whether the user is joining or rejoining. No participant is heard before that is through.
    virtual bool IsJoining();
    /// `before` is what the history was last told about the same visit.
    virtual void UpdateLocalConfRecordFile(const std::string& confId, const std::string& files,
                                           const std::string& before);

    /// In bytes; nothing if it is not known. Any thread.
    virtual std::optional<uint64_t> GetDiskFreeSpace(const std::string& path);

    // ---- Who is shown ----
    struct Member {
        std::string name;  ///< in the application's language
        bool hasVideo = true;
        /// False for a participant who is being called, or has left.
        bool isPresent = true;
    };
    virtual RecordViews GetViews();
    virtual std::optional<Member> FindMember(uint32_t userId);
    virtual bool IsAnyCameraOpen();  ///< that of any other participant

    // ---- Shared content ----
    virtual bool IsSharing();
    /// Whether several participants may share at once, so that one of them is picked.
    virtual bool CanSeveralShare();
    /// `preferred` while that participant shares, else another one who does. 0 if there is none.
    virtual uint32_t GetRecordedSharer(uint32_t preferred);
    virtual uint32_t FindSharer(uint64_t userNo);  ///< user id; 0 when unknown
    virtual void EnableSharedContent(bool enable);
    virtual void UpdateShareLayout();

    // ---- Raw frames. Receivers are called on the engine's threads ----
    virtual void EnableMixedAudio(bool enable);
    virtual void EnableVideo(bool enable);

    // ---- The application ----
    virtual void NotifyState(const QVOSDK::tagLocalRecordPathInfo& info);
    virtual void NotifyStop(QVOSDK::tagLocalRecordStopReason reason);
    virtual void NotifyError(QVOSDK::tagLocalRecordingErrorType error);
};
