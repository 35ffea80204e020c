#pragma once

#include <cstdint>
#include <vector>

#include "msgcenter/LogicTimer.h"
#include "qvo/capi/booking_records.h"
#include "qvo/result_codes.h"
#include "util/Secret.h"

struct tagCONFCTRL_S_CREATE_CONF_RESULT;

/// The creation of one conference, from the request to its result. Logic thread only.
class ConfCreater {
public:
    static constexpr uint32_t kCallOfTwo = 1;  ///< a `callType`

    /// A copy of the application's record that owns its list of attendees.
    class CreateConfParam {
    public:
        CreateConfParam() = default;
        explicit CreateConfParam(const tagQvoCreateConfInfo& info);
        CreateConfParam(const CreateConfParam& other) : CreateConfParam(*other) {}
        CreateConfParam& operator=(const CreateConfParam& other);

        const tagQvoCreateConfInfo& operator*() const { return *m_info; }
        const tagQvoCreateConfInfo* operator->() const { return &*m_info; }
        tagQvoCreateConfInfo* operator->() { return &*m_info; }

    private:
        void PointToAttendees();

        WipedRecord<tagQvoCreateConfInfo> m_info;
        std::vector<tagQvoAttendeeInfo> m_attendees;
    };

    explicit ConfCreater(int32_t confServerType);

    /// Gives the conference up, also if it is still being created: it is left, or ended after SetToEnd.
    void Close();

    /// Sends the request. The answer comes to HandleCreateConfResult.
    tagSDKERR CreateConf(const tagQvoCreateConfInfo& info);
    /// If the answer with this handle belongs to a creation that was given up, tells whether its conference
    /// is to be left or ended. Each such creation is found once. `current` is the creation that waits for an
    /// answer now, or null.
    enum class GivenUp : uint8_t { No, ToLeave, ToEnd };
    static GivenUp TakeGivenUp(uint32_t confHandle, const ConfCreater* current);
    static void GiveUp(uint32_t confHandle, GivenUp fate);  ///< leaves or ends it
    /// Gives up all creations that are not answered yet. Called when the library ends, because the answers
    /// will not be heard any more.
    static void GiveUpAll();

    bool IsAnswerDue() const { return m_isAnswerDue; }
    /// Reports a failure that the servers have not sent, such as a time-out.
    void Fail(uint32_t result);
    /// From now on, Close ends the conference for all participants.
    void SetToEnd() { m_isToEnd = true; }

    /// If the conference was created, it is joined at once. Returns false if there is no conference that can
    /// be joined.
    bool HandleCreateConfResult(uint32_t result, uint32_t confHandle,
                                const tagCONFCTRL_S_CREATE_CONF_RESULT* createResult);
    /// 0 until the conference exists.
    uint32_t GetConfHandle() const { return m_confHandle; }

private:
    tagSDKERR ExecCreateConf();
    void DealCreateConfSuccess(int32_t confServerType, const tagCONFCTRL_S_CREATE_CONF_RESULT& createResult);
    void DealCreateConfFailed(uint32_t result, const tagCONFCTRL_S_CREATE_CONF_RESULT* createResult);

    CreateConfParam m_param;
    uint32_t m_confHandle = 0;
    uint32_t m_requestHandle = 0;  // until the answer; 0 if conference control gives none
    bool m_isAnswerDue = false;
    bool m_isToEnd = false;
    bool m_hasLeftUnanswered = false;  // an unanswered join was left before this creation
    int32_t m_confServerType;
    LogicTimer m_limit;
};
