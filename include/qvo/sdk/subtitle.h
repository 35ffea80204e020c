#pragma once

// Languages of a conference: language channels, subtitles, and digital humans that interpret.

#include "qvo/types.h"

namespace QVOSDK {

/// Languages of subtitles and interpreters, as the conference server numbers them: 1 is Chinese, 2 is
/// English, and 3 to 16 are other languages. The server names only the languages from 17 on; the application
/// has names of its own for the others.
enum tagTargetLanguageType : uint32_t {
    TARGET_LANGUAGE_DEFAULT = 0,
    TARGET_LANGUAGE_CHINESE = 1,
    TARGET_LANGUAGE_ENGLISH = 2,
    TARGET_LANGUAGE_CUSTOM_FIRST = 17,  ///< the first language that a conference defines itself
    TARGET_LANGUAGE_CUSTOM_LAST = 36,
    TARGET_LANGUAGE_NONE = 37,
};

enum tagSimultaneousInterpretType : uint32_t {
    SIMULTANEOUS_INTERPRET_HUMAN = 0,
    SIMULTANEOUS_INTERPRET_DIGITAL_HUMAN = 1,
};

struct tagConfLanguageChannelInfo {
    char name[256];  ///< empty for the languages up to 16
    char secondName[256];
    uint32_t language;
    uint32_t channel;  ///< only for interpreters; to choose a language channel, use `language`
};

inline constexpr uint32_t kMaxConfLanguages = 31;

struct tagSimuInterpretInfo {
    uint32_t count;
    tagConfLanguageChannelInfo channels[kMaxConfLanguages];
};

struct tagConfSubtitleLanguageInfoList {
    uint32_t count;
    tagConfLanguageChannelInfo languages[kMaxConfLanguages];
};

/// A line of the main speaker while it is being said: the same line comes again, longer or corrected, until
/// `isFinal` is 1. Lines of other speakers come only when they are complete, in a tagSubtitleInfo.
///
/// A digital human that speaks only to its interpreter has no userId, here and in the next record, and its
/// `name` is the account of the main speaker.
struct tagRealTimeSubtitleInfo {
    uint32_t userId;  ///< the speaker
    char text[2048];  ///< empty in the simulated world
    char msg[2048];   ///< what was said
    char name[256];
    char aliasCN[256];
    char aliasEN[256];
    uint32_t extraValue;
    char extraTexts[5][256];
    uint32_t hasExtra;
    uint32_t isFinal;
    uint32_t language;  ///< a tagTargetLanguageType up to 15; 0 for all others
    uint32_t reserved1;
    uint32_t values2[6];  ///< these and the next as the server sent them
    uint32_t values1[2];
};

/// A complete line of any speaker, for example for a transcript.
struct tagSubtitleInfo {
    uint32_t userId;
    char text[2048];  ///< empty in the simulated world
    char msg[2048];   ///< what was said
    char name[256];
    char aliasCN[256];
    char aliasEN[256];
    char sequence[64];
    uint32_t reserved1;
    uint32_t values1[2];
    uint32_t extraValue;
    char extraTexts[5][256];
    uint32_t hasExtra;
    uint32_t isFinal;
    uint32_t language;  ///< a tagTargetLanguageType up to 15; 0 for all others
    uint32_t values2[6];
};

/// What a digital human has to say.
struct tagVirtualHumanDriveInfoNotify {
    char confId[16];  ///< always empty
    uint32_t userId;
    uint32_t state;
    char driveKey[128];
    char driveText[128];
    uint32_t driveValue;
};

struct tagVirtualHumanDriveInfoNotifyList {
    uint32_t count;
    tagVirtualHumanDriveInfoNotify* items;
};

static_assert(sizeof(tagConfLanguageChannelInfo) == 520);
static_assert(sizeof(tagConfSubtitleLanguageInfoList) == 16124);
static_assert(sizeof(tagVirtualHumanDriveInfoNotify) == 284);

}  // namespace QVOSDK
