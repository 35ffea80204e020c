/*
 * Creates a conference and joins it once the servers have confirmed it. CreateConf keeps its own
 * copy of the parameters, because they are needed again when the answer comes, and sends the
 * request under a limit of 30 seconds. HandleCreateConfResult ends the wait and either reports and
 * joins the conference or reports the failure. Close may come before the answer; the creation then
 * goes into a list shared by all ConfCreater objects, where TakeGivenUp finds it when a late
 * answer arrives.
 */
#include "conffactory/ConfCreater.h"

#include <algorithm>
#include <utility>

#include "conffactory/ConfFactory.h"
#include "conffactory/GivenUpJoins.h"
#include "conffactory/OkoLink.h"
#include "conffactory/PingUtils.h"
#include "devicemgr/DeviceManager.h"
#include "msgcenter/MsgCenter.h"
#include "msgcenter/NoticeRecords.h"
#include "oko_confctrl/operations.h"
#include "oko_os_adapter/vesk.h"
#include "people/ConfRecords.h"
#include "people/P2PConfRecord.h"
#include "qvo/notifications.h"
#include "qvo/private.h"
#include "qvo/sdk/conf_info.h"
#include "rtcadaptor/RTCAdaptor.h"
#include "telemetry/UtEventNotify.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Config.h"
#include "util/Copy.h"
#include "util/Log.h"
#include "util/OwnedRecord.h"
#include "util/PublicUtil.h"

namespace {

constexpr uint32_t kUnsupported = 1;
constexpr uint32_t kAnswerTimeout = 30000;  // ms
// The two results of conference control after which DealCreateConfFailed tries a ping.
enum ConfCtrlError : uint32_t { kNoAnswer = 3, kNoConnection = 6 };

// An entry outlives the ConfCreater that made it, so it holds all that is needed to deal with a
// late answer. The handle may be 0; such an entry can be found by its order only.
struct GivenUpCreation {
    uint32_t requestHandle;
    ConfCreater::GivenUp fate;
    uint64_t dueUntil;  ///< after this time, no answer is expected
};
/// The oldest first.
std::vector<GivenUpCreation>& GivenUpCreations() {
    static auto& creations = *new std::vector<GivenUpCreation>;
    return creations;
}

const char* EngineName(int32_t confServerType) {
    return confServerType == QVOSDK::CONF_SERVER_RTC ? "RTC" : "NMX";
}

}  // namespace

// ---- The record ----

ConfCreater::CreateConfParam::CreateConfParam(const tagQvoCreateConfInfo& info) : m_info(info) {
    // A null list counts as empty whatever numOfAttendee says: a null pointer with a count of 3
    // ends up as 0 attendees.
    if (info.attendees) m_attendees.assign(info.attendees, info.attendees + info.numOfAttendee);
    PointToAttendees();
}

// Copying m_info alone would leave its pointer on the attendees of the other object, so it is set
// again to the own vector.
ConfCreater::CreateConfParam& ConfCreater::CreateConfParam::operator=(const CreateConfParam& other) {
    m_info = other.m_info;
    m_attendees = other.m_attendees;
    PointToAttendees();
    return *this;
}

// Has to run after each change of m_attendees, because the vector may move its elements. It keeps
// the pointer and the count in m_info in step with the vector.
void ConfCreater::CreateConfParam::PointToAttendees() {
    m_info->attendees = m_attendees.data();
    m_info->numOfAttendee = static_cast<uint32_t>(m_attendees.size());
}

// ---- The request ----

ConfCreater::ConfCreater(int32_t confServerType)
    : m_confServerType(confServerType),
      m_limit("ConfCreater::CreateConf", [] { GetConfFactory()->FailCreation(SDKERR_TIMEOUT); }) {}

// Gives up whatever this object has under way: a request without an answer, a created conference,
// or neither. The handles are set to 0 as they are taken, so a second call does not give them up
// again.
void ConfCreater::Close() {
    // Has to be read before Stop, which ends the running state.
    const bool isAnswerDue = m_limit.IsRunning();
    m_limit.Stop();
    const GivenUp fate = m_isToEnd ? GivenUp::ToEnd : GivenUp::ToLeave;
    // The conference is given up at once, because the answer may not come, and the servers would go on
    // calling the invited participants. If the conference does not exist yet, it is given up again with the
    // answer.
    if (m_requestHandle || isAnswerDue) {
        // An answer that is still due may come within another 30 seconds: closed at 12000, the
        // entry can be matched by order until just before 42000. If none is due, the time is now,
        // so the entry can be found by its handle only.
        const uint64_t now = VESK_GetSysRunTimeEx();
        GivenUpCreations().push_back({m_requestHandle, fate, isAnswerDue ? now + kAnswerTimeout : now});
    }
    // The servers may not have got the request to leave the join before this creation, so it is repeated.
    // That is safe, because there is no created conference from which it could remove the user.
    if (std::exchange(m_hasLeftUnanswered, false) && !m_confHandle)
        GivenUpJoins::GetInstance().NoteLeaveUnanswered(oko_confctrl_leave_conf({}));
    GiveUp(std::exchange(m_requestHandle, 0), fate);
    GiveUp(std::exchange(m_confHandle, 0), fate);
}

void ConfCreater::GiveUp(uint32_t confHandle, GivenUp fate) {
    if (confHandle == 0) return;
    GivenUpJoins& givenUp = GivenUpJoins::GetInstance();
    // If End does not take the conference, it is left instead, so the user does not stay in it.
    if (fate == GivenUp::ToEnd && givenUp.End(confHandle)) return;
    givenUp.NoteLeave(confHandle, oko_confctrl_leave_conf({confHandle, 0, 0, 0}));
}

void ConfCreater::GiveUpAll() {
    // The list is emptied before the loop starts, so the loop runs over its own copy and no entry
    // is given up twice.
    for (const GivenUpCreation& creation : std::exchange(GivenUpCreations(), {})) {
        GiveUp(creation.requestHandle, creation.fate);
    }
}

/// The answer may have another handle than the request. Then the answers are taken in the order of the
/// requests.
ConfCreater::GivenUp ConfCreater::TakeGivenUp(uint32_t confHandle, const ConfCreater* current) {
    // Returns No if the answer belongs to no creation that was given up. With handles 7 and 9 in
    // the list, both still due, an answer with 9 takes the second entry, and one with the unknown
    // handle 12 takes the first. If 12 is the request of the current creation, nothing is taken.
    // An entry is removed when it is taken, so it accounts for one answer.
    std::vector<GivenUpCreation>& all = GivenUpCreations();
    auto creation = std::ranges::find(all, confHandle, &GivenUpCreation::requestHandle);
    if (creation == all.end() && !(current && current->m_requestHandle == confHandle)) {
        const uint64_t now = VESK_GetSysRunTimeEx();
        creation = std::ranges::find_if(all, [=](const auto& entry) { return now < entry.dueUntil; });
    }
    if (creation == all.end()) return GivenUp::No;
    const GivenUp fate = creation->fate;
    all.erase(creation);
    return fate;
}

tagSDKERR ConfCreater::CreateConf(const tagQvoCreateConfInfo& info) {
    // The temporary is gone after this statement, so m_param must point to its own attendees, not
    // to those of the temporary.
    m_param = CreateConfParam(info);
    DeviceManager& devices = DeviceManager::GetInstance();
    // The parameters say what is closed, the devices what is open, so the values are inverted.
    // They have to be set before ExecCreateConf, which reads the devices for the request.
    devices.m_camDetail.status = info.isCloseCam == 0;
    devices.m_micDetail.status = info.isCloseMic == 0;
    devices.m_spkDetail.status = info.isCloseSpk == 0;
    switch (m_confServerType) {
        case QVOSDK::CONF_SERVER_NMX:
            if (info.callType == kCallOfTwo) {
                // Filled before the request goes out, because a failed creation reads this record
                // to log whether it was a call of two.
                P2PConfRecord::GetInstance().UpdateP2PConfRecord(info, info.isCloseCam == 0);
            }
            return ExecCreateConf();
        case QVOSDK::CONF_SERVER_RTC:
            // Without an engine nothing is sent, and the caller gets the error at once.
            return RTCAdaptor::GetRtcEngine() ? ExecCreateConf() : tagSDKERR{SDKERR_NO_RTC_ENGINE};
        default:
            LOG(Error) << " confServerType: "
                       << SdkPrivateCallConfManager::ConfServerTypeToStr(m_confServerType) << " is error";
            return kUnsupported;
    }
}

tagSDKERR ConfCreater::ExecCreateConf() {
    const tagQvoCreateConfInfo& info = *m_param;
    LOG(Info) << "createParam, numOfAttendee:" << info.numOfAttendee << ", callId:" << info.callId
              << ", callInRestriction:" << info.exConfigInfo.callInRestriction
              << ", concurrentParticipants: " << info.concurrentParticipants;
    const DeviceManager& devices = DeviceManager::GetInstance();
    const auto okoInfo = ToOko(info);
    // The device manager has the last word on camera and microphone: these values replace what
    // ToOko made of the parameters.
    okoInfo->cameraState = devices.m_camDetail.StateForServers();
    okoInfo->micState = devices.m_micDetail.IsOpen();
    CopyText(okoInfo->picturePath, devices.m_camDetail.defaultCapturePath);
    LOG(Info) << "okoConfInfo, call_in_restriction_type:" << okoInfo->exConfigInfo.callInRestriction
              << ", num_of_attendee:" << okoInfo->numOfAttendee << ", media_type:" << okoInfo->mediaType
              << ", multi_stream_flag:" << okoInfo->multiStreamFlag << ", record_type:" << okoInfo->recordType
              << ", confResType:" << okoInfo->confResType;

    GivenUpJoins& givenUp = GivenUpJoins::GetInstance();
    // Read before BeginJoin leaves the earlier joins, so it holds the state from before this
    // creation. Close uses it to decide whether to repeat the leave request.
    m_hasLeftUnanswered = givenUp.HasLeftUnanswered();
    // Earlier joins are left now: later, that could remove the user from the new conference.
    givenUp.BeginJoin(0);
    const int result = oko_confctrl_create_conf(*okoInfo, &m_requestHandle);
    m_isAnswerDue = result == 0;
    if (result == 0) {
        if (m_requestHandle) {  // conference control may use a handle again
            // An old entry with the same handle would claim the answer to this request in
            // TakeGivenUp, and the new conference would be given up.
            std::erase_if(GivenUpCreations(),
                          [this](const auto& entry) { return entry.requestHandle == m_requestHandle; });
            givenUp.NoteJoin(m_requestHandle);
        }
        // Runs even if conference control gave no handle, since an answer is due all the same.
        // Close also tells from this timer that it still has to expect one.
        m_limit.Start(kAnswerTimeout);
        UtEventNotify::StartUtEvent("ut_index_create_conf");
    } else {
        // The failed call may have written a handle. Close must not give up a conference that was
        // never requested.
        m_requestHandle = 0;
        UtEventNotify::AddUtEventCreateConf(result, info, "", "");
        LOG(Error) << "call create conf fail, ret: " << result;
    }
    // A request that is refused here is reported through the return value only; the notices to the
    // user interface and the application are for answers that come later.
    return static_cast<tagSDKERR>(result);
}

// ---- The result ----

bool ConfCreater::HandleCreateConfResult(uint32_t result, uint32_t confHandle,
                                         const tagCONFCTRL_S_CREATE_CONF_RESULT* createResult) {
    // Returns true if the conference exists, also for a repeated answer, which must not lead to a
    // second report or a second join.
    if (m_confHandle) return true;  // the answer has come already
    m_limit.Stop();
    m_isAnswerDue = false;
    m_requestHandle = 0;
    if (result == 0 && createResult) {
        const int32_t confServerType = createResult->confServerType;
        if (confServerType == QVOSDK::CONF_SERVER_NMX || confServerType == QVOSDK::CONF_SERVER_RTC) {
            // Set before the reports and the join, so that a Close that follows from them finds
            // the conference and gives it up.
            m_confHandle = confHandle;
            DealCreateConfSuccess(confServerType, *createResult);
            return true;
        }
        LOG(Error) << " confServerType :" << SdkPrivateCallConfManager::ConfServerTypeToStr(confServerType)
                   << " is error";
        result = SDKERR_CONF_KIND_UNSUPPORTED;
    }
    // A result of 0 without a record, for example, arrives here as a failure. It is turned into
    // SDKERR_FAILED, so that a failure is not reported with the code of success.
    DealCreateConfFailed(result ? result : uint32_t{SDKERR_FAILED}, createResult);
    return false;
}

void ConfCreater::DealCreateConfSuccess(int32_t confServerType,
                                        const tagCONFCTRL_S_CREATE_CONF_RESULT& createResult) {
    const bool isNmx = confServerType == QVOSDK::CONF_SERVER_NMX;
    const OwnedRecord<tagQvoCreateConfResult> conf = ToLocal(createResult);
    MsgCenter::NotifyUI(UIMSG_NOTIFY_CONF_SERVER_TYPE_NOTIFY, conf->confServerType);
    LOG(Info) << "createConfResultParam->conf_id = " << conf->confId
              << ", createConfResultParam->media_type = " << conf->mediaType
              << ", createConfResultParam->conf_role = " << conf->confRole
              << ", createConfResultParam->conf_server_type = " << conf->confServerType;

    // The message shares the ownership of the record, so the record stays alive until the receiver
    // is done with it, even if this method has returned.
    MsgCenter::NotifyUI<UIMSG_NOTIFY_CREATECONF_RESULT>(SDKERR_SUCCESS, 0,
                                                        std::shared_ptr<tagQvoCreateConfResult>(conf));
    UtEventNotify::State().confServerType = conf->confServerType;
    UtEventNotify::AddUtEventCreateConf(SDKERR_SUCCESS, *m_param, conf->confId, EngineName(confServerType));
    JoinOutcome::GetInstance().NoteConf();
    CallbackToQvosdkHelper::OnCreateConfResult(SDKERR_SUCCESS, "create conf success", &*conf);
    CallbackToQvosdkHelper::IsNeedSaveMeetingInfo(*conf, isNmx && m_param->callType == kCallOfTwo);

    // This comes last, because the join may fail. Then the application hears first of the creation and then
    // of the end.
    WipedRecord<tagQvoOneKeyEnterConfParamEx> joinParam;
    // The id of the meeting room goes first if there is one. With an empty vmrConfId, the
    // conference is joined by its confId.
    CopyText(joinParam->confId, conf->vmrConfId[0] ? conf->vmrConfId : conf->confId);
    CopyText(joinParam->confPwd, conf->chairmanPwd);
    // A device that the user has switched since then stays as it is.
    joinParam->advanceSet.isOpenCam = m_param->isCloseCam == 0;
    joinParam->advanceSet.isOpenMic = m_param->isCloseMic == 0;
    joinParam->advanceSet.isOpenSpk = m_param->isCloseSpk == 0;
    joinParam->isVideoConf = PublicUtil::IsVideoMediaType(static_cast<uint8_t>(conf->mediaType));
    joinParam->confServerType = confServerType;
    // For RTC the field keeps its initial value.
    if (isNmx) joinParam->skipJoinRequest = conf->skipJoinRequest;
    GetConfFactory()->JoinCreatedConf(*joinParam);
}

// For a creation that ends without an answer. The request handle is kept, so that Close can still
// give the creation up and a late answer can be recognised.
void ConfCreater::Fail(uint32_t result) {
    m_isAnswerDue = false;
    DealCreateConfFailed(result, nullptr);
}

void ConfCreater::DealCreateConfFailed(uint32_t result,
                                       const tagCONFCTRL_S_CREATE_CONF_RESULT* createResult) {
    const int code = static_cast<int>(result);
    MsgCenter::NotifyUI(UIMSG_NOTIFY_CREATECONF_RESULT, code);
    CallbackToQvosdkHelper::OnCreateConfResult(code, "", nullptr);

    const bool isNetworkSuspect = result == kNoAnswer || result == kNoConnection;
    // The ping is started only for the two suspect results. If it starts, the telemetry event is
    // left to it, so the failure is not counted twice; any other result, such as 5, is recorded
    // here at once.
    const bool isReportedByPing =
        isNetworkSuspect && PingUtils::GetInstance().StartPingForFailedCreation(*m_param);
    if (!isReportedByPing) {
        LOG(Error) << "HandleCreateConfResultImpl " << (isNetworkSuspect ? "timeOut," : "")
                   << "confServerType:" << m_confServerType << ",result:" << result;
        UtEventNotify::AddUtEventCreateConf(code, *m_param, createResult ? createResult->confId : "",
                                            EngineName(m_confServerType));
    }

    // Goes by the kind of server that was asked for, not by the one in the answer. The state of
    // the link is looked at for NMX only.
    if (m_confServerType != QVOSDK::CONF_SERVER_NMX) return;
    const uint32_t linkStatus = oko_confctrl_get_link_status(kConfCtrlLink);
    const bool isP2P = P2PConfRecord::GetInstance().IsValid();
    LOG(Info) << "is p2p:" << isP2P << "state: " << linkStatus;
    // The default of -1 keeps this event out if no deploy mode is configured.
    if (Cfg(CFG_DEPLOY_MODE, -1) == 1) UtEventNotify::AddUtEventCallFailedState(result, linkStatus, isP2P);
}
