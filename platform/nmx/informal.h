#pragma once

#include "nmx/engine_settings.h"

namespace nmx {

/// Models that change pictures. A model is loaded at once, and the result is reported.
class Informal final : public InformalSettings {
public:
    static Informal& Get();

    uint32_t registerInformalHandler(ISRTCInformalEventHandler* handler) override;
    uint32_t getAICapabilityCount() override { return 1; }  // super resolution
    uint32_t enableSuperResolution(bool enable) override;
    uint32_t getBackgroundProcessAbility() override { return kAbilities; }
    uint32_t loadBackgroundProcessModel(const char* procPath, const char* npuPath, const char* mnnPath,
                                        const char* vinoPath, const char* logPath) override;
    uint32_t setVirtualBackground(uint32_t mode, const char* image) override;
    uint32_t getAbilityMask() override { return kAbilities; }
    uint32_t getAlgoInfo(SRTCAlgoInfo* info) override;
    uint32_t releaseInformal() override;

    /// To be called on the engine's thread.
    void TellPackets(const std::string& roomId, uint64_t count);

private:
    // Works with a special processor for models, and without one.
    static constexpr uint32_t kAbilities = 0x88;

    std::atomic<ISRTCInformalEventHandler*> m_handler{nullptr};
    std::atomic<bool> m_hasModel{false};  // for backgrounds
};

}  // namespace nmx
