// NMXAdaptor: joining and leaving the conference's media room.

#include <algorithm>
#include <utility>

#include "msgcenter/ClosingClick.h"
#include "msgcenter/EngineFollower.h"
#include "msgcenter/MsgCenter.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "nmxadaptor/NmxRooms.h"
#include "nmxadaptor/NmxSettings.h"
#include "nmxadaptor/RawDataCallback.h"
#include "oko_httptrans.h"
#include "people/ConfInfoRecord.h"
#include "people/ConfOwner.h"
#include "people/CurrentConf.h"
#include "people/CurrentStay.h"
#include "people/DeviceDetails.h"
#include "qvo/notifications.h"
#include "qvo/sdk/attendee.h"
#include "qvo/sdk/device_records.h"
#include "telemetry/JoinTiming.h"
#include "util/Config.h"
#include "util/Copy.h"
#include "util/EngineCommon.h"
#include "util/Log.h"
#include "util/LogValues.h"
#include "util/PublicUtil.h"
#include "util/ResultCodes.h"

using namespace sorvik::nmx;

// Joins media rooms in two stages and cleans up when they are left. A request is recorded under a
// sequence number, and the answer of the media server search comes back with that number to
// JoinRoom or OnJoinRoomFailed. RtcOnekeyJoinConf starts this for the main room. The methods share
// one NmxRooms object, which is never destroyed, so it remains usable while the process shuts
// down. RtcLeaveRoom drops the recorded requests, so a late answer finds nothing to join. A join
// of the main room waits while an earlier leave is still in progress.
NmxRooms& NmxRooms::Get() {
    static NmxRooms& instance = *new NmxRooms;
    return instance;
}

// The where argument makes the warning name the caller's place in the code. The returned pointer
// leads into the map, so it must not be used after the record is erased.
RoomJoin* NmxRooms::Find(const std::string& sn, NmxWhere where) {
    const auto found = joins.find(sn);
    if (found != joins.end()) return &found->second;
    LOG_AT(where, Warn) << "invalid sn: " << sn;
    return nullptr;
}

std::string NmxRooms::Add(RoomJoin join) {
    char sn[10] = {};
    oko_websocket_gen_sequence(sn, sizeof sn);
    // Assigning through the index replaces a record that already has this number.
    joins[sn] = std::move(join);
    return sn;
}

// ---- The request ----

namespace {

void PrepareEngine(NmxRooms& rooms, const MainRoomInfo& room) {
    NMXAdaptor::RtcSetVideoEncParam();
    const int32_t auxViewShare = Cfg(CFG_AUX_VIEW_SHARE, -1);
    LOG_VALUES(Info, NMXAdaptor::RtcGetEnableCollaborate(), auxViewShare);
    // Only the value 1 switches this on; the fallback -1 does not.
    if (NMXAdaptor::RtcGetEnableCollaborate() && auxViewShare == 1) {
        NMXAdaptor::ConfigAuxSdpParams(room.sdpParams);
    }
    // The exchange uses the flag up: after SetNextJoinOption(1), one join gets true and the
    // following one gets false again.
    Nmx().Call(&ISRTCEngine::setNextJoinOption, std::exchange(rooms.isNextJoinNoStream, false));
    Nmx().Call(&ISRTCEngine::setJoinOption, NmxSettings::Get().disablePortAttackDefense);
}

}  // namespace

tagSDKERR NMXAdaptor::RtcOnekeyJoinConf(uint32_t confHandle, uint32_t* joinId, uint32_t callType,
                                        const RoomUserInfo& user, const MainRoomInfo& room) {
    if (!joinId) {
        LOG(Error) << "RtcOnekeyJoinConf param error";
        return SDKERR_INVALID_ARGUMENT;
    }
    UtEventNotify::SetConfId(user.confId);
    if (!IsInitFinish()) {
        LOG(Error) << "rtc init failed";
        return SDKERR_FAILED;
    }
    LOG(Info) << "call_type = " << callType << ", userInfo.userId = " << LogStream::FilterWord(room.joinText3)
              << ", signatureInfo.roomId = " << room.roomId
              << ", signatureInfo.serverCodecType = " << room.serverCodecType;

    NmxRooms& rooms = NmxRooms::Get();
    // These fields describe the room that is asked for and are set before the outcome is known.
    // The handle of the room that the engine accepted is set later, in JoinRoom.
    rooms.confHandle = confHandle;
    rooms.roomId = room.roomId;
    rooms.userId = room.joinText3;
    rooms.joinText = user.joinText;
    rooms.confPwd = user.confPwd;
    // Only the audience becomes a player; every other role joins as a joiner.
    rooms.role = room.role == QVOSDK::CONF_ROLE_AUDIENCE ? SRTC_ROLE_PLAYER : SRTC_ROLE_JOINER;
    Nmx()
        .Call(&ISRTCEngine::setMainRoomId, room.roomId.c_str())
        .Trace("RtcOnekeyJoinConf called. confId: %s", user.confId.c_str());
    PrepareEngine(rooms, room);

    jointiming::BeginStep(jointiming::kSteps, "JoinRoom");
    jointiming::BeginStep(jointiming::kSteps, "FirstNmxFailed");
    jointiming::BeginStep(jointiming::kStepsAfterWaiting, "JoinRoom");
    UtEventNotify::UpdateJoinConfAction("JoinRoom");
    UtEventNotify::UpdateCurrentJoinConfState("mrc");

    *joinId = NewRoomHandle(confHandle);
    // The record of the previous main request goes first, so that a late answer for it is rejected
    // by Find and does not start a second join.
    rooms.joins.erase(rooms.currentSn);
    const std::string sn = rooms.Add({.room = room, .mediaType = callType != 0, .joinId = *joinId});
    rooms.currentSn = sn;
    // The record must be complete before this call, because the answer is matched to it by sn
    // alone.
    RtcOnekeyJoinRoom(sn);
    OkoSetGlobalInt32Cfg(CFG_IS_REJOINING, 0);
    // Success means only that the request has started. A later failure is reported by
    // ReportFailedJoin or OnJoinRoomFailed.
    return SDKERR_SUCCESS;
}

// ---- The join, once the media server is known ----

EngineCall JoinEngineRoom(const RoomJoin& join, const char* mrcAddr, const std::string& sn, NmxWhere where) {
    const NmxSettings& settings = NmxSettings::Get();
    // The parameters below hold bare pointers, so this text and ownName need variables that live
    // until joinRoom returns. Calling c_str() on a temporary would leave the pointer dangling.
    const std::string corpId = settings.params[kConfCorpId].asString();
    const std::string ownName = OwnNameInConf();

    SRTCJoinParam param{};
    // A record with its own interpretRole uses that. The others use the shared role, read at this
    // moment, so a change by RtcSetUserRole after the request still counts.
    param.role = join.interpretRole ? EngineRole(*join.interpretRole) : NmxRooms::Get().role;
    param.userId = join.room.joinText3.c_str();
    param.userName = ownName.c_str();
    param.joinText1 = join.room.joinText1.c_str();
    param.joinText2 = join.room.joinText2.c_str();
    param.mrcAddr = mrcAddr;
    param.joinNumber = join.room.joinNumber;
    param.reserved1 = "";
    param.corpId = corpId.c_str();
    param.mrcPort = join.room.mrcPort;
    param.joinValue = join.room.joinValue;
    param.signature = join.room.signature.c_str();
    param.cmsEnableAdn = settings.cmsEnableAdn != 0;
    param.supportMultiStreamRTCP = join.room.supportMultiStreamRTCP != 0;
    CopyText(param.imageName, settings.mediaCapability.imageName);
    param.cloudVirtualBackgroundType = SRTC_CLOUD_VIRTUAL_BACKGROUND_OFF;  // requested after the join
    param.requestSn = sn.c_str();
    return Nmx(SDKERR_FAILED, where)
        .Call(&ISRTCEngine::joinRoom, &param, join.room.roomId.c_str(), join.mediaType);
}

namespace {

void ReportFailedJoin(tagSDKERR result) {
    const int code = static_cast<int>(result);
    UtEventNotify::AddUtEventJoinConf(code, "NMXAdaptor::RtcOnekeyJoinConf fail");
    // A rejoin may deal with the refusal itself. Then the user interface gets no message from here
    // and the conference is not left.
    if (CurrentRejoin().HandleRoomRefused(code)) return;
    MsgCenter::NotifyUI(UIMSG_NOTIFY_ONEKEY_JOIN_CONF_NOTIFY, code);
    ConfOwner::Get().HandleJoinFailed(code, "", nullptr);
    ConfOwner::Get().LeaveConfEx(QVO_LEAVE_CONF_REFRESH_FAILED, 0);
}

}  // namespace

/// On a slow network, no media server answers the search in time, although the engine could join. So if none
/// has answered, the engine tries the first one all the same.
tagSDKERR NMXAdaptor::JoinRoom(const std::string& found, const std::string& sn, bool isDetected) {
    NmxRooms& rooms = NmxRooms::Get();
    const RoomJoin* asked = rooms.Find(sn);
    if (!asked) return SDKERR_INVALID_ARGUMENT;
    if (asked->IsMain() && rooms.exit.IsLeaving()) {
        // The lambda captures copies of the strings, since the caller's may be gone when it runs.
        // It then starts from the top and looks up sn again, so a request dropped in the meantime
        // ends quietly. Success here means postponed. Rooms other than the main one do not wait.
        rooms.exit.JoinLater([=] { JoinRoom(found, sn, isDetected); });
        return SDKERR_SUCCESS;
    }
    const bool isDetecting = IsDetectingWhileJoining();
    // The first address is used only when the search came before the join and nobody answered.
    // With isDetecting or isDetected true, the found address is taken, even if it is empty.
    const std::string address = isDetecting || isDetected ? found : asked->firstAddress;
    LOG(Info) << (isDetected ? "detected addr: " : "try addr: ") << LogStream::FilterWord(address);
    if (!isDetecting) UtEventNotify::AddUtEventMrcDetectResult(isDetected, isDetected ? address : "");
    ConfInfoRecord* conf = CurrentConf();
    if (!conf) {
        LOG(Error) << "Conf is end";
        // This erases the record, so asked must not be used afterwards.
        OnJoinRoomFailed(sn);
        return SDKERR_INVALID_ARGUMENT;
    }
    if (!isDetecting) SetMrcServerAddressAndBackupIp(address, sn);
    // The join is dropped without an error, since a failure report would reach a user who is
    // already leaving.
    if (ClosingClick::IsWaiting(Closes::Conf)) {
        LOG(Info) << "the user is about to leave";
        return SDKERR_SUCCESS;
    }

    // A copy is needed because the record of a room other than the main one is erased before the
    // engine is called, and the join parameters point into these strings.
    const RoomJoin join = *rooms.Find(sn);
    // The address goes into the join itself only if the engine detects while joining. Otherwise it
    // was already passed on by SetMrcServerAddressAndBackupIp, and null is sent here.
    const char* mrcAddr = isDetecting && !address.empty() ? address.c_str() : nullptr;
    if (!join.IsMain()) {
        if (!isDetecting) rooms.joins.erase(sn);  // else the detection may still report a failure
        const tagSDKERR result = JoinEngineRoom(join, mrcAddr, sn);
        if (result) EngineFollower::Get().OnNmxRoomRefused(join.room.roomId, result, "joinRoom");
        return result;
    }
    if (rooms.leftRoomId == join.room.roomId) rooms.leftRoomId.clear();  // its events are handled again
    // The observers are registered before the join, so they are in place when the first frames
    // arrive.
    RawDataCallbackManager::GetInstance().GetNmxRawDataCallback().RegisterNMXFrameObservers();
    const EngineCall call = JoinEngineRoom(join, mrcAddr, sn).ReportFailure("rtc JoinRoom");
    LOG(Info) << "userInfo.supportMultiStreamRTCP :" << join.room.supportMultiStreamRTCP
              << ", joinRoom rtcRet :" << call.Raw();
    if (call != SDKERR_SUCCESS) {
        ReportFailedJoin(call);
        return call;
    }
    // Reached only after the engine has accepted the join, so a refused join leaves the earlier
    // handle in place. The value is the one RtcOnekeyJoinConf returned through joinId.
    rooms.roomHandle = join.joinId;
    conf->callId = join.joinId;
    conf->m_isRoomJoined = 1;
    // During a rejoin of the media room, a user of the audience may get permission to speak. Devices that the
    // user has opened since then stay open.
    const bool isAudience = CurrentRejoin().IsRejoiningMediaRoom()
                                ? rooms.role == SRTC_ROLE_PLAYER
                                : join.room.role == QVOSDK::CONF_ROLE_AUDIENCE;
    // For example, a user who joined as audience and was made a joiner through RtcSetUserRole
    // still has the audience role in the join record. During a rejoin the shared role is used, so
    // isAudience is false.
    EngineFollower::Get().OnNmxRoomAsked(isAudience, join.room.joinMicMode);
    return SDKERR_SUCCESS;
}

void NMXAdaptor::OnJoinRoomFailed(const std::string& sn) {
    constexpr uint32_t kNoneReachable = ENGINE_NONE_REACHABLE;
    constexpr char kReason[] = "detect none reachable";
    NmxRooms& rooms = NmxRooms::Get();
    const RoomJoin* join = rooms.Find(sn);
    if (!join) return;
    // Copied before the erase below, which destroys the record that join points to. An empty id
    // stands for the main room from here on.
    const std::string languageRoomId = join->IsMain() ? "" : join->room.roomId;
    rooms.joins.erase(sn);

    jointiming::EndStep(jointiming::kSteps, "JoinRoom");
    UtEventNotify::AddUtEventMrcDetectResult(false, "");
    LOG(Error) << "error: " << kNoneReachable << ". msg:" << kReason;
    // The main room is reported with the engine's own code, while a language room gets the
    // converted one.
    const uint32_t error = languageRoomId.empty() ? kNoneReachable : ErrorCodeConvert(kNoneReachable);
    EngineFollower::Get().OnNmxRoomRefused(languageRoomId, error, kReason);
}

// ---- In the room ----

tagSDKERR NMXAdaptor::RtcSetUserRole(uint32_t role) {
    LOG_VALUES(Info, role);
    SRTCRoleType& current = NmxRooms::Get().role;
    // Values above SRTC_ROLE_PLAYER are reduced to it, so the cast cannot produce a role beyond
    // the player. The role is stored before the engine is called, and later joins use it whatever
    // the engine answers.
    current = SRTCRoleType(std::min<uint32_t>(role, SRTC_ROLE_PLAYER));
    return Nmx().Call(&ISRTCEngine::setUserRole, current).Trace("SetUserRole called. role: %u", role);
}

tagSDKERR NMXAdaptor::RtcChangeSelfName(const std::string& name) {
    return Nmx()
        .Call(&ISRTCEngine::changeUserName, name.c_str())
        .LogFailure("change self name error, rtcRet : ")
        .Trace("ChangeUserName called. selfName: %s", LogStream::FilterWord(name).c_str());
}

tagSDKERR NMXAdaptor::RtcEnableWaitingRoomMode(bool enable) {
    // Saving mode overrides a request to enable, while a request to disable always goes through.
    return Nmx().Call(&ISRTCEngine::enableWaitingRoomMode, enable && !IsSavingMode());
}

void NMXAdaptor::RestoreMediaSettings() {
    const NmxSettings& settings = NmxSettings::Get();
    const DeviceState& devices = GetDevices();
    RtcStartAudioTNR();
    EnablePnr(settings.isPnrOn);
    const QVOSDK::tagPnrClusterInfo unchanged{};
    EnablePnrCluster(settings.isPnrClusterOn, &unchanged);
    // The threshold matters only while detection is on, so it follows EnablePnr and is skipped
    // when that is off.
    if (settings.isPnrOn) SetVoicePnrDetect(devices.m_pnrDetectThreshold);
    RtcEnableHowlingDetect(PublicUtil::GetHowlingCheck());
    RtcEnableHowlingControl(PublicUtil::GetHowlingControl());
    RtcStartVideoBeauty();
    RtcMicPermission(devices.m_userDeviceConfig.micPermission);
    RtcSetOriginalSoundParams(true, settings.isHiFiMusicMode, settings.isAecOn);
}

void NMXAdaptor::SetNextJoinOption(uint32_t isNoStream) {
    NmxRooms::Get().isNextJoinNoStream = isNoStream != 0;
}

uint32_t NMXAdaptor::RtcGetConfHandle() {
    return NmxRooms::Get().confHandle;
}
uint32_t NMXAdaptor::GetCurrentRoomHandle() {
    return NmxRooms::Get().roomHandle;
}
void NMXAdaptor::RtcSetCurrentRoomHandle(uint32_t handle) {
    NmxRooms::Get().roomHandle = handle;
}
std::string NMXAdaptor::RtcGetJoinRoomId() {
    return NmxRooms::Get().roomId;
}
void NMXAdaptor::ClearJoinRoomId() {
    NmxRooms::Get().roomId.clear();
}
bool NMXAdaptor::HasLeftRoom(const std::string& roomId) {
    // The test for an empty id is needed because leftRoomId is empty after it has been cleared,
    // and two empty ids would otherwise count as a room that was left.
    return !roomId.empty() && roomId == NmxRooms::Get().leftRoomId;
}
std::string NMXAdaptor::RtcGetLocalUserId() {
    return NmxRooms::Get().userId;
}
std::string NMXAdaptor::RtcGetJoinString1() {
    return std::string(NmxRooms::Get().confPwd.view());
}
std::string NMXAdaptor::RtcGetJoinString2() {
    return NmxRooms::Get().joinText;
}
std::string NMXAdaptor::GetNmxRefreshInfo() {
    return NmxRooms::Get().refreshInfo;
}
void NMXAdaptor::SaveNmxRefreshInfo(const std::string& info) {
    NmxRooms::Get().refreshInfo = info;
}

// ---- Users ----

void NMXAdaptor::UpdateUserInfoCache(const std::string& userId, uint64_t userNo) {
    LOG(Info) << "userId: " << userId << ", userNo: " << userNo;
    NmxRooms::Get().userNumbers[userId] = userNo;
}

uint64_t NMXAdaptor::GetUserNoByUserId(const EngineId& userId) {
    const auto engine = Nmx();
    if (!engine) return 0;
    if (userId.empty()) LOG(Warn) << "userId is empty";
    // The index adds an entry with 0 for an unknown user, and 0 means not known yet. The reference
    // lets the last line store the engine's answer in the same entry. If that answer is 0, the
    // next call asks again.
    uint64_t& cachedNo = NmxRooms::Get().userNumbers[userId];
    if (cachedNo != 0) return cachedNo;
    SRTCUserNoInfo info{};
    CopyText(info.userId, userId);
    engine->getUserNoByUserId(&info);
    LOG(Info) << "userId = " << userId << ", userNo = " << info.userNo;
    return cachedNo = info.userNo;
}

EngineId NMXAdaptor::GetUserIdByUserNo(uint64_t userNo) {
    // The id starts empty, so if the engine fills in nothing, the result is an empty id with a
    // warning.
    SRTCUserNoInfo info{.userNo = userNo, .userId = ""};
    Nmx().Call(&ISRTCEngine::getUserIdByUserNo, &info);
    EngineId userId(copying::TextOf(info.userId));
    if (userId.empty()) LOG(Warn) << "userId is empty";
    return userId;
}

// ---- Leaving ----

tagSDKERR NMXAdaptor::RtcLeaveRoom(uint32_t leaveMode) {
    constexpr uint32_t kToRejoin = 1;
    const EngineCall call = Nmx()
                                .Call(&ISRTCEngine::leaveRoom, leaveMode)
                                .Trace("RtcLeaveConf called. leaveMode=%u", leaveMode)
                                .ReportFailure("rtc LeaveRoom");
    FinishPluginTiming();
    NmxRooms& rooms = NmxRooms::Get();
    // The cleanup from here on runs even if the engine refused to leave; exit is given the result
    // of the call.
    rooms.exit.NoteLeave(call);
    rooms.role = SRTC_ROLE_JOINER;
    rooms.packetCount = 0;
    // A search that is still running may answer after this. Find then no longer knows its number,
    // so JoinRoom returns without joining.
    rooms.joins.clear();
    rooms.userNumbers.clear();
    if (leaveMode != kToRejoin) {
        SetConfH265Enable(0);
        // From now on HasLeftRoom is true for this room, until JoinRoom enters the same room
        // again. When leaving to rejoin, the mark is not set, so events of the room still count.
        // The id must be copied before ClearJoinRoomId empties it.
        rooms.leftRoomId = rooms.roomId;
    }
    return call;
}

// This and HandleRoomLeft keep exit up to date, which JoinRoom asks whether a leave is still in
// progress.
void NMXAdaptor::HandleRoomJoined(const std::string& roomId) {
    NmxRooms::Get().exit.NoteJoined(roomId);
}
void NMXAdaptor::HandleRoomLeft(const std::string& roomId) {
    NmxRooms::Get().exit.NoteLeft(roomId);
}
