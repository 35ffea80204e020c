/*
 * Gives the microphone and the loudspeaker one process-wide SoundLevel each, and sends levels to
 * the interface; the notify functions do not filter repeats, which SoundLevel::Change detects.
 */
#include "confctrl/media/SoundLevels.h"

#include "msgcenter/MsgCenter.h"
#include "qvo/notifications.h"

SoundLevel& SoundLevel::OfMic() {
    static SoundLevel level;
    return level;
}

SoundLevel& SoundLevel::OfSpeaker() {
    static SoundLevel level;
    return level;
}

void NotifyMicInputLevelChange(uint32_t level) {
    MsgCenter::NotifyUI(UIMSG_NOTIFY_MIC_INPUT_LEVEL_CHANGE, static_cast<int>(level));
}

void NotifySpkOutputLevelChange(uint32_t level) {
    MsgCenter::NotifyUI(UIMSG_NOTIFY_SPK_OUTPUT_LEVEL_CHANGE, static_cast<int>(level));
}
