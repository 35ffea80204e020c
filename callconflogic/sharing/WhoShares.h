#pragma once

#include <cstdint>
#include <string>

#include "qvo/capi/member_records.h"

// Keeps track of who shares. Both the media engine and the list of participants report this. Logic thread
// only.

/// A media engine reports that the user or a participant begins or ends a share. `notify` tells the
/// application.
void DealShareState(uint32_t userId, bool isSharing, bool notify);

/// What one list of participants changes about the shares of others.
class ShareChanges {
public:
    ShareChanges();
    void Follow(const tagQvoMemberInfo& member);

    /// Also true if the previous sharer has left, or if the user shares now.
    bool HasAny() const;
    bool IsAnotherSharing() const { return m_isAnotherSharing; }

private:
    const std::string m_previousSharer;
    bool m_isAnotherSharing = false;
    bool m_hasChanged = false;
};
