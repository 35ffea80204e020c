#pragma once

#include <cstdint>
#include <memory>
#include <set>
#include <string>
#include <utility>

#include "confctrl/ConferenceBase.h"
#include "msgcenter/MsgTable.h"
#include "nmx_sdk/room.h"

struct tagQvoAuxDataJoinInfo;

/// A conference on the NMX engine. It has rooms of languages, shares over the engine, and a media room that
/// can be rejoined on its own.
class NMXConferenceImpl final : public ConferenceBase {
public:
    explicit NMXConferenceImpl(bool isVideo);
    ~NMXConferenceImpl() override;

    NMXConferenceImpl* GetNMXConference() override { return this; }
    NMXConfMediaManager* GetNMXConfMediaMgr() override { return m_mediaMgr.get(); }

    tagSDKERR ResetAfterLeave(uint32_t leaveMode) override;
    void ClearConfData() override;
    bool SetJoinResultFlag(bool isWanted) override { return std::exchange(m_joinResultFlag, isWanted); }
    bool IsRejoiningToRaiseHand() const override { return m_joinResultFlag; }
    void RegisterRawDataCallback() override;
    void RtcSetUserRoleInRoom(const std::string& roomId, uint32_t role) override;

    void LeaveAllInterpretRoom() override;
    void LeaveStaleListenRoom() override;
    void RtcSetEnableOriginalChannel(uint32_t isInclude, uint32_t subType) override;

    // ---- Events of the engine ----
    void HandleRtcNotifyJoinRoomSuccess(const tagQvoMrcNegoInfo& nego, const tagQvoMediaSiteInfo& site,
                                        const tagQvoAuxDataJoinInfo& auxJoin,
                                        sorvik::nmx::SRTCCloudVirtualBackgroundType cloudVrbkType,
                                        const tagQvoMediaCapControlResult& mediaCap);
    void HandleRtcNotifyLeaveRoom(sorvik::nmx::SRTCLeaveReason reason);
    /// Rejoins the media room after a short delay. Later errors are ignored for 30 seconds, or until the room
    /// is left.
    void HandleRtcNotifyParsePacketError(uint32_t reason);

    // ---- The media room alone was rejoined, perhaps on another server ----
    void HandleRoomRejoined(const tagQvoMrcNegoInfo& nego, const tagQvoMediaSiteInfo& site);
    void MoveDataConfToRoom(const tagQvoAuxDataConfInfo& room);

private:
    void CloseEngine() override;
    tagSDKERR LeaveMediaRooms() override;
    bool RefreshMediaServer(uint32_t error, const std::string& reason) override;
    void HandleJoinReported() override;
    void HandlePaused() override;
    void HandleStarted() override;
    void HandleRoleSwitched(int32_t role) override;

    void FixServerCurrentTime();
    void StoreRoom(const tagQvoMrcNegoInfo& nego, const tagQvoMediaSiteInfo& site);
    static void NoteServers(const tagQvoMediaSiteInfo& site);
    void JoinDataConf(const tagQvoAuxDataJoinInfo& auxJoin);
    void HandleZeroWatchRequest(const OkoMsgData& msg);

    static const MsgRow<NMXConferenceImpl> kMessages[];

    std::unique_ptr<NMXConfMediaManager> m_mediaMgr;
    LogicTimer m_packetErrorTimer;
    // Run time of the last error that was acted on in this room.
    uint64_t m_packetErrorTime = 0;
    bool m_joinResultFlag = false;
    // The requests to join that were refused. Each went on with another media server.
    std::set<std::string> m_refusedRooms;
    MsgTable<NMXConferenceImpl> m_messages;
};
