#include "confctrl/media/SoundLevels.h"

#include <utility>

#include "msgcenter/MsgCenter.h"
#include "qvo/notifications.h"

void NotifyMicInputLevelChange(uint32_t level) {
    static int64_t told = -1;
    if (std::exchange(told, level) == level) return;
    MsgCenter::NotifyUI(UIMSG_NOTIFY_MIC_INPUT_LEVEL_CHANGE, static_cast<int>(level));
}

void NotifySpkOutputLevelChange(uint32_t level) {
    static int64_t told = -1;
    if (std::exchange(told, level) == level) return;
    MsgCenter::NotifyUI(UIMSG_NOTIFY_SPK_OUTPUT_LEVEL_CHANGE, static_cast<int>(level));
}
