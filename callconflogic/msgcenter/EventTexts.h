#pragma once

#include <cstdint>

#include "msgcenter/OkoMsgData.h"

/// Ends the texts in the record of a conference-control event, in whatever shape the servers have sent them.
void EndEventTexts(uint32_t event, const MsgPayload& data);
