#pragma once

#include "sharing/AuxShareWbService.h"

/// A whiteboard as a smart board sees it. It draws by itself: media start without a document, and nobody
/// tells of a page.
class AuxShareWbQuorba final : public AuxShareWbService {
public:
    using AuxShareWbService::AuxShareWbService;

private:
    void HandleRecvWbResult(const WbNotifyInfo& info) override;
};
