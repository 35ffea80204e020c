#pragma once

#include "conffactory/share/AuxShareWbService.h"

/// The whiteboard of a smart board, which draws by itself: media start without a document of their own, and
/// nobody reports that they have.
class AuxShareWbQuorba final : public AuxShareWbService {
public:
    using AuxShareWbService::AuxShareWbService;

private:
    void HandleRecvWbResult(const WbNotifyInfo& info) override;
    void StartMedia() override;
};
