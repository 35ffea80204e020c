#pragma once

#include <cstddef>
#include <cstdint>
#include <map>
#include <optional>
#include <string_view>

#include "oko_confctrl/event_records.h"

struct OkoMsgData;

/// Requests whose answers do not name a conference. An answer may come when the user is in the next
/// conference already, and the application would take it for an answer about that one. So this class counts
/// the requests that are unanswered when the user leaves a conference, and later drops as many answers.
///
/// If the same request is unanswered in the new conference too, the next answer counts for the new
/// conference: the earlier answer may be lost, and the application waits for this one. If a later answer has
/// another result, it is reported as well, because it is not clear which of the two is about this conference.
/// Logic thread only.
class ConfRequests {
public:
    static ConfRequests& GetInstance();

    /// Counts a request that has just been made. Returns `result`, which is what the request has returned.
    ///
    ///     return ConfRequests::Note<CONFCTRL_E_EVT_NMX_LIVE_RESULT>(oko_confctrl_nmx_live(confHandle, 1));
    template <uint32_t answer>
    static int Note(int result) {
        static_assert(OkoEvent<answer>::kParams == OkoEventParams::Result ||
                          OkoEvent<answer>::kParams == OkoEventParams::ResultValue,
                      "this answer names its conference");
        if (result == 0) GetInstance().Count(answer);
        return result;
    }

    /// Whether the user is in a conference or joins one. Outside of a conference, late answers are reported,
    /// because the application knows that they are about the last conference.
    void SetInConf(bool isInConf) { m_isInConf = isInConf; }
    bool IsInConf() const { return m_isInConf; }
    void HandleEndOfStay();

    /// Whether this event answers a request of an earlier conference, and must not be reported in this one.
    /// Call it only once for each event, because it counts the answer.
    bool IsTooLate(const OkoMsgData& event);

private:
    struct Unanswered {
        size_t here = 0;
        size_t earlier = 0;  ///< in conferences that the user has left
        /// The result of the last answer that was reported although it may be an earlier conference's.
        std::optional<uint32_t> unclearResult;
    };

    void Count(uint32_t answer);

    std::map<std::string_view, Unanswered> m_unanswered;  ///< by operation
    bool m_isInConf = false;
};
