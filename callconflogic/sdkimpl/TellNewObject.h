#pragma once

#include "msgcenter/MsgMainThreadMgr.h"
#include "told/ConfNotifyRegulator.h"
#include "told/UIDispatcher.h"

namespace qvoconflogic {

/// Reports the present states to a new callback object, when its setter has returned. An application may
/// replace its object at each report, so the pause keeps it from being told for ever without a moment's rest.
/// Any thread.
template <bool (*tell)()>
void TellNewObject() {
    PostToLogic("TellNewObject", [] {
        static auto& reports = *new ConfNotifyRegulator("TellNewObject", tell);
        reports.Notify(ConfNotifyRegulator::kPauseAfterStates);
    });
}

/// Registers a callback object, and reports the present states to it if it is a new one.
template <bool (*tell)(), class T>
void SetAndTell(T* callback) {
    const bool isNew = callback && callback != Callback<T>().Get();
    UIDispatcher::GetInstance().Set(callback);
    if (isNew) TellNewObject<tell>();
}

}  // namespace qvoconflogic
