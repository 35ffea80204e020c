#pragma once

#include <utility>

#include "msgcenter/MsgMainThreadMgr.h"

/// Runs `body` on the logic thread: at once if this is the logic thread, otherwise later. For functions that
/// the media engines call on their own threads.
template <class F>
void OnLogicThread(const char* name, F body) {
    MsgMainThreadMgr::IsLogicThread() ? body() : PostToLogic(name, std::move(body));
}
