#pragma once

#include <atomic>
#include <cstdint>
#include <optional>
#include <string>
#include <utility>

#include "msgcenter/Again.h"
#include "msgcenter/LogicTimer.h"
#include "qvo/capi/data_records.h"
#include "qvo/result_codes.h"

class AuxSharePolicy;

/// A share that the user has asked for.
struct AuxShareWish {
    enum Kind : uint32_t { kScreen = 0, kWindow = 1, kCamera = 3, kCast = 4, kWhiteBoard = 5 };

    Kind kind = kScreen;
    QvoWindowHandle shareHwnd = 0;
    uint32_t index = 0;  ///< of the monitor or the camera
    uint32_t shareAudio = 0;
    bool isSoundRefused = false;  ///< a share that is restored after a break then begins without sound
    uint32_t shareStrategy = 0;
    /// The engine's time stamp of the earlier share that this one continues, or 0.
    uint64_t timeStamp = 0;
    // For a camera.
    std::string cameraName = {};
    std::string cameraPath = {};
    // For a whiteboard.
    uint32_t width = 0;
    uint32_t height = 0;
    uint32_t isPrimaryMonitor = 0;

    tagQvoCastShareConfig cast{};

    bool IsWhiteBoard() const { return kind == kWhiteBoard; }
};

/// The user's own share over the auxiliary stream: a screen, a window, a camera, a cast or a whiteboard.
/// There is one at a time. Each start has exactly one outcome: the share has started, has failed, or was
/// stopped before that.
///
///     None -> Asked -> Begun -> Running -> Ending -> None
///
/// Each wait for the engine has a limit. If the engine starts a share that is not wanted any more, the share
/// is stopped at once. Logic thread only, except IsShown.
class AuxOwnShare {
public:
    explicit AuxOwnShare(AuxSharePolicy& share);

    /// Whether the participants can see the share. Any thread may ask.
    bool IsShown() const {
        const State state = m_state;
        return state == State::Begun || state == State::Running;
    }
    bool IsScreenShown() const { return IsShown() && !m_wish.IsWhiteBoard(); }
    bool IsWhiteBoardShown() const { return IsShown() && m_wish.IsWhiteBoard(); }
    /// Whether a share was asked for and has not been ended since.
    bool IsWanted() const { return IsShown() || m_state == State::Asked; }
    const AuxShareWish& Wish() const { return m_wish; }
    /// Returns the share that the user wants: the one that waits for the end of the current one, otherwise
    /// the current one. A share that a break has just ended is still wanted.
    std::optional<AuxShareWish> Wanted() const;

    /// Begins when the share before it has ended. If this returns a failure, the application gets no report
    /// about it.
    tagSDKERR Start(AuxShareWish wish);
    /// The same, but a failure is reported to the application.
    void StartAndTell(AuxShareWish wish);
    /// Stops the whiteboard, or any other share if `isWhiteBoard` is false. A share of that kind that still
    /// waits is dropped too. If the engine still has an earlier one, it is asked again to end it.
    void Stop(bool isWhiteBoard);
    /// Ends everything at once, without waiting for the engine's answer.
    void Leave();

    // ---- While a share runs ----
    tagSDKERR SwitchWindow(const AuxShareWish& wish);
    tagSDKERR ShareAudio(uint32_t isOpen);
    /// Whether the engine still had to confirm that the sound is off. Asking resets this.
    bool TakeSoundOffUnconfirmed() { return std::exchange(m_isSoundOffUnconfirmed, false); }
    void SetSoundRefused(bool isRefused);
    void SetStrategy(uint32_t shareStrategy) { (m_next ? *m_next : m_wish).shareStrategy = shareStrategy; }
    void SetScreenLocked() { m_isScreenLocked = true; }
    tagQvoWhiteBoardInfo WhiteBoardInfo() const;
    bool HasPage() const { return IsWhiteBoardShown() && m_docId != 0; }

    // ---- Events of the engine ----
    void OnScreenAnswer(tagSDKERR result);
    void OnScreenListed();  ///< the engine's list of shares has the user's screen, window, camera or cast
    /// The first list of participants since the user joined has arrived.
    void OnParticipantsListed();
    void OnWhiteBoardAnswer(uint32_t errorCode, bool isAnnotating);
    /// The engine has announced the user's whiteboard to the participants.
    void OnWhiteBoardListed(uint64_t timeStamp);
    /// The user's annotation layer is open. A whiteboard needs it for its strokes.
    void OnLayerOpened();
    /// Returns false if the page does not belong to the user's whiteboard.
    bool OnPage(uint32_t docId, uint32_t pageId);
    /// The share has ended, at the user's request or for another reason.
    void OnEnded(bool isWhiteBoard);
    void OnTimeOut();

private:
    enum class State { None, Asked, Begun, Running, Ending };

    /// What the engine has of the user's shares of one kind: whiteboards, or all others. It may still have a
    /// share that the user has ended.
    struct InEngine {
        InEngine(AuxOwnShare& own, bool isWhiteBoard);

        bool isListed = false;  ///< the participants see such a share
        Again stopAgain;
        LogicTimer oldEnd;  ///< runs while the engine may still report the end of an earlier share
    };

    tagSDKERR Begin(AuxShareWish wish);
    tagSDKERR AskEngine() const;
    void Run();
    static tagSDKERR SendPictures();
    void StartPages();
    /// With `isTold`, the application gets a report of the end. Without it, a reported failure has already
    /// told that the share did not start.
    void End(bool isTold, tagSDKERR failure = SDKERR_SUCCESS);
    uint32_t EndScreen(tagSDKERR failure);
    uint32_t EndWhiteBoard();
    InEngine& Of(bool isWhiteBoard) { return isWhiteBoard ? m_board : m_screen; }
    bool IsLeftOver(bool isWhiteBoard);
    void StopLeftOver(bool isWhiteBoard);
    uint32_t StopEngine(bool isWhiteBoard);
    uint32_t StopPictures();
    void StopPicturesAgain();
    void AwaitEnd(uint32_t refusal);
    void Finish();
    void TrackFailure(tagSDKERR result) const;
    static void TellFailure(const AuxShareWish& wish, tagSDKERR result);
    void TellStopped(const AuxShareWish& wish) const;
    void TellEnd();
    void TellScreenStopped(uint32_t reason) const;
    void ShowScreenShareControl() const;

    AuxSharePolicy& m_share;
    std::atomic<State> m_state{State::None};
    AuxShareWish m_wish;                   // the current share, or the last one if there is none
    std::optional<AuxShareWish> m_next;    // begins when the current share has ended
    bool m_isEndUnreported = false;        // the application has to be told of the end
    bool m_isScreenLocked = false;         // this is the reason for the end
    uint32_t m_retries = 0;                // how often a refused stop is still repeated
    bool m_hasAgreedToEnd = false;         // the engine has accepted the last request to stop a share
    bool m_arePicturesStillSent = false;   // the engine has refused to stop those of the last share
    bool m_isSoundOffUnconfirmed = false;  // the engine still has to confirm that the sound is off
    uint32_t m_docId = 0;                  // of the whiteboard
    uint32_t m_pageId = 0;
    InEngine m_screen{*this, false};
    InEngine m_board{*this, true};
    Again m_picturesAgain;
    LogicTimer m_limit;
    // Runs after a share has ended shortly after a break. If the whole conference is rejoined in that time,
    // the share is restored.
    LogicTimer m_lost;
    LogicTimer m_soundLimit;  // for the media server's permission to share the sound
};
