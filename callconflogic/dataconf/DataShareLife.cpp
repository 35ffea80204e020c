// DataShareService: the session, the states and the end of a share. A participant's share also has a view
// (HandleShareState) and a first picture (NotifyUIShareInfo). OwnShare has the user's own share.

#include "dataconf/DataLogicManager.h"
#include "dataconf/ShareFollower.h"
#include "msgcenter/EngineFollower.h"
#include "msgcenter/NoticeRecords.h"
#include "oko_conf_sdk/messages.h"
#include "people/ConfInfoRecord.h"
#include "people/CurrentConf.h"
#include "people/ParticipantUserHelper.h"
#include "qvo/notifications.h"
#include "telemetry/UtEventNotify.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Copy.h"
#include "util/LogValues.h"

// Without a current conference the answer is no, so messages are then handled as usual.
static bool IsInWaitingRoom() {
    ConfInfoRecord* conf = CurrentConf();
    return conf && conf->m_isEnterWaitingRoom;
}

void DataShareService::HandleSharingSession(const OkoMsgData& msg) {
    const auto* sharerUserId = Payload<uint32_t>(msg);
    if (!sharerUserId) return LOG(Error) << "pObjParam is null";
    if (*sharerUserId == 0) return LOG(Error) << "userId is 0";
    LOG_VALUES(Info, *sharerUserId, m_conf.selfUserId);
    // The handlers for received shares, remote control and the notices look up the sharer by this
    // number. A message without a valid number leaves the previous one in place.
    m_sharerId = *sharerUserId;
    if (m_sharerId == m_conf.selfUserId) m_conf.own.HandleSession();
}

// Takes the type of share from param1 and the state from param2, and passes each state on to the
// user's own share or to the received one. While the user is in the waiting room, nothing is
// handled, not even an end.
void DataShareService::HandleSharingState(const OkoMsgData& msg) {
    enum State : uint32_t { kEnded = 0, kReceived = 1, kSent = 2, kChannelCreated = 5 };
    LOG(Info) << "cbkData->param3 = " << msg.param3 << ", cbkData->param1 = " << msg.param1
              << ", cbkData->param2 = " << msg.param2;
    if (IsInWaitingRoom()) return LOG(Info) << " isEnterWaitingRoom, return.";

    // Stays 0 without a payload, and HandleAnnotation takes that as no annotation. The two flags
    // then keep their earlier values.
    uint32_t value = 0;
    if (const auto* state = Payload<tagCOMPT_SHARING_STATE>(msg)) {
        value = state->value;
        // The application gets the library's two flags in the reverse order.
        m_sharingStateFlag2 = state->flag1 != 0;
        m_sharingStateFlag1 = state->flag2 != 0;
    }
    switch (msg.param2) {
        case kReceived:
            return HandleReceived(msg.param1, value);
        case kSent:
            // HandleRunning is called for each of these messages. The value is looked at for
            // annotation only when it returns false.
            if (!m_conf.own.HandleRunning() && IsSelfSharing()) HandleAnnotation(value);
            return;
        case kChannelCreated:
            return m_conf.own.HandleChannelCreated();
        case kEnded:
            return DealStopSharingState();
        default:
            return;
    }
}

void DataShareService::HandleReceived(uint32_t shareType, uint32_t value) {
    // Both conditions are needed. If the user was sharing but the session now names another
    // sharer, the message is about that member's share, which replaces the user's own.
    const bool isOwn = IsSelfSharing() && m_sharerId == m_conf.selfUserId;
    if (isOwn) return HandleAnnotation(value);
    // Kept before the early return below, so that a change of type during a received share is
    // noticed too.
    m_recvShareType = shareType;
    if (shareType == DATA_SHARE_SCREEN) {
        LOG(Info) << " receive screen share or camera";
        UtEventNotify::StartUtEvent("ut_index_key_frame");
    }
    // The share is already known, so the message can only bring a change of annotation.
    if (IsRecvScreenSharing()) return HandleAnnotation(value);
    // Must come before m_isSharing is set: if the user's own share was on, SetIsOwn(false) sets
    // m_isSharing to false.
    SetIsOwn(false);
    m_isSharing = true;
    m_conf.UpdateIsRecordData();
}

void DataShareService::HandleAnnotation(uint32_t value) {
    constexpr uint32_t kAnnotation = 512;
    // Repeated values without annotation are dropped, but a repeated kAnnotation is told again.
    // The values 0, 512, 512, 0, 0 give the application nothing, start, start, stop, nothing.
    if (!m_hasAnnotation && value != kAnnotation) return;
    m_hasAnnotation = value == kAnnotation;
    LOG(Info) << (m_hasAnnotation ? "receive annotation" : "annotation stop");
    CallbackToQvosdkHelper::OnSharingStateNotify(m_hasAnnotation);
}

/// On the user's own share, the annotation ends here at once, because the user may begin a new one before the
/// library reports the end.
int DataShareService::StopAnnotation() {
    const int result = DataConfSdkWrapper::endAnnotation(m_conf.handle);
    // For a received share the annotation goes on until a state message brings another value.
    // After a failed call it goes on in both cases.
    if (result == 0 && IsSelfSharing()) EndAnnotation();
    return result;
}

/// Annotation ends with the share. Otherwise the application would believe that the next share is annotated.
void DataShareService::EndAnnotation() {
    // Any value other than kAnnotation ends it, and nothing is told if there was no annotation.
    HandleAnnotation(0);
}

void DataShareService::DealStopSharingState() {
    // An end can be reported when no share is on, for example a second time. Then nothing is
    // undone or told again.
    if (!m_isSharing) return LOG(Info) << "invalid state, not in screen sharing";
    LOG(Info) << "screen sharing stoped";
    LOG_VALUES(Info, m_sharerId, m_conf.selfUserId);
    // The user's own share does its own cleaning up, so none of the steps below are for it.
    if (m_isOwn) return m_conf.own.HandleEnded();
    QuitRemoteControl();
    m_isSharing = false;
    EndAnnotation();
    // Sent only if NotifyUIShareInfo has announced a first picture. The same notice without a
    // record takes that announcement back, and the exchange makes sure that this happens once.
    if (std::exchange(m_hasRecvKeyFrame, false)) MsgCenter::NotifyUI(UIMSG_NOTIFY_DATACONF_SHOW_RECV);
    ShareFollower::Get().HandleDataConfModeSwith(false);
    m_conf.UpdateIsRecordData();
}

void DataShareService::SetIsOwn(bool isOwn) {
    // If the share is not the user's own anyway, there is nothing to end. Without this line, a
    // share that is being received would lose m_isSharing.
    if (!isOwn && !m_isOwn) return;
    // Comes first, while the state still describes the share whose control is ending.
    if (!isOwn) QuitRemoteControl();
    // Permissions are for one share only, so neither the next share nor a newly begun one starts
    // with old ones.
    m_allowedToControl.clear();
    m_isOwn = isOwn;
    m_isSharing = isOwn;
    if (!isOwn) EndAnnotation();
}

// ---- Receiving ----

bool DataShareService::IsReceivedFrom(uint32_t userId) const {
    if (!IsRecvScreenSharing()) return false;
    // A userId of 0 asks about any sharer. m_sharerId is a number of the data conference, so the
    // caller may pass either kind. If member 5 shares and has the userId 12, both 5 and 12 match.
    if (userId == 0 || userId == m_sharerId) return true;
    const DataMemberInfo* sharer = m_conf.members.FindMember(m_sharerId);
    if (!sharer) return false;
    // If it is not known which participant shares, any participant may be the one. There is only one share.
    const uint32_t sharerUserId = sharer->GetUserId();
    return sharerUserId == 0 || sharerUserId == userId;
}

void DataShareService::HandleShareState(const OkoMsgData& msg) {
    enum View : uint32_t { kEnded = 0, kStarted = 1 };
    LOG(Info) << "HandleShareState param1: " << msg.param1;
    // Only 0 and 1 are known. A higher value must not be taken for an end, which is how the code
    // below would read it.
    if (msg.param1 > kStarted) return LOG(Error) << "illegal state";
    const bool isStarted = msg.param1 == kStarted;
    if (isStarted) DeployDataDotFeq();
    // At the end param2 is not used. The type then comes from the last state message, which
    // HandleReceived has kept.
    ReportReceived(isStarted, isStarted ? msg.param2 != 0 : m_recvShareType == DATA_SHARE_WINDOW);
}

void DataShareService::ReportReceived(bool isOn, bool isWindow) {
    // Reports changes only: on, on, off, off gives two events. That is why Leave can report an end
    // without checking whether a start was reported.
    if (std::exchange(m_isReceptionReported, isOn) == isOn) return;
    UtEventNotify::AddUtEventDataShare(
        {.eventName = isOn ? "ut_event_sdk_start_recv_data_share" : "ut_event_sdk_stop_recv_data_share",
         .confId = m_conf.stay->way.info.confId,
         .isSuccess = true,
         .shareType = isWindow ? 3 : 1,
         .captureType = static_cast<int32_t>(m_captureType)});
}

// Runs on the first picture of a received share: it announces the share to the application with
// its record, and stops the timer that was running for it.
void DataShareService::NotifyUIShareInfo(const OkoMsgData&) {
    if (EngineFollower::Get().IsAuxShareMode()) return;
    LOG(Info) << "start";
    const DataMemberInfo* sharer = m_conf.members.FindMember(m_sharerId);
    // A sharer who is not listed, or not yet matched to a participant, gives 0. The usage event
    // then gets an empty ParticipantId.
    const uint32_t userId = sharer ? sharer->GetUserId() : 0;
    const ParticipantId pid =
        userId ? ParticipantUserHelper::GetInstance().GetPidByUserId(userId) : ParticipantId();
    UtEventNotify::FinishUtEventRecvKeyFrame(m_conf.stay->way.info.confId, m_sharerId, pid);

    // DealStopSharingState and Leave read this to know whether the announcement has to be taken
    // back.
    m_hasRecvKeyFrame = true;
    ShareFollower::Get().HandleDataConfModeSwith(true);
    m_conf.stay->timeOuts.StopShareTimer();
    m_conf.UpdateIsRecordData();
    const tagQvoScreenShareInfo info = BuildQvoScreenShareInfoData();
    MsgCenter::NotifyUI<UIMSG_NOTIFY_DATACONF_SHOW_RECV>(0, 0, &info);
}

// ---- Reports to the application ----

tagQvoScreenShareInfo DataShareService::ShareInfo(uint32_t sharerId) const {
    // All fields start as zero. If the sharer is not a member, shareUserId stays 0, and
    // BuildQvoScreenShareInfoData recognises the missing sharer by that.
    tagQvoScreenShareInfo info{};
    info.confHandle = m_conf.handle;
    info.selfUserId = m_conf.selfUserId;
    info.sharingStateFlag1 = m_sharingStateFlag1;
    info.sharingStateFlag2 = m_sharingStateFlag2;
    info.isSupportShareStrategy = m_isSupportShareStrategy;
    if (const DataMemberInfo* sharer = m_conf.members.FindMember(sharerId)) {
        const tagQvoDataMemberInfo member = sharer->ToRecord();
        COPY_FIELDS(info, member, name, clientDeviceType, number, isRemoteControlUnsupported);
        info.shareUserId = member.dataUserId;
    }
    return info;
}

// Adds what is known only of a received share: type, size and annotation, as the latest messages
// left them. It is not a plain getter, since an unknown sharer makes it ask for a later
// announcement.
tagQvoScreenShareInfo DataShareService::BuildQvoScreenShareInfoData() {
    tagQvoScreenShareInfo info = ShareInfo(m_sharerId);
    info.isAppShare = m_recvShareType == DATA_SHARE_WINDOW;
    info.width = m_originalSize.width;
    info.height = m_originalSize.height;
    info.hasAnnotation = m_hasAnnotation;
    info.shareType = m_recvShareType;
    LOG(Info) << "shareUserId: " << info.shareUserId;
    if (info.shareUserId == 0) {
        LOG(Error) << "shareUserId not find";
        CallbackToQvosdkHelper::AnnounceSharer();  // the next list of participants will tell who shares
    }
    return info;
}

uint32_t DataShareService::GetSharingType() const {
    // Without a received share, the type comes from the user's own request, whether or not that
    // share is running. The result alone does not show that anything is shared.
    return IsRecvScreenSharing() ? m_recvShareType : uint32_t{m_conf.own.Request().Type()};
}
