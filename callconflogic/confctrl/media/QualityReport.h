#pragma once

#include <cstdint>
#include <string>

#include "oko_confctrl/request_records.h"

/// Tells the application about the network of the user or of a participant.
void TellPoorNetwork(uint32_t userId, bool isSelf, const CmsQualityReport& quality);

/// Whether the media server (MRC) measures all networks, in place of the clients.
bool IsSelfProvingEnabled();

/// The userId of the participant with this id, which may be that of the engine or of the server. 0 if there
/// is none.
uint32_t UserIdOfMedia(const std::string& id);

/// The worst of the three media.
uint32_t WorstStatus(const CmsQualityReport& quality);
