/*
 * Decides whether all see a called participant, a broadcast one, a composed picture or a free
 * view, and reports each change of that mode. Attendee lists enter through
 * HandleConfModeTypeChange and layouts through HandleCustomMultiPicCommon; both paths work out a
 * mode, compare it with m_modeType and report through NotifyUIConfModeTypeChange. They share
 * m_people, m_isRollCallNewer and the conference's confStatus, so what one path stores affects
 * what the other decides. Layouts name participants by number, so they are kept until an attendee
 * list has arrived, and ReplayCustomMultiPic can apply them again.
 */
#include "confctrl/ConfViews.h"

#include <algorithm>
#include <tuple>

#include "confctrl/CallConfController.h"
#include "confctrl/IConference.h"
#include "devicemgr/DeviceManager.h"
#include "oko_confctrl/event_payloads.h"
#include "oko_confctrl/events.h"
#include "people/ConfInfoRecord.h"
#include "people/CurrentStay.h"
#include "people/ParticipantUserHelper.h"
#include "people/People.h"
#include "qvo/sdk/attendee.h"
#include "qvo/sdk/views.h"
#include "qvo_utils/public_util.h"
#include "telemetry/UtEventNotify.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Copy.h"
#include "util/Log.h"
#include "util/LogValues.h"

using namespace QVOSDK;

namespace {

using Layout = CONFCTRL_S_CUSTOM_MULTIPIC_INFO;

/// In a composed picture: the participant may use any device. In a list: the participant has no account.
constexpr int32_t kAnyDevice = 99;

// The count comes from the message. Loops over picInfos and places use this capped value, so they
// do not go past kMaxMultiPictures.
uint32_t PictureCount(const Layout& layout) {
    return std::min(layout.picNum, kMaxMultiPictures);
}

/// Compares which participants are shown and where, and whether the view is locked. `watchPid` is not
/// compared.
bool IsSameLayout(const Layout& a, const Layout& b) {
    const auto commonFields = [](const Layout& l) {
        return std::tuple(l.picNum, l.picMode, l.activeIndex, l.isChairViewMultiPic, l.lockView, l.mode,
                          l.totalWidth, l.totalHeight, copying::TextOf(l.operatorName));
    };
    const auto picture = [](const Layout& l, uint32_t i) {
        const CONFCTRL_S_MULTIPIC_USER& user = l.picInfos[i];
        const CONFCTRL_S_MULTIPIC_PLACE& place = l.places[i];
        return std::tuple(copying::TextOf(user.number), user.reserved1, user.isSharing, user.deviceType,
                          place.picIndex, place.left, place.top, place.width, place.height);
    };
    if (commonFields(a) != commonFields(b)) return false;
    // picNum is among the common fields, so both layouts have the same count here.
    for (uint32_t i = 0; i < PictureCount(a); ++i) {
        if (picture(a, i) != picture(b, i)) return false;
    }
    return true;
}

/// Chooses among the participants with this number. Those with an account come first, then those who are
/// still in the conference, then the earliest. Returns 0 if there is none.
uint32_t GetPreferredMemberUserId(const std::string& number) {
    std::vector<tagQvoMemberInfo> people;
    for (const uint32_t userId : ParticipantUserHelper::GetInstance().BuildIdLists(number)) {
        tagQvoMemberInfo member{};
        if (GetMemberOrAudienceInfo(userId, &member)) people.push_back(member);
    }
    // The smallest key wins, compared from left to right, and false sorts before true. Someone
    // with an account and state 1 is thus preferred to someone without an account and state 0.
    // addTime is compared as text and matters only if the first two are equal.
    const auto key = [](const tagQvoMemberInfo& member) {
        const bool isUnregistered = member.clientDeviceType == kAnyDevice;
        return std::tuple(isUnregistered, member.state, copying::TextOf(member.addTime));
    };
    const auto preferred = std::ranges::min_element(people, {}, key);
    return preferred == people.end() ? 0 : preferred->userId;
}

}  // namespace

const MsgRow<ConfViews> ConfViews::kMessages[] = {
    {CONFCTRL_E_EVT_CUSTOM_BROADCAST_MULTIPIC_NOTIFY, &ConfViews::HandleCustomMultiPicNotify},
    {CONFCTRL_E_EVT_CONFCTRL_SERVER_MULTIPIC_NOTIFY, &ConfViews::HandleServerMultiPicNotify},
    {CONFCTRL_E_EVT_PARTICIPANT_VIEW_NOTIFY, &ConfViews::HandleParticipantViewNotify},
};

ConfViews::ConfViews(IConference& conf)
    : m_conf(conf), m_messages(*this, kMessages, CK_MSG_MODULE_OKO, &ConfViews::IsOfThisConf) {}
ConfViews::~ConfViews() = default;

void ConfViews::Clear() {
    // CurrentRejoin().shownToAll is not reset here. HandleConfModeTypeChange needs it after a
    // break to tell whether the roll call or the broadcast was newer.
    m_modeType = 0;
    m_people = {};
    m_isRollCallNewer = false;
    m_receivedMultiPic.reset();
    m_customMultiPic.reset();
    m_toldMultiPic.reset();
}

bool ConfViews::IsOfThisConf(const OkoMsgData& msg) const {
    return m_conf.IsAboutThisConf(msg);
}

ConfInfoRecord& ConfViews::Detail() const {
    return m_conf.GetConfDetail();
}

// ---- One participant for everybody, as each attendee list tells ----

void ConfViews::HandleConfModeTypeChange(const People& people) {
    const ConfStatus& status = Detail().confStatus;
    LOG_FREQUENT(Info) << "notifyInfo.rollCallUserId = " << people.rollCallUserId
                       << ", notifyInfo.broadCastUserId = " << people.broadCastUserId
                       << ", notifyInfo.viewType = " << people.viewType
                       << ", notifyInfo.watchUserId = " << people.watchUserId
                       << ", confModeType = " << status.confModeType
                       << ", participantLockView = " << status.participantLockView;
    // A list that begins both does not tell which is newer. Then all participants see the broadcast, unless
    // the library knows from before a break that the roll call is newer.
    const bool doBothBegin = people.rollCallUserId && people.broadCastUserId && !m_people.rollCallUserId &&
                             !m_people.broadCastUserId;
    // A reference: what is assigned to it below is what the first list after a break is compared
    // with.
    auto& before = CurrentRejoin().shownToAll;
    // If the broadcast is the same as before but the roll call is not, the roll call must have
    // begun later. For example, with broadcast 7 and no roll call before, a list with broadcast 7
    // and roll call 5 makes the roll call the newer one.
    const bool isRollCallKnownNewer =
        people.broadCastUserId == before.broadCastUserId &&
        (before.isRollCallNewer || people.rollCallUserId != before.rollCallUserId);
    // Whichever is handled last comes to the front. With roll call 5 and broadcast 7, this call
    // stores 5, then the broadcast clears m_isRollCallNewer, and the second roll call step finds 5
    // unchanged and leaves the flag alone. Without this extra call, the roll call would end up in
    // front.
    if (doBothBegin && !isRollCallKnownNewer) HandleRollCallNotify(people);
    const bool isBroadcastNew = HandleBroadcastNotify(people);
    const bool isRollCallNew = HandleRollCallNotify(people);
    // The first list after a break may not contain them yet.
    if (Detail().m_hasRecvPartInfo || m_people.rollCallUserId || m_people.broadCastUserId)
        before = {m_people.rollCallUserId, m_people.broadCastUserId, m_isRollCallNewer};
    m_people.viewType = people.viewType;
    // By now m_people is up to date and the callbacks for single participants have gone out. Only
    // the mode is held back while the view is locked; ShowCustomMultiPic reports the locked mode.
    if (status.participantLockView) {
        LOG_FREQUENT(Info) << "lockview is true, return. ";
        return;
    }

    const bool isComposed = status.confModeType == CONF_MODE_MULTI_PICTURE;
    const uint32_t oneShown = ModeOfOneShown();
    // With a composed conference, roll call 5 and viewType 0, the mode is the roll call. With
    // viewType 1, or once no one is called or broadcast, it is the composed picture.
    const bool isCompositionSeen = isComposed && (people.viewType == 1 || oneShown == CONF_MODE_FREE);
    const uint32_t mode = isCompositionSeen ? CONF_MODE_MULTI_PICTURE : oneShown;
    // Forgetting the layouts makes the next one count as new even if it is identical, and leaves
    // ReplayCustomMultiPic nothing to apply.
    if (mode != CONF_MODE_MULTI_PICTURE) {
        m_customMultiPic.reset();
        m_receivedMultiPic.reset();
        m_toldMultiPic.reset();
    }
    // The mode may stay the same while the participant changes, for example from broadcast 7 to
    // broadcast 8. That is reported too.
    if (mode != m_modeType || isBroadcastNew || isRollCallNew) NotifyUIConfModeTypeChange(mode);
}

/// The mode in which all see one participant, or CONF_MODE_FREE if no participant is called or broadcast.
uint32_t ConfViews::ModeOfOneShown() const {
    // The flag matters only if both are set: with roll call 5 and broadcast 7, true gives the roll
    // call and false the broadcast.
    const bool isRollCall = m_people.rollCallUserId && (m_isRollCallNewer || !m_people.broadCastUserId);
    return isRollCall ? CONF_MODE_ROLL_CALL : m_people.broadCastUserId ? CONF_MODE_BROADCAST : CONF_MODE_FREE;
}

/// True if a participant is broadcast who was not before.
bool ConfViews::HandleBroadcastNotify(const People& people) {
    if (people.broadCastUserId == 0) {
        // The exchange clears the stored userId and returns the old one, so the end of a broadcast
        // is reported once, however many lists without one follow.
        if (std::exchange(m_people.broadCastUserId, 0) != 0) {
            LOG(Info) << "cancel broadcast";
            CallbackToQvosdkHelper::OnBroadcastInfoChanged(0, 0, 0);
            // This applies only to a roll call that is unchanged. A new or ended one is reported
            // by HandleRollCallNotify, which runs next.
            if (people.rollCallUserId && people.rollCallUserId == m_people.rollCallUserId &&
                !m_isRollCallNewer) {
                // The broadcast had replaced the roll call, which is shown again now.
                CallbackToQvosdkHelper::OnRollCallInfoChanged(1, people.rollCallUserId,
                                                              WatchedFor(people.rollCallUserId, people));
                // With watchUserId and the flag already updated, StoreViewIfNew finds nothing new
                // in the roll call that follows, and it is not reported twice.
                m_people.watchUserId = people.watchUserId;
                m_isRollCallNewer = true;
            }
        }
        return false;
    }
    // Also passes if the broadcast is the same but the user, being the one broadcast, now sees
    // someone else.
    if (!StoreViewIfNew(&People::broadCastUserId, people)) return false;
    CallbackToQvosdkHelper::OnBroadcastInfoChanged(1, people.broadCastUserId,
                                                   WatchedFor(people.broadCastUserId, people));
    // Set only after StoreViewIfNew, which reads the old value to learn which view was in front.
    m_isRollCallNewer = false;
    return true;
}

void ConfViews::HandleBroadcastAuxPicNotify(const People& people) {
    const uint32_t userId = people.broadCastAuxPicUserId;
    // Stores and compares in one step. Userid 0 after another one reports the end; 0 after 0
    // reports nothing. This picture has no part in choosing the mode.
    if (std::exchange(m_people.broadCastAuxPicUserId, userId) == userId) return;
    LOG(Info) << "broadcast aux pic: " << userId;
    CallbackToQvosdkHelper::OnBroadcastAuxPicInfoChanged(userId != 0, userId, people.watchUserId);
}

/// True if another participant is called than before.
bool ConfViews::HandleRollCallNotify(const People& people) {
    const ConfInfoRecord& detail = Detail();
    if (people.rollCallUserId == 0) {
        // The old userId is kept because the usage event still names who had been called.
        if (const uint32_t called = std::exchange(m_people.rollCallUserId, 0)) {
            LOG(Info) << "cancel roll call";
            CallbackToQvosdkHelper::OnRollCallInfoChanged(0, 0, 0);
            UtEventNotify::AddUtEventRollcallAttendee(detail.confStatus.confId, 0, called);
            // The roll call had replaced the broadcast, which is shown again now.
            if (m_people.broadCastUserId && m_isRollCallNewer) {
                // HandleBroadcastNotify has already run for the same list, so m_people holds the
                // current broadcast. Had that broadcast just begun, it would have cleared
                // m_isRollCallNewer, and this second report would not be made.
                CallbackToQvosdkHelper::OnBroadcastInfoChanged(1, m_people.broadCastUserId,
                                                               WatchedFor(m_people.broadCastUserId, people));
                m_people.watchUserId = people.watchUserId;
            }
        }
        // Without a roll call the broadcast counts as the view in front, which StoreViewIfNew
        // relies on.
        m_isRollCallNewer = false;
        return false;
    }
    if (!StoreViewIfNew(&People::rollCallUserId, people)) return false;
    CallbackToQvosdkHelper::OnRollCallInfoChanged(1, people.rollCallUserId,
                                                  WatchedFor(people.rollCallUserId, people));
    m_isRollCallNewer = true;
    LOG(Info) << "roll call user id :" << people.rollCallUserId;
    UtEventNotify::AddUtEventRollcallAttendee(detail.confStatus.confId, 1, people.rollCallUserId);

    const SelfInfo& self = detail.m_selfInfo;
    // Filled by the lookup in the condition below, which therefore has to stand before the test of
    // isMute. The chairman is unmuted only when called personally, with muteReconcileHold set, a
    // microphone that is to stay open, and a record that says muted.
    tagQvoMemberInfo called{};
    if (people.rollCallUserId == self.userId && self.role == QVOSDK::CONF_ROLE_CHAIRMAN &&
        detail.confStatus.muteReconcileHold && DeviceManager::GetInstance().m_micDetail.IsToStayOpen() &&
        GetMemberOrAudienceInfo(self.userId, &called) && called.isMute) {
        LOG(Info) << "unmute chairman";
        CallConfController::GetInstance().MuteSelf(0, 0);
    }
    return true;
}

/// All participants see `shown`. Returns what the user sees meanwhile: the same participant, or if `shown` is
/// the user, the participant that the servers have chosen for the user.
uint32_t ConfViews::WatchedFor(uint32_t shown, const People& people) const {
    // If the user is 5, shown 5 with watchUserId 9 gives 9, and with watchUserId 0 gives 5. Shown
    // 7 gives 7 whatever watchUserId is.
    return shown == Detail().m_selfInfo.userId && people.watchUserId ? people.watchUserId : shown;
}

/// Stores the participant who is shown in this way, and the one that the user sees. Returns false if nothing
/// has changed.
bool ConfViews::StoreViewIfNew(uint32_t People::*shown, const People& people) {
    const uint32_t userId = people.*shown;
    // `watchUserId` belongs to the view that everybody sees now. A change of it does not bring the other view
    // to the front.
    const bool isInFront = (shown == &People::rollCallUserId) == m_isRollCallNewer;
    // Both sides use the new userId, so only watchUserId can make them differ, and only if the
    // user is the one shown. If the user is 5 and is broadcast, a change of watchUserId from 9 to
    // 3 counts as new; if 7 is broadcast, it does not.
    const bool isWatchedUserNew = isInFront && WatchedFor(userId, m_people) != WatchedFor(userId, people);
    if (m_people.*shown == userId && !isWatchedUserNew) return false;
    LOG(Info) << "m_watchViewInfo: " << m_people.*shown << ", notifyInfo: " << people.*shown
              << ", m_watchViewInfo.watchUserId = " << m_people.watchUserId
              << ", notifyInfo.watchUserId = " << people.watchUserId;
    m_people.*shown = people.*shown;
    m_people.watchUserId = people.watchUserId;
    return true;
}

void ConfViews::NotifyUIConfModeTypeChange(uint32_t mode) {
    const ConfStatus& status = Detail().confStatus;
    LOG(Info) << "mode type change: " << mode;
    // The event carries the previous mode as well, so it must be sent before m_modeType is
    // overwritten. ConfModeText reads m_people and m_customMultiPic, which callers must have
    // updated by now.
    UtEventNotify::AddUtEventConfModeTypeChange(status.confId, mode, m_modeType, ConfModeText(mode),
                                                status.participantLockView != 0);
    m_modeType = mode;
    CallbackToQvosdkHelper::OnConfModeTypeChanged(static_cast<QVOSDK::tagConfModeType>(mode));
}

/// For the usage event.
std::string ConfViews::ConfModeText(uint32_t mode) const {
    const auto item = [](const char* name, int64_t value) { return name + std::to_string(value) + ", "; };
    if (mode != CONF_MODE_MULTI_PICTURE && mode != CONF_MODE_LOCKED) {
        const uint32_t shown =
            mode == CONF_MODE_ROLL_CALL ? m_people.rollCallUserId : m_people.broadCastUserId;
        return item("broadCastUserId: ", m_people.broadCastUserId) +
               item("rollCallUserId: ", m_people.rollCallUserId) +
               item("watchUserId: ", WatchedFor(shown, m_people));
    }
    // Stands in when no layout is stored. Its picNum is 0, so the loop below adds no pictures.
    static const Layout kNone{};
    const Layout& layout = m_customMultiPic ? *m_customMultiPic : kNone;
    std::string text = item("picNum: ", layout.picNum) + item("picMode: ", layout.picMode) +
                       item("activeIndex: ", layout.activeIndex) + "[ ";
    for (uint32_t i = 0; i < PictureCount(layout); ++i) {
        const CONFCTRL_S_MULTIPIC_USER& user = layout.picInfos[i];
        const std::string_view number = copying::TextOf(user.number);
        if (number.empty()) continue;
        // Numbers pass through the filter before they enter the event's text.
        text += "{ " + item("picIndex: ", layout.places[i].picIndex) +
                "number: " + commonutil::PublicUtil::FilterSensitiveWord(number) +
                ", deviceType: " + std::to_string(user.deviceType) + "  }";
    }
    return text + " ]";
}

// ---- A composed picture ----

void ConfViews::HandleCustomMultiPicNotify(const OkoMsgData& msg) {
    const auto* layout = Payload<Layout>(msg);
    if (!layout || !m_conf.GetConfPolicy()) {
        LOG(Error) << "customMultiPic is nullptr";
        return;
    }
    HandleCustomMultiPicCommon(*layout);
}

void ConfViews::HandleParticipantViewNotify(const OkoMsgData& msg) {
    const auto* view = Payload<Layout>(msg);
    if (!view || !m_conf.GetConfPolicy()) {
        LOG(Error) << "customMultiPic is nullptr";
        return;
    }
    const std::string watchPid(copying::TextOf(view->watchPid));
    ConfStatus& status = Detail().confStatus;
    LOG(Info) << "m_pConf->GetConfDetail().confStatus.participantLockView = " << status.participantLockView
              << ", customMultiPic->lockView = " << view->lockView
              << ", customMultiPic->mode = " << view->mode << ", customMultiPic->watchPid = " << watchPid;
    // Both must be stored before going on, since either path below reads them. As confModeType
    // then already equals the layout's mode, ApplyCustomMultiPic does not call SetConfModeType for
    // this event.
    status.participantLockView = view->lockView;
    status.confModeType = view->mode;
    if (view->lockView || view->mode == CONF_MODE_MULTI_PICTURE) return HandleCustomMultiPicCommon(*view);

    const uint32_t watched = ParticipantUserHelper::GetInstance().GetUserIdByPid(ParticipantId(watchPid));
    // Handled like an attendee list, so a field left at 0 ends that view. With mode broadcast and
    // participant 7, a running roll call is cancelled; a mode that is neither of the two cancels
    // both. viewType goes back to 0 as well.
    HandleConfModeTypeChange({.rollCallUserId = view->mode == CONF_MODE_ROLL_CALL ? watched : 0,
                              .broadCastUserId = view->mode == CONF_MODE_BROADCAST ? watched : 0,
                              .watchUserId = m_people.watchUserId});  // only the attendee lists tell it
}

void ConfViews::HandleCustomMultiPicCommon(const Layout& layout) {
    // Kept before the comparison, so that a replay has the latest layout even if nothing else is
    // done with it.
    m_receivedMultiPic = std::make_unique<Layout>(layout);
    // The same layout is still applied if the conference's mode differs from it, or if
    // NeedUpdateCustomMultiPic asks for it.
    if (m_customMultiPic && IsSameLayout(layout, *m_customMultiPic) &&
        Detail().confStatus.confModeType == layout.mode) {
        LOG(Info) << "CustomMultiPic Not Changed";
        if (!CallbackToQvosdkHelper::NeedUpdateCustomMultiPic()) return;
    }
    ApplyCustomMultiPic(layout);
}

void ConfViews::ReplayCustomMultiPic() {
    // Skips the comparison with the layout in force, because the same numbers may now lead to
    // other participants. A copy is passed, so the argument does not depend on m_receivedMultiPic
    // while callbacks run.
    if (m_receivedMultiPic) ApplyCustomMultiPic(Layout(*m_receivedMultiPic));
}

void ConfViews::ApplyCustomMultiPic(const Layout& layout) {
    ConfInfoRecord& detail = Detail();
    m_customMultiPic = std::make_unique<Layout>(layout);
    if (detail.confStatus.confModeType != layout.mode) {
        LOG(Info) << "notify change to broadcast multi";
        detail.confStatus.confModeType = layout.mode;
        CallbackToQvosdkHelper::SetConfModeType(layout.mode);
    }
    // Cleared even if the layout cannot be shown yet, so that no participants of an older picture
    // remain beside the new layout.
    std::ranges::fill(detail.picUser, PictureUser());
    detail.broadcastPicture.reset();
    // Before the first attendee list, the numbers cannot be matched to userIds. The layout stays
    // stored for ReplayCustomMultiPic.
    if (!detail.m_hasRecvPartInfo) {
        LOG(Info) << "attendee list empty, cache CustomMultiPicNotify";
        return;
    }
    ShowCustomMultiPic(layout);
}

void ConfViews::ShowCustomMultiPic(const Layout& layout) {
    ConfInfoRecord& detail = Detail();
    tagQvoCustomMultiPicInfo& picture = detail.broadcastPicture.emplace();
    // The comparison below covers the whole structure, including entries beyond picNum, so
    // whatever is not filled in here has to start from the same values each time.
    picture = {};
    COPY_FIELDS(picture, layout, totalWidth, totalHeight, picMode, activeIndex, imageType,
                isChairViewMultiPic, operatorName);
    picture.picNum = PictureCount(layout);
    for (uint32_t i = 0; i < picture.picNum; ++i) {
        COPY_FIELDS(picture.picInfos[i], layout.places[i], picIndex, left, top, width, height);
        picture.picInfos[i].isSharing = layout.picInfos[i].isSharing != 0;
        // Entry i of picUser describes the same picture as entry i of picInfos. It is filled in
        // even if no participant is found.
        picture.picInfos[i].userId = FindPictureUser(layout.picInfos[i], detail.picUser[i]);
    }
    // userIds are part of the comparison. If a number gave 0 at first and a later attendee list
    // makes it 12, the replayed layout differs and is reported again.
    const bool isNew = !m_toldMultiPic || memcmp(&*m_toldMultiPic, &picture, sizeof picture) != 0;
    if (isNew) {
        LOG(Info) << "bcPicInfo->picNum = " << picture.picNum << ", bcPicInfo->picMode = " << picture.picMode
                  << ", bcPicInfo->activeIndex = " << picture.activeIndex
                  << ", bcPicInfo->totalWidth = " << picture.totalWidth
                  << ", bcPicInfo->totalHeight = " << picture.totalHeight
                  << ", bcPicInfo->isChairViewMultiPic = " << picture.isChairViewMultiPic;
        m_toldMultiPic = picture;
        CallbackToQvosdkHelper::OnCustomMultiPicChanged(&picture, detail.confStatus.confModeType);
        UtEventNotify::AddUtEventConfBroadcastMultiPic(detail.confStatus.confId, picture.picNum,
                                                       picture.picMode, picture.activeIndex);
    }

    // A roll call or a broadcast is not replaced by the composed picture, unless the user has chosen to see
    // that (viewType 1).
    const bool isComposed = detail.confStatus.confModeType == CONF_MODE_MULTI_PICTURE;
    const uint32_t oneShown = ModeOfOneShown();
    const bool isCompositionSeen = isComposed && (oneShown == CONF_MODE_FREE || m_people.viewType == 1);
    // The first match wins. A locked layout comes before everything else, then the composed
    // picture. If the participant's view is still locked although this layout is not,
    // CONF_MODE_FREE serves to report nothing below. Otherwise a composed conference with viewType
    // 0 and roll call 5 stays in the roll call.
    const uint32_t mode = layout.lockView                         ? CONF_MODE_LOCKED
                          : isCompositionSeen                     ? CONF_MODE_MULTI_PICTURE
                          : detail.confStatus.participantLockView ? CONF_MODE_FREE
                                                                  : oneShown;
    const bool isPictureNew = isNew && (layout.lockView || isCompositionSeen);
    // A new picture is reported even if the mode is the same as before. A change to CONF_MODE_FREE
    // is not reported from here; HandleConfModeTypeChange does that.
    if (mode != CONF_MODE_FREE && (isPictureNew || mode != m_modeType)) NotifyUIConfModeTypeChange(mode);
}

/// The userId of the participant that a picture names by number. 0 if there is none.
uint32_t ConfViews::FindPictureUser(const CONFCTRL_S_MULTIPIC_USER& picture, PictureUser& user) {
    constexpr uint32_t kNotInConf = 4;
    const auto deviceType = static_cast<int32_t>(picture.deviceType);
    const std::string number(copying::TextOf(picture.number));
    // Set in advance, so that the early return leaves an entry with the number and device type
    // asked for, marked as not in the conference.
    user = {deviceType, kNotInConf, number};
    uint32_t userId = ParticipantUserHelper::GetInstance().FindUserIdByNumberAndType(number, deviceType);
    if (deviceType == kAnyDevice) {
        // The preferred participant replaces the direct match only if there is one; a result of 0
        // keeps what the lookup by number and type found.
        if (const uint32_t preferred = GetPreferredMemberUserId(number)) userId = preferred;
    }
    tagQvoMemberInfo member{};
    if (userId == 0 || !GetMemberOrAudienceInfo(userId, &member)) {
        LOG(Warn) << " not find by number : " << commonutil::PublicUtil::FilterSensitiveWord(number);
        return 0;
    }
    // The record tells the device really in use, which replaces the requested type, such as 99 for
    // any device.
    user.clientDeviceType = member.clientDeviceType;
    user.userStatus = member.state;
    return userId;
}

void ConfViews::HandleServerMultiPicNotify(const OkoMsgData& msg) {
    const auto* picture = Payload<tagCONFCTRL_S_SERVER_MULTIPIC_INFO>(msg);
    if (!picture) {
        LOG(Error) << "invalid params";
        return;
    }
    // Passed straight on to the application: it changes neither the mode nor the layouts stored
    // here.
    tagServerMultiPicInfo info{};
    COPY_FIELDS(info, *picture, confId, multiPicState, participantId, vasType, shareType);
    CallbackToQvosdkHelper::OnServerMultiPicChanged(&info);
}
