// What the user had in the conference: kept during a rejoin, and restored after it.

#include "confctrl/CallConfController.h"
#include "confctrl/ConfCtrlManager.h"
#include "confctrl/IConfPolicy.h"
#include "confctrl/IConference.h"
#include "confctrl/Interpretation.h"
#include "conffactory/ConfFactory.h"
#include "conffactory/ConfReconnector.h"
#include "dataconf/DataLogicManager.h"
#include "devicemgr/DeviceManager.h"
#include "devicemgr/WakeupAdaptor.h"
#include "msgcenter/ConfRequests.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_confctrl/operations.h"
#include "people/ConfInfoRecord.h"
#include "people/CurrentConf.h"
#include "people/People.h"
#include "qvo/notifications.h"
#include "qvo/sdk/attendee.h"
#include "sharing/AuxDataConfMang.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Config.h"
#include "util/Copy.h"
#include "util/LanguageChannels.h"
#include "util/Log.h"
#include "util/Settings.h"

namespace {

constexpr uint32_t kIsRestart = 1;

tagSDKERR RestartScreenShare(const DataShareParam& share) {
    LOG(Info) << "restart screen share by reconnect";
    return AuxDataConfMang::GetInstance()->StartMultiScreenShare(
        share.shareHwnd, share.index, share.shareAudio, share.shareStrategy, kIsRestart);
}

tagSDKERR RestartCameraShare(const DataShareParam& share) {
    LOG(Info) << "restart camera share by reconnect";
    const std::vector<DeviceBaseInfo>& cameras = DeviceManager::GetInstance().m_camDetail.deviceList;
    const auto isSame = [&](const DeviceBaseInfo& camera) {
        return camera.name == share.cameraName &&
               (camera.devicePath == share.cameraPath || camera.deviceId == share.cameraPath);
    };
    uint32_t index = share.index;
    if (!share.cameraName.empty()) {  // another camera must not be shown instead
        const auto camera = std::ranges::find_if(cameras, isSame);
        if (camera == cameras.end()) return SDKERR_DEVICE_NOT_FOUND;
        index = static_cast<uint32_t>(camera - cameras.begin());
    }
    return AuxDataConfMang::GetInstance()->StartCameraShare(index, share.shareAudio, share.shareStrategy);
}

void RestartWhiteBoard(const DataShareParam& share) {
    LOG(Info) << "restart whiteboard share by reconnect";
    AuxDataConfMang& sharing = AuxDataConfMang::GetInstance();
    if (sharing.IsAuxShareMode()) {
        sharing->StartWhiteBoard(share.width, share.height, share.isPrimaryMonitor, share.shareAudio,
                                 share.shareStrategy, kIsRestart);
    } else {
        DataLogicManager::GetInstance().StartWhiteBoard(share.width, share.height, share.isPrimaryMonitor,
                                                        share.shareAudio, share.shareStrategy);
    }
}

/// A whiteboard reports by itself if it cannot begin.
tagSDKERR RestartShare(const DataShareParam& share) {
    if (share.shareType == DataShareParam::kCamera) return RestartCameraShare(share);
    if (share.shareType != DataShareParam::kWhiteBoard) return RestartScreenShare(share);
    RestartWhiteBoard(share);
    return SDKERR_SUCCESS;
}

/// Whether a participant has begun a share in the break that the user's would end. Only a share that the user
/// has asked for since may do that.
bool IsReplacedByParticipant(const DataShareParam& share) {
    if (share.isNew) return false;
    AuxDataConfMang& sharing = AuxDataConfMang::GetInstance();
    return share.shareType == DataShareParam::kWhiteBoard ? sharing->IsWhiteBoardOfOtherShown()
                                                          : IsShareOfOtherShown(sharing->FindBoardSharer());
}

/// The user shared before the break, or has asked for the share since. So the application is told that the
/// share was not restored.
void TellShareNotRestored(const DataShareParam& share, tagSDKERR result) {
    LOG(Error) << "what was shared does not go on: " << result;
    share.shareType == DataShareParam::kWhiteBoard
        ? MsgCenter::NotifyUI(UIMSG_NOTIFY_DATACONF_SHOW_WB, 1)
        : MsgCenter::NotifyUI(UIMSG_NOTIFY_DATACONF_SHOW_CONTROL, 1, result);
}

/// Participants may still see the share from before the break, which was to be replaced.
void EndUnrestored(const DataShareParam& share, tagSDKERR result) {
    AuxDataConfMang& sharing = AuxDataConfMang::GetInstance();
    share.shareType == DataShareParam::kWhiteBoard ? sharing->StopWhiteBoard() : sharing->StopShare();
    if (share.isAwaited) TellShareNotRestored(share, result);
}

void LowerResolutions(std::vector<QVOSDK::tagGeneralWatchItemParam>& items) {
    constexpr int32_t kBestLevelWhileSaving = 2;
    for (QVOSDK::tagGeneralWatchItemParam& item : items) {
        const int32_t level = std::max(static_cast<int32_t>(item.resolutionLevel), kBestLevelWhileSaving);
        item.resolutionLevel = static_cast<tagQvoGeneralWatchResolutionLevel>(level);
    }
}

/// Sets the user's languages again. A user who is no interpreter any more still hears the same language.
void ChooseLanguages(const tagQvoLanguageChannelParam& wanted, const ConfInfoRecord& detail) {
    const bool isInterpreter = wanted.isInterpreter && detail.m_selfInfo.hasConfirm;
    const int result = oko_confctrl_set_language_channel(
        detail.confHandle,
        {isInterpreter, wanted.listenChannel, isInterpreter ? wanted.speakChannel : kOriginalSound,
         wanted.includeOriginalVoice, wanted.excludeOriginalVoiceSubType});
    if (result == 0) return;
    CallbackToQvosdkHelper::OnSetLanguageChannelResult(result, kNoLanguageChannel);
    Interpretation::Current().ReportOwnRooms();  // the servers may list the user with that language
}

/// The user has accepted or refused to interpret, and the servers have not confirmed it on the old
/// connection. If they do not know it, it is sent again.
void ConfirmTaskAgain(const ConfInfoRecord& detail) {
    auto& confirm = Interpretation::Current().unansweredConfirm;
    if (!confirm || confirm->confHandle == detail.confHandle) return;  // the confirmation is still to come
    confirm->confHandle = detail.confHandle;
    const SelfInfo& self = detail.m_selfInfo;
    const bool isKnown = confirm->isAccepted ? self.isInterpreter && self.hasConfirm : !self.isInterpreter;
    const int result = isKnown ? 0 : oko_confctrl_interpreter_confirm(detail.confHandle, confirm->isAccepted);
    if (!isKnown && result == 0) return;
    confirm.reset();
    MsgCenter::NotifyUI(UIMSG_NOTIFY_INTERPRETER_CONFIRM_RESULT, result);
}

}  // namespace

// ---- Keeping ----

void ConfReconnector::SaveLocalRecordInfo() {
    if (m_attempts.Count() == 0) {
        m_reconnectInfo.hasLocalRecordPrivildge = CallbackToQvosdkHelper::GetSelfHasLocalRecordPermission();
    }
    LOG(Info) << "m_reconnectInfo.hasLocalRecordPrivildge = " << m_reconnectInfo.hasLocalRecordPrivildge;
}

// ---- Restoring: as soon as the join has succeeded ----

/// The application may have asked for the sound before this conference.
void ConfReconnector::ReportAudioRecordStateByReconnect() {
    const uint32_t state = m_wishes.audioRecordState || CallConfController::IsSoundGivenToApplication();
    m_wishes.audioRecordState = state;
    oko_confctrl_set_audio_record_state(GetConfFactory()->GetConfHandle(), state);
    LOG(Info) << "report audio record state by reconnect, state: " << state;
}

void ConfReconnector::ReportTelCallStateByReconnect() {
    const uint32_t status = GetSettings().telCallStatus;
    oko_confctrl_report_telcall_state(GetConfFactory()->GetConfHandle(), status);
    GetConfFactory()->HandleMicMuteSelf(status);
}

void ConfReconnector::RestoreHand() {
    if (m_wishes.hand.restore != RaisedHand::Restore::Due) return;
    IConfFactory& factory = *GetConfFactory();
    m_wishes.hand.isAnswerForLibrary =
        oko_confctrl_handup(factory.GetConfHandle(), 1, factory.GetSelfPid().c_str()) == 0;
    if (m_wishes.hand.isAnswerForLibrary) m_wishes.hand.restore = RaisedHand::Restore::Done;
}

// ---- Restoring: with the first list of participants ----

void ConfReconnector::RestoreWishes() {
    for (const auto& tell : std::exchange(m_wishes.tellOnceListed, {})) tell();
    const ConfInfoRecord* conf = CurrentConf();
    if (conf && m_reconnectInfo.isReconnectJoin) {
        if (conf->confStatus.isLocked) s_areLocksFinal = m_isLockFinal = false;
        ConfCtrlManager* control = CurrentConference()->GetConfCtrlMgr();
        for (const auto& [collection, isOpen] : m_wishes.notifys)
            control->SubscribeConfNotifys(collection, isOpen);
    }
    // A viewer of the live stream has no media room.
    if (conf && conf->isLiveWebinarAudience) return ReStartAfterReconnetConfCtrl();
    if (m_reconnectInfo.isReconnectJoin) {
        ReStartAfterReconnetForMedia();
    } else {
        RestoreVideos();  // the user comes from the waiting room
    }
    if (AuxDataConfMang::GetInstance()->IsInDataConf()) ReStartShareAfterReconnect();
    ReStartAfterReconnetConfCtrl();
}

void ConfReconnector::ReStartAfterReconnetForMedia() {
    IConference* conf = GetConfFactory()->GetConfObject();
    if (!conf) {
        LOG(Error) << "not in conf, no need reconnect for conf";
        return;
    }
    NMXAdaptor::RestoreMediaSettings();
    LOG(Info) << "set video wnd info after reconnect";
    DeviceManager::GetInstance().CreateRenderWithSavedSetting(RENDER_LOCAL);
    DeviceManager::GetInstance().CreateRenderWithSavedSetting(RENDER_REMOTE);
    RestoreVideos();
    m_reconnectInfo = {};
}

void ConfReconnector::RestoreVideos() {
    IConference* conf = GetConfFactory()->GetConfObject();
    IConfPolicy* policy = conf ? conf->GetConfPolicy() : nullptr;
    if (!policy || m_wishes.videos.empty()) return;
    if (IsAudienceInPause()) return LOG(Info) << "a break, nothing to watch";
    LOG(Info) << "general watch after reconnect, count: " << m_wishes.videos.size();
    const std::vector<QVOSDK::tagGeneralWatchItemParam> wanted = m_wishes.videos;
    std::vector<QVOSDK::tagGeneralWatchItemParam> items = wanted;
    if (conf->GetConfDetail().m_confServerType == QVOSDK::CONF_SERVER_RTC) {
        // This engine refuses a list with shares as a whole.
        std::erase_if(items, [](const auto& item) {
            return item.watchType == QVOSDK::WATCH_AUX_SHARE ||
                   item.watchType == QVOSDK::WATCH_AUX_WHITEBOARD;
        });
    }
    if (IsSavingMode()) LowerResolutions(items);
    policy->GeneralWatch(items);
    m_wishes.videos = wanted;  // the full wish counts again when the saving mode ends
}

/// Names the user by the participant id, because a member of the audience has no userId yet.
void ConfReconnector::RenameAsWished(const std::string& known, tagQvoRenameType type) {
    const std::string name = std::exchange(m_wishes.name, {});
    const bool isAnswerDue = std::exchange(m_wishes.isNameResultDue, false);
    if (name.empty() || name == known) {  // the join has set this name already
        if (isAnswerDue) MsgCenter::NotifyUI(UIMSG_NOTIFY_RENAME_SITE_RESULT);
        return;
    }
    IConfFactory& factory = *GetConfFactory();
    tagCONFCTRL_S_RENAME_SITE_PARAM param{.confHandle = factory.GetConfHandle()};
    CopyText(param.participantId, factory.GetSelfPid());
    CopyText(param.newName, name);
    param.renameType = type;
    const int result = ConfRequests::Note<CONFCTRL_E_EVT_RENAME_SITE_RESULT>(oko_confctrl_rename_site(param));
    if (result) LOG(Error) << "the name is refused: " << result;
    if (result && isAnswerDue) MsgCenter::NotifyUI(UIMSG_NOTIFY_RENAME_SITE_RESULT, result);
    m_wishes.isNameAnswerForLibrary = result == 0 && !isAnswerDue;  // the user was told of the first answer
}

/// Sends the wishes that the servers do not confirm. If one was lost in a long break, it would otherwise be
/// missing until the end of the conference.
void ConfReconnector::TellUnanswered(IConference& conf) {
    const uint32_t confHandle = conf.GetConfDetail().confHandle;
    if (m_wishes.subtitleLanguage || conf.GetConfDetail().isSubtitleOpen) {
        GetConfFactory()->SubscribeSubtitleLang(m_wishes.subtitleLanguage);
    }
    if (m_wishes.spokenLanguage && oko_confctrl_set_asr_language(confHandle, *m_wishes.spokenLanguage) != 0) {
        LOG(Error) << "the language that is spoken is refused";
    }
    if (m_wishes.musicMode) conf.GetConfCtrlMgr()->SetMusicMode(*m_wishes.musicMode);
    if (m_wishes.isDigitalManShown &&
        oko_confctrl_show_digital_man(confHandle, *m_wishes.isDigitalManShown) != 0) {
        LOG(Error) << "the digital human is refused";
    }
}

void ConfReconnector::HandleReconnected() {
    // If the servers name no uuids, the library could not tell the next conference with the same id from this
    // one. So the end of this one counts as a break only for a short time.
    if (confUuids.empty() && !areMediaMissing)
        NotifyReconnectStatusForConf(QVO_RECONNECT_STATUS_RECONNECTED, BREAK_WEBSOCKET);
    IConference* conf = GetConfFactory()->GetConfObject();
    if (conf && conf->GetConfDetail().m_hasRecvPartInfo && !isRestoreDue) TellUnanswered(*conf);
}

void ConfReconnector::ReStartAfterReconnetConfCtrl() {
    IConference* conf = GetConfFactory()->GetConfObject();
    if (!conf) {
        LOG(Error) << "not in conf, no need reconnect for conf";
        return;
    }
    ConfCtrlManager* ctrlMgr = conf->GetConfCtrlMgr();
    if (!ctrlMgr) {
        LOG(Error) << "conf control manager is NULL";
        return;
    }
    const ConfInfoRecord& detail = conf->GetConfDetail();
    const uint32_t assistantState = detail.confStatus.intelligentVoiceAssistantState;
    LOG(Info) << "pConf->GetConfDetail().confStatus.intelligentVoiceAssistantState = " << assistantState;
    if (assistantState) WakeupAdaptor::ListenToConf(true);  // leaving the media room has ended that
    TellUnanswered(*conf);
    const bool isSubtitleDue = m_wishes.hasSubtitles && !detail.isSubtitleOpen;
    if (const tagSDKERR refusal = isSubtitleDue ? ctrlMgr->OpenSubtitle(1) : tagSDKERR{SDKERR_SUCCESS}) {
        m_wishes.hasSubtitles = m_wishes.isSubtitleResultDue = false;
        MsgCenter::NotifyUI(UIMSG_NOTIFY_OPEN_SUBTITLE_RESULT, refusal, 1);
    }
    if (std::exchange(m_wishes.areSubtitlesToClose, false) && !m_wishes.hasSubtitles)
        ctrlMgr->OpenSubtitle(0);
    // The break has ended the subtitles, and the servers will not answer the user's request any more.
    if (!m_wishes.hasSubtitles && std::exchange(m_wishes.isSubtitleResultDue, false)) {
        MsgCenter::NotifyUI(UIMSG_NOTIFY_OPEN_SUBTITLE_RESULT);
    }
    RenameAsWished(detail.m_selfInfo.name, QVO_RENAME_IN_CONF);
    if (m_wishes.languages && !detail.isLiveWebinarAudience) ChooseLanguages(*m_wishes.languages, detail);
    ConfirmTaskAgain(detail);
    // In a breakout conference, the first list may come before other events, and the servers may have kept
    // the hand raised.
    if (!detail.m_selfInfo.isHandup) {
        RestoreHand();
    } else if (m_wishes.hand.wanted == false) {
        m_wishes.hand.isAnswerForLibrary =
            oko_confctrl_handup(detail.confHandle, 0, detail.m_selfInfo.participantId) == 0;
    }
    m_wishes.hand.restore = RaisedHand::Restore::None;
}

// ---- Restoring: when shares can be started ----

bool ConfReconnector::ReStartShareAfterReconnect() {
    AuxDataConfMang& sharing = AuxDataConfMang::GetInstance();
    if (IsConfUnconfirmed() && sharing->IsInDataConf()) return false;  // RestoreWishes starts it
    // Taken out first, because starting a share may store it again.
    const std::optional<DataShareParam> share = std::exchange(m_wishes.share, std::nullopt);
    if (!share) return false;
    LOG(Info) << "m_reconnectInfo.dataShareParam.shareType = " << share->shareType;
    IConference* conf = GetConfFactory()->GetConfObject();
    const bool isAudience = conf && conf->GetConfDetail().confStatus.confRole == QVOSDK::CONF_ROLE_AUDIENCE;
    const bool isPossible = !isAudience && !IsReplacedByParticipant(*share);
    const bool isDrawingRefused = m_wishes.isDrawingRefused;
    const tagSDKERR result = isPossible ? RestartShare(*share) : tagSDKERR{SDKERR_FAILED};
    m_wishes.isDrawingRefused = isDrawingRefused;  // the same share goes on
    if (result == SDKERR_SUCCESS) {
        MsgCenter::NotifyUI(UIMSG_NOTIFY_DATA_SHARE_RECONNECT_RESULT, 1);
    } else {
        EndUnrestored(*share, result);
    }
    return true;
}

void ConfReconnector::GiveUpShare() {
    if (const auto share = std::exchange(m_wishes.share, std::nullopt)) EndUnrestored(*share, SDKERR_FAILED);
}
