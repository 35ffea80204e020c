#include "nmx/informal.h"

#include "nmx/engine.h"

namespace nmx {

Informal& Informal::Get() {
    static auto& informal = *new Informal;
    return informal;
}

uint32_t Informal::registerInformalHandler(ISRTCInformalEventHandler* handler) {
    if (const uint32_t refusal = Note("registerInformalHandler")) return refusal;
    m_handler = handler;
    return 0;
}

void Informal::TellPackets(const std::string& roomId, uint64_t count) {
    if (ISRTCInformalEventHandler* handler = m_handler)
        handler->onMediaRecvPacketCount(roomId.c_str(), count);
}

uint32_t Informal::enableSuperResolution(bool enable) {
    if (const uint32_t refusal = Note("enableSuperResolution", enable)) return refusal;
    Engine::Get().Raise([this, enable](auto&) {
        ISRTCInformalEventHandler* handler = m_handler;
        if (!handler) return;
        enable ? handler->onLoadVideoSuperResolutionModel(0) : handler->onUnloadVideoSuperResolutionModel(0);
    });
    return 0;
}

uint32_t Informal::loadBackgroundProcessModel(const char* procPath, const char* npuPath, const char* mnnPath,
                                              const char* vinoPath, const char* logPath) {
    const uint32_t refusal =
        Note("loadBackgroundProcessModel", procPath, npuPath, mnnPath, vinoPath, logPath);
    if (refusal) return refusal;
    Engine::Get().Raise([](auto& handler) { handler.onBackGroundProcessAbilityNotify(kAbilities); });
    return 0;
}

uint32_t Informal::setVirtualBackground(uint32_t mode, const char* image) {
    if (const uint32_t refusal = Note("setVirtualBackground", mode, image)) return refusal;
    Engine::Get().Raise([](auto& handler) { handler.onBackGroundProcessResultNotify(0); });
    return 0;
}

}  // namespace nmx
