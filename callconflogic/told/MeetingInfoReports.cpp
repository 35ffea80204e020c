// Reports of the meeting's information, which the application gets as a whole. There are three sources for
// parts of it: the conference's record, the answer to a join, and the answer to a creation. Each replaces its
// parts of what the application knows.

#include "people/SignatureInfo.h"
#include "telemetry/UtEventNotify.h"
#include "told/ChangeReport.h"
#include "told/ConflogicDataConvert.h"
#include "told/Told.h"
#include "util/DataConvert.h"
#include "util/OwnedRecord.h"
#include "util/Settings.h"

using namespace QVOSDK;

namespace qvoconflogic {
namespace {

using Info = tagMeetingInfo;

/// The log names texts and secrets that have changed, but never contains them.
constexpr ChangeRow<Info> kRows[] = {
    Change<&Info::confId>(),
    Change<&Info::vmrConfId>(),
    Change<&Info::confSubject>(),
    Change<&Info::confText24>(),
    Change<&Info::scheduserName>(),
    Change<&Info::confText64>(),
    Change<&Info::confUuid>(),
    Change<&Info::confText256>(),
    Change<&Info::recordServerType>(),
    Change<&Info::confText2048>(),
    Change<&Info::confText188>(),
    Change<&Info::chairmanPwd>(),
    Change<&Info::generalPwd>(),
    Change<&Info::audiencePwd>(),
    Change<&Info::audienceJoinUri>(),
    Change<&Info::confText16>(),
    Change<&Info::startTime>(", oldStartTime:"),
    Change<&Info::endTime>(", OnMeetingInfoChanged, oldEndTime:"),
    Change<&Info::utcEndTime>(),
    Change<&Info::serverTime>(),
    Change<&Info::guestJoinUri>(),
    Change<&Info::chairJoinUri>(),
    Change<&Info::recordMode>(", OnMeetingInfoChanged, oldRecordMode:"),
    Change<&Info::mediaType>(", confDetailInfo.confStatus.mediaType:"),
    Change<&Info::confServerType>(", oldConfServerType:"),
    Change<&Info::isWebinar>(),
    Change<&Info::immediatelyConfStartMode>(),
    Change<&Info::shareState>(),
    Change<&Info::enableCollaborate>(),
    Change<&Info::confText32b>(),
    Change<&Info::selfConfRole>(", oldSelfConfRole:"),
    Change<&Info::isSupportE2E>(),
    Change<&Info::isChipEncrypt>(),
    Change<&Info::isSupport90P>(),
    Change<&Info::isSupportCloudVirtualBackground>(),
    Change<&Info::supportBreakoutConf>(),
    Change<&Info::isBreakoutSubConf>(),
    Change<&Info::breakoutConfLimit>(),
    Change<&Info::isHighResolution>(),
    Change<&Info::isP2PConf>(),
    Change<&Info::isUseConfctrlTempToken>(),
    Change<&Info::isCtd>(),
    Change<&Info::imType>(),
    Change<&Info::maxBitrateValue>(),
    Change<&Info::supportSummary>(),
    Change<&Info::defaultSummaryState>(),
    Change<&Info::autoMuteMode>(),
    Change<&Info::hardTerminalAutoMuteMode>(),
    Change<&Info::inviteMobileAutoMuteMode>(),
    Change<&Info::enableInviteMobileAutoMuteControl>(),
    Change<&Info::supportMultiShare>(),
    Change<&Info::multiShareType, &IQvoConfStateNotifyCallback::OnMultiShareTypeChanged>(),
    Change<&Info::supportGuestInviteAttendee>(),
    Change<&Info::defaultViewSharePolicy>(),
    Change<&Info::confText32>(),
    Change<&Info::confStateType>(),
    Change<&Info::supportWebinarGallery>(),
    Change<&Info::audienceSupportMaxSpeaker>(),
    Change<&Info::audienceSupportSubtitles>(),
    Change<&Info::scheduleDuration>(),
    Change<&Info::forbiddenOpenCamera>(),
    Change<&Info::corpEnableWatermark>(),
    Change<&Info::corpEnableForbidScreenShots>(),
    Change<&Info::intelligentVoiceAssistantState>(),
    Change<&Info::supportIntelligentVoiceAssistant>(),
    Change<&Info::corpEnableDataGuardAudio>(),
    Change<&Info::corpEnableDataGuardVideo>(),
    Change<&Info::isSupportCloudAINR>(),
    Change<&Info::isSupportCloudPNR>(),
};

constexpr uint32_t kModeOn = 1;
constexpr uint32_t kModeOff = 2;
constexpr uint32_t kChatForEverybody = 1;

int64_t TimeOf(std::string_view text) {
    return ConflogicDataConvert::StringToInt64OrZero(text);
}

void FillInfo(const ConfInfoRecord& record, Info& info) {
    const ConfStatus& status = record.confStatus;
    const bool isChairman = record.m_selfInfo.role == CONF_ROLE_CHAIRMAN;

    COPY_FIELDS(info, status, confId, vmrConfId, confSubject, scheduserName, confUuid, confText16, confText24,
                confText32, confText32b, confText188, confText256, confText2048, recordServerType);
    CopyText(info.confText64, record.joinText);
    COPY_FIELDS(info, status, generalPwd, audiencePwd, guestJoinUri, audienceJoinUri);
    CopyText(info.chairmanPwd, isChairman ? status.chairmanPwd : "");
    CopyText(info.chairJoinUri, isChairman ? status.chairJoinUri : "");

    info.startTime = TimeOf(status.startTime);
    info.endTime = info.utcEndTime = TimeOf(status.endTime);
    info.serverTime = ConflogicDataConvert::StringToInt64OrZero(status.serverTime, true);
    COPY_FIELDS(info, status, scheduleDuration, confStateType, immediatelyConfStartMode, isHighResolution,
                isP2PConf, isCtd);
    info.mediaType = IsVideoMediaType(status.mediaType);
    info.confServerType = record.m_confServerType;
    info.isWebinar = record.m_isWebinar;
    info.selfConfRole = EffectiveRole(record.m_selfInfo);

    info.recordMode = ConvertClientRecordMode(record.recordType);
    COPY_FIELDS(info, status, shareState, supportMultiShare, multiShareType, supportSummary,
                defaultSummaryState, supportBreakoutConf, isBreakoutSubConf, breakoutConfLimit);
    info.enableCollaborate = GetTold().isCollaborating;
    info.defaultViewSharePolicy = record.m_defaultViewSharePolicy;

    info.isSupport90P = record.m_isSupport90P;
    info.isSupportCloudVirtualBackground =
        record.m_cloudVrbkType == sorvik::nmx::SRTC_CLOUD_VIRTUAL_BACKGROUND_ON;
    info.isSupportCloudAINR = record.m_isSupportCloudAINR;
    info.isSupportCloudPNR = record.m_isSupportCloudPNR;
    info.isUseConfctrlTempToken = record.m_isUseConfctrlTempToken;
    info.maxBitrateValue = record.m_maxBitrate;

    info.autoMuteMode = status.isAutoMute ? kModeOn : kModeOff;
    info.hardTerminalAutoMuteMode = status.isHardTerminalAutoMute ? kModeOn : kModeOff;
    info.inviteMobileAutoMuteMode = status.isInviteMobileAutoMute ? kModeOn : kModeOff;
    COPY_FIELDS(info, status, enableInviteMobileAutoMuteControl, supportGuestInviteAttendee,
                supportWebinarGallery, audienceSupportMaxSpeaker, audienceSupportSubtitles,
                forbiddenOpenCamera, corpEnableWatermark, corpEnableForbidScreenShots,
                corpEnableDataGuardAudio, corpEnableDataGuardVideo, intelligentVoiceAssistantState,
                supportIntelligentVoiceAssistant);

    if (info.imType != status.imType) {
        UtEventNotify::AddUtEventImTypeChange(info.imType, kChatForEverybody, "meetingInfo");
        info.imType = kChatForEverybody;
    }
}

void FillInfo(const tagQvoSignatureInfo& join, Info& info) {
    COPY_FIELDS(info, join, confId, vmrConfId, confSubject, scheduserName, audienceJoinUri, isWebinar,
                confServerType, immediatelyConfStartMode, defaultViewSharePolicy, forbiddenOpenCamera);
    // The RTC engine encrypts nothing from end to end, whatever the conference would allow.
    info.isSupportE2E = join.confServerType == CONF_SERVER_RTC ? 0 : join.isSupportE2E;
    CopyText(info.audiencePwd, join.audiencePwd.view());
    info.startTime = TimeOf(join.startTime);
    info.endTime = TimeOf(join.endTime);
    info.mediaType = IsVideoMediaType(join.mediaType);
    info.selfConfRole = join.role;
    info.isChipEncrypt = info.isSupportE2E != 0 && GetSettings().isChipEncryptOn;
}

void FillInfo(const tagQvoCreateConfResult& conf, Info& info) {
    COPY_FIELDS(info, conf, confId, vmrConfId, scheduserName, generalPwd, confServerType);
    CopyText(info.confSubject, conf.subject);
    info.mediaType = IsVideoMediaType(conf.mediaType);
    info.selfConfRole = ConvertConfRoleToQvoSDK(conf.confRole);
}

/// Keeps the values of this source. Returns whether something has changed.
template <class Source>
bool Keep(const Source& source, const char* title) {
    Info& told = GetTold().meetingInfo;
    WipedRecord<Info> now(told);
    FillInfo(source, *now);
    ChangeReport report(title);
    report.Run(told, *now, kRows);
    return report.IsChanged();
}

/// After a break, the conference's record is incomplete until the first attendee list has come. Then what is
/// known already is kept.
bool IsKnownInfoMoreComplete(const ConfStatus& now) {
    const Info& told = GetTold().meetingInfo;
    return *told.confUuid && !*now.confUuid && std::string_view(told.confId) == now.confId;
}

}  // namespace

bool CallbackToQvosdkHelper::IsNeedSaveMeetingInfo(const ConfInfoRecord& record) {
    if (!record.m_hasRecvPartInfo && IsKnownInfoMoreComplete(record.confStatus)) return false;
    const uint32_t& role = GetTold().meetingInfo.selfConfRole;
    const uint32_t before = role;
    const bool isChanged = Keep(record, "OnMeetingInfoChanged,");
    if (role != before) KeepSelfRole(static_cast<tagConfRole>(role));
    return isChanged;
}
bool CallbackToQvosdkHelper::IsNeedSaveMeetingInfo(const tagQvoSignatureInfo& joinResult) {
    const bool isChanged = Keep(joinResult, "IsNeedSaveMeetingInfo for joinRtcResult");
    return KeepSelfRole(static_cast<tagConfRole>(joinResult.role)) || isChanged;
}
/// `isCallOfTwo` is kept at once. If the callee is busy, the call ends before an answer to the join could
/// tell that it was one.
bool CallbackToQvosdkHelper::IsNeedSaveMeetingInfo(const tagQvoCreateConfResult& createResult,
                                                   bool isCallOfTwo) {
    GetTold().meetingInfo.isP2PConf = isCallOfTwo;
    return Keep(createResult, "IsNeedSaveMeetingInfo for createConfResult");
}

void CallbackToQvosdkHelper::ReportMeetingInfo(const ConfInfoRecord& record, bool force) {
    if ((!IsNeedSaveMeetingInfo(record) && !force) || !HasConfCallbacks()) return;
    LOG(Info) << "OnMeetingInfoChanged for qvoConfInfo";
    TellMeetingInfo();
}

void CallbackToQvosdkHelper::ReportMeetingInfo(const tagQvoSignatureInfo& joinResult) {
    if (!IsNeedSaveMeetingInfo(joinResult) || !HasConfCallbacks()) return;
    LOG(Info) << "OnMeetingInfoChanged for joinRtcResult";
    TellMeetingInfo();
}

void CallbackToQvosdkHelper::SetEnableCollaborate(bool isEnabled) {
    GetTold().isCollaborating = isEnabled;
}

void TellMeetingInfo(const ConfInfoRecord& record) {
    Keep(record, "OnMeetingInfoChanged,");
    TellMeetingInfo();
}

void TellMeetingInfo() {
    const OwnedRecord<Info> info;
    *info = CallbackToQvosdkHelper::GetMeetingInfo();
    Tell(&IQvoConfStateNotifyCallback::OnMeetingInfoChanged, info.Share());
}

MeetingIdentity CurrentOrLastMeeting() {
    const Info& current = GetTold().meetingInfo;
    if (!*current.confId) return GetTold().lastMeeting;
    MeetingIdentity meeting;
    COPY_FIELDS(meeting, current, confId, confServerType, isP2PConf);
    return meeting;
}

bool CallbackToQvosdkHelper::IsP2PConf() {
    return CurrentOrLastMeeting().isP2PConf != 0;
}

}  // namespace qvoconflogic
