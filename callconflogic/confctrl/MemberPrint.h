#pragma once

#include "oko_confctrl/participant_records.h"
#include "oko_confctrl/status_records.h"

// Write the server's lists to the log as they come.

void PrintMemberInfo(const tagCONFCTRL_S_CONF_STATUS& list);
void PrintAudienceInfo(const tagCONFCTRL_S_AUDIENCE_LIST& list);
void PrintWaitingInfo(const tagCONFCTRL_S_WAITING_LIST& list);
