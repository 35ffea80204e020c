#pragma once

#include <cstdint>
#include <string>

#include "qvo/capi/member_records.h"

// Who shares: the media engine and the attendee list both tell. Logic thread only.

/// Somebody begins or ends a share, as a media engine sees it. `notify` tells the application.
void DealShareState(uint32_t userId, bool isSharing, bool notify);

/// What one attendee list changes about the shares of others.
class ShareChanges {
public:
    ShareChanges();
    void Follow(const tagQvoMemberInfo& member);

    /// Also when whoever has shared is gone, or the user shares instead.
    bool HasAny() const;
    bool IsAnotherSharing() const { return m_isAnotherSharing; }

private:
    const std::string m_previousSharer;
    bool m_isAnotherSharing = false;
    bool m_hasChanged = false;
};
