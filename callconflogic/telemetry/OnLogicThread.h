#pragma once

#include <utility>

#include "msgcenter/MsgMainThreadMgr.h"

/// For functions that media engines call from threads of their own: at once on the logic thread, later from
/// any other.
template <class F>
void OnLogicThread(const char* name, F body) {
    MsgMainThreadMgr::IsLogicThread() ? body() : PostToLogic(name, std::move(body));
}
