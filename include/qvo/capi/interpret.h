#ifndef QVO_CAPI_INTERPRET_H
#define QVO_CAPI_INTERPRET_H

/** Subtitles, languages and interpreters, and what the media engine can do with AI. The rules for calls are
 * those of control.h. */

#include "qvo/types.h"

/** Languages of subtitles and interpreters, as the conference server numbers them: 1 is Chinese, 2 is
 * English, and 3 to 16 are other languages. The server names only the languages from 17 on; the application
 * has names of its own for the others. */
typedef enum tagQvoConfSupportLanguageType QVO_32BIT {
    QVO_LANGUAGE_DEFAULT = 0,
    QVO_LANGUAGE_CHINESE = 1,
    QVO_LANGUAGE_ENGLISH = 2,
    QVO_LANGUAGE_CUSTOM_FIRST = 17, /**< the first language that a conference defines itself */
    QVO_LANGUAGE_CUSTOM_LAST = 36,
    QVO_LANGUAGE_NONE = 37
} tagQvoConfSupportLanguageType;

/** The language channels that the user hears and, as an interpreter, speaks into. Channel 1 is the original
 * sound. For the others, take the field `language` from the report OnConfSimuInterpretChanged. */
typedef struct tagQvoLanguageChannelParam {
    uint32_t isInterpreter;
    uint32_t listenChannel;
    uint32_t speakChannel;
    uint32_t
        includeOriginalVoice; /**< 1: the user also hears the original sound. Not for a webinar's audience */
    uint32_t excludeOriginalVoiceSubType;
} tagQvoLanguageChannelParam;

typedef struct tagQvoAICapability {
    uint32_t supportBackgroundProcess;
    uint32_t supportSuperResolution;
    uint32_t supportGestureControl; /**< always 0 */
} tagQvoAICapability;

/** Switches subtitles on or off. Answered by OnOpenSubtitleResult.
 *
 * OnRealTimeSubtitleNotify brings the main speaker's words while they are being said, and OnSubtitleNotify
 * brings each line when it is complete. The words of other speakers come only as complete lines, so that
 * lines of several speakers do not alternate on the screen. */
QVO_API int qvo_conf_open_subtitle(unsigned int isOpen);
/** Sets the language that the user speaks, for the subtitles. */
QVO_API int qvo_conf_set_asr_language(tagQvoConfSupportLanguageType languageType);
/** Sets the language of the application: "en-us", or "zh-cn", which is the default. All other values count as
 * Chinese. The list of participants is sorted in this language, and the text file beside a recording is
 * written in it. Prompts are also looked for in the folder of `ring_path` that has its name. */
QVO_API int qvo_conf_set_local_language(const char* language);
/** Chooses the language channels. Answered by OnSetLanguageChannelResult; the C notification function is not
 * told. Returns SDKERR_LANGUAGE_CHANNEL_PENDING until the result of the last choice has come, and
 * SDKERR_MEDIA_NOT_READY while the user watches a webinar as a live stream. */
QVO_API int qvo_conf_set_language_channel(tagQvoLanguageChannelParam* channelParam);
/** Accepts or refuses to be an interpreter. Answered by OnInterpreterConfirmResult. Returns
 * SDKERR_INVALID_ARGUMENT if the user has already accepted. */
QVO_API int qvo_conf_interpreter_confirm(unsigned int isAccept);
QVO_API int qvo_conf_get_ai_capability(tagQvoAICapability* capability);

#ifdef __cplusplus
static_assert(sizeof(tagQvoLanguageChannelParam) == 20);
#endif

#endif
