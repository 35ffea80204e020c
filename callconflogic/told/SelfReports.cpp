// Reports about the user.

#include "people/CurrentConf.h"
#include "people/CurrentStay.h"
#include "telemetry/UtEventNotify.h"
#include "told/ChangeReport.h"
#include "told/ConfEventNotifier.h"
#include "told/Follower.h"
#include "told/Told.h"
#include "util/Config.h"
#include "util/DataConvert.h"
#include "util/OwnedRecord.h"

using namespace QVOSDK;

namespace qvoconflogic {
namespace {

bool IsHost(uint32_t role) {
    return role == CONF_ROLE_CHAIRMAN || role == CONF_ROLE_COHOST;
}

std::string ReadOwnName(ConfigId id) {
    char text[256] = {};
    // The buffer starts as zeros, so the name is empty if nothing is written. strnlen keeps the
    // read inside the buffer even if the text fills it without a final null character.
    OkoGetGlobalCfg(id, text, sizeof text);
    return {text, strnlen(text, sizeof text)};
}

// ---- Steps that compare more than one value ----

void CompareConstants(ChangeReport& report, std::string_view note, SelfInfo&, const SelfInfo& now) {
    // Compares with selfConstant, the record that the application receives, and leaves the row's
    // SelfInfo unused.
    tagSelfConstantInfo& told = GetTold().selfConstant;
    // These must be the fields that COPY_FIELDS copies below. A field that is compared but not
    // copied would differ again with each record and be reported each time.
    const auto key = [](const auto& info) {
        return std::tuple(info.userId, copying::TextOf(info.number), copying::TextOf(info.orgId),
                          copying::TextOf(info.userUuid), copying::TextOf(info.thirdAccount));
    };
    if (key(told) == key(now)) return;
    report.Note(note);
    // Must be read before the copy, which overwrites the user id.
    const bool isFirst = told.userId == 0;
    COPY_FIELDS(told, now, userId, number, orgId, userUuid, thirdAccount);
    Tell(&IQvoConfStateNotifyCallback::OnSelfConstantInfoChanged, &told);
    if (!isFirst) return;
    // With the first known id, the state of the microphone in the user's own window is reported as
    // well.
    const SvcVideoViewInfo& view = GetTold().localView;
    TellOwnView(&IQvoVideoInfoNotifyCallback::OnVideoAudioStateChanged, view.isMute, view.audioState);
}

/// Changed aliases are reported only together with a new name. An empty name means that it is not known yet.
void CompareName(ChangeReport& report, std::string_view note, SelfInfo& told, const SelfInfo& now) {
    // The empty name is tested before Keep, so it does not replace the known one. Later the real
    // name is then compared with what the application was last told.
    if (!*now.name || !report.Keep(note, told.name, now.name)) return;
    tagNameInfo info{};
    COPY_FIELDS(info, now, name, aliasCN, aliasEN);
    Tell(&IQvoConfStateNotifyCallback::OnSelfNameChanged, &info);
    TakeNameFromServers(now.name);
    // OwnNames reads these settings back.
    SetCfgText(CFG_SELF_ALIAS_CN, now.aliasCN);
    SetCfgText(CFG_SELF_ALIAS_EN, now.aliasEN);
}

/// Tells the Follower about the role. `followedRole` is reset with each connection, so the Follower hears of
/// the role again there.
void FollowRole(tagConfRole role) {
    // The new role is stored before the Follower is called, so a nested call with the same role
    // does nothing.
    const tagConfRole before = std::exchange(GetTold().followedRole, role);
    if (role != before) Follower::Get().OnSelfRoleChanged(before, role);
}

/// Keeps the permission and returns whether to report it. Conferences on the RTC engine have no recordings,
/// so there only the end of an earlier permission is reported.
bool IsPermissionToTell(uint32_t& heard, uint32_t now) {
    // On the RTC engine a change from 1 to 0 is stored and reported, while one from 0 to 1 is
    // neither, so heard stays 0 and no end is reported for a permission that was not told.
    if (GetTold().IsRtc() && (now != 0 || heard == 0)) return false;
    heard = now;
    return true;
}

/// Compares the role, and the permission for local recordings. The report of this permission also tells
/// whether the user has become a host or has stopped being one.
void CompareRole(ChangeReport& report, const ConfInfoRecord& record) {
    SelfInfo& told = GetTold().Self();
    const SelfInfo& now = record.m_selfInfo;
    // Read before KeepSelfRole changes it. The comparison of hosts at the end still needs the old
    // role.
    const tagConfRole before = GetTold().selfConfRole;
    const tagConfRole role = EffectiveRole(now);
    if (role != before) {
        // The role is stored before TellMeetingInfo and KeepSelfRole call out, so whatever they
        // reach finds the new one in Self().
        COPY_FIELDS(told, now, role, isCohost);
        if (before == CONF_ROLE_CHAIRMAN || role == CONF_ROLE_CHAIRMAN) {
            TellMeetingInfo(record);  // with or without the hosts' password and address
        }
        KeepSelfRole(role);
    }
    // Stands outside the branch on purpose: followedRole can differ from the role even when the
    // application already knows it.
    FollowRole(role);
    // Keep stores the permission even if the next check then holds back the report. The second
    // argument of the report compares groups: from attendee to co-host it is true, from chairman
    // to co-host false.
    if (now.userId != 0 && report.Keep(", OnSelfHasLocalRecordPermissionChanged, oldPermission:",
                                       told.hasLocalRecordPermission, now.hasLocalRecordPermission)) {
        if (!IsPermissionToTell(GetTold().toldRecordPermission, now.hasLocalRecordPermission)) return;
        Tell(&IQvoConfStateNotifyCallback::OnSelfHasLocalRecordPermissionChanged,
             now.hasLocalRecordPermission, IsHost(before) != IsHost(role));
    }
}

void CompareForbidden(ChangeReport& report, std::string_view note, SelfInfo& told, const SelfInfo& now) {
    if (now.userId == 0 || !report.Keep(note, told.forbidden, now.forbidden)) return;
    // The reason is changed only together with the permission. A server that gives none, that is
    // 0, leads to the default.
    told.permissionChangeReason =
        now.permissionChangeReason ? now.permissionChangeReason : PERMISSION_CHANGE_DEFAULT;
    if (!IsPermissionToTell(GetTold().toldForbidden, now.forbidden)) return;
    // The list has one entry, for local recordings, and the lowest bit of forbidden decides: 1
    // gives not allowed, 0 or 2 gives allowed. The array comes from the same OwnedRecord that is
    // shared, so both live equally long.
    const OwnedRecord<tagForbiddenList> list;
    list->count = 1;
    list->items = list.NewArray<tagForbidden>(1);
    *list->items = {PERMISSION_POINT_LOCAL_RECORD, (now.forbidden & 1) == 0};
    Tell(&IQvoConfStateNotifyCallback::OnSelfPermissionListChanged, list.Share(),
         told.permissionChangeReason);
}

tagInterpreterInfo InterpreterOf(const SelfInfo& self) {
    tagInterpreterInfo info{};
    COPY_FIELDS(info, self, interpreterState, isInterpreter, hasConfirm, interpretValue, firstLanguage,
                secondLanguage, listenChannel, speakChannel, isListenOriginalVoice,
                excludeOriginalVoiceSubType);
    return info;
}

// A record in which nothing is set means that there is no interpretation. TellWhatEnded uses this
// to recognise its end.
bool IsNone(const tagInterpreterInfo& info) {
    const tagInterpreterInfo none{};
    return memcmp(&info, &none, sizeof none) == 0;
}

void CompareInterpreter(ChangeReport& report, std::string_view note, SelfInfo&, const SelfInfo& now) {
    tagInterpreterInfo& told = GetTold().selfInterpreter;
    const tagInterpreterInfo info = InterpreterOf(now);
    // Runs before Keep, because afterwards the old and the new record would be equal. The Follower
    // hears of each record, the application only of changes.
    Follower::Get().OnSelfInterpretationChanged(told, info);
    if (report.Keep(note, told, info)) Tell(&IQvoConfStateNotifyCallback::OnSelfInterpretationChanged, &info);
}

// Rows run from top to bottom, which is also the order of the reports. A row without a callback
// just keeps its value. The user id comes last, so the rows above still find the previous id in
// the kept record.
constexpr ChangeRow<SelfInfo> kRows[] = {
    {", OnSelfConstantInfoChanged", &CompareConstants},
    Change<&SelfInfo::speakable, &IQvoConfStateNotifyCallback::OnSelfAllowSpeakChanged>(
        ", OnSelfAllowSpeakChanged, oldSpeakable:"),
    Change<&SelfInfo::isHandup, &IQvoConfStateNotifyCallback::OnSelfHandupChanged>(
        ", OnSelfHandupChanged, oldHandState:"),
    {", OnSelfNameChanged", &CompareName},
    Change<&SelfInfo::userId>(", OnSelfUserIdChanged"),
};

// These rows stand apart because CompareRole has to run before them; an application thus hears of
// a new role before the permissions here. The first row uses a function of its own and therefore
// also names the field to resume.
constexpr ChangeRow<SelfInfo> kRowsAfterRole[] = {
    {", OnSelfPermissionListChanged, oldPermission:", &CompareForbidden,
     &ChangeReport::ResumeFields<SelfInfo, &SelfInfo::forbidden>},
    Change<&SelfInfo::canBeSetAsAudience, &IQvoConfStateNotifyCallback::OnSelfCanSwitchToAudienceChanged>(
        ", OnSelfCanSwitchToAudienceChanged, oldIsRoleSwitch:"),
    Change<&SelfInfo::askHelpStatus, &IQvoConfStateNotifyCallback::OnSelfAskHelpStatusChange>(
        ", oldAskHelpStatus:"),
    Change<&SelfInfo::hasRetrieveHostPermission,
           &IQvoConfStateNotifyCallback::OnSelfHasRetrieveHostPermissionChanged>(
        ", OnSelfHasRetrieveHostPermissionChanged, oldPermission:"),
    Change<&SelfInfo::localRecordState, &IQvoConfStateNotifyCallback::OnSelfLocalRecordStateChanged>(
        ", OnSelfLocalRecordStateChanged, oldState:"),
};

// Run after CompareCloudPermissions. A changed share mode is reported here, and
// OnSelfStateInfoChanged then adds its event.
constexpr ChangeRow<SelfInfo> kRowsAfterPermissions[] = {
    {", OnSelfinterpretationChanged", &CompareInterpreter},
    Change<&SelfInfo::isSharing, &IQvoConfStateNotifyCallback::OnSelfShareStateChanged>(
        ", isShareChanged to:"),
    Change<&SelfInfo::isInviteShare, &IQvoConfStateNotifyCallback::OnSelfIsInviteShareChanged>(
        ", isInviteShareChanged to:"),
    Change<&SelfInfo::shareMode, &IQvoConfStateNotifyCallback::OnSelfShareModeChanged>(", shareMode to:"),
    Change<&SelfInfo::isAnonymous>(", isAnonymous:"),
    Change<&SelfInfo::arAssistState, &IQvoPrivateConfArAssistNotifyCallback::OnSelfArAssistStateChanged>(
        ", oldArAssistState:"),
    Change<&SelfInfo::viewPriority>(", oldViewPriority:"),
    Change<&SelfInfo::projectionRole>(", oldProjectionRole:"),
};

/// Only hosts may have the permissions for recordings in the cloud and for live streams.
void CompareCloudPermissions(ChangeReport& report, const ConfInfoRecord& record) {
    Told& told = GetTold();
    const bool isHost = record.confStatus.confRole == CONF_ROLE_CHAIRMAN || record.m_selfInfo.isCohost != 0;

    // For others the permission counts as 0, whatever the record says. Someone who stops being a
    // host thus gets a report that it has ended.
    const uint32_t mayRecord = isHost ? record.isRecordType : 0;
    if (report.Keep(", OnSelfHasCloudRecordPermissionChanged, oldPermission:",
                    told.selfHasCloudRecordPermission, mayRecord)) {
        Tell(&IQvoConfStateNotifyCallback::OnSelfHasCloudRecordPermissionChanged, mayRecord);
    }

    uint32_t mayStream = isHost ? record.isLiveType : 0;
    ConfInfoRecord* conf = CurrentConf();
    // On an MCU conference a host with isLiveType 1 still gets 0. If an earlier value was 1, this
    // reports its end. There may be no current conference, hence the test of the pointer.
    if (conf && conf->m_confServerType == CONF_SERVER_MCU) {
        if (mayStream) LOG(Info) << "mcu not support cloud live";
        mayStream = 0;
    }
    if (report.Keep(", OnSelfHasCloudLivePermissionChanged, oldPermission:", told.selfHasCloudLivePermission,
                    mayStream)) {
        Tell(&IQvoConfStateNotifyCallback::OnSelfHasCloudLivePermissionChanged, mayStream);
    }
}

void AddShareModeEvent(const ConfInfoRecord& record) {
    UtEventNotify::AddUtEventSharemodeChange(record.confStatus.confId, record.m_selfInfo.participantId,
                                             record.m_selfInfo.shareMode);
}

/// Called for the first record of a stay, so that its report also tells what has ended since the last stay.
void ResumeSelf(const SelfInfo& heard, const SelfInfo& now) {
    // The tables must be the same ones that OnSelfStateInfoChanged runs afterwards, or the end of
    // a missing table's values would go unreported. hasLocalRecordPermission is in no table, since
    // CompareRole handles it, so it is resumed separately.
    SelfInfo& told = GetTold().Self();
    ChangeReport::Resume(told, heard, now, kRows);
    ChangeReport::Resume(told, heard, now, kRowsAfterRole);
    ChangeReport::Resume(told, heard, now, kRowsAfterPermissions);
    ChangeReport::ResumeFields<SelfInfo, &SelfInfo::hasLocalRecordPermission>(told, heard, now);
}

/// Reports what has ended beside the user's own video, because the record of its window was reset.
void TellWhatEnded(const SvcVideoViewInfo& heard) {
    Told& told = GetTold();
    const SelfInfo& self = told.Self();
    // Only values that were set before and are not set now lead to a report, so the tables must
    // have stored the new ones already.
    if (heard.isHandup && !self.isHandup) TellOwnView(&IQvoVideoInfoNotifyCallback::OnVideoHandupChanged, 0u);
    if (heard.viewPriority && !self.viewPriority)
        TellOwnView(&IQvoVideoInfoNotifyCallback::OnVideoPriorityChanged, 0u);
    if (heard.telCallState && !told.localView.telCallState) {
        TellOwnView(&IQvoVideoInfoNotifyCallback::OnVideoCallStatusChanged, tagTelCallStatusType{});
    }
}

/// Reports the end of values that the conference's record does not contain. Called after all others were
/// reported.
void TellWhatEnded(const KnownBefore::User& heard) {
    Told& told = GetTold();
    // KeepSelfRole resets heard.role when it reports a role. If a role is still here, nobody has
    // heard that it ended. Putting it back as the kept role makes KeepSelfRole see a change to
    // attendee and report it; without that the two would be equal and nothing would be said.
    if (told.heard.role != 0) {
        told.selfConfRole = told.heard.role;
        KeepSelfRole(CONF_ROLE_ATTENDEE);
    }
    // A permission that goes on or is new was handled by CompareCloudPermissions. Here it is 0
    // again, and the earlier stay had it.
    if (heard.hasCloudRecordPermission && !told.selfHasCloudRecordPermission) {
        Tell(&IQvoConfStateNotifyCallback::OnSelfHasCloudRecordPermissionChanged, 0);
    }
    if (heard.hasCloudLivePermission && !told.selfHasCloudLivePermission) {
        Tell(&IQvoConfStateNotifyCallback::OnSelfHasCloudLivePermissionChanged, 0);
    }
    TellWhatEnded(heard.window);
    // Sends the empty record, which tells the application that interpretation is over.
    if (!IsNone(heard.interpreter) && IsNone(told.selfInterpreter)) {
        Tell(&IQvoConfStateNotifyCallback::OnSelfInterpretationChanged, &told.selfInterpreter);
    }
}

}  // namespace

void CallbackToQvosdkHelper::OnSelfStateInfoChanged(const ConfInfoRecord& record) {
    Told& told = GetTold();
    // this report may be the first of a new conference
    told.confServerType = told.detail.m_confServerType = record.m_confServerType;
    // Filled only for the first record of a stay for which callbacks exist. It then holds what the
    // application knew from the stay before.
    std::optional<KnownBefore::User> heard;
    if (!HasConfCallbacks()) {
        // Without callbacks nothing can be reported now, so the knowledge is set aside for later.
        KeepWhatWasKnown();
    } else if (!IsStateToTell()) {
        // The swap also empties the stored copy, so the ends are not reported a second time with
        // the next record.
        heard.swap(told.heard.user);
    }
    // Must come before the tables, which compare the kept record with the new one.
    if (heard) ResumeSelf(heard->info, record.m_selfInfo);
    // Read after resuming and before the rows, which overwrite it. The event below is added only
    // if the rows changed it.
    const uint32_t shareMode = told.Self().shareMode;
    ChangeReport report;
    // The order matters: first the identity and the name, then the role, then what depends on the
    // role. TellWhatEnded follows once the new values are stored, and the values are published
    // last.
    report.Run(told.Self(), record.m_selfInfo, kRows);
    CompareRole(report, record);
    report.Run(told.Self(), record.m_selfInfo, kRowsAfterRole);
    CompareCloudPermissions(report, record);
    report.Run(told.Self(), record.m_selfInfo, kRowsAfterPermissions);
    if (told.Self().shareMode != shareMode) AddShareModeEvent(record);
    if (heard) TellWhatEnded(*heard);
    PublishValues();
}

// For a callback object that was set after the record had arrived. It reports the current state
// from the kept values, and the ends of what was known before.
void TellMissedSelf(const ConfInfoRecord& record) {
    Told& told = GetTold();
    // Taking the value out ensures that this runs once; without anything set aside there is
    // nothing to catch up on.
    std::optional<KnownBefore::User> heard = std::exchange(told.heard.user, {});
    if (!heard) return;
    const SelfInfo& self = record.m_selfInfo;
    // Reports the present value if there was or is one: 1 and then 0 reports 0, 0 and then 1
    // reports 1, and 0 twice reports nothing.
    const auto tell = [](auto method, uint32_t before, uint32_t now) {
        if (before || now) Tell(method, now);
    };
    Tell(&IQvoConfStateNotifyCallback::OnSelfConstantInfoChanged, &told.selfConstant);
    tell(&IQvoConfStateNotifyCallback::OnSelfHasCloudRecordPermissionChanged, heard->hasCloudRecordPermission,
         told.selfHasCloudRecordPermission);
    tell(&IQvoConfStateNotifyCallback::OnSelfHasCloudLivePermissionChanged, heard->hasCloudLivePermission,
         told.selfHasCloudLivePermission);
    // The last argument is 0, since no change between host and other roles is compared here. On
    // the RTC engine the report is left out.
    if ((heard->info.hasLocalRecordPermission || self.hasLocalRecordPermission) && !told.IsRtc()) {
        Tell(&IQvoConfStateNotifyCallback::OnSelfHasLocalRecordPermissionChanged,
             self.hasLocalRecordPermission, 0);
    }
    if (!IsNone(heard->interpreter) || !IsNone(told.selfInterpreter)) {
        Tell(&IQvoConfStateNotifyCallback::OnSelfInterpretationChanged, &told.selfInterpreter);
    }
    tagNameInfo name{};
    COPY_FIELDS(name, self, name, aliasCN, aliasEN);
    // An empty name is not known yet, as in CompareName, and is not reported.
    if (*name.name) Tell(&IQvoConfStateNotifyCallback::OnSelfNameChanged, &name);
    SelfInfo seen;  // what the new callback object knows; it may belong to another window
    // The name was just reported with its aliases. Since it is already in seen, CompareName finds
    // no change and does not report it twice.
    COPY_FIELDS(seen, self, name);
    // Resume and Run work on seen instead of the kept record, which already equals the current one
    // and would show no changes.
    ChangeReport::Resume(seen, heard->info, self, kRows);
    ChangeReport::Resume(seen, heard->info, self, kRowsAfterRole);
    ChangeReport::Resume(seen, heard->info, self, kRowsAfterPermissions);
    ChangeReport report;
    report.Run(seen, self, kRows);
    report.Run(seen, self, kRowsAfterRole);
    report.Run(seen, self, kRowsAfterPermissions);
    TellWhatEnded(heard->window);
}

void CallbackToQvosdkHelper::RestoreSelfLocalRecordPermission(uint32_t hasPermission) {
    // Sets the value without a report. CompareRole compares the next record with it.
    GetTold().Self().hasLocalRecordPermission = hasPermission;
}

void CallbackToQvosdkHelper::OnSelfRoleChanged(const ConfInfoRecord& record) {
    const tagConfRole role = EffectiveRole(record.m_selfInfo);
    // Reports the role ahead of the full record. As the kept role is then up to date, CompareRole
    // finds no difference and does not report it again.
    KeepSelfRole(role);
    COPY_FIELDS(GetTold().Self(), record.m_selfInfo, role, isCohost);
    FollowRole(role);
}

void CallbackToQvosdkHelper::OnSelfShareModeChanged(const ConfInfoRecord& record) {
    const uint32_t shareMode = record.m_selfInfo.shareMode;
    // The mode is stored here as well, so the row for shareMode finds it unchanged when the full
    // record follows.
    if (std::exchange(GetTold().Self().shareMode, shareMode) == shareMode) return;
    Tell(&IQvoConfStateNotifyCallback::OnSelfShareModeChanged, shareMode);
    AddShareModeEvent(record);
}

tagConfRole EffectiveRole(const SelfInfo& self) {
    // A co-host arrives as another role with a flag. The chairman's role wins over the flag: a
    // chairman with isCohost 1 stays chairman.
    if (self.role != static_cast<int32_t>(CONF_ROLE_CHAIRMAN) && self.isCohost) return CONF_ROLE_COHOST;
    return static_cast<tagConfRole>(self.role);
}

// The single place where the application is told its role. It returns false and tells nobody if
// the role is the same.
bool KeepSelfRole(tagConfRole role) {
    tagConfRole& told = GetTold().selfConfRole;
    if (told == role) return false;
    LOG(Info) << "OnSelfRoleChanged, oldRole:" << told << ", newRole:" << role;
    // Stored before the calls below, so a callback that asks for the role or causes another report
    // finds the new one.
    told = role;
    // The role from the stay before is now replaced, so TellWhatEnded need not report its end.
    GetTold().heard.role = CONF_ROLE_ATTENDEE;
    Tell(&IQvoConfStateNotifyCallback::OnSelfRoleChanged, role);
    Follower::Get().OnSelfRoleKept(role);
    ConfEventNotifier::NotifyHostChange(role);
    return true;
}

// ---- What participants ask of the user ----

void CallbackToQvosdkHelper::OnInviteOpenCameraNotify(uint32_t isOpen, uint32_t inviterUserId,
                                                      uint32_t inviteReason) {
    LOG(Info) << "isOpen = " << isOpen << " inviterUserId = " << inviterUserId
              << " inviteReason = " << inviteReason;
    // Kept before the report, so a callback can already find the invitation there.
    GetTold().cameraInvitation = {isOpen, inviterUserId, inviteReason};
    Tell(&IQvoConfStateNotifyCallback::OnInviteOpenCameraNotify, isOpen, inviterUserId, inviteReason);
    ConfEventNotifier::NotifyVideoOffByHost(isOpen);
}

void CallbackToQvosdkHelper::OnSwitchRoleByChairmanResult(int result, const tagQvoSwitchRoleResult& info,
                                                          uint32_t isCohost) {
    LOG(Info) << "OnSwitchRoleByChairmanExtResult in. destRole: " << info.confRole
              << " isCohost: " << isCohost;
    // The result names a new co-host as attendee, with isCohost 1. Without this case the
    // application would be told of an attendee; other roles are just converted.
    const bool isMadeCohost = info.confRole == CONF_ROLE_ATTENDEE && isCohost == 1;
    const tagSwitchRoleResult told{info.userId,
                                   isMadeCohost ? CONF_ROLE_COHOST : ConvertConfRoleToQvoSDK(info.confRole)};
    TellResult(&IQvoConfCtrlResultCallback::OnSwitchRoleByChairmanResult, result, "", &told);
}

void CallbackToQvosdkHelper::SetIsSettingLanguageChannel(uint32_t value) {
    // Has to be set before the request goes out, or OnSetLanguageChannelResult takes a successful
    // answer for one that nobody asked for.
    GetTold().isSettingLanguageChannel = value;
}
uint32_t CallbackToQvosdkHelper::GetIsSettingLanguageChannel() {
    return GetTold().isSettingLanguageChannel;
}

/// Several servers confirm the same change, and also changes that the library makes by itself. Only the first
/// answer to a request of the application is reported, and failures.
void CallbackToQvosdkHelper::OnSetLanguageChannelResult(int result, uint32_t channel) {
    // The exchange clears the mark with the first answer. After one request, two successes lead to
    // one report, while a failure is reported even when none is awaited.
    const bool isAwaited = std::exchange(GetTold().isSettingLanguageChannel, 0) != 0;
    if (!isAwaited && result == SDKERR_SUCCESS) return;
    TellResult(&IQvoConfCtrlResultCallback::OnSetLanguageChannelResult, result, "", channel);
}

bool CallbackToQvosdkHelper::MayAlwaysUnmute() {
    constexpr uint32_t kAskedToInterpret = 1;
    constexpr uint32_t kInterpreting = 2;
    // Uses the state that was last kept by CompareInterpreter. Someone who is merely asked to
    // interpret counts already, like a host.
    const uint32_t state = GetTold().selfInterpreter.interpreterState;
    return IsHost(GetTold().selfConfRole) || state == kInterpreting || state == kAskedToInterpret;
}

bool CallbackToQvosdkHelper::IsForbiddenToUnmute() {
    // Both conditions are needed: if the conference allows unmuting, nobody is forbidden, and
    // otherwise hosts and interpreters are exempt.
    return GetTold().Status().isAllowUnmute == 0 && !MayAlwaysUnmute();
}

// ---- In the waiting room, where there is no conference record yet ----

void CallbackToQvosdkHelper::OnWaitingRoomSelfUpdate(uint32_t isHandup) {
    Told& told = GetTold();
    // The hand may be known from two places, the kept record and the copy from the stay before.
    // Joining both with "or" makes a hand that either one knew as raised count: with 0 and 1 known
    // and 0 arriving, the lowering is reported. Both are overwritten, so the same event does not
    // report twice.
    uint32_t before = std::exchange(told.Self().isHandup, isHandup);
    if (told.heard.user) before |= std::exchange(told.heard.user->info.isHandup, isHandup);
    if (before == isHandup) return;
    if (!Callback<IQvoConfStateNotifyCallback>().Get())
        told.heard.isJoinMissed = true;  // it is reported later, together with the join status
    Tell(&IQvoConfStateNotifyCallback::OnSelfHandupChanged, isHandup);
}

// Compares with the stored name and not with the kept record. If the name is the same, the aliases
// are not taken over either.
void CallbackToQvosdkHelper::OnWaitingRoomSelfNameChanged(const std::string& name, const std::string& aliasCN,
                                                          const std::string& aliasEN,
                                                          uint32_t isChangedByOther) {
    LOG(Info) << "start";
    // the event may only be about the raised hand
    if (name.empty() || ReadOwnName(CFG_SELF_NAME) == name) return;
    LOG(Info) << "isChangedByOther:" << isChangedByOther;
    // The name and aliases are saved before the report, so that OwnNames returns the new ones when
    // a callback asks.
    TakeNameFromServers(name);
    SetCfgText(CFG_SELF_ALIAS_CN, aliasCN.c_str());
    SetCfgText(CFG_SELF_ALIAS_EN, aliasEN.c_str());
    tagNameInfo info{};
    CopyText(info.name, name);
    CopyText(info.aliasCN, aliasCN);
    CopyText(info.aliasEN, aliasEN);
    info.isChangedByOther = isChangedByOther;
    Tell(&IQvoConfStateNotifyCallback::OnSelfNameChanged, &info);
}

// Reads the names from the settings and needs no conference record, so it also works in the
// waiting room. isChangedByOther stays 0.
tagNameInfo OwnNames() {
    tagNameInfo info{};
    CopyText(info.name, ReadOwnName(CFG_SELF_NAME));
    CopyText(info.aliasCN, ReadOwnName(CFG_SELF_ALIAS_CN));
    CopyText(info.aliasEN, ReadOwnName(CFG_SELF_ALIAS_EN));
    return info;
}

}  // namespace qvoconflogic
