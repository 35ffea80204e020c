#pragma once

#include <cstdint>
#include <string>

#include "oko_confctrl/server_records.h"
#include "util/Secret.h"

struct ConfInfoRecord;

/// Makes the record with which conference control opens a link to a service of the assistant, for speech or
/// translation. Port 0 stands for the usual port. The record is for one call, because that call takes over
/// its copy of the token.
WipedRecord<tagCONFCTRL_S_START_WSS_PARAM> LinkToService(const std::string& host, uint16_t port,
                                                         const SecretText& token, const ConfInfoRecord& conf);
