#pragma once

#include <cstdint>

#include "oko_confctrl/conf_records.h"

/// Somebody takes the user into a conference without a ring. Who accepts is joined by the servers; whoever
/// drops the invitation before has refused it. Logic thread only.
class Invitation {
public:
    Invitation(const tagCONFCTRL_S_CONF_INCOMING_INFO& info, uint32_t confHandle, uint32_t callId)
        : m_info(info), m_confHandle(confHandle), m_callId(callId) {}
    ~Invitation();
    Invitation(const Invitation&) = delete;
    Invitation& operator=(const Invitation&) = delete;

    /// Returns what conference control says. The answer comes as that to a join.
    int Accept();

private:
    const tagCONFCTRL_S_CONF_INCOMING_INFO m_info;
    const uint32_t m_confHandle;
    const uint32_t m_callId;
    bool m_isAccepted = false;
};
