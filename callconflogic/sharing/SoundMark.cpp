/*
 * Tells the engine to mark the sound if the host or the company's setting wants it, and remembers
 * the host's wish.
 */
#include "sharing/SoundMark.h"

#include "sharing/AuxCall.h"
#include "util/Config.h"

static bool s_isWantedByHost = false;

static bool IsMarkWanted() {
    return s_isWantedByHost || Cfg(CFG_DATA_GUARD_AUDIO) != 0;
}

void MarkSound(bool isWantedByHost) {
    s_isWantedByHost = isWantedByHost;
    CallAuxNativeSdkFunc(sorvik::nmx::AUX_NATIVE_SDK_FUNC_SET_DATA_GUARD_AUDIO, {.param1 = IsMarkWanted()});
}

void MarkSoundAgain() {
    // Passes the remembered wish, leaving it unchanged.
    if (IsMarkWanted()) MarkSound(s_isWantedByHost);
}
