#pragma once

#include "msgcenter/MsgMainThreadMgr.h"
#include "told/UIDispatcher.h"

namespace qvoconflogic {

/// Reports the present states to a callback object, when its setter has returned. Any thread.
inline void TellNewObject(const void* callback, void (*tell)()) {
    static const void* s_beingTold = nullptr;  // logic thread only
    // An object that registers itself again in one of these reports would otherwise be told for ever.
    const bool isBeingTold = MsgMainThreadMgr::IsLogicThread() && callback == s_beingTold;
    if (!callback || isBeingTold) return;
    PostToLogic("TellNewObject", [=] {
        s_beingTold = callback;
        tell();
        AfterTask("TellNewObject", [] { s_beingTold = nullptr; });
    });
}

/// Registers a callback object, and reports the present states to it if it is a new one. If the application
/// registers the same object again at each report, on a thread of its own, it must not be told for ever.
template <class T>
void SetAndTell(T* callback, void (*tell)()) {
    const bool isNew = callback != Callback<T>().Get();
    UIDispatcher::GetInstance().Set(callback);
    if (isNew) TellNewObject(callback, tell);
}

}  // namespace qvoconflogic
