#include "qvo/capi/interpret.h"

#include "sdkimpl/ApiCall.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "util/LogValues.h"

using Impl = ConfSDKInterfaceImpl;

int qvo_conf_open_subtitle(unsigned int isOpen) {
    LOG(Info) << "isOpen: " << isOpen;
    return RunApi([&] { return Impl::OpenSubtitle(isOpen); });
}

int qvo_conf_set_asr_language(tagQvoConfSupportLanguageType languageType) {
    LOG(Info) << "in";
    LOG_VALUES(Info, languageType);
    return RunApi([&] { return Impl::SetAsrLanguage(languageType); });
}

int qvo_conf_set_local_language(const char* language) {
    LOG(Info) << "language:" << language;
    QVO_REFUSE_IF(!language || !*language, "language error");
    return RunApi([&] { return Impl::SetLocalLanguage(language); });
}

int qvo_conf_set_language_channel(tagQvoLanguageChannelParam* channelParam) {
    LOG(Info) << "in";
    QVO_REFUSE_IF(!channelParam, "Parm error");
    LOG_VALUES(Info, channelParam->listenChannel, channelParam->speakChannel,
               channelParam->includeOriginalVoice);
    return RunApi([&] { return Impl::SetLanguageChannel(channelParam); });
}

int qvo_conf_interpreter_confirm(unsigned int isAccept) {
    LOG(Info) << "isAccept: " << isAccept;
    return RunApi([&] { return Impl::InterpreterConfirm(isAccept); });
}

int qvo_conf_get_ai_capability(tagQvoAICapability* capability) {
    LOG(Info) << "in";
    QVO_REQUIRE(capability);
    return RunApi([&] { return Impl::GetAICapability(capability); });
}
