// AuxSharePolicy: annotation. The engine draws and sends the strokes. The functions here open and close
// annotation layers, pass on requests between viewers and the sharer, and tell the application.

#include "msgcenter/MsgCenter.h"
#include "nmx_sdk/share.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_confctrl/operations.h"
#include "people/ConfInfoRecord.h"
#include "people/CurrentConf.h"
#include "people/ParticipantUserHelper.h"
#include "people/People.h"
#include "qvo/notifications.h"
#include "qvo/sdk/share_callbacks.h"
#include "sharing/AuxCall.h"
#include "sharing/AuxSharePolicy.h"
#include "told/CallbackToQvosdkHelper.h"
#include "told/UIDispatcher.h"
#include "util/LogValues.h"
#include "util/ResultCodes.h"

using namespace sorvik::nmx;

namespace {

void TellStartResult(uint32_t result, uint32_t userId) {
    MsgCenter::NotifyUI(UIMSG_NOTIFY_AUX_START_ANNOTATION_RESULT, static_cast<int>(result), userId);
}

constexpr uint32_t kLayerTimeout = 10000;  // milliseconds

/// Converts the engine's result to that of the application.
uint32_t StartResult(uint32_t engineResult) {
    return engineResult == 0                 ? QVOSDK::START_ANNOTATION_SUCCESS
           : engineResult == ENGINE_TOO_MANY ? QVOSDK::START_ANNOTATION_TOO_MANY
                                             : QVOSDK::START_ANNOTATION_FAILED;
}

}  // namespace

// ---- Requests of viewers to the sharer ----

tagSDKERR AuxSharePolicy::ViewerStartAnno(uint32_t userId) {
    ConfInfoRecord* conf = CurrentConf();
    if (!conf) {
        TellStartResult(QVOSDK::START_ANNOTATION_NO_CONF, userId);
        return SDKERR_CONF_NOT_EXIST;
    }
    tagQvoMemberInfo member{};
    if (!GetMemberOrAudienceInfo(userId, &member) || !member.hasRequestAnnotationCapability) {
        LOG(Error) << " not find by userid : " << userId;
        TellStartResult(QVOSDK::START_ANNOTATION_SHARER_UNABLE, userId);
        return SDKERR_FAILED;
    }
    LOG(Info) << " find valid userid" << userId << ", memberInfo.participantId = " << member.participantId
              << ", memberInfo.name = " << LogStream::FilterWord(member.name);
    return static_cast<tagSDKERR>(oko_confctrl_request_annotation(conf->confHandle, member.participantId));
}

void AuxSharePolicy::NotifyAnnotationRequest(uint32_t userId, uint32_t result, uint32_t) {
    TellStartResult(result, userId);
}

void AuxSharePolicy::SetShareSessionId(const std::string& participantId) {
    if (participantId.empty()) return m_annotationAskers.clear();
    if (std::ranges::count(m_annotationAskers, participantId) == 0)
        m_annotationAskers.push_back(participantId);
}

/// Requests are granted when the user's layer opens, and only then the application is told of them. A refusal
/// after that ends the drawing.
tagSDKERR AuxSharePolicy::ResponseAnnotationRequest(int32_t result) {
    if (static_cast<uint32_t>(result) != SDKERR_ANNOTATION_REFUSED) {
        AnswerAnnotationRequest(static_cast<uint32_t>(result));
        return SDKERR_SUCCESS;
    }
    RefuseAnnotation();  // also refuses requests that the application was not told of yet
    return EndDrawingOfParticipants();
}

/// If the user's layer was to open only for these participants, it is not needed any more.
void AuxSharePolicy::RefuseAnnotation() {
    const bool isLayerForAskers = !m_annotationAskers.empty() && !m_annoStatusSet.contains(m_selfUserId);
    AnswerAnnotationRequest(QVOSDK::START_ANNOTATION_REFUSED);
    if (isLayerForAskers) StopShareAnnotation(m_selfUserId);
}

void AuxSharePolicy::AnswerAnnotationRequest(uint32_t answer) {
    ConfInfoRecord* conf = CurrentConf();
    if (!conf || m_annotationAskers.empty()) return LOG(Info) << "not in conf or pid is empty";
    for (const std::string& asker : std::exchange(m_annotationAskers, {})) {
        oko_confctrl_resopnse_annotation(conf->confHandle, answer, asker.c_str());
        if (answer == QVOSDK::START_ANNOTATION_SUCCESS) m_allowedAnnotators.push_back(asker);
    }
}

/// All participants draw on the user's layer, so it ends for them and for the user.
tagSDKERR AuxSharePolicy::EndDrawingOfParticipants() {
    if (m_allowedAnnotators.empty()) {
        LOG(Info) << "no participant has been let draw";
        return SDKERR_SUCCESS;
    }
    m_annotationAskers = std::exchange(m_allowedAnnotators, {});
    AnswerAnnotationRequest(QVOSDK::START_ANNOTATION_REFUSED);
    return StopOwnAnnotation();
}

// ---- Layers. The user and each participant who annotates have one ----

void AuxSharePolicy::StartShareAnnotation(uint32_t userId) {
    m_requestedLayers[userId] = true;
    if (userId == 0) return;  // the user's own layer, which is opened after the first list of participants
    if (userId == m_selfUserId && !m_ownLayerLimit.IsRunning()) m_ownLayerLimit.Start(kLayerTimeout);
    SRTCIndAnnoParam param{};
    CopyText(param.userId, RtcUserIdOf(userId));
    if (const uint32_t refusal = NMXAdaptor::RtcStartIndAnno(param)) {
        AuxAnnoInfo info{};
        info.qvoUserId = userId;
        info.errorCode = refusal;
        OnIndependentAnnoResult(SRTC_ANNO_OWN_START, info);
    }
}
tagSDKERR AuxSharePolicy::StopShareAnnotation(uint32_t userId) {
    LOG(Info) << "stop annotation.";
    const bool hasLayer = std::exchange(m_requestedLayers[userId], false) ||
                          m_annoStatusSet.contains(userId) || IsAnnotating(userId);
    const tagSDKERR result = ErrorCodeConvert(NMXAdaptor::RtcStopIndAnno(RtcUserIdOf(userId)));
    if (userId == m_directLayerUserId) m_directLayerUserId = 0;
    if (userId == m_selfUserId) {
        m_stopLayerAgain.After(result);
        m_allowedAnnotators.clear();
        m_ownLayerLimit.Stop();
    }
    return hasLayer ? result : tagSDKERR{SDKERR_SUCCESS};
}
/// Notes whose layer the application requests from the engine directly. Otherwise that layer would be closed
/// as one that is not wanted any more.
void AuxSharePolicy::ExpectDirectLayer(const EngineId& rtcUserId) {
    m_directLayerUserId = ParticipantUserHelper::GetInstance().GetUserIdByRtcUserId(rtcUserId);
    m_requestedLayers.erase(m_directLayerUserId);
}
void AuxSharePolicy::ForgetDirectLayer() {
    if (m_directLayerUserId != 0) m_requestedLayers[std::exchange(m_directLayerUserId, 0)] = false;
}

/// The engine has not answered the request for the user's layer. A whiteboard has a limit of its own, and may
/// work without that answer.
void AuxSharePolicy::OnOwnLayerTimeOut() {
    const bool isForBoard = m_own.IsWanted() && m_own.Wish().IsWhiteBoard();
    if (!IsLayerAwaited(m_selfUserId) || isForBoard) return;
    AuxAnnoInfo info{};
    info.qvoUserId = m_selfUserId;
    info.errorCode = SDKERR_TIMEOUT;
    OnIndependentAnnoResult(SRTC_ANNO_OWN_START, info);
    StopShareAnnotation(m_selfUserId);  // the layer may be open, or may still open
}

void AuxSharePolicy::OnIndependentAnnoResult(uint32_t status, const AuxAnnoInfo& info) {
    const uint32_t userId = info.qvoUserId;
    const bool isSelf = userId != 0 && userId == m_selfUserId;
    const bool isOwnWb = m_own.IsWanted() && m_own.Wish().IsWhiteBoard();  // shown or requested
    const bool isWbSharing = isOwnWb || GetWbService().IsWbSharing();
    LOG_VALUES(Info, m_selfUserId, userId, isWbSharing, status, isSelf, info.ppix, info.width, info.height,
               info.userId);
    if (status == SRTC_ANNO_OWN_START) return OnLayerStarted(info, isSelf, isWbSharing);
    if (info.errorCode != 0) {
        LOG(Error) << "errorCode: " << info.errorCode;
    } else if (status == SRTC_ANNO_OWN_STOP) {
        m_annoStatusSet.erase(userId);
    }
}

void AuxSharePolicy::OnLayerStarted(const AuxAnnoInfo& info, bool isSelf, bool isWbSharing) {
    const uint32_t userId = info.qvoUserId;
    if (userId == 0) return LOG(Info) << "of a conference that was left";
    const auto request = m_requestedLayers.find(userId);
    // The user's layer may have been requested several times. One answer may come before the end of the
    // share, and another after it.
    const bool isWithoutShare = isSelf && !m_own.IsWanted() && userId != m_directLayerUserId;
    const bool isAbandoned = isWithoutShare || (request != m_requestedLayers.end() && !request->second);
    // The engine may report a layer that is not wanted more than once.
    if (!isAbandoned) m_requestedLayers.erase(userId);
    if (isSelf) m_ownLayerLimit.Stop();

    if (isSelf && !m_annotationAskers.empty()) {
        AnswerAnnotationRequest(StartResult(info.errorCode));
        if (info.errorCode != 0) return;
        if (NMXAdaptor::RtcGetEnableCollaborateShare()) {
            qvoconflogic::CallbackToQvosdkHelper::OnRecvRequestAnnotationNotify();
        }
    }
    if (info.errorCode != 0) {
        LOG(Error) << "errorCode: " << info.errorCode;
        return TellStartResult(StartResult(info.errorCode), userId);
    }
    if (isAbandoned) return void(StopShareAnnotation(userId));  // the share has ended meanwhile
    if (isWbSharing) {
        if (!isSelf) m_annoStatusSet.insert(userId);  // closed when this participant stops annotating
        return LOG(Info) << "in wb share. return.";
    }

    const auto known = m_annoNotifyMap.find(info.userId);
    AuxAnnoInfo annotator = known != m_annoNotifyMap.end() ? known->second : info;
    annotator.qvoUserId = userId;
    if (isSelf) annotator.userNo = UserNoOf(userId);
    const uint32_t result = StartAnnoProc(annotator);
    if (result == 0) {
        LOG(Info) << "anno status true, userId: " << userId;
        m_annoStatusSet.insert(userId);
    } else {
        StopShareAnnotation(userId);
    }
    TellStartResult(StartResult(result), userId);
}

// ---- Strokes. They are shown when their media have started ----

/// Returns the engine's result. The application is also told of a refusal.
uint32_t AuxSharePolicy::StartAnnoProc(const AuxAnnoInfo& info) const {
    LOG(Info) << "start anno media, userNo=" << info.userNo << ", width=" << info.width
              << ", height=" << info.height << ", ppix=" << info.ppix << ", ppiy=" << info.ppiy;
    const uint32_t result =
        CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_START_ANNO,
                             AuxStartAnno{{}, info.width, info.height, 0, info.ppix, info.ppiy, info.userNo});
    if (result != 0) LOG(Error) << "StartAnnoProc failed " << result;
    Tell(&QVOSDK::IQvoPrivateConfShareNotifyCallback::OnUserAnnoStatusNotify, info.qvoUserId, result == 0);
    return result;
}

void AuxSharePolicy::StopAnnoProc(uint32_t userId) {
    LOG(Info) << "stop anno proc.";
    m_annoStatusSet.erase(userId);
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_STOP_ANNO, {.param4 = UserNoOf(userId)});
}

// ---- Who annotates, as the engine reports it ----

void AuxSharePolicy::HandleAnnoStatusChangeNotify(const std::vector<AuxAnnoInfo>& started,
                                                  const std::vector<AuxAnnoInfo>& stopped) {
    // Until the lists of participants have all annotators, they are only remembered.
    bool areUsersKnown = m_selfUserId != 0;
    for (const auto* list : {&started, &stopped}) {
        for (const AuxAnnoInfo& info : *list) {
            if (info.qvoUserId != 0) continue;
            LOG(Info) << "itor.userId = " << info.userId;
            areUsersKnown = false;
        }
    }
    for (const AuxAnnoInfo& info : started) {
        LOG(Info) << "pid=" << info.userId << " recv anno";
        AuxAnnoInfo& annotator = m_annoNotifyMap[info.userId] = info;
        annotator.isSelf = m_selfUserId != 0 && info.qvoUserId == m_selfUserId;
        if (areUsersKnown) HandleAnnotator(annotator);
    }
    for (const AuxAnnoInfo& info : stopped) {
        if (areUsersKnown) {
            // If the user's own layer is still to open, an earlier one has ended.
            const bool isLayerPending = info.qvoUserId != m_selfUserId && IsLayerAwaited(info.qvoUserId);
            if (isLayerPending || m_annoStatusSet.contains(info.qvoUserId))
                StopShareAnnotation(info.qvoUserId);
            Tell(&QVOSDK::IQvoPrivateConfShareNotifyCallback::OnUserAnnoStatusNotify, info.qvoUserId, 0u);
        }
        if (m_annoNotifyMap.erase(info.userId)) LOG(Info) << "pid=" << info.userId << " finish anno";
    }
}

void AuxSharePolicy::HandleAnnotator(const AuxAnnoInfo& info) {
    const auto request = m_requestedLayers.find(info.qvoUserId);
    // The user's layer is not wanted any more.
    const bool isGivenUp = request != m_requestedLayers.end() && !request->second;
    if (IsWatching(info.userId) || (info.isSelf && m_own.IsScreenShown() && !isGivenUp)) {
        const uint32_t result = IsAudience() ? StartAnnoProc(info) : 0;
        TellStartResult(StartResult(result), info.qvoUserId);
        // Last, because it may report a refusal.
        if (!IsAudience() && !info.isSelf) StartShareAnnotation(info.qvoUserId);
    }
    if (info.isSelf) m_own.OnLayerOpened();
}

/// The user begins to watch a share that already has annotations.
void AuxSharePolicy::ShowAnnotationOf(uint32_t userId, const EngineId& rtcUserId) {
    const auto found = m_annoNotifyMap.find(rtcUserId);
    if (found == m_annoNotifyMap.end()) return;
    AuxAnnoInfo& annotator = found->second;
    annotator.qvoUserId = userId;
    MsgCenter::NotifyUI(UIMSG_NOTIFY_DATACONF_START_ANNOTATION_RESULT, 0, !annotator.isSelf);
    if (IsAudience()) {
        StartAnnoProc(annotator);
    } else {
        StartShareAnnotation(userId);
    }
}

void AuxSharePolicy::CheckSwitchRoleState(bool isToAudience) {
    LOG(Info) << "isChangeToAudience = " << isToAudience << ", IsInSharing() = " << IsInSharing();
    if (isToAudience || !IsInSharing()) return;
    for (const auto& [rtcUserId, annotator] : m_annoNotifyMap) {
        const uint32_t userId = annotator.qvoUserId;
        const bool isSeen = IsWatching(rtcUserId) || userId == GetWbService().ShareOwnerId();
        if (userId != 0 && isSeen) StartShareAnnotation(userId);
    }
}

// ---- State ----

bool AuxSharePolicy::IsAnnoStatus(uint32_t userId) {
    const EngineId pid = RtcUserIdOf(userId);
    LOG(Info) << "m_auxShareState.isInScreenShare() = " << IsInScreenShare()
              << ", m_auxWatchMap.count(pid) = " << m_auxWatchMap.count(pid)
              << ", m_annoNotifyMap.count(pid) = " << m_annoNotifyMap.count(pid);
    return IsInScreenShare() && IsWatching(pid) && m_annoNotifyMap.contains(pid);
}

bool AuxSharePolicy::IsUserInAnnotation(uint32_t userId) {
    constexpr uint32_t kAnnotated = 3;
    const auto share = m_auxNotifyMap.find(RtcUserIdOf(userId));
    return share != m_auxNotifyMap.end() && share->second.shareType == kAnnotated;
}
