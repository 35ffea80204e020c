#pragma once

#include <cstdint>

#include "msgcenter/OkoMsgData.h"

/// Ends the texts in the record of a conference-control event and in all that it points to, in whatever shape
/// the servers have sent them. There is one for each event.
template <uint32_t event>
void EndEventTexts(const MsgPayload& data);
