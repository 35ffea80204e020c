// Subtitles, interpretation, the conference's assistant, and the models of the media engines.

#include "confctrl/CallConfController.h"
#include "confctrl/ConfCtrlManager.h"
#include "confctrl/Interpretation.h"
#include "msgcenter/MsgCenter.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_confctrl/conf_operations.h"
#include "people/ConfInfoRecord.h"
#include "people/CurrentStay.h"
#include "qvo/notifications.h"
#include "qvo/private.h"
#include "qvo/sdk/permissions.h"
#include "rtcadaptor/RTCAdaptor.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sdkimpl/WithConf.h"
#include "telemetry/UtEventNotify.h"
#include "util/LogValues.h"

namespace {

/// The engines number some of the models differently. An unknown model counts as type 1.
constexpr uint32_t EngineModelType(uint32_t modelType) {
    // Types 7 and 8 become 4 and 5. Types 2, 3 and 9 to 12 keep their numbers. The rest become 1,
    // for example 0, 4, 6 and 13; so an incoming 4 does not reach the engines as 4, but an
    // incoming 7 does.
    const bool isShifted = modelType == 7 || modelType == 8;
    const bool isKept = modelType == 2 || modelType == 3 || (modelType >= 9 && modelType <= 12);
    return isShifted ? modelType - 3 : isKept ? modelType : 1;
}

/// For requests that need the conference's handle. Logs nothing if there is none.
int WithConfSilently(auto request) {
    // The two failures have different codes: SDKERR_CONF_NOT_EXIST without a conference, and
    // SDKERR_NO_CONF_HANDLE if there is one whose handle is still 0. The request runs only with a
    // handle that is not 0.
    IConference* conf = GetConfFactory()->GetConfObject();
    if (!conf) return SDKERR_CONF_NOT_EXIST;
    ConfInfoRecord& detail = conf->GetConfDetail();
    return detail.confHandle ? request(detail) : static_cast<int>(SDKERR_NO_CONF_HANDLE);
}

}  // namespace

// ---- Subtitles ----

int ConfSDKInterfaceImpl::OpenSubtitle(uint32_t isOpen) {
    // While changes are deferred, only the wishes are updated and the method reports success
    // without asking the servers.
    if (CallConfController::AreDeviceChangesDeferred()) {  // subtitles are kept as well
        StayWishes& wishes = CurrentWishes();
        // Has to be worked out before hasSubtitles is overwritten. Closing shown subtitles gives
        // true; closing again keeps it true through its own old value, although hasSubtitles is
        // false by then. Opening clears it.
        wishes.areSubtitlesToClose = !isOpen && (wishes.hasSubtitles || wishes.areSubtitlesToClose);
        wishes.hasSubtitles = isOpen != 0;
        wishes.isSubtitleResultDue = isOpen != 0;
        // No answer will come from the servers for this close, so the interface is notified here.
        if (!isOpen) MsgCenter::NotifyUI(UIMSG_NOTIFY_OPEN_SUBTITLE_RESULT);  // the servers are not asked
        return SDKERR_SUCCESS;
    }
    return WithConf({"display_realtime_subtitle fail, conf not exist"}, [&](ConfCtrlManager& control) {
        LOG(Info) << "start";
        const tagSDKERR result = control.OpenSubtitle(isOpen);
        // A result is awaited only if the request was sent successfully, for closing as well as
        // for opening.
        if (result == SDKERR_SUCCESS) CurrentWishes().isSubtitleResultDue = true;
        return result;
    });
}

int ConfSDKInterfaceImpl::SubscribeSubtitleLang(QVOSDK::tagTargetLanguageType language) {
    return GetConfFactory()->SubscribeSubtitleLang(language);
}

int ConfSDKInterfaceImpl::SetAsrLanguage(tagQvoConfSupportLanguageType language) {
    return WithConfSilently([&](ConfInfoRecord& detail) {
        // The conference's record takes the language before the request and keeps it if the
        // request fails. The user's wish below changes only on success.
        detail.subtitleSrcLang = language;
        const int result = oko_confctrl_set_asr_language(detail.confHandle, language);
        if (result == SDKERR_SUCCESS) CurrentWishes().spokenLanguage = language;
        // Comes after the request because the event includes its result. Failed requests are
        // recorded too.
        UtEventNotify::AddUtEventOpenSubtitle(detail.confStatus.confId, detail.isSubtitleOpen != 0, language,
                                              detail.subtitleDstLang, result);
        return result;
    });
}

// ---- Interpretation ----

int ConfSDKInterfaceImpl::SetLanguageChannel(const tagQvoLanguageChannelParam* param) {
    return Interpretation::Current().SetLanguageChannel(*param);
}

int ConfSDKInterfaceImpl::InterpreterConfirm(uint32_t isAccept) {
    LOG(Info) << "isAccept: " << isAccept;
    return WithConfSilently([&](ConfInfoRecord& detail) -> int {
        // Once the user is an interpreter and has confirmed, a further answer is refused, whether
        // it accepts or declines. With only one of the two flags set, the answer goes through.
        if (detail.m_selfInfo.isInterpreter && detail.m_selfInfo.hasConfirm) {
            LOG(Error) << "Parm error";
            return SDKERR_INVALID_ARGUMENT;
        }
        Interpretation& interpretation = Interpretation::Current();
        interpretation.isTaskGivenBack = false;  // the next answer belongs to this request
        const int result = oko_confctrl_interpreter_confirm(detail.confHandle, isAccept != 0);
        // The handle is kept with the answer, so the pending answer can be matched to its
        // conference. A failed request leaves the earlier value.
        if (result == 0) interpretation.unansweredConfirm = {detail.confHandle, isAccept != 0};
        // Declining is noted even if the request fails; accepting is noted only if it succeeds. So
        // a failed accept leaves the earlier wish as it was.
        if (!isAccept || result == 0) CurrentWishes().isTaskAcceptedByUser = isAccept != 0;
        // The user's own languages move to languagesBeforeTask and the wish becomes empty. If it
        // is still empty at a second accept, the saved value is not replaced.
        if (isAccept && result == 0) {  // the user begins with the task's languages
            interpretation.isTaskDeclined = false;
            // They may be kept already, if the user accepts twice.
            if (auto& languages = CurrentWishes().languages)
                interpretation.languagesBeforeTask = std::exchange(languages, std::nullopt);
        }
        // Runs last, after the wish has been set to declined, and only if the request succeeded.
        if (!isAccept && result == 0) interpretation.HandleTaskDeclined();
        return result;
    });
}

// ---- The conference's assistant ----

int ConfSDKInterfaceImpl::InviteIntelligentAssistant() {
    // WithConfHandle calls the function with the conference's handle. Requests with further
    // arguments use a lambda that adds them.
    return WithConfHandle(&oko_confctrl_invite_intelligent_assistant);
}

int ConfSDKInterfaceImpl::RequestInviteIntelligentAssistant() {
    return WithConfHandle(&oko_confctrl_request_invite_intelligent_assistant);
}

int ConfSDKInterfaceImpl::AnswerInviteIntelligentAssistantRequest(const QVOSDK::tagAnswerParam* param) {
    LOG(Info) << "start";
    // The factory gets the answer, but the conference is checked here so that a late answer
    // returns SDKERR_CONF_NOT_EXIST.
    if (!GetConfFactory()->GetConfObject()) return SDKERR_CONF_NOT_EXIST;
    // The factory takes another record type, so the two fields are copied in the order of its
    // members. The copy lives only until this method returns.
    const tagQvoAnswerParam answer{param->isAccept, param->userId};
    return GetConfFactory()->AnswerInviteIntelligentAssistantRequest(&answer);
}

int ConfSDKInterfaceImpl::OperateIntelligentAssistant(QVOSDK::tagIntelligentAssistantOperation operation) {
    return WithConfHandle([&](uint32_t confHandle) {
        return oko_confctrl_operate_intelligent_assistant(confHandle, operation);
    });
}

int ConfSDKInterfaceImpl::SetQuestionAnswerMode(QVOSDK::tagQuestionAnswerMode mode) {
    return WithConfHandle([&](uint32_t confHandle) { return oko_confctrl_set_qa_mode(confHandle, mode); });
}

int ConfSDKInterfaceImpl::SetShowDigitalMan(QVOSDK::tagDigitalManState state) {
    return WithConfHandle([&](uint32_t confHandle) {
        const int result = oko_confctrl_show_digital_man(confHandle, state != 0);
        // The wish follows the request only on success. Any state other than 0 counts as shown.
        if (result == SDKERR_SUCCESS) CurrentWishes().isDigitalManShown = state != 0;
        return result;
    });
}

// ---- Models of the media engines ----

int ConfSDKInterfaceImpl::SetAiModelParam(const tagQvoAiModelParam* param) {
    // Logs the application's numbers, before they are translated for the engines.
    LOG(Info) << "conf type: "
              << SdkPrivateCallConfManager::ConfServerTypeToStr(static_cast<int>(param->confServerType))
              << ", modelType: " << param->modelType << ", loadType: " << param->loadType;
    const uint32_t model = EngineModelType(param->modelType);
    // Only loadType 1 gives 1; any other value gives 0. For example, modelType 8 with loadType 2
    // reaches the engine as model 5 with load 0.
    const uint32_t load = param->loadType == 1;
    switch (param->confServerType) {
        case QVOSDK::CONF_SERVER_RTC:
            return RTCAdaptor::RtcSetAIModelPath(model, load, param->modelPath);
        case QVOSDK::CONF_SERVER_NMX:
            return NMXAdaptor::RtcSetAIModelPath(model, load, param->modelPath);
        // For other server types no engine is told, and the request still counts as successful.
        default:
            return SDKERR_SUCCESS;
    }
}
