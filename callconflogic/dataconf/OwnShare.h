#pragma once

#include <cstdint>
#include <set>

#include "msgcenter/Again.h"
#include "msgcenter/LogicTimer.h"
#include "oko_conf_sdk/sharing.h"
#include "qvo/capi/data_records.h"
#include "qvo/result_codes.h"

struct tagCOMPT_TOKEN_INFO;
class DataConference;

/// The data conference's numbers for kinds of shares.
enum DataShareType : uint32_t { DATA_SHARE_SCREEN = 0, DATA_SHARE_WINDOW = 1, DATA_SHARE_CAMERA = 3 };

/// The rights to share: one for whiteboards, and one for everything else.
enum DataToken : uint32_t { DATA_TOKEN_SHARE = 1, DATA_TOKEN_WHITEBOARD = 2 };

/// A share that the user wants, with all values that are needed to start it now or later.
struct ShareRequest {
    enum Kind { kScreen, kCamera, kWhiteBoard };
    Kind kind = kScreen;
    QvoWindowHandle hwnd = 0;  ///< 0 for the whole screen
    uint32_t index = 0;        ///< of the display or the camera
    tagOkoShareCamera camera = {};
    uint32_t width = 0;
    uint32_t height = 0;
    bool shareAudio = false;
    uint32_t shareStrategy = 0;
    bool isNew = false;  ///< asked for without a data conference, as in a break, and has not run yet

    bool IsWhiteBoard() const { return kind == kWhiteBoard; }
    DataToken Token() const { return IsWhiteBoard() ? DATA_TOKEN_WHITEBOARD : DATA_TOKEN_SHARE; }
    DataShareType Type() const {
        return kind == kCamera ? DATA_SHARE_CAMERA : hwnd != 0 ? DATA_SHARE_WINDOW : DATA_SHARE_SCREEN;
    }
};

/// The user's own share in one data conference: a screen, a window, a camera or a whiteboard. DataStay::wish
/// has what the user wants; this object takes the steps towards it. Logic thread only.
///
///     None -> Asked -> Granted -> Begun -> Connected -> Running -> Ending -> None
class OwnShare {
public:
    explicit OwnShare(DataConference& conf);

    // ---- What the user wants ----
    /// Begins when the share before it has ended, or when the data conference is back.
    tagSDKERR Start(const ShareRequest& request);
    void Stop();
    /// Called when the user stops a share that is not wanted any more. If the library has refused to end it,
    /// it is asked again.
    void StopAgain();
    /// Starts the share that the user wanted in the previous data conference.
    void Resume();
    void Leave();  ///< ends the share, but keeps the user's wish
    /// The share cannot begin, be restored or go on. The application is told the reason, unless it is 0.
    void GiveUp(tagSDKERR reason = SDKERR_SUCCESS);
    void HandleStartTimeOut();
    tagSDKERR SetShareAudio(bool shareAudio);
    void SetShareStrategy(uint32_t shareStrategy);
    /// Adds another window to the share, or removes one.
    void SetWindowAdded(QvoWindowHandle window, bool isAdded);

    bool IsUnderWay() const { return m_state != kNone && m_state != kEnding; }
    bool IsRunning() const { return m_state == kRunning; }
    const ShareRequest& Request() const { return m_request; }  ///< the current share, or the last one

    // ---- Messages of the library ----
    void HandleAnswer(const tagCOMPT_TOKEN_INFO& token);
    void HandleGranted(DataToken token);
    void HandleReleased(DataToken token);
    void HandleSession();
    void HandleBoardsLoaded();  ///< whiteboards can be created
    void HandleChannelCreated();
    /// The share runs. Returns false if it was not about to begin.
    bool HandleRunning();
    void HandleEnded();  ///< the library has stopped sending the share
    /// The share has failed, and the application has been told why.
    void HandleFailure();

private:
    enum State { kNone, kAsked, kGranted, kBegun, kConnected, kRunning, kEnding };

    void DropWish();
    void Pursue();
    void Ask();
    void Begin();
    void BeginSharing();
    void ApplyComputerSound();
    bool IsThere(QvoWindowHandle window) const;
    bool RemoveSharedWindows() const;
    void SetWindowsShared(bool isShared) const;
    tagSDKERR SwitchWindow(const ShareRequest& next);
    void End(bool isOver = false);
    void HandleEndTimeOut();
    void StopSending(bool isOver = false);
    int StopPictures();
    int Release(DataToken token);
    void RepeatRefusedStop();
    void Finish();
    bool IsStillSent() const;
    void TellOver();
    int OperateToken(uint8_t operation, DataToken token);

    void TellRefusal(uint32_t error) const;
    void TellStarted() const;
    void TellStopped();
    tagSDKERR SwitchComputerSound(bool isOn) const;
    void ReportStart(int32_t reason, const char* reasonDesc, bool isTimed) const;
    void ReportClose(int32_t reason, const char* reasonDesc) const;
    void Report(const char* eventName, int32_t shareType, int32_t reason, const char* reasonDesc,
                bool isTimed) const;

    DataConference& m_conf;
    State m_state = kNone;
    ShareRequest m_request;
    bool m_areBoardsLoaded = false;
    bool m_isTold = false;                     // the application has been told that the share runs
    uint32_t m_stopReason = 0;                 // a code for the application
    uint32_t m_retries = 0;                    // how often a refused release of the token is still repeated
    uint64_t m_switchTime = 0;                 // when the user switched to another camera, in milliseconds
    uint32_t m_unconfirmedRelease = 0;         // a token whose release still has to be confirmed
    LogicTimer m_endTimer;                     // limits the wait for an answer
    std::set<QvoWindowHandle> m_addedWindows;  // shared beside the window of m_request
    // What the library refuses to end is repeated; otherwise participants would go on seeing the share, and
    // could not share themselves.
    std::set<DataToken> m_keptTokens;  // not taken back
    bool m_isStopRefused = false;      // the last share may still be sent
    Again m_stopAgain;
};
