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

    /// A creation's record with its attendees, all its own.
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

    /// Nobody joins what it has created or still creates: that conference is left, or ended.
    void Close();

    /// Sends the request.
    tagSDKERR CreateConf(const tagQvoCreateConfInfo& info);
    /// Once for each creation that was closed before its answer, which comes with this handle: what is to
    /// become of the conference. `current` waits for an answer as well, or is null.
    enum class GivenUp : uint8_t { No, ToLeave, ToEnd };
    static GivenUp TakeGivenUp(uint32_t confHandle, const ConfCreater* current);
    static void GiveUp(uint32_t confHandle, GivenUp fate);  ///< leaves or ends it
    /// The same with those whose answers nobody will hear: the library ends.
    static void GiveUpAll();

    bool IsAnswerDue() const { return m_isAnswerDue; }
    /// Reports a failure other than the servers' own.
    void Fail(uint32_t result);
    /// Close ends the conference for everybody.
    void SetToEnd() { m_isToEnd = true; }

    /// The created conference is joined at once. False: there is none that could be.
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
    uint32_t m_requestHandle = 0;  // until the answer; 0 when conference control gives none
    bool m_isAnswerDue = false;
    bool m_isToEnd = false;
    bool m_hasLeftUnanswered = false;  // a join before this
    int32_t m_confServerType;
    LogicTimer m_limit;
};
