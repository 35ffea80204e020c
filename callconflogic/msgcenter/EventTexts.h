#pragma once

#include <cstdint>

#include "msgcenter/OkoMsgData.h"

/// Puts a terminating zero into each text field of an event's record, and of the records that it points to,
/// because the servers may have left it out. There is one such function for each event of conference control.
template <uint32_t event>
void EndEventTexts(const MsgPayload& data);
