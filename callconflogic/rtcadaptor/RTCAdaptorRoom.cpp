// RTCAdaptor: the user's identity, the network, and the conference's room.

#include "qvo/sdk/attendee.h"
#include "rtcadaptor/RTCAdaptor.h"
#include "rtcadaptor/RTCEngine.h"
#include "telemetry/UtEventNotify.h"
#include "util/Config.h"
#include "util/EngineCommon.h"
#include "util/Log.h"
#include "util/LogValues.h"

using namespace sorvik::rtc;

// ---- Identity ----

void RTCAdaptor::RtcSetAppId(const std::string& appId) {
    // An empty id is refused before anything is stored, so an id that was set earlier stays in
    // place.
    if (appId.empty()) {
        LOG(Error) << "param error";
        return;
    }
    // Initialize reads this copy in RTCInit and gives up with ENGINE_NO_APP_ID while it is empty.
    RtcSettings::Get().appId = appId;
    RtcIfAny().Call(&ISRTCEngine::setAppId, appId.c_str());
    LOG(Info) << "strlen(appId) = " << appId.size();
}
std::string RTCAdaptor::RtcGetAppId() {
    return RtcSettings::Get().appId;
}

void RTCAdaptor::RtcSetRtcUrl(const std::string& url) {
    RtcSettings::Get().rtcUrl = url;
    LOG(Info) << "strlen(rtcUrl) = " << url.size();
}
std::string RTCAdaptor::RtcGetRtcUrl() {
    return RtcSettings::Get().rtcUrl;
}

void RTCAdaptor::RtcSetDefPicPath(const std::string& path) {
    RtcSettings::Get().defPicPath = path;
}

// The engine gets these values with the join. Until then they are only logged.
void RTCAdaptor::RtcSetUserId(const std::string& userId) {
    // The check only decides which line is logged. The id that RtcGetLocalUserId returns is stored
    // by RtcOnekeyJoinConf, from joinText3.
    if (userId.empty()) {
        LOG(Error) << "param error";
        return;
    }
    LOG(Info) << "RtcSetUserId strlen(m_selfUserId) = " << userId.size();
}
void RTCAdaptor::RtcSetCorpId(const std::string& corpId) {
    LOG(Info) << "corpId: " << corpId;
}
void RTCAdaptor::RtcSetConfCorpId(const std::string& corpId) {
    LOG(Info) << "corpId: " << corpId;
}

// ---- Network ----

namespace {

/// Passes a setting to the engine, and keeps it for the engine's start.
void KeepParams(std::string& kept, EngineSettings settings) {
    // The reference leads to a field of RtcSettings, and the text is replaced whole, so the last
    // value wins. RTCInit sends the kept texts again after initialize.
    kept = EngineJson(settings);
    RtcIfAny().Call(&ISRTCEngine::setParameters, kept.c_str());
}

}  // namespace

void RTCAdaptor::RtcSetNetworkMode(int32_t mode) {
    constexpr int32_t kThroughProxy = 1;
    RtcSettings& settings = RtcSettings::Get();
    KeepParams(settings.networkModeJson, {{"experimental.set_network_mode", mode}});
    // Mode 1 permits the proxy and any other mode forbids it. TellProxy reads the flag in RTCInit,
    // and RtcOnekeyJoinConf reads it at each join, so a change after RTCInit still reaches the
    // next join.
    settings.isProxyAllowed = mode == kThroughProxy;
}

void RTCAdaptor::RtcSetHasSorvikProxy(bool hasProxy) {
    KeepParams(RtcSettings::Get().proxyJson, {{"experimental.set_has_sorvik_proxy", hasProxy}});
}

void RTCAdaptor::RtcSetNetworkProxy(const NetworkProxy& proxy) {
    LOG(Info) << "RtcSetNetworkProxy: " << LogStream::FilterWord(proxy.uri);
    // The proxy is only stored here. TellProxy hands it to the engine in RTCInit, provided that
    // the network mode permits it and the uri is not empty.
    RtcSettings::Get().proxy = proxy;
}

void RTCAdaptor::RtcSetBackupIp(const std::string& backupIp, const std::string& internalBackupIp) {
    // Unlike the settings that pass through KeepParams, these addresses are not kept. Without an
    // engine the call is dropped, and RTCInit does not repeat it.
    const auto engine = CreatedRtc();
    if (!engine) return;
    const std::string jsonIp =
        EngineJson({{"experimental.backup_domain", ""},
                    {"experimental.backup_ip", JoinAddressLists({backupIp, internalBackupIp})}});
    LOG_VALUES(Info, jsonIp);
    engine.Call(&ISRTCEngine::setParameters, jsonIp.c_str())
        .Trace("SetBackupIp called. backupIp: %s, internalBackupIp: %s", backupIp.c_str(),
               internalBackupIp.c_str());
}

tagSDKERR RTCAdaptor::RtcSetCaVerify() {
    return OwnDomainSuffix().empty() ? SDKERR_FAILED : SDKERR_SUCCESS;
}

// ---- Joining and leaving the room ----

namespace {

// Takes isPlayer from RtcSettings and not from the room, so the caller has to derive it from the
// role before this call.
EngineCall JoinRoom(const EngineRef<ISRTCEngine>& engine, const MainRoomInfo& room) {
    // The parameter holds bare pointers, so the name needs a variable that lives until the engine
    // call is over. The c_str() of a temporary would dangle.
    const std::string ownName = OwnNameInConf();
    const SRTCJoinParam param{.signature = room.joinText1.c_str(),
                              .userId = room.joinText3.c_str(),
                              .userName = ownName.c_str(),
                              .roomId = room.roomId.c_str(),
                              .reserved1 = 0,
                              .reserved2 = 1,
                              .isPlayer = RtcSettings::Get().isPlayer,
                              .joinNumber = static_cast<int64_t>(room.joinNumber),
                              .reserved3 = 0,
                              .reserved4 = 1};
    return engine.Call(&ISRTCEngine::JoinRoom, &param);
}

}  // namespace

// The output pointer, the engine and its start are checked first, and a failure there returns
// before RtcSettings or the room handle change. After that the settings are stored, the encoder is
// set up and the join is requested. If JoinRoom itself fails, the stored settings stay and a room
// handle is still written, so callers must look at the result.
tagSDKERR RTCAdaptor::RtcOnekeyJoinConf(uint32_t confHandle, uint32_t* roomHandle, const RoomUserInfo& user,
                                        const MainRoomInfo& room) {
    if (!roomHandle) {
        LOG(Error) << "RtcOnekeyJoinConf param error";
        return SDKERR_INVALID_ARGUMENT;
    }
    Track_AddTraceApiLog(0, 3, "RtcOnekeyJoinConf called. confId: %s uid: %s", user.confId.c_str(),
                         room.joinText3.c_str());
    UtEventNotify::SetConfId(user.confId);
    const auto engine = CreatedRtc();
    if (!engine) return SDKERR_NO_RTC_ENGINE;
    // An engine can exist before RTCInit has initialized it, so finding one is not enough to join.
    if (!IsInitFinish()) {
        LOG(Error) << "rtc init failed";
        return SDKERR_FAILED;
    }
    RtcSettings& settings = RtcSettings::Get();
    // After RtcSetNetworkMode(1) this is 1, and after mode 0 or 2 it is 0. The engine is told
    // before JoinRoom.
    const uint32_t accessType = settings.isProxyAllowed ? 1 : 0;
    engine->setAccessResourceType(accessType);
    LOG(Info) << "RtcOnekeyJoinConf setAccessResourceType " << accessType;

    settings.confHandle = confHandle;
    settings.roomId = room.roomId;
    // Joining the room that was left last makes HasLeftRoom false for it again. After leaving "A",
    // a join of "B" keeps the mark on "A", while a join of "A" clears it.
    if (settings.leftRoomId == settings.roomId) settings.leftRoomId.clear();
    // This has to precede JoinRoom, which passes the flag on. RtcSetVideoWindow also refuses local
    // windows while it is set.
    settings.isPlayer = room.role == QVOSDK::CONF_ROLE_AUDIENCE;
    settings.userId = room.joinText3;
    settings.joinText = user.joinText;
    settings.confPwd = user.confPwd;
    RtcSetVideoEncParam();
    const EngineCall call =
        JoinRoom(engine, room).ReportFailure("rtc JoinRoom").LogFailure("RtcOnekeyJoinConf rtcRet :");
    OkoSetGlobalInt32Cfg(CFG_IS_REJOINING, 0);
    *roomHandle = NewRoomHandle(confHandle);
    return call;
}

tagSDKERR RTCAdaptor::RtcLeaveConf() {
    const auto engine = CreatedRtc();
    RtcSettings& settings = RtcSettings::Get();
    settings.isPlayer = false;
    // The room is marked before the engine is asked, so HasLeftRoom is already true while
    // LeaveRoom runs, and stays true if that fails.
    settings.leftRoomId = settings.roomId;
    const EngineCall call =
        engine.Call(&ISRTCEngine::LeaveRoom).Trace("RtcLeaveConf called.").ReportFailure("rtc LeaveRoom");
    Exit().NoteLeave(call);
    return call;
}

RoomExit& RTCAdaptor::Exit() {
    // The object is deliberately not deleted, so it can still be used while other static objects
    // are destroyed at exit.
    static RoomExit& instance = *new RoomExit;
    return instance;
}

bool RTCAdaptor::HasLeftRoom(const std::string& roomId) {
    // Without the first test, an empty id would match the empty leftRoomId and count as a room
    // that was left.
    return !roomId.empty() && roomId == RtcSettings::Get().leftRoomId;
}

tagSDKERR RTCAdaptor::RtcSetUserRole(uint32_t role) {
    LOG_VALUES(Info, role);
    // Role 0 gives false, and 1 or 2 gives true. The value is stored before the engine answers, so
    // it is kept even if the call fails. The next join overwrites it.
    const bool isPlayer = RtcSettings::Get().isPlayer = role != 0;
    return Rtc()
        .Call(&ISRTCEngine::SetUserRole, isPlayer, 0, 0, 0)
        .Trace("SetUserRole called. role: %u", role);
}

tagSDKERR RTCAdaptor::RtcChangeSelfName(const std::string& name) {
    return Rtc()
        .Call(&ISRTCEngine::ChangeUserName, name.c_str())
        .LogFailure("change self name error, rtcRet : ")
        .Trace("ChangeUserName called. selfName: %s", LogStream::FilterWord(name).c_str());
}

tagSDKERR RTCAdaptor::EnableE2EE() {
    // Success here does not mean that encryption is on; the request is logged and nothing else
    // changes.
    LOG(Info) << "not support enableE2EE:" << 0;
    return SDKERR_SUCCESS;
}

uint32_t RTCAdaptor::RtcGetConfHandle() {
    // Written by RtcOnekeyJoinConf once its checks have passed. RtcLeaveConf does not reset it, so
    // a value here is no proof of being in a conference.
    return RtcSettings::Get().confHandle;
}
uint32_t RTCAdaptor::GetCurrentRoomHandle() {
    return RtcSettings::Get().roomHandle;
}
void RTCAdaptor::SetCurrentRoomHandle(uint32_t handle) {
    RtcSettings::Get().roomHandle = handle;
}
std::string RTCAdaptor::RtcGetLocalUserId() {
    return RtcSettings::Get().userId;
}
std::string RTCAdaptor::RtcGetJoinString1() {
    return RtcSettings::Get().joinText;
}
std::string RTCAdaptor::RtcGetJoinString2() {
    return std::string(RtcSettings::Get().confPwd.view());
}
