#ifndef QVO_CAPI_INTERPRET_H
#define QVO_CAPI_INTERPRET_H

/** Subtitles, languages and interpretation, and what the media engine can do with AI. The rules are those of
 * control.h. */

#include "qvo/types.h"

/** Languages of subtitles and interpretation, as the conference server numbers them: 1 is Chinese, 2 English,
 * 3 to 16 are further ones. Only those that a conference names itself come with a name; the application names
 * the others. */
typedef enum tagQvoConfSupportLanguageType QVO_32BIT {
    QVO_LANGUAGE_DEFAULT = 0,
    QVO_LANGUAGE_CHINESE = 1,
    QVO_LANGUAGE_ENGLISH = 2,
    QVO_LANGUAGE_CUSTOM_FIRST = 17, /**< languages that a conference names itself */
    QVO_LANGUAGE_CUSTOM_LAST = 36,
    QVO_LANGUAGE_NONE = 37
} tagQvoConfSupportLanguageType;

/** The channels that the user hears and, as an interpreter, speaks into: 1 is the original sound, and
 * OnConfSimuInterpretChanged names the others, by their `language`. */
typedef struct tagQvoLanguageChannelParam {
    uint32_t isInterpreter;
    uint32_t listenChannel;
    uint32_t speakChannel;
    uint32_t includeOriginalVoice; /**< mixed into what the user hears; not for a webinar's audience */
    uint32_t excludeOriginalVoiceSubType;
} tagQvoLanguageChannelParam;

typedef struct tagQvoAICapability {
    uint32_t supportBackgroundProcess;
    uint32_t supportSuperResolution;
    uint32_t supportGestureControl; /**< always 0 */
} tagQvoAICapability;

/** Answered by OnOpenSubtitleResult; what is said comes to OnRealTimeSubtitleNotify and, once a line is
 * finished, to OnSubtitleNotify. */
QVO_API int qvo_conf_open_subtitle(unsigned int isOpen);
/** The language that is spoken, for the subtitles. */
QVO_API int qvo_conf_set_asr_language(tagQvoConfSupportLanguageType languageType);
/** The language of the application: "zh-cn" unless it is set, and whatever is not "en-us" counts as Chinese.
 * People are sorted by their names in it, the text beside a recording is written in it, and prompts are also
 * looked for in the folder of `ring_path` with its name. */
QVO_API int qvo_conf_set_local_language(const char* language);
/** One change at a time: until the result of the last one is there, this returns
 * SDKERR_LANGUAGE_CHANNEL_PENDING. Answered by OnSetLanguageChannelResult; the C notification function hears
 * nothing. SDKERR_MEDIA_NOT_READY for who watches a webinar as a live stream, and hears what that plays. */
QVO_API int qvo_conf_set_language_channel(tagQvoLanguageChannelParam* channelParam);
/** Accepts or declines to interpret. Answered by OnInterpreterConfirmResult. SDKERR_INVALID_ARGUMENT for who
 * has accepted already. */
QVO_API int qvo_conf_interpreter_confirm(unsigned int isAccept);
QVO_API int qvo_conf_get_ai_capability(tagQvoAICapability* capability);

#ifdef __cplusplus
static_assert(sizeof(tagQvoLanguageChannelParam) == 20);
#endif

#endif
