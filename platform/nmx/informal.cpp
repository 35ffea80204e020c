#include "nmx/informal.h"

#include "nmx/nmx_engine.h"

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
    const sim::Fate fate = Engine::Get().Happen("enableSuperResolution", enable);
    if (fate.refusal) return static_cast<uint32_t>(fate.refusal);
    Engine::Get().Answer(fate, [this, enable, failure = fate.failure](auto&) {
        ISRTCInformalEventHandler* handler = m_handler;
        if (!handler) return;
        enable ? handler->onLoadVideoSuperResolutionModel(failure)
               : handler->onUnloadVideoSuperResolutionModel(failure);
    });
    return 0;
}

uint32_t Informal::loadBackgroundProcessModel(const char* procPath, const char* npuPath, const char* mnnPath,
                                              const char* vinoPath, const char* logPath) {
    const sim::Fate fate = Engine::Get().Happen("loadBackgroundProcessModel", procPath, npuPath, mnnPath,
                                                vinoPath, logPath, kAbilities);
    if (!fate.refusal) m_hasModel = !fate.failure;
    return static_cast<uint32_t>(fate.refusal);
}
uint32_t Informal::releaseInformal() {
    if (const uint32_t refusal = Note("releaseInformal")) return refusal;
    m_hasModel = false;
    return 0;
}

uint32_t Informal::setVirtualBackground(uint32_t mode, const char* image) {
    const uint32_t refusal = Note("setVirtualBackground", mode, image);
    return refusal ? refusal : mode != 0 && !m_hasModel;
}
uint32_t Informal::getAlgoInfo(SRTCAlgoInfo* info) {
    if (const uint32_t refusal = Note("getAlgoInfo")) return refusal;
    *info = {};
    if (!m_hasModel) return 0;
    info->mask = kAbilities;
    Put(info->name, "portrait");
    Put(info->version, "1.0");
    return 0;
}

}  // namespace nmx
