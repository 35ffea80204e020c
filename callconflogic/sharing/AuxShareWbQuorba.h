#pragma once

#include "sharing/AuxShareWbService.h"

/// A participant's whiteboard, shown on a smart board. A smart board draws by itself, so the media start
/// without a document, and the engine reports no page.
class AuxShareWbQuorba final : public AuxShareWbService {
public:
    using AuxShareWbService::AuxShareWbService;

private:
    void HandleRecvWbResult(const WbNotifyInfo& info) override;
};
