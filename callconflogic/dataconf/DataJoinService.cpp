/*
 * Drives one conference from the start of the library to the loaded components, and turns a
 * failure into another try or into giving up. Begin leads through InitDataConf to ContinueJoin,
 * which picks the path to a server; the paths meet in JoinMultiMediaConf. From there the library's
 * answers and the join timer decide: HandleJoinDataResult sets up the joined conference, and
 * HandleReady ends the waiting. Failures come together in HandleJoinFailed, whose counters are in
 * the shared stay, so they are not tied to this object. Leave stops the timers and messages before
 * it leaves the library's conference.
 */
#include "dataconf/DataJoinService.h"

#include "dataconf/DataConfSDKWrapper.h"
#include "dataconf/DataLogicManager.h"
#include "dataconf/ShareFollower.h"
#include "qvo/sdk/meeting_info.h"
#include "sipreg/LoginInfo.h"
#include "telemetry/UtEventNotify.h"
#include "util/Config.h"
#include "util/Copy.h"
#include "util/LogValues.h"

namespace {

// Milliseconds.
constexpr uint32_t kInitPause = 1000;  // the library needs this pause between its end and a new start
// Runs from the call of oko_conf_join to HandleReady. A successful join result alone does not stop
// it.
constexpr uint32_t kJoinTimeout = 30000;
constexpr uint32_t kRefusedJoinTimeout = 2000;  // time for the library to report what is wrong

// The results that HandleJoinFailed treats specially. Two are also used without a report from the
// library: the join timer gives kServerUnreachable, and HandleLost gives kServerGone. Other
// results are final.
enum JoinResult : uint32_t {
    kJoined = 0,
    kServerGone = 102,
    kServerUnreachable = 131,
    kNotStarted = SDKERR_FAILED,  // the library may still be busy with its end
};

// Read from the configuration at each call, so the update after the join uses the value of that
// time, not the one from before it.
uint32_t ConfRunningMode() {
    return static_cast<uint32_t>(Cfg(CFG_CONF_RUNNING_MODE));
}

/// Called on the library's thread.
void OnDataConfEvent(uint32_t confHandle, uint32_t msgId, uint32_t param1, uint32_t param2, void* data,
                     uint32_t) {
    MsgCenter::OnDataConfNotify(msgId, param1, param2, confHandle, data);
}

}  // namespace

const MsgRow<DataJoinService> DataJoinService::kMessages[] = {
    {CONF_MSG_ON_DATA_PING, &DataJoinService::HandlePingCallback}};

// The timers connect the steps: an expired join timer counts as an unreachable server and so leads
// to the next one, and an expired ping timer chooses the path again. The two retries read the
// current setting when they run, so they do not restore an older value.
DataJoinService::DataJoinService(DataConference& conf)
    : m_conf(conf),
      m_initTimer("DataJoinService::Begin", [this] { InitDataConf(); }),
      m_joinTimer("DataJoinService::JoinMultiMediaConf", [this] { HandleJoinFailed(kServerUnreachable); }),
      m_recordAgain("DataJoinService::EnableRecordCallback",
                    [this] { EnableRecordCallback(m_conf.settings.isRecordCallbackEnabled); }),
      m_banAgain("DataJoinService::FollowScreenShotBan", [this] { FollowScreenShotBan(); }),
      m_pingTimer("DataJoinService::Ping", [this] { ContinueJoin(); }),
      m_messages(*this, kMessages, CK_MSG_MODULE_DATA) {}

// Refers to the data in the stay, not to a copy. The address that ChooseNextServer writes there is
// what ContinueJoin reads on the next try.
DataConfInfo& DataJoinService::Info() const {
    return m_conf.stay->way.info;
}

// ---- Joining ----

void DataJoinService::Begin(bool isPauseDue) {
    LOG(Info) << "start. needs a pause: " << isPauseDue;
    // Set before the pause, so that IsComingBack is already true while the library is waiting to
    // start.
    m_hasBegun = true;
    UtEventNotify::StartUtEvent("ut_index_join_data_conf");
    // If the timer cannot be started, the join goes on without the pause instead of stopping here.
    if (isPauseDue && m_initTimer.Start(kInitPause)) return;
    InitDataConf();
}

void DataJoinService::InitDataConf() {
    LOG(Info) << "init dataconf.";
    const int result = DataConfSdkWrapper::Init(Info().logPath, m_conf.settings.logLevel);
    if (result == 0) return ContinueJoin();
    UtEventNotify::AddUtEventJoinDataConf(
        {.confId = Info().confId, .reason = result, .reasonDesc = "oko_conf_init", .isTimed = true});
    // Counts as a refused start, so the same server is used again until the third refusal.
    HandleJoinFailed(kNotStarted);
}

// Also called by the ping timer, so it must be able to run several times in one join. An SBC
// address comes first, even for collaborative sharing; the media servers are pinged only for an
// MCU conference without one.
void DataJoinService::ContinueJoin() {
    if (!Info().sbcAddress.empty()) {
        JoinConfBySBC();
    } else if (Info().collaborateShare == 1) {
        JoinMultiMediaConf();
    } else if (Info().confServerType == QVOSDK::CONF_SERVER_MCU) {
        StartPingMS();
    }
}

void DataJoinService::JoinMultiMediaConf() {
    LOG(Info) << "DataConfLog: JoinMultiMediaConfWithConfInfo start ";
    // ContinueJoin may come here without having chosen a server. With a source set,
    // getConfInfoAddr fills in the addresses, among them the first media server.
    if (Info().collaborateShare == 1) m_conf.stay->way.addrSource = Source::Sbc;
    if (!NewMultMediaConf(&OnDataConfEvent)) {
        LOG(Error) << "DataConfLog: oko_conf_new failed ";
        return HandleJoinFailed(kNotStarted);
    }

    const DataConfInfo& join = Info();
    // The library gets these values by position, so their order must not change.
    uint32_t codec[] = {join.ulDecodeVerType,           join.ulMaxEncodeBitRate,
                        join.ulMaxDecodeBitRate,        join.ulEnableDetectHigh,
                        join.ulDetectHighEncodeBitRate, join.ulDetectHighDecodeBitRate};
    oko_conf_as_setparam(m_conf.handle, {AS_PARAM_CODEC_PARAM, sizeof codec, codec});
    LOG_VALUES(Info, Info().shareProgrameType);
    oko_conf_as_setparam(m_conf.handle, {AS_PARAM_SHARE_PROGRAM_TYPE, sizeof Info().shareProgrameType,
                                         &Info().shareProgrameType});
    DataConfSdkWrapper::UpdateConfRunningMode(m_conf.handle, ConfRunningMode());
    if (join.collaborateShare != 0) return;  // the media engine carries the shares

    const int result = oko_conf_join(m_conf.handle);
    // Started in both cases. If nothing is heard after a refusal, it ends after 2 seconds as
    // kServerUnreachable, which tries the next server.
    m_joinTimer.Start(result == 0 ? kJoinTimeout : kRefusedJoinTimeout);
    if (result == 0) {
        InitSession();
        return LOG(Info) << "oko_conf_join success! ";
    }
    // The servers have not refused the user. The library may still report what is wrong; otherwise the join
    // is tried again.
    LOG(Error) << "oko_conf_join fail! ";
    UtEventNotify::AddUtEventJoinDataConf(
        {.confId = join.confId, .reason = result, .reasonDesc = "oko_conf_join", .isTimed = true});
}

void DataJoinService::InitSession() const {
    const std::optional<tagQvoAuxDataConfInfo>& session = m_conf.stay->way.session;
    if (!session || !IsConfCreated()) return;
    // Cleared first; of the two ports only the UDP port is set below.
    DataConfSessionInfo tc{};
    tc.channelId = session->cid;
    tc.sessionId = session->sid;
    tc.userNo = session->userNo;
    CopyText(tc.serverAddr, session->mediaSrvAddr);
    CopyText(tc.udpPort, std::to_string(session->mediaSrvUdpPort));
    LOG_VALUES(Info, tc.tcpPort, tc.udpPort);
    oko_conf_init_session(m_conf.handle, tc);
}

void DataJoinService::HandleJoinDataResult(const OkoMsgData& msg) {
    // A result can still arrive after the library has ended, and is then dropped without a new
    // try.
    if (!DataConfSdkWrapper::IsInitialised()) return LOG(Error) << "dataconf has not been initialized";
    if (msg.param1 != kJoined) return HandleJoinFailed(msg.param1);
    // A repeated success does not load the components a second time.
    if (!std::exchange(m_isJoined, true)) HandleJoined();
}

// Only now does the server count as working. Clearing the counters gives a later loss the full
// number of tries again.
void DataJoinService::HandleReady() {
    m_joinTimer.Stop();
    m_conf.stay->way.tried.clear();
    m_conf.stay->way.failures = m_conf.stay->way.refusedStarts = 0;
    m_conf.stay->retries = 0;
}

void DataJoinService::HandleLost() {
    HandleJoinFailed(kServerGone);
}

void DataJoinService::HandleJoinFailed(uint32_t result) {
    constexpr uint32_t kMaxStarts = 3;
    const bool isServerAway = result == kServerGone || result == kServerUnreachable;
    // Refusals 1 and 2 try again, and the third gives up. ChooseNextServer changes the stay, so it
    // must run only when the server is away; it also sets refusedStarts back to 0.
    const bool isTriedAgain = result == kNotStarted ? ++m_conf.stay->way.refusedStarts < kMaxStarts
                                                    : isServerAway && ChooseNextServer();
    if (isTriedAgain) {
        LOG(Error) << "join conf fail, err : " << result;
        return m_conf.front.JoinAnew();
    }
    LOG(Error) << " joindataconf fail, error :" << result << ",confHandle:" << m_conf.handle;
    UtEventNotify::AddUtEventJoinDataConf({.confId = Info().confId,
                                           .reason = static_cast<int32_t>(result),
                                           .reasonDesc = "joindataconf fail",
                                           .isTimed = true,
                                           .sbcAddress = Info().sbcAddress,
                                           .msAddress = Info().serverIP,
                                           .firewallMode = "SBC_MODE"});
    m_conf.front.GiveUpConf();
    // The server may be away for some time, whatever it reports. The conference requests new parameters then.
    ShareFollower::Get().HandleBigParamNotify(result, nullptr, 0);
}

void DataJoinService::HandleJoined() {
    LOG(Info) << "joindataconf success, confHandle:" << m_conf.handle
              << ", m_bEnableRecordCallback: " << m_conf.settings.isRecordCallbackEnabled;
    UtEventNotify::AddUtEventJoinDataConf({.confId = Info().confId, .isTimed = true});
    DataConfSdkWrapper::LoadComponent(m_conf.handle);
    // NewMultMediaConf has registered the same callback already; this repeats it now that the
    // components are loaded.
    DataConfSdkWrapper::RegComponentCallback(m_conf.handle, &OnDataConfEvent);
    if (Info().confServerType != QVOSDK::CONF_SERVER_MCU) {
        const bool isNmx = Info().confServerType == QVOSDK::CONF_SERVER_NMX;
        // Sent as 0 to servers that are neither MCU nor NMX. For NMX the login data decide.
        DataConfSdkWrapper::SetEnableReportShareContent(m_conf.handle,
                                                        isNmx ? GetLoginInfo().enableReportShareContent : 0);
        DataConfSdkWrapper::SetEnableFilterMsKeyFrameReq(m_conf.handle, Info().dataConfParam4 != 0);
    }
    FollowScreenShotBan();
    // EnableHookFrames may have been called before there was a handle. The value kept in the stay
    // is passed on here.
    DataConfSdkWrapper::AsSetCaptureTrace(m_conf.handle, m_conf.stay->areFramesHooked);
    if (m_conf.settings.isRecordCallbackEnabled) EnableRecordCallback(true);
    DataConfSdkWrapper::UpdateConfRunningMode(m_conf.handle, ConfRunningMode());
}

// ---- Leaving ----

void DataJoinService::Leave() {
    // The timers are stopped and the messages closed before the check of the handle, because a
    // join that is still looking for a server has no handle but may have a timer running or a ping
    // unanswered.
    m_hasBegun = false;
    m_initTimer.Stop();
    m_joinTimer.Stop();
    m_pingTimer.Stop();
    m_messages.Close();
    if (m_conf.handle == 0) return;
    LOG(Info) << " start";
    // Also without an answer to the join, because the servers may have accepted it.
    oko_conf_leave(m_conf.handle);
    DataConfSdkWrapper::ReleaseHandle(m_conf.handle);
}
