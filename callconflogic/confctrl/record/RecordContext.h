#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "confctrl/record/RecordPolicy.h"
#include "qvo/sdk/recording.h"

enum RecordStopReason : uint32_t;

/// What a recording asks of the rest of the library, and whom it tells what. Tests put another one in its
/// place. The logic thread only.
class RecordContext {
public:
    static RecordContext& Get();
    static void Replace(RecordContext* context);  ///< for tests; null for the library itself

    virtual ~RecordContext() = default;

    // ---- The conference ----
    virtual bool IsInConf();
    virtual bool IsSvcConf();  ///< every participant's video comes as a stream of its own
    /// Stops the recording by way of the conference, which has more to do then.
    virtual void StopLocalRecord(RecordStopReason reason);
    virtual bool IsRejoining();
    virtual bool IsJoining();  ///< for the first time or again: nobody is heard before the room is joined
    /// `before` is what the history was told of the same visit last.
    virtual void UpdateLocalConfRecordFile(const std::string& confId, const std::string& files,
                                           const std::string& before);

    /// Bytes; nothing when it cannot be told. Any thread.
    virtual std::optional<uint64_t> GetDiskFreeSpace(const std::string& path);

    // ---- Who is shown ----
    struct Member {
        std::string name;  ///< in the application's language
        bool hasVideo = true;
        bool isPresent = true;  ///< not one who is being called, or has left
    };
    virtual RecordViews GetViews();
    virtual std::optional<Member> FindMember(uint32_t userId);

    // ---- Shared content ----
    virtual bool IsSharing();
    /// Whether several may share at once, so that one of them is picked.
    virtual bool IsSharerPicked();
    /// The preferred one while he shares; 0 for nobody.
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
