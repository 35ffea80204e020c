#pragma once

#include <atomic>
#include <cstdint>
#include <optional>
#include <string>
#include <utility>

#include "msgcenter/LogicTimer.h"
#include "qvo/capi/data_records.h"
#include "qvo/result_codes.h"

class AuxSharePolicy;

/// What the user wants to share, as he has asked for it.
struct AuxShareWish {
    enum Kind : uint32_t { kScreen = 0, kWindow = 1, kCamera = 3, kCast = 4, kWhiteBoard = 5 };

    Kind kind = kScreen;
    QvoWindowHandle shareHwnd = 0;
    uint32_t index = 0;  ///< of the monitor or the camera
    uint32_t shareAudio = 0;
    bool isSoundRefused = false;  ///< so it is not to begin by itself after a break
    uint32_t shareStrategy = 0;
    uint64_t timeStamp = 0;  ///< the engine's, of the share that this one continues
    // A camera's.
    std::string cameraName = {};
    std::string cameraPath = {};
    // A whiteboard's.
    uint32_t width = 0;
    uint32_t height = 0;
    uint32_t isPrimaryMonitor = 0;

    tagQvoCastShareConfig cast{};

    bool IsWhiteBoard() const { return kind == kWhiteBoard; }
};

/// What the user shares over the auxiliary stream: a screen, a window, a camera, a cast or a whiteboard, one
/// at a time. Each start has one outcome: it has started, has failed, or was stopped before that.
///
///     None -> Asked -> Begun -> Running -> Ending -> None
///
/// Whatever the engine leaves unanswered has a limit. What it grants although nobody wants it any more is
/// given back. Logic thread only, but for IsShown.
class AuxOwnShare {
public:
    explicit AuxOwnShare(AuxSharePolicy& share);

    /// Everybody can see it. Any thread.
    bool IsShown() const {
        const State state = m_state;
        return state == State::Begun || state == State::Running;
    }
    bool IsScreenShown() const { return IsShown() && !m_wish.IsWhiteBoard(); }
    bool IsWhiteBoardShown() const { return IsShown() && m_wish.IsWhiteBoard(); }
    /// Asked for, and not ended since.
    bool IsWanted() const { return IsShown() || m_state == State::Asked; }
    const AuxShareWish& Wish() const { return m_wish; }
    /// What is to be shared at last: the one that runs, that waits until it has ended, or that a break has
    /// just ended.
    std::optional<AuxShareWish> Wanted() const;

    /// Begins when the one before has ended. When this returns a failure, nothing else is told of it.
    tagSDKERR Start(AuxShareWish wish);
    /// The same, with a failure told like that of one that had to wait.
    void StartAndTell(AuxShareWish wish);
    /// Also ends what waits. A whiteboard's stop leaves a screen alone, and the other way round.
    void Stop(bool isWhiteBoard);
    /// Everything ends at once, with the conference.
    void Leave();

    // ---- While it runs ----
    tagSDKERR SwitchWindow(const AuxShareWish& wish);
    tagSDKERR ShareAudio(uint32_t isOpen);
    bool TakeSilence() { return std::exchange(m_isSilenceDue, false); }  ///< the answer that it is off
    void SetSoundRefused(bool isRefused);
    void SetStrategy(uint32_t shareStrategy) { (m_next ? *m_next : m_wish).shareStrategy = shareStrategy; }
    void SetScreenLocked() { m_isScreenLocked = true; }
    tagQvoWhiteBoardInfo WhiteBoardInfo() const;
    bool HasPage() const { return IsWhiteBoardShown() && m_docId != 0; }

    // ---- What the engine tells ----
    void OnScreenAnswer(tagSDKERR result);
    void OnScreenListed();  ///< everybody is told that the user shares one
    void OnPeopleListed();  ///< for the first time since he came in
    void OnWhiteBoardAnswer(uint32_t errorCode, bool isAnnotating);
    /// Everybody has been told that the user shares one.
    void OnWhiteBoardListed(uint64_t timeStamp);
    void OnLayerOpened();                          ///< the user's, without which there are no strokes
    bool OnPage(uint32_t docId, uint32_t pageId);  ///< false when it is not the user's
    /// It is over, whoever has ended it.
    void OnEnded(bool isWhiteBoard);
    void OnTimeOut();

private:
    enum class State { None, Asked, Begun, Running, Ending };

    tagSDKERR Begin(AuxShareWish wish);
    tagSDKERR AskEngine() const;
    void Run();
    static tagSDKERR SendPictures();
    void StartPages();
    /// `isTold`: the application hears of the end, since it has no other outcome yet.
    void End(bool isTold, tagSDKERR failure = SDKERR_SUCCESS);
    uint32_t EndScreen(tagSDKERR failure);
    uint32_t EndWhiteBoard();
    uint32_t StopEngine() const;
    void AwaitEnd(uint32_t refusal);
    void Finish();
    void TrackFailure(tagSDKERR result) const;
    static void TellFailure(const AuxShareWish& wish, tagSDKERR result);
    void TellStopped(const AuxShareWish& wish) const;
    void TellScreenStopped(uint32_t reason) const;
    void ShowScreenShareControl() const;

    AuxSharePolicy& m_share;
    std::atomic<State> m_state{State::None};
    AuxShareWish m_wish;                 // of what is asked for or runs, and then the last one
    std::optional<AuxShareWish> m_next;  // waits for its end
    bool m_isEndOwed = false;            // the application is to hear of the end
    bool m_isScreenLocked = false;       // which is why it ends
    uint32_t m_retries = 0;              // of a stop that the engine refuses
    bool m_hasAgreedToEnd = false;       // the engine, when it was asked last
    bool m_isEndDue = false;             // the engine may still confirm that of the one before
    bool m_isSilenceDue = false;         // the engine has yet to confirm that the sound is off
    uint32_t m_docId = 0;                // a whiteboard's
    uint32_t m_pageId = 0;
    LogicTimer m_limit;
    LogicTimer m_lost;        // ended after a break, by servers that may have lost the user as a whole
    LogicTimer m_soundLimit;  // until the media server has agreed to it
};
