#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "msgcenter/MsgTable.h"
#include "oko_confctrl/event_payloads.h"
#include "qvo/capi/member_records.h"

struct ConfInfoRecord;
struct PictureUser;
class IConference;

/// What all participants are to see: one participant, a picture composed of several, or what each of them
/// chooses. Each conference has one object. Logic thread only.
class ConfViews {
public:
    /// The userIds of the participants that the servers show to all.
    struct People {
        uint32_t rollCallUserId = 0;
        uint32_t broadCastUserId = 0;
        uint32_t broadCastAuxPicUserId = 0;
        /// While all others see the user, the user sees this participant.
        uint32_t watchUserId = 0;
        uint32_t viewType = 0;
    };

    explicit ConfViews(IConference& conf);
    ~ConfViews();
    void Close() { m_messages.Close(); }  ///< handles no more events
    void Clear();                         ///< the conference is joined anew, or another one is joined

    // ---- With each attendee list ----
    void HandleConfModeTypeChange(const People& people);
    void HandleBroadcastAuxPicNotify(const People& people);
    /// Reports the composed picture again. It names participants by number, and a new list may contain more
    /// of them.
    void ReplayCustomMultiPic();

private:
    bool HandleRollCallNotify(const People& people);
    uint32_t ModeOfOneShown() const;
    bool HandleBroadcastNotify(const People& people);
    bool StoreViewIfNew(uint32_t People::*shown, const People& people);
    uint32_t WatchedFor(uint32_t shown, const People& people) const;
    void NotifyUIConfModeTypeChange(uint32_t mode);
    std::string ConfModeText(uint32_t mode) const;

    void HandleCustomMultiPicNotify(const OkoMsgData& msg);
    void HandleParticipantViewNotify(const OkoMsgData& msg);
    void HandleServerMultiPicNotify(const OkoMsgData& msg);
    void HandleCustomMultiPicCommon(const CONFCTRL_S_CUSTOM_MULTIPIC_INFO& layout);
    void ApplyCustomMultiPic(const CONFCTRL_S_CUSTOM_MULTIPIC_INFO& layout);
    void ShowCustomMultiPic(const CONFCTRL_S_CUSTOM_MULTIPIC_INFO& layout);
    static uint32_t FindPictureUser(const CONFCTRL_S_MULTIPIC_USER& picture, PictureUser& user);

    ConfInfoRecord& Detail() const;
    bool IsOfThisConf(const OkoMsgData& msg) const;
    static const MsgRow<ConfViews> kMessages[];

    IConference& m_conf;
    uint32_t m_modeType = 0;  // as last reported
    People m_people;          // as last reported
    // Whether the roll call began after the broadcast, if there are both.
    bool m_isRollCallNewer = false;
    // The last picture that was received, whether shown or not, and the one in force.
    std::unique_ptr<CONFCTRL_S_CUSTOM_MULTIPIC_INFO> m_receivedMultiPic;
    std::unique_ptr<CONFCTRL_S_CUSTOM_MULTIPIC_INFO> m_customMultiPic;
    std::optional<tagQvoCustomMultiPicInfo> m_toldMultiPic;
    MsgTable<ConfViews> m_messages;
};
