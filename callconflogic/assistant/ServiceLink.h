#pragma once

#include <cstdint>
#include <string>

#include "oko_confctrl/server_records.h"
#include "util/Secret.h"

struct ConfInfoRecord;

/// What conference control takes to open a link to a service of the assistant: the speech or the translation.
/// Port 0 stands for the usual one. The record is for one call, which takes the copy of the token.
WipedRecord<tagCONFCTRL_S_START_WSS_PARAM> LinkToService(const std::string& host, uint16_t port,
                                                         const SecretText& token, const ConfInfoRecord& conf);
