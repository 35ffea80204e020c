// AuxSharePolicy: changes in the list of participants.

#include "msgcenter/MsgCenter.h"
#include "msgcenter/NoticeRecords.h"
#include "people/ConfInfoRecord.h"
#include "people/CurrentConf.h"
#include "people/CurrentStay.h"
#include "people/ParticipantUserHelper.h"
#include "people/People.h"
#include "qvo/notifications.h"
#include "sharing/AuxCall.h"
#include "sharing/AuxSharePolicy.h"
#include "sharing/WhoShares.h"
#include "util/Config.h"
#include "util/LogValues.h"

using namespace sorvik::nmx;

// ---- The list of participants ----

/// The engine may report shares of participants before the servers list them. With this list, the application
/// can be told.
void AuxSharePolicy::HandleAttendeeListUpdate() {
    bool isComplete = false;
    ConfInfoRecord* conf = CurrentConf();
    // After a refused rejoin and another one, the userId has to be read again.
    if (conf && (!m_isListed || m_selfUserId == 0)) {
        const bool isFirst = std::exchange(m_selfUserId, conf->m_selfInfo.userId) == 0;
        LOG_VALUES(Info, m_selfUserId);
        isComplete = m_isListed = m_selfUserId != 0;
        if (isComplete && isFirst) m_own.OnParticipantsListed();
        if (isComplete && isFirst && (IsLayerAwaited(0) || !m_annotationAskers.empty())) {
            m_requestedLayers[0] = false;
            StartShareAnnotation(m_selfUserId);
        }
        RejoinState& reconnector = CurrentRejoin();
        LOG_VALUES(Info, reconnector.m_isRejoinConf, reconnector.m_rejoinType);
        // When the user rejoins a breakout conference, this list may come before the media room is joined.
        const bool isMediaRoomAwaited = reconnector.m_isRejoinConf && !m_isJoined;
        if (isComplete && !isMediaRoomAwaited && reconnector.m_rejoinType != REJOIN_MEDIA_ROOM)
            reconnector.ReStartShareAfterReconnect();
    }
    if (m_selfUserId != 0) {
        for (auto& [rtcUserId, annotator] : m_annoNotifyMap) {
            if (annotator.qvoUserId == 0) {
                annotator.qvoUserId = ParticipantUserHelper::GetInstance().GetUserIdByRtcUserId(rtcUserId);
            }
            annotator.isSelf = annotator.qvoUserId == m_selfUserId;
        }
        if (ResolveSharers(isComplete)) NotifyUiRecvDataShareInfo();
    }
    GetWbService().HandleAttendeeListUpdate();
    m_remoteControl.OnParticipantsListed();
}

/// Returns true if the application can be told of all shares now, and could not before.
bool AuxSharePolicy::ResolveSharers(bool isSelfNew) {
    uint32_t noUserIdItemNum = 0;
    uint32_t userIdChangedNum = 0;
    for (auto& [rtcUserId, share] : m_auxNotifyMap) {
        if (isSelfNew && share.userId == m_selfUserId) m_own.OnScreenListed();
        const uint32_t userId = ParticipantUserHelper::GetInstance().GetUserIdByRtcUserId(rtcUserId);
        if (share.userId != 0 && (userId == 0 || userId == share.userId)) continue;
        ++noUserIdItemNum;
        if (userId == 0) continue;
        ++userIdChangedNum;
        const uint32_t before = std::exchange(share.userId, userId);
        ParticipantUserHelper::GetInstance().SetUserIdByUserNo(share.userNo, share.userId);
        if (before != 0) {  // a second computer, which has a userId of its own since
            TellShareEnded(before);
            continue;
        }
        ReportShareStarted(share);
        if (share.userId == m_selfUserId) m_own.OnScreenListed();
    }
    UpdateSharers();
    LOG_VALUES(Info, noUserIdItemNum, userIdChangedNum);
    return noUserIdItemNum == userIdChangedNum && (noUserIdItemNum != 0 || isSelfNew);
}

void AuxSharePolicy::RefreshShareMemberState() {
    for (const auto& [pid, share] : m_auxNotifyMap) {
        // The user's share has been stopped, but the engine has not confirmed that yet.
        const bool isOwnShareEnding = share.userId == m_selfUserId && !m_own.IsWanted();
        if (share.userId != 0 && !isOwnShareEnding) DealShareState(share.userId, true, false);
    }
    if (m_own.IsWhiteBoardShown()) DealShareState(m_selfUserId, true, false);
    if (const uint32_t owner = GetWbService().ShareOwnerId()) {
        DealShareState(owner, true, false);
    }
}

/// Tells that this participant shares nothing any more, unless another screen or whiteboard of the same
/// participant is shared.
void AuxSharePolicy::TellShareEnded(uint32_t userId) {
    const bool hasBoard =
        userId == m_selfUserId ? m_own.IsWhiteBoardShown() : userId == GetWbService().ShareOwnerId();
    const auto isOfUser = [=](const auto& share) { return share.second.userId == userId; };
    if (!hasBoard && std::ranges::none_of(m_auxNotifyMap, isOfUser)) DealShareState(userId, false, true);
}

void AuxSharePolicy::HandleParticipantCountChanged(uint32_t count) {
    constexpr uint32_t kManyParticipants = 50;
    if (count == m_participantCount) return;
    const bool isH264 = Cfg(CFG_IS_H264_SHARING) == 1;
    LOG(Info) << "participantCount = " << count << ", isH264 = " << isH264;
    if (isH264 && m_participantCount < kManyParticipants && count >= kManyParticipants &&
        m_own.IsScreenShown()) {
        CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_MANY_PARTICIPANTS);
    }
    m_participantCount = count;
    OkoSetGlobalInt32Cfg(CFG_PARTICIPANT_COUNT, static_cast<int32_t>(count));
}

// ---- The list of participants beside a share ----

static tagQvoDataMemberInfo ShareMember(const tagQvoMemberInfo& member) {
    tagQvoDataMemberInfo info{};
    COPY_FIELDS(info, member, userId, name, number, isSelf);
    info.dataUserId = member.userId;
    info.clientDeviceType = ShareDeviceType(member.clientDeviceType);
    return info;
}

uint32_t AuxSharePolicy::GetMemberCount() {
    return static_cast<uint32_t>(GetMembersInConf().size());
}

void AuxSharePolicy::GetMembers(tagQvoDataMemberInfo* members, uint32_t* count) {
    const auto participants = GetMembersInConf();
    *count = std::min(*count, static_cast<uint32_t>(participants.size()));
    for (uint32_t i = 0; i < *count; ++i) {
        members[i] = ShareMember(*participants[i]);
        members[i].isRemoteController = m_remoteControl.IsController(members[i].userId);
    }
}

void AuxSharePolicy::UpdateMemberName(const std::string& name, const std::string& number, uint32_t isSharing,
                                      int32_t clientDeviceType, const std::string& /*oldName*/) {
    if (!IsInDataConf() || !isSharing) return;
    const uint32_t userId =
        ParticipantUserHelper::GetInstance().FindUserIdByNumberAndType(number, clientDeviceType);
    tagQvoMemberInfo member{};
    if (!GetMemberOrAudienceInfo(userId, &member)) {
        return LOG(Error) << "cannot find user. number: " << LogStream::FilterWord(number);
    }
    tagQvoDataMemberInfo info = ShareMember(member);
    CopyText(info.name, name);  // the lists still have the old name
    MsgCenter::NotifyUI<UIMSG_NOTIFY_DATACONF_NAME_CHANGE>(0, 0, &info);
}
