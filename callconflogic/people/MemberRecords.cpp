/*
 * Translates conference control's records of participants, audience, waiting people, speakers,
 * subtitles and status into the library's structs. Fields that mean the same on both sides go
 * through COPY_FIELDS, while roles, languages and kinds of recording are converted one by one
 * because their values differ. Each ToLocal starts from a zeroed struct and returns it, whereas
 * UpdateStatus and CopyAudienceToParticipant write into a record that the caller already holds.
 * Speakers and subtitles carry only a participant id, so their userId is looked up in
 * ParticipantUserHelper, which must have met the participant before.
 */
#include "people/MemberRecords.h"

#include <algorithm>

#include "people/ParticipantUserHelper.h"
#include "people/SortKey.h"
#include "qvo/sdk/attendee.h"
#include "qvo/sdk/views.h"
#include "util/CopyBeginning.h"
#include "util/DataConvert.h"
#include "util/Settings.h"

namespace {

constexpr uint32_t ToLanguage(uint32_t language) {
    return DataConvert::OkoInterpretLanguageToLocal(language);
}

/// Only languages that the conference has defined come with a name.
uint32_t CopyLanguages(QVOSDK::tagConfLanguageChannelInfo (&to)[QVOSDK::kMaxConfLanguages],
                       const tagCONFCTRL_S_LANGUAGE* from, uint32_t count, bool withChannel = false) {
    // Without an array the result is 0, whatever count was reported.
    if (!from) return 0;
    // Languages beyond the capacity of the target array are dropped. The reduced count is also the
    // one returned, so it matches the entries that were filled.
    count = std::min(count, QVOSDK::kMaxConfLanguages);
    for (uint32_t i = 0; i < count; ++i) {
        // The target can be a status that lives through many updates. Without this reset, a
        // standard language would keep the name of a custom one that had this place before.
        // Entries from `count` on are not reset, so readers must go by the count.
        to[i] = {};
        to[i].language = ToLanguage(from[i].language);
        // The range, with both ends included, is that of the library's own values, so the test
        // needs the converted language and not the reported one.
        if (to[i].language >= QVOSDK::TARGET_LANGUAGE_CUSTOM_FIRST &&
            to[i].language <= QVOSDK::TARGET_LANGUAGE_CUSTOM_LAST) {
            COPY_FIELDS(to[i], from[i], name, secondName);
        }
        if (withChannel) to[i].channel = from[i].channel;
    }
    return count;
}

}  // namespace

tagQvoMemberInfo ToLocal(const tagCONFCTRL_S_PARTICIPANT& from) {
    tagQvoMemberInfo to{};
    COPY_FIELDS(to, from, participantId, name, aliasCN, aliasEN, number, isMute, isDeaf, isHandup,
                isBroadcasted, isBroadcastedAuxPic, isSelf, state, inviteResult, mediaType, isAnonymous,
                mNumber, tNumber, clientDeviceType, cameraState, audioState, orgId, userUuid, accountId,
                realNameAccount, addTime, rtcUserId, isSharing, thirdAccount, isInterpreter, hasConfirm,
                interpretValue, isCohost, clientCapabilities, hasLocalRecordPermission, localRecordState,
                audioRecordState, canBeSetAsAudience, isCreator, isInviteShare, isRollCall, shareMode,
                isListenOriginalVoice, arAssistState, isCollaborator, isEnableMusicMode, askHelpStatus,
                userAgent, display, delType, hasRetrieveHostPermission, viewPriority,
                excludeOriginalVoiceSubType, projectionRole, showDigitalMan, extendedField, reserved3,
                removeState, aiAttendeeType, isRinging, telCallState, forbidden, permissionChangeReason);
    // Conference control numbers the roles differently, so this field must not move into the
    // copied list above.
    to.role = ConvertConfRoleToQvoSDK(static_cast<uint32_t>(from.role));
    to.firstLanguage = ToLanguage(from.firstLanguage);
    to.secondLanguage = ToLanguage(from.secondLanguage);
    // The channels of a participant are given as languages and need the same conversion, unlike
    // the channel in CopyLanguages, which is copied as it is.
    to.listenChannel = ToLanguage(from.listenChannel);
    to.speakChannel = ToLanguage(from.speakChannel);
    to.originalLanguage = ToLanguage(from.originalLanguage);
    // 0 is no interpreter, 1 an interpreter who has not confirmed yet, 2 a confirmed one. With
    // isInterpreter 0 the result is 0 even if hasConfirm is set.
    to.interpreterState = !from.isInterpreter ? 0 : !from.hasConfirm ? 1 : 2;

    // Reads the names from `to`, so it has to come after the copying above.
    const std::string displayName = GetSettings().TextInLocalLanguage(to.name, to.aliasCN, to.aliasEN);
    CopyText(to.displayName, displayName);
    // The sort key is made from the whole text and not from to.displayName, so a name too long for
    // that field still gets its place in the order.
    CopyBeginning(to.namePinyin, SortKeyOf(displayName));
    if (from.isUnregister) LOG(Info) << "is_unregister";
    return to;
}

tagQvoAudienceInfo ToLocal(const tagCONFCTRL_S_AUDIENCE& from) {
    tagQvoAudienceInfo to{};
    COPY_FIELDS(to, from, participantId, name, aliasCN, aliasEN, number, isMute, audioState, isHandup, isSelf,
                state, mediaType, isAnonymous, clientDeviceType, orderKey, addTime, rtcUserId, mode,
                speakable, allowSpeakTime, orgId, accountId, userUuid, thirdAccount, clientCapabilities,
                userAgent, extendedField, realNameAccount);
    // The role is not read from the report: whoever comes in this kind of record belongs to the
    // audience.
    to.role = QVOSDK::CONF_ROLE_AUDIENCE;
    to.listenChannel = ToLanguage(from.listenChannel);
    to.speakChannel = ToLanguage(from.speakChannel);
    to.originalLanguage = ToLanguage(from.originalLanguage);
    // A fixed value, which CopyAudienceToParticipant hands on to the participant's record.
    to.excludeOriginalVoiceSubType = 1;
    return to;
}

// No field needs converting here. ParticipantUserHelper matches waiting people by participantId,
// number, clientDeviceType, accountId and name, so these must be filled in before it is asked for
// a userId.
tagQvoWaitingInfo ToLocal(const tagCONFCTRL_S_WAITING& from) {
    tagQvoWaitingInfo to{};
    COPY_FIELDS(to, from, participantId, name, aliasCN, aliasEN, number, isAnonymous, clientDeviceType,
                addTime, mode, orgId, clientCapabilities, accountId, userUuid, thirdAccount, waitingState,
                userAgent, extendedField, realNameAccount, isHandup);
    return to;
}

// The source has been through ToLocal, so role and languages are already the library's values and
// are copied without a second conversion. The userId is copied too and must be set in `from`
// beforehand. Fields of `to` that are not named here keep their contents.
void CopyAudienceToParticipant(tagQvoMemberInfo& to, const tagQvoAudienceInfo& from) {
    COPY_FIELDS(to, from, participantId, name, aliasCN, aliasEN, number, addTime, rtcUserId, orgId, accountId,
                userUuid, thirdAccount, clientCapabilities, userAgent, extendedField, realNameAccount, isMute,
                audioState, isHandup, isSelf, role, state, mediaType, isAnonymous, clientDeviceType,
                listenChannel, speakChannel, originalLanguage, isListenOriginalVoice,
                excludeOriginalVoiceSubType, userId);
    CopyText(to.displayName, GetSettings().TextInLocalLanguage(from.name, from.aliasCN, from.aliasEN));
}

tagQvoSpeakerInfoList ToLocal(const tagCONFCTRL_S_SPEAKER_LIST& from) {
    constexpr uint32_t kMainSpeakers = 2;
    tagQvoSpeakerInfoList to{};
    // Further speakers are ignored. The size counts reported speakers, not recognised ones.
    to.speakerSize = std::min(from.speakerSize, kMainSpeakers);
    for (uint32_t i = 0; i < to.speakerSize; ++i) {
        const tagCONFCTRL_S_SPEAKER& speaker = from.speakers[i];
        const uint32_t userId = ParticipantUserHelper::GetInstance().GetUserIdByPid(
            ParticipantId(copying::TextOf(speaker.participantId)));
        // The entry keeps its place instead of being closed up. If the first of two speakers is
        // unknown, speakerSize is still 2, speakers[0] has userId 0 and speakers[1] is filled.
        if (userId == 0) continue;
        to.speakers[i].userId = userId;
        COPY_FIELDS(to.speakers[i], speaker, number, clientDeviceType, reserved1, volume);
    }
    return to;
}

tagQvoSubtitleInfo ToLocal(const tagCONFCTRL_S_SUBTITLE& from) {
    tagQvoSubtitleInfo to{};
    to.userId = ParticipantUserHelper::GetInstance().GetUserIdByPid(
        ParticipantId(copying::TextOf(from.participantId)));
    // Without the flag the name stays empty. hasExtra below is copied itself, so a reader can tell
    // missing extras from empty ones.
    if (from.hasName) COPY_FIELDS(to, from, name);
    COPY_FIELDS(to, from, hasExtra, values1, values2);
    if (from.hasExtra) COPY_FIELDS(to, from, extraTexts, extraValue);
    return to;
}

// Nothing is reset at the start, so a field of ConfStatus changes only if it is named below. A new
// field of the report has to be added to one of these lists or converted separately.
void UpdateStatus(ConfStatus& to, const tagCONFCTRL_S_CONF_STATUS& from) {
    COPY_FIELDS(to, from, chairmanPwd, generalPwd, audiencePwd);
    COPY_FIELDS(to, from, confId, confUuid, confSubject, scheduserName, mediaType, confModeType, startTime,
                endTime, remainingTime, scheduleDuration, vmrMaxDuration, guestJoinUri, audienceJoinUri,
                isPaused, immediatelyConfStartMode, mediaStatus, muteReconcileHold, showAudioMembersAsVideo,
                isLocked, isAllMuted, isAllowUnmute, isAllowRename, isAllowOpenCamera, enableAllowOpenCamera,
                enableForceCloseCamera, enableOriginVoice, chatPermission, allowJoinUserType,
                isAllowAudienceJoin, isInviteOpenMic, isSupportInviteMic, isSupportInviteCamera,
                isSupportCohost, isSupportWaitingRoom, isOpenWaitingRoom, isAutoMute, isHardTerminalAutoMute,
                isInviteMobileAutoMute, enableInviteMobileAutoMuteControl, supportGuestInviteAttendee,
                permissionType, scope);
    COPY_FIELDS(to, from, onlyOpenCameraShowState, supportWebinarGallery, audienceSupportMaxSpeaker,
                audienceSupportSubtitles, isShareLocked, isSupportInviteShare, enableCancelShare,
                supportMultiShare, multiShareType, supportAnnotationPermission, annotationPermission,
                confLevelAnnotationPermission, arAssistState, cloudRecordState, cloudRecordOccurred,
                recordServerType, recordPictureLayoutAbilities, recordShareVideo, recordAuxAddVideoPic,
                supportLocalRecord, isLocalRecording, audioRecordState, supportAudioSubscribeControl,
                isSupportAiRecord, cloudLiveState, liveAddrTypes, isSupportSubtitle, isSimuInterpretOpened,
                nmxIsSimuInterpretOpened, isSupportSimuInterpret, nmxIsSupportSimuInterpret,
                simultaneousInterpretationType, speakerSpeechRecognitionMode);
    COPY_FIELDS(to, from, isSupportWatermark, forceWatermark, corpEnableWatermark, waterMarkState,
                supportForbiddenScreenShots, corpEnableForbidScreenShots, forbiddenScreenShotsEnableType,
                supportForbiddenMobileViewShare, enableDataGuardAudio, enableDataGuardVideo,
                corpEnableDataGuardAudio, corpEnableDataGuardVideo, breakoutConfStatus, supportBreakoutConf,
                isBreakoutSubConf, breakoutConfLimit, intelligentVoiceAssistantState,
                supportIntelligentVoiceAssistant, supportSummary, defaultSummaryState, summaryState,
                confText16, confText24, confText32b, confText188, confText256, confText2048, hostText,
                reservedText1, reserved1, reserved2, reserved3, reserved4, reserved5, reserved6);

    // Only 1 grants the permission; a reported 2, for example, gives false.
    to.interruptSharePermission = from.interruptSharePermission == 1;
    to.recordType = DataConvert::OkoRecordTypeToLocal(from.recordType);
    to.clientRecordMode = DataConvert::OkoConfStatusLevelToLocal(from.clientRecordMode);
    to.liveType = DataConvert::OkoConfStatusFlagToLocal(from.liveType);
    // 0 and 1 are kept, and larger values become -1: a reported 2 gives -1.
    to.forbiddenMobileViewShareState = from.forbiddenMobileViewShareState <= 1
                                           ? static_cast<int32_t>(from.forbiddenMobileViewShareState)
                                           : -1;
    // The layout comes as text. Anything but this exact word, also an empty text, selects the
    // default layout.
    to.audienceVideoLayout = copying::TextOf(from.audienceVideoLayout) == "galleryVideoLayout"
                                 ? QVOSDK::AUDIENCE_LAYOUT_GALLERY
                                 : QVOSDK::AUDIENCE_LAYOUT_DEFAULT;
    to.imType = 1;

    // The count is overwritten on each update, so a report without a list empties the list here.
    to.subtitleSrcLanguages.count =
        CopyLanguages(to.subtitleSrcLanguages.languages, from.subtitleSrcLanguages, from.subtitleSrcCount);
    to.subtitleDstLanguages.count =
        CopyLanguages(to.subtitleDstLanguages.languages, from.subtitleDstLanguages, from.subtitleDstCount);
    // Only this list carries channels, hence the last argument; in the subtitle lists the channel
    // stays zero.
    to.interpretChannels.count = CopyLanguages(to.interpretChannels.channels, from.interpretChannels,
                                               from.interpretChannelCount, true);
}
