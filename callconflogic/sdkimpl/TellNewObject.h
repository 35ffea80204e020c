#pragma once

#include "msgcenter/MsgMainThreadMgr.h"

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

}  // namespace qvoconflogic
