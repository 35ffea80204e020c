/*
 * Keeps one current SharePolicy, for either the data conference or the auxiliary stream, and sends
 * sharing calls and events to it. When the mode changes, or a conference ends and the policy asks
 * for a successor, a new policy is made, given the kept settings and then published. Functions
 * that need a policy for several calls take one shared pointer first, so that all the calls reach
 * the same object.
 */
#include "sharing/AuxDataConfMang.h"

#include "msgcenter/MsgMainThreadMgr.h"
#include "msgcenter/OkoMsgData.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_confctrl/join_payloads.h"
#include "people/ConfInfoRecord.h"
#include "people/CurrentConf.h"
#include "qvo/capi/control_records.h"
#include "qvo/sdk/quality_records.h"
#include "telemetry/UtEventNotify.h"
#include "util/Config.h"
#include "util/LogValues.h"
#include "util/ResultCodes.h"

using QVOSDK::tagGeneralWatchItemParam;

AuxDataConfMang& AuxDataConfMang::GetInstance() {
    // Allocated and never deleted, so that threads which still run while the process exits do not
    // meet a destroyed object.
    static auto& instance = *new AuxDataConfMang;
    return instance;
}

AuxDataConfMang::AuxDataConfMang() {
    SwitchSharePolicy();
}

// ---- The policy ----

void AuxDataConfMang::ConfigShareMode(uint32_t mode) {
    LOG(Info) << "current share type: " << mode << ", old type: " << m_shareMode.load();
    // The same mode again keeps the policy and its running share. A change from 0 to 2 makes a new
    // policy, although both modes use the data conference.
    if (m_shareMode.exchange(mode) != mode) SwitchSharePolicy();
}

void AuxDataConfMang::SwitchSharePolicy() {
    Use(IsAuxShareMode() ? MakeAuxSharePolicy() : MakeDataConfSharePolicy());
    LOG(Info) << "switch policy. current: " << m_shareMode.load();
}

/// Another thread may still use the old policy. After its last use, Retire frees it on the logic thread.
void AuxDataConfMang::Use(std::unique_ptr<SharePolicy> policy) {
    // The settings are applied before m_policy.Set, so that no thread gets the new policy without
    // them. Those that the application has not made yet are skipped, which leaves the policy's own
    // defaults.
    policy->SetSuperResolution(m_hasSuperResolution);
    if (m_hiddenWindows) policy->SetSkipPrivacyWindowInfo(*m_hiddenWindows);
    if (m_display) policy->UpdateDisplayInfo(*m_display);
    if (m_dataDotFeq) policy->SetDataDotFeq(*m_dataDotFeq);
    if (m_dataCallback) policy->SetDataCallback(m_dataCallback);
    m_policy.Set({policy.release(), [](SharePolicy* old) { Retire(std::unique_ptr<SharePolicy>(old)); }});
}

void AuxDataConfMang::LeaveConfProc() {
    const std::shared_ptr<SharePolicy> policy = m_policy.Get();
    policy->LeaveConfProc();
    // Asked only after the policy has handled the leaving. A null result keeps the present policy
    // for the next conference.
    if (std::unique_ptr<SharePolicy> next = policy->ForNextConf()) Use(std::move(next));
}
void AuxDataConfMang::LeaveConfByReconnect(uint32_t isLeaveConf) {
    const std::shared_ptr<SharePolicy> policy = m_policy.Get();
    policy->LeaveConfByReconnect(isLeaveConf);
    if (std::unique_ptr<SharePolicy> next = policy->ForNextConf()) Use(std::move(next));
}

void AuxDataConfMang::InitDataConfParams(const tagQvoMobileDataConfParams* params) {
    // Kept here as well as in the engine, because IsSmartBoard answers from it. The pointer is
    // used without a check, so callers must pass a record.
    m_quorbaAnnotationMethod = params->quorbaAnnotationMethod;
    LOG(Info) << "m_quorbaAnnotationMethod = " << params->quorbaAnnotationMethod;
    NMXAdaptor::AuxSetInitParam(params);
}

// ---- Events that need more than the policy ----

void AuxDataConfMang::OnBigParamNotify(const OkoMsgData& msg) {
    const ConfInfoRecord* conf = CurrentConf();
    auto* params = Payload<tagCONFCTRL_S_DATACONF_PARAMS>(msg);
    if (msg.param2 != 0 || !params) {
        LOG(Error) << " HandleBigParamNotify fail, ret : " << msg.param2 << ",objParam :" << params
                   << ", handle: " << msg.param1;
        UtEventNotify::AddUtEventGetConfBigParam(conf ? conf->confStatus.confId : "",
                                                 static_cast<int32_t>(msg.param2), 0, {}, {}, 0);
    }
    // Also called after a failure, so the policy has to expect a result other than 0 and null
    // parameters.
    m_policy.Get()->HandleBigParamNotify(msg.param2, params);
}

void AuxDataConfMang::HandleGeneralWatchAux(const std::vector<tagGeneralWatchItemParam>& items,
                                            std::vector<tagGeneralWatchItemParam>& videos,
                                            std::vector<tagGeneralWatchItemParam>& shares) {
    ConfInfoRecord* conf = CurrentConf();
    // Without a conference, both output lists stay as they were and the policy is not called.
    if (!conf) return LOG(Error) << "conf is null.";
    constexpr auto kBestWhileSaving = QVO_WATCH_360P;  // lower levels are larger pictures
    const bool isSaving = IsSavingMode();
    const uint32_t selfUserId = conf->m_selfInfo.userId;
    const tagGeneralWatchItemParam* whiteBoard = nullptr;

    for (const tagGeneralWatchItemParam& item : items) {
        const bool isWhiteBoard = item.watchType == QVOSDK::WATCH_AUX_WHITEBOARD;
        if (isWhiteBoard || item.watchType == QVOSDK::WATCH_AUX_SHARE) {
            // The user's own id may still be 0. Without the first condition, an item without a
            // user would then be taken for the user's own share.
            if (item.userId != 0 && item.userId == selfUserId) {
                LOG(Error) << "watch error. cannot watch self aux";
                continue;
            }
            shares.push_back(item);
            // Points into `items`, because a later push_back may move the elements of `shares`. If
            // the list names several whiteboards, the last one is watched.
            if (isWhiteBoard) whiteBoard = &item;
            continue;
        }
        videos.push_back(item);
        if (isSaving && item.resolutionLevel < kBestWhileSaving) {
            LOG(Warn) << "lite mode, not support: " << item.resolutionLevel;
            // Only the copy in `videos` changes, and only if it asks for more than 360P. Smaller
            // pictures keep their level, and shares are not limited.
            videos.back().resolutionLevel = kBestWhileSaving;
        }
    }
    LOG_VALUES(Info, videos.size(), shares.size());

    const std::shared_ptr<SharePolicy> policy = m_policy.Get();
    if (whiteBoard) policy->StartWatchWb(whiteBoard->userId);
    policy->UpdateAuxWatchList(shares);
    // A list without a whiteboard ends watching one, so the application has to name it again in
    // each list.
    if (!whiteBoard) policy->StopWatchWb();
}

void AuxDataConfMang::HandleDataRecvReady(uint32_t userNoLow, uint32_t userNoHigh) {
    const std::shared_ptr<SharePolicy> policy = m_policy.Get();
    // The upper half is widened before the shift, because shifting a 32-bit value by 32 is
    // undefined. With 1 as the upper and 2 as the lower half, the number is 4294967298.
    policy->NotifyUIRecvShare(uint64_t{userNoHigh} << 32 | userNoLow);
    // Sent again for each share. Here, unlike in Use, a value that was never set is sent as 0.
    policy->SetDataDotFeq(m_dataDotFeq.value_or(0));
}

void AuxDataConfMang::StartScreenShareNotify(tagSDKERR result) {
    if (!IsAuxShareMode()) return LOG(Error) << "not aux policy. return.";
    const std::shared_ptr<SharePolicy> policy = m_policy.Get();
    policy->StartScreenShareNotify(result);
    policy->SetDataDotFeq(m_dataDotFeq.value_or(0));
}

tagSDKERR AuxDataConfMang::PrepareDataShare(const tagQvoPrepareDataShareInfo& info) {
    return DataConfErrorToSdkError(m_policy.Get()->PrepareDataShare(info));
}

uint32_t AuxDataConfMang::SetDataDotFeq(uint32_t feq) {
    // Kept first, so that a policy made later gets the value too.
    m_dataDotFeq = feq;
    m_policy.Get()->SetDataDotFeq(feq);
    return SDKERR_SUCCESS;
}

void AuxDataConfMang::SetDataCallback(QvoDataCallback callback) {
    m_dataCallback = callback;
    m_policy.Get()->SetDataCallback(callback);
}

void AuxDataConfMang::SetSuperResolution(bool enable) {
    m_hasSuperResolution = enable;
    m_policy.Get()->SetSuperResolution(enable);
}

tagSDKERR AuxDataConfMang::SetSkipPrivacyWindowInfo(const std::vector<QvoWindowHandle>& windowIds) {
    m_hiddenWindows = windowIds;
    return HideWindows();
}

/// During a conference, this is repeated until the library below accepts it. Otherwise participants would see
/// these windows in a share that runs.
tagSDKERR AuxDataConfMang::HideWindows() {
    const tagSDKERR result = m_policy.Get()->SetSkipPrivacyWindowInfo(*m_hiddenWindows);
    // Outside a conference, Again is given success and so does not repeat the call. The caller
    // still gets the real result, and HideWindowsAgain sends the list before the next share.
    m_hideAgain.After(CurrentConf() ? result : tagSDKERR{SDKERR_SUCCESS});
    return result;
}

tagSDKERR AuxDataConfMang::HideWindowsAgain() {
    // HideWindows reads the list without a check, so it may run only after the application has
    // named windows.
    if (!m_hiddenWindows) return SDKERR_SUCCESS;
    const tagSDKERR refusal = HideWindows();
    // An empty list hides nothing, so a refusal of it reveals no window and must not prevent the
    // share.
    return m_hiddenWindows->empty() ? tagSDKERR{SDKERR_SUCCESS} : refusal;
}

tagSDKERR AuxDataConfMang::UpdateDisplayInfo(const tagQvoDisplayInfo& info) {
    m_display = info;
    return m_policy.Get()->UpdateDisplayInfo(info);
}
