#pragma once

#include <string>

#include "nmxadaptor/NmxFrameObservers.h"

using PacketObserver = sorvik::nmx::ISRTCPacketFrameObserver;

/// Passes a packet with "ab" and a buffer of this size to the library, as the engine does in an encrypted
/// conference. Returns what the engine sends or plays instead.
inline std::string Pass(uint32_t bufferSize, void (PacketObserver::*method)(sorvik::nmx::SRTCPacket*) =
                                                 &PacketObserver::onSendAudioPacket) {
    unsigned char data[3000] = "ab";
    sorvik::nmx::SRTCPacket packet{};
    packet.data = data;
    packet.dataSize = 2;
    packet.bufferSize = bufferSize;
    (static_cast<PacketObserver&>(NmxFrameObservers::Get().packets).*method)(&packet);
    return {reinterpret_cast<char*>(data), packet.dataSize};
}
