// C functions for subtitles and interpretation.

#include "qvo/capi/interpret.h"

#include "sdkimpl/ApiCall.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "util/LogValues.h"
int qvo_conf_open_subtitle(unsigned int isOpen) {
    LOG(Info) << "isOpen: " << isOpen;
    return RunApi([&] { return ConfSDKInterfaceImpl::OpenSubtitle(isOpen); });
}

int qvo_conf_set_asr_language(tagQvoConfSupportLanguageType languageType) {
    LOG(Info) << "in";
    LOG_VALUES(Info, languageType);
    return RunApi([&] { return ConfSDKInterfaceImpl::SetAsrLanguage(languageType); });
}

int qvo_conf_set_local_language(const char* language) {
    LOG(Info) << "language:" << language;
    QVO_REFUSE_IF(!language || !*language, "language error");
    return RunApi([&] { return ConfSDKInterfaceImpl::SetLocalLanguage(language); });
}

int qvo_conf_set_language_channel(tagQvoLanguageChannelParam* channelParam) {
    LOG(Info) << "in";
    QVO_REFUSE_IF(!channelParam, "Parm error");
    LOG_VALUES(Info, channelParam->listenChannel, channelParam->speakChannel,
               channelParam->includeOriginalVoice);
    return RunApi([&] { return ConfSDKInterfaceImpl::SetLanguageChannel(channelParam); });
}

int qvo_conf_interpreter_confirm(unsigned int isAccept) {
    LOG(Info) << "isAccept: " << isAccept;
    return RunApi([&] { return ConfSDKInterfaceImpl::InterpreterConfirm(isAccept); });
}

int qvo_conf_get_ai_capability(tagQvoAICapability* capability) {
    LOG(Info) << "in";
    QVO_REQUIRE(capability);
    return RunApi([&] { return ConfSDKInterfaceImpl::GetAICapability(capability); });
}
