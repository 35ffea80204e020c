// A new level goes out as a numbered notification, which also updates the level beside the pictures. An
// unchanged one only updates the pictures, because their level may have been reset since.

#include "confctrl/media/NetworkLevels.h"

#include <utility>

#include "msgcenter/MsgCenter.h"
#include "msgcenter/NoticeRecords.h"
#include "qvo/notifications.h"

void NetworkLevels::TellOwn(uint32_t level) {
    if (std::exchange(m_own, level) == level) return CallbackToQvosdkHelper::OnLocalNetQualityChanged(level);
    MsgCenter::NotifyUI(UIMSG_NOTIFY_LOCAL_NET_QUALITY_CHANGE, 0, level);
}

void NetworkLevels::TellWindows(const std::vector<tagQvoWndNetQuality>& windows) {
    if (std::exchange(m_windows, windows) == windows)
        return CallbackToQvosdkHelper::OnNetQualityChanged(windows);
    MsgCenter::NotifyUI<UIMSG_NOTIFY_EACH_WND_NET_QUALITY_CHANGE>(0, 0, windows);
}
