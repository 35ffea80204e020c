#pragma once

#include <cstdint>

#include "oko_confctrl/conf_records.h"

/// An invitation by which a participant brings the user into a conference without a ring. After Accept, the
/// servers let the user join. If the object is destroyed before that, the invitation is refused. Logic thread
/// only.
class Invitation {
public:
    Invitation(const tagCONFCTRL_S_CONF_INCOMING_INFO& info, uint32_t confHandle, uint32_t callId)
        : m_info(info), m_confHandle(confHandle), m_callId(callId) {}
    ~Invitation();
    Invitation(const Invitation&) = delete;
    Invitation& operator=(const Invitation&) = delete;

    /// Returns the result of conference control. The answer comes like the answer to a join.
    int Accept();

private:
    const tagCONFCTRL_S_CONF_INCOMING_INFO m_info;
    const uint32_t m_confHandle;
    const uint32_t m_callId;
    bool m_isAccepted = false;
};
