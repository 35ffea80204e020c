#pragma once

#include <cstdint>

#include "oko_confctrl/request_records.h"

/// Tells the application how the network of somebody does.
void TellPoorNetwork(uint32_t userId, bool isSelf, const CmsQualityReport& quality);

/// Whether the media server (MRC) measures everybody's network, in place of the clients.
bool IsSelfProvingEnabled();

/// The worst of the three.
uint32_t WorstStatus(const CmsQualityReport& quality);
