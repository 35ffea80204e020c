#pragma once

#include "nmx/engine_settings.h"

namespace nmx {

/// Models that work on pictures. Each is loaded at once, and says so.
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

    /// On the engine's thread.
    void TellPackets(const std::string& roomId, uint64_t count);

private:
    static constexpr uint32_t kAbilities = 0x88;  // with a processor of its own for models, and without

    std::atomic<ISRTCInformalEventHandler*> m_handler{nullptr};
    std::atomic<bool> m_hasModel{false};  // for backgrounds
};

}  // namespace nmx
