#pragma once

#include <cstdint>
#include <string>

#include "oko_confctrl/request_records.h"

/// Tells the application how the network of somebody does.
void TellPoorNetwork(uint32_t userId, bool isSelf, const CmsQualityReport& quality);

/// Whether the media server (MRC) measures everybody's network, in place of the clients.
bool IsSelfProvingEnabled();

/// Whom an engine or a media server means, which know people by their id in the engine or at the server. 0
/// for nobody known.
uint32_t UserIdOfMedia(const std::string& id);

/// The worst of the three.
uint32_t WorstStatus(const CmsQualityReport& quality);
