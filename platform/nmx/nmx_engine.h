#pragma once

#include <array>
#include <functional>
#include <map>
#include <mutex>
#include <optional>
#include <set>
#include <string>

#include "media/computer.h"
#include "media/devices.h"
#include "media/level_meter.h"
#include "media/room.h"
#include "nmx/drawing.h"
#include "nmx/engine_settings.h"
#include "nmx/observers.h"
#include "nmx/record_encoder.h"
#include "oko_conf_sdk/sharing.h"
#include "sim/activity.h"

namespace nmx {

/// The engine as a view of the simulated world. It joins the media rooms of that world's conferences, and
/// reports who is in them, who speaks, shows a picture or shares. Its events come from a separate thread.
class Engine final : public EngineSettings,
                     private media::RoomListener,
                     private media::DeviceListener,
                     private sim::View {
public:
    static Engine& Get();

    uint32_t queryInterface(uint32_t id, void** object) override;
    uint32_t initialize(const SRTCInitParam* param, ISRTCEngineEventHandler* handler) override;
    ISRTCAudioDeviceManager* getAudioDeviceManager() override;
    ISRTCVideoDeviceManager* getVideoDeviceManager() override;
    ISRTCMediaManager* getMediaManager() override;

    // ---- Rooms (rooms.cpp) ----
    uint32_t joinRoom(const SRTCJoinParam* param, const char* roomId, uint32_t mediaType) override;
    uint32_t leaveRoom(uint32_t leaveMode) override;
    uint32_t leaveRoomById(const char* roomId, uint32_t mode) override;
    uint32_t setUserRole(SRTCRoleType role) override;
    uint32_t changeUserName(const char* name) override;
    uint32_t getUserNoByUserId(SRTCUserNoInfo* info) override;
    uint32_t getUserIdByUserNo(SRTCUserNoInfo* info) override;
    uint32_t mediaCapControl(const SRTCMediaCapControl* control) override;

    // ---- The connection to the media servers (network.cpp) ----
    uint32_t setRtcUrl(const char* url) override;
    uint32_t setCaVerify(bool verify, const char* caCertPath, const char* crlPaths,
                         const char* domainSuffix) override;
    uint32_t setMediaTransMode(const char* mode, uint32_t setType) override;
    uint32_t switchMediaNet(const SRTCMediaNetParam* param) override;
    uint32_t startMrcDetect() override;
    uint32_t setMrcDetectResult(const char* result, const char* requestSn) override;
    uint32_t setParameters(const char* json) override;

    // ---- Measurements (measurements.cpp) ----
    uint32_t setStatsInterval(uint32_t interval) override;
    uint64_t getTotalPacketCount() override;
    uint32_t getSystemInfo(tagGlobalSysInfo* info) override;

    // ---- Sound and pictures (media.cpp) ----
    uint32_t adjustRecordingVolume(uint32_t volume) override;
    uint32_t MuteAllRemoteAudio(bool isMute) override;
    uint32_t setAudioSampleRate(uint32_t sampleRate) override;
    uint32_t enableLocalVideo(bool enable) override;
    uint32_t muteLocalVideo(bool isMute) override;
    uint32_t setExternalVideoCapture(bool enable) override;
    uint32_t setExtCaptureInput(const SRTCExternalVideoFrame* frame, uint32_t rotation) override;
    uint32_t muteAllRemoteVideo(bool isMute) override;
    uint32_t setVideoProcessFrameRate(uint32_t frameRate) override;
    uint32_t setMicLevelTimer(bool enable) override;
    uint32_t setSpkLevelTimer(bool enable) override;

    uint32_t StartAudioFile(const char* path, uint32_t, int32_t loopCount, uint32_t,
                            bool isSpeakerCheck) override;
    uint32_t StopAudioFile() override;
    uint32_t getOriginAudioVolume() override;
    uint32_t setOriginAudioVolume(uint32_t volume) override;
    uint32_t startPreview(uint32_t kind, const char* deviceId) override;
    uint32_t stopPreview() override;
    bool getVideoPreviewState() override;
    uint32_t setupAllRemoteView(uint32_t count, const SRTCRemoteView* views) override;
    uint32_t setupAllRemoteViewForBatch(uint32_t count, const SRTCRemoteView* views) override;

    // ---- What the engine detects in the sound on the user's side (listening.cpp) ----
    uint32_t startBGMDetect() override;
    uint32_t stopBGMDetect() override;
    uint32_t enableHowlingDetect(bool enable) override;
    uint32_t setEchoDetectConfig(bool enable, uint32_t interval) override;
    uint32_t saveVoiceprintRecordFile(const char* folder) override;

    enum class Noise : uint8_t { Music, Howling, Echo, Damage, Count };
    bool ListensFor(Noise noise) const { return m_isListening[static_cast<size_t>(noise)]; }

    // ---- The local recording (recording.cpp) ----
    uint32_t setRecordCallback(SRTCRecordCallback callback) override;
    uint32_t setLocalRecordParam(SRTCLocalRecordParam param) override;
    uint32_t pushRecordVideoFrame(const SRTCExternalVideoFrame* frame) override;

    // ---- Sharing (aux_sharing.cpp) ----
    uint32_t setCollaborate(bool enable) override;
    uint32_t startScreenShareAux(const SRTCScreenShareParam* param) override;
    uint32_t startCameraShareAux(const SRTCCameraShareParam* param) override;
    uint32_t StartCastShareParam(const SRTCCastShareParam* param) override;
    uint32_t stopScreenShareAux() override;
    uint32_t getAuxStreamStats(SRTCAuxStreamStats* stats, uint32_t* count) override;
    uint32_t setupAllRemoteAux(uint32_t count, const SRTCAuxView* views) override;
    uint32_t muteAllRemoteAux() override;
    uint32_t enableAudioShare(bool enable) override;
    uint32_t remoteControlAction(const char* userId, SRTCRemoteControlAction action) override;
    uint32_t getAuxShareRenderScaleOffset(uint64_t userNo, float* scaleX, float* scaleY, int32_t* offsetX,
                                          int32_t* offsetY) override;
    uint32_t getAuxShareMonitorPPI(uint64_t userNo, float* ppiX, float* ppiY) override;
    uint32_t getAuxSharePaintprop(uint64_t userNo, float* scale, int32_t* offsetX, int32_t* offsetY) override;
    uint32_t setAuxSharePaintprop(uint64_t userNo, bool isDrawOrigin, int32_t offsetX,
                                  int32_t offsetY) override;

    // ---- Whiteboard and annotation (collaboration.cpp, aux_calls.cpp) ----
    uint32_t setAuxInitParam(const SRTCAuxInitParam* param) override;
    uint32_t sendAuxData(const AuxNativeSdkCallRecord* call) override;
    uint32_t startWbShareAux(const SRTCWbShareParam* param) override;
    uint32_t stopWbShareAux() override;
    uint32_t startIndependentAnnotation(const SRTCIndAnnoParam* param) override;
    uint32_t stopIndependentAnnotation(const SRTCIndAnnoParam* param) override;
    uint32_t drawAnnotationStart(uint64_t userNo, int32_t x, int32_t y) override;
    uint32_t drawAnnotationUpdate(uint64_t userNo, int32_t x, int32_t y) override;
    uint32_t drawAnnotationDone(uint64_t userNo, bool done) override;

    using Event = std::function<void(ISRTCEngineEventHandler&)>;
    /// Calls the handler from the engine's thread, if there is a handler.
    void Raise(Event event);
    /// The same, with the delay and the number of answers that a test has planned.
    void Answer(const sim::Fate& fate, const Event& event);
    /// Records an operation, or something that happens around the user, and then raises the event that
    /// engine_answers.cpp names for it.
    template <class... Args>
    sim::Fate Happen(const char* occasion, const Args&... args) {
        return Play(sim::CallOf(occasion, args...));
    }
    /// Raises a message of the auxiliary stream.
    void RaiseAux(uint32_t type, uint32_t param1, uint32_t param2, std::string data);
    template <class Record>
    void RaiseAux(uint32_t type, const Record& record) {
        RaiseAux(type, 0, 0, {reinterpret_cast<const char*>(&record), sizeof record});
    }

private:
    Engine();
    sim::Fate Play(sim::Call call);

    /// To be called on the engine's thread.
    template <class... Params, class... Args>
    void Tell(void (ISRTCEngineEventHandler::*event)(Params...), const Args&... args) {
        if (ISRTCEngineEventHandler* handler = m_handler) (handler->*event)(args...);
    }

    void OnJoined(const media::JoinRequest& request, const media::Person& user) override;
    void OnRefused(const media::JoinRequest& request, uint32_t error) override;
    void OnConnection(const std::string& roomId, bool isUp) override;
    void OnConnectionFailed(const std::string& roomId) override;
    void OnRemovedByServers(const std::string& roomId, uint32_t reason) override;
    void OnPerson(const std::string& roomId, const media::Person& person) override;
    void OnShare(const media::Person& sharer, bool isSharing) override;
    void OnAllShares(const std::vector<media::Person>& sharers) override;
    void TellShares(std::vector<tagSRTCAuxInfoItem> items, bool isAll);
    void OnSharedSound(const media::Person& sharer, bool isSharing) override;
    void OnActiveSpeaker(const EngineId& speaker) override;
    void OnSpeakingWhileMuted() override;
    void OnOwnVoice(bool isHeard) override;
    void OnFirstPicture(const std::string& roomId, const media::Stream& picture) override;
    void OnVolumes(const media::RoomMedia& flow) override;
    void OnMeasured(const media::RoomMedia& flow) override;
    void OnPackets(const std::string& roomId, uint64_t count) override;
    void OnDevice(sim::DeviceKind kind, const media::Device& device, bool isPlugged) override;
    void OnFault(sim::DeviceKind kind, uint32_t error) override;
    void OnApplicationVolume() override;
    void OnHowling(bool isOn) override;

    void OnChange(const sim::Change& change) override;

    std::string GetUrl();
    std::string AddressOf(const std::string& relay);
    /// Joins at once, or as soon as a relay has been found that answers.
    void JoinOver(const std::string& relay, media::JoinRequest request, const sim::Fate& fate);
    void TellMediaNetwork(const std::string& roomId);
    void TellNetworks(const std::string& roomId);
    uint32_t Listen(Noise noise, bool isOn, uint32_t refusal);
    uint32_t RecordVoice(bool isOn);
    void JoinAuxStream(const std::string& roomId);
    void TellUnwatched(const std::set<uint64_t>& before);
    uint32_t StartShare(const sim::Fate& fate, const tagOkoShareCamera& camera = {});
    /// Tells the user who annotates and who owns the whiteboard, as far as the user was not told yet. What
    /// the user has changed is reported together with the answer to that request, as `fate` says.
    void TellDrawing(const sim::Meeting& meeting, const sim::Fate& fate = {});
    void TellWhiteBoard(const sim::Meeting& meeting, const sim::Fate& fate);
    void TellWhiteBoardAgain();
    void TellPage(const sim::WhiteBoard& board);
    void AskForName();
    uint32_t SetOwnLayer(const EngineId& userId, bool isOn, const sim::Fate& fate);

    // Calls of the auxiliary stream: aux_calls.cpp
    uint32_t CarryOut(const AuxNativeSdkCallRecord& call);
    uint32_t CarryOutOnStrokes(const AuxNativeSdkCallRecord& call);
    uint32_t DrawSurface(const AuxNativeSdkCallRecord& call);
    uint32_t ShowFirstPage(const AuxNativeSdkCallRecord& call);

    std::atomic<ISRTCEngineEventHandler*> m_handler{nullptr};
    std::atomic<uint32_t> m_originVolume{100};
    media::Computer m_computer;
    media::Room m_room{sim::MediaEngine::Nmx, *this, m_events};
    Observers m_observers{m_room};
    media::LevelMeter m_microphoneLevel{
        m_room, sim::DeviceKind::Microphone, m_events,
        [this](uint32_t level) { Tell(&ISRTCEngineEventHandler::onMicInputLevelChanged, level / 10); }};
    media::LevelMeter m_speakerLevel{m_room, sim::DeviceKind::Speaker, m_events, [this](uint32_t level) {
                                         Tell(&ISRTCEngineEventHandler::onSpkOutputLevelChanged, level / 10);
                                     }};
    std::atomic<uint64_t> m_sound{0};  // grows when a sound is started or stopped
    std::array<std::atomic<bool>, static_cast<size_t>(Noise::Count)> m_isListening{};

    struct WaitingJoin {
        media::JoinRequest request;
        sim::Fate fate;
    };
    std::mutex m_connectionMutex;  // guards the following fields
    std::string m_url;
    std::string m_domainSuffix;  // of the certificates; empty: any
    std::string m_preferredIp;   // of the addresses that the relay's name stands for
    std::string m_usualServer;   // for media that do not use the accelerated network
    bool m_isDetecting = false;
    std::map<std::string, WaitingJoin> m_waiting;  // joins that wait for a relay, by requestSn
    std::optional<uint64_t> m_voiceStart;          // when the voiceprint that is being recorded began
    uint32_t m_voiceLength = 0;                    // of the last voiceprint, in milliseconds

    std::mutex m_recordMutex;
    std::shared_ptr<RecordEncoder> m_recordEncoder;
    Drawing m_drawing;
    std::atomic<bool> m_isCollaborating{false};
    std::atomic<bool> m_isSmartBoard{false};  // true for a smart board
    // The world's lock guards these.
    tagOkoShareCamera m_sharedCamera{};
    std::set<uint64_t> m_watchedShares;  // numbers of the participants who share them
    sim::EventThread m_events{"nmx"};
};

}  // namespace nmx
