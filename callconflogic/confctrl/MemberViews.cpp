/*
 * Works out which view mode holds for the conference and reports its changes, together with the
 * people or the picture shown. Roll call and broadcast ids enter through HandleConfModeTypeChange,
 * which compares them with m_views and picks a mode. Layouts pass through
 * HandleCustomMultiPicCommon, ApplyCustomMultiPic and ShowCustomMultiPic, where numbers become
 * userIds. Both paths share m_modeType, m_views and the conference status, and both end in
 * NotifyUIConfModeTypeChange. A layout that comes before the attendee list is kept until
 * ReplayCustomMultiPic shows it.
 */
#include <algorithm>
#include <tuple>

#include "CallConfController.h"
#include "confctrl/ConfInfoRecord.h"
#include "confctrl/ConfMemberManager.h"
#include "confctrl/IConference.h"
#include "confctrl/ParticipantUserHelper.h"
#include "devicemgr/DeviceManager.h"
#include "msgcenter/CallbackToQvosdkHelper.h"
#include "qvo/sdk/views.h"
#include "qvo_utils/public_util.h"
#include "util/Copy.h"
#include "util/Log.h"
#include "util/LogValues.h"
#include "util/UtEventNotify.h"

// What everybody is to see: one participant, a picture composed of several, or what each chooses himself.

using namespace QVOSDK;

namespace {

using Layout = CONFCTRL_S_CUSTOM_MULTIPIC_INFO;

constexpr int32_t kHost = 1;
// As the device of a picture it lets GetPreferredMemberUserId choose among all devices with the
// number. As the device of a member it puts him last in that choice.
constexpr int32_t kAnyDevice = 99;

uint32_t PictureCount(const Layout& layout) {
    // Loops over picInfos and places run to this count, so a larger picNum in a message cannot
    // take them beyond kMaxMultiPictures. With picNum 0 they do not run at all.
    return std::min(layout.picNum, kMaxMultiPictures);
}

/// Whom the picture shows is compared, and whether the view is locked; who watches is not.
bool IsSameLayout(const Layout& a, const Layout& b) {
    const auto head = [](const Layout& l) {
        return std::tuple(l.picNum, l.picMode, l.activeIndex, l.isChairViewMultiPic, l.lockView, l.mode,
                          l.totalWidth, l.totalHeight, copying::TextOf(l.operatorName));
    };
    const auto picture = [](const Layout& l, uint32_t i) {
        const CONFCTRL_S_MULTIPIC_USER& user = l.picInfos[i];
        const CONFCTRL_S_MULTIPIC_PLACE& place = l.places[i];
        return std::tuple(copying::TextOf(user.number), user.reserved1, user.isSharing, user.deviceType,
                          place.picIndex, place.left, place.top, place.width, place.height);
    };
    // Comes first because it also proves picNum equal, so the count taken from a holds for b as
    // well. Places beyond that count are not compared.
    if (head(a) != head(b)) return false;
    for (uint32_t i = 0; i < PictureCount(a); ++i) {
        if (picture(a, i) != picture(b, i)) return false;
    }
    return true;
}

/// Of the people with this number, on whatever devices: who is in the conference before who left, then who
/// came first, and who has no account last. 0 for nobody.
uint32_t GetPreferredMemberUserId(const std::string& number) {
    std::vector<tagQvoMemberInfo> people;
    for (const uint32_t userId : ParticipantUserHelper::GetInstance().BuildIdLists(number)) {
        tagQvoMemberInfo member{};
        if (GetMemberOrAudienceInfo(userId, &member)) people.push_back(member);
    }
    // The smallest tuple wins, and false sorts before true. So (false, 4, ...) beats (true, 0,
    // ...): the device type decides before the state, and addTime, compared as text, only breaks a
    // tie between equal states.
    const auto key = [](const tagQvoMemberInfo& member) {
        const bool isUnregistered = member.clientDeviceType == kAnyDevice;
        return std::tuple(isUnregistered, member.state, copying::TextOf(member.addTime));
    };
    // For an empty list this is end(), hence the check below. Among equal keys the first in the
    // list is taken.
    const auto preferred = std::ranges::min_element(people, {}, key);
    return preferred == people.end() ? 0 : preferred->userId;
}

}  // namespace

// ---- One person for everybody, as each attendee list tells ----

void ConfMemberManager::HandleConfModeTypeChange(const Views& views) {
    const ConfStatus& status = Detail().confStatus;
    LOG_FREQUENT(Info) << "notifyInfo.rollCallUserId = " << views.rollCallUserId
                       << ", notifyInfo.broadCastUserId = " << views.broadCastUserId
                       << ", notifyInfo.viewType = " << views.viewType
                       << ", notifyInfo.watchUserId = " << views.watchUserId
                       << ", confModeType = " << status.confModeType
                       << ", participantLockView = " << status.participantLockView;
    // The broadcast goes first. If both are new in one message, the roll call then sets
    // m_isRollCallNewer last and wins. HandleRollCallNotify also needs the updated
    // m_views.broadCastUserId, or it would bring back a broadcast that ends in the same message.
    const bool isBroadcastNew = HandleBroadcastNotify(views);
    const bool isRollCallNew = HandleRollCallNotify(views);
    m_views.viewType = views.viewType;
    // The ids are stored above even under a lock, so the comparison after unlocking starts from
    // the latest ones. The mode is left alone here, since ShowCustomMultiPic reports
    // CONF_MODE_LOCKED.
    if (status.participantLockView) {
        LOG_FREQUENT(Info) << "lockview is true, return. ";
        return;
    }

    const bool isComposed = status.confModeType == CONF_MODE_MULTI_PICTURE;
    // If 7 is called and 9 is broadcast, the later of the two counts. If nobody is broadcast, the
    // roll call counts whatever m_isRollCallNewer says.
    const bool isRollCall = m_views.rollCallUserId && (m_isRollCallNewer || !m_views.broadCastUserId);
    const uint32_t mode = views.viewType == 1 && isComposed ? CONF_MODE_MULTI_PICTURE
                          : isRollCall                      ? CONF_MODE_ROLL_CALL
                          : m_views.broadCastUserId         ? CONF_MODE_BROADCAST
                          : isComposed                      ? CONF_MODE_MULTI_PICTURE
                                                            : CONF_MODE_FREE;
    // If the old layouts stayed, the same one sent again later could pass for unchanged in
    // HandleCustomMultiPicCommon, and ReplayCustomMultiPic would bring back a picture that no
    // longer applies.
    if (mode != CONF_MODE_MULTI_PICTURE) {
        m_customMultiPic.reset();
        m_receivedMultiPic.reset();
        m_toldMultiPic.reset();
    }
    // The mode is also reported when it stays the same but the person changes, for example from a
    // broadcast of 9 to one of 12.
    if (mode != m_modeType || isBroadcastNew || isRollCallNew) NotifyUIConfModeTypeChange(mode);
}

/// True when somebody is broadcast who was not before.
bool ConfMemberManager::HandleBroadcastNotify(const Views& views) {
    if (views.broadCastUserId == 0) {
        // The exchange reports the end only once, however many later lists still carry 0.
        if (std::exchange(m_views.broadCastUserId, 0) != 0) {
            LOG(Info) << "cancel broadcast";
            CallbackToQvosdkHelper::OnBroadcastInfoChanged(0, 0, 0);
            // Only a roll call already known is reported again here. One with another id is
            // reported by HandleRollCallNotify right after this.
            if (views.rollCallUserId && views.rollCallUserId == m_views.rollCallUserId &&
                !m_isRollCallNewer) {
                // The broadcast had taken its place.
                CallbackToQvosdkHelper::OnRollCallInfoChanged(1, views.rollCallUserId, views.watchUserId);
            }
        }
        return false;
    }
    // A change of watchUserId alone counts as new too.
    if (!IsNewView(&Views::broadCastUserId, views)) return false;
    CallbackToQvosdkHelper::OnBroadcastInfoChanged(1, views.broadCastUserId, views.watchUserId);
    m_isRollCallNewer = false;
    return true;
}

// Has no part in the choice of the mode and leaves m_isRollCallNewer alone, but it shares
// m_views.watchUserId with the other kinds through IsNewView.
void ConfMemberManager::HandleBroadcastAuxPicNotify(const Views& views) {
    if (views.broadCastAuxPicUserId == 0) {
        if (std::exchange(m_views.broadCastAuxPicUserId, 0) == 0) return;
        LOG(Info) << "cancel broadcast aux pic";
        CallbackToQvosdkHelper::OnBroadcastAuxPicInfoChanged(0, 0, 0);
    } else if (IsNewView(&Views::broadCastAuxPicUserId, views)) {
        CallbackToQvosdkHelper::OnBroadcastAuxPicInfoChanged(1, views.broadCastAuxPicUserId,
                                                             views.watchUserId);
    }
}

/// True when another one is called than before.
bool ConfMemberManager::HandleRollCallNotify(const Views& views) {
    const ConfInfoRecord& detail = Detail();
    if (views.rollCallUserId == 0) {
        if (const uint32_t called = std::exchange(m_views.rollCallUserId, 0)) {
            LOG(Info) << "cancel roll call";
            CallbackToQvosdkHelper::OnRollCallInfoChanged(0, 0, 0);
            UtEventNotify::AddUtEventRollcallAttendee(detail.confStatus.confId, 0, called);
            // If a broadcast began in this same message, HandleBroadcastNotify has reported it and
            // cleared m_isRollCallNewer, so it is not reported twice.
            if (m_views.broadCastUserId && m_isRollCallNewer) {  // the roll call had taken its place
                CallbackToQvosdkHelper::OnBroadcastInfoChanged(1, m_views.broadCastUserId, views.watchUserId);
            }
        }
        m_isRollCallNewer = false;
        return false;
    }
    if (!IsNewView(&Views::rollCallUserId, views)) return false;
    CallbackToQvosdkHelper::OnRollCallInfoChanged(1, views.rollCallUserId, views.watchUserId);
    m_isRollCallNewer = true;
    LOG(Info) << "roll call user id :" << views.rollCallUserId;
    UtEventNotify::AddUtEventRollcallAttendee(detail.confStatus.confId, 1, views.rollCallUserId);

    const SelfInfo& self = detail.m_selfInfo;
    tagQvoMemberInfo called{};
    // While muteReconcileHold is set, UpdateSelfMute does not settle a difference between the
    // microphone and the list, so a host who is called with an open microphone is handled here.
    // GetMemberOrAudienceInfo must stay before the test of isMute, because it fills the record.
    if (views.rollCallUserId == self.userId && self.role == kHost && detail.confStatus.muteReconcileHold &&
        DeviceManager::GetInstance().m_micDetail.IsOpen() && GetMemberOrAudienceInfo(self.userId, &called) &&
        called.isMute) {
        LOG(Info) << "unmute chairman";
        CallConfController::GetInstance().MuteSelf(0, 0);
    }
    return true;
}

/// Keeps who is shown in this way, and whom he sees. False when it was so already.
bool ConfMemberManager::IsNewView(uint32_t Views::*shown, const Views& views) {
    // Storing the values makes a second call with the same views return false, so the result must
    // be used at once. Example: 9 stored with watchUserId 9, then 9 with watchUserId 12, gives
    // true and keeps 12.
    if (m_views.*shown == views.*shown && m_views.watchUserId == views.watchUserId) return false;
    LOG(Info) << "m_watchViewInfo: " << m_views.*shown << ", notifyInfo: " << views.*shown
              << ", m_watchViewInfo.watchUserId = " << m_views.watchUserId
              << ", notifyInfo.watchUserId = " << views.watchUserId;
    m_views.*shown = views.*shown;
    m_views.watchUserId = views.watchUserId;
    return true;
}

void ConfMemberManager::NotifyUIConfModeTypeChange(uint32_t mode) {
    const ConfStatus& status = Detail().confStatus;
    LOG(Info) << "mode type change: " << mode;
    // Must precede the assignment below, as the event names both the new and the old mode. The
    // text describes m_customMultiPic, which therefore has to be set before a composed or locked
    // mode is reported.
    UtEventNotify::AddUtEventConfModeTypeChange(status.confId, mode, m_modeType, ConfModeText(mode),
                                                status.participantLockView != 0);
    m_modeType = mode;
    CallbackToQvosdkHelper::OnConfModeTypeChanged(mode);
}

/// For the usage event.
std::string ConfMemberManager::ConfModeText(uint32_t mode) const {
    const auto item = [](const char* name, int64_t value) { return name + std::to_string(value) + ", "; };
    if (mode != CONF_MODE_MULTI_PICTURE && mode != CONF_MODE_LOCKED) {
        return item("broadCastUserId: ", m_views.broadCastUserId) +
               item("rollCallUserId: ", m_views.rollCallUserId) + item("watchUserId: ", m_views.watchUserId);
    }
    // A composed mode can be reported from confModeType before a layout has come. The empty one
    // has picNum 0, so the text ends in empty brackets.
    static const Layout kNone{};
    const Layout& layout = m_customMultiPic ? *m_customMultiPic : kNone;
    std::string text = item("picNum: ", layout.picNum) + item("picMode: ", layout.picMode) +
                       item("activeIndex: ", layout.activeIndex) + "[ ";
    for (uint32_t i = 0; i < PictureCount(layout); ++i) {
        const CONFCTRL_S_MULTIPIC_USER& user = layout.picInfos[i];
        const std::string_view number = copying::TextOf(user.number);
        if (number.empty()) continue;
        text += "{ " + item("picIndex: ", layout.places[i].picIndex) +
                "number: " + commonutil::PublicUtil::FilterSensitiveWord(number) +
                ", deviceType: " + std::to_string(user.deviceType) + "  }";
    }
    return text + " ]";
}

// ---- A composed picture ----

void ConfMemberManager::HandleCustomMultiPicNotify(const OkoMsgData& msg) {
    const auto* layout = Payload<Layout>(msg);
    if (!layout || !m_conf.GetConfPolicy()) {
        LOG(Error) << "customMultiPic is nullptr";
        return;
    }
    HandleCustomMultiPicCommon(*layout);
}

void ConfMemberManager::HandleParticipantViewNotify(const OkoMsgData& msg) {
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
    // Both are set before anything is passed on, because HandleConfModeTypeChange reads them from
    // the status. With an old lock still there it would return before choosing a mode.
    status.participantLockView = view->lockView;
    status.confModeType = view->mode;
    if (view->lockView || view->mode == CONF_MODE_MULTI_PICTURE) return HandleCustomMultiPicCommon(*view);

    // Only the id that fits the mode is filled. A broadcast of 12 gives rollCallUserId 0 and
    // broadCastUserId 12, which also cancels an earlier roll call. If watched is 0, both are 0 and
    // the mode becomes CONF_MODE_FREE.
    const uint32_t watched = ParticipantUserHelper::GetInstance().GetUserIdByPid(ParticipantId(watchPid));
    HandleConfModeTypeChange({.rollCallUserId = view->mode == CONF_MODE_ROLL_CALL ? watched : 0,
                              .broadCastUserId = view->mode == CONF_MODE_BROADCAST ? watched : 0,
                              .watchUserId = watched});
}

void ConfMemberManager::HandleCustomMultiPicCommon(const Layout& layout) {
    // Kept even if the layout proves unchanged, since IsSameLayout ignores some fields and a
    // replay should use the latest message.
    m_receivedMultiPic = std::make_unique<Layout>(layout);
    if (m_customMultiPic && IsSameLayout(layout, *m_customMultiPic) &&
        Detail().confStatus.confModeType == layout.mode) {
        LOG(Info) << "CustomMultiPic Not Changed";
        if (!CallbackToQvosdkHelper::NeedUpdateCustomMultiPic()) return;
    }
    ApplyCustomMultiPic(layout);
}

/// Members have changed: numbers in the picture may have become people, or others.
void ConfMemberManager::ReplayCustomMultiPic() {
    // Passes a copy, which stays valid until the call returns even if m_receivedMultiPic is
    // replaced or reset meanwhile.
    if (m_receivedMultiPic) ApplyCustomMultiPic(Layout(*m_receivedMultiPic));
}

void ConfMemberManager::ApplyCustomMultiPic(const Layout& layout) {
    ConfInfoRecord& detail = Detail();
    m_customMultiPic = std::make_unique<Layout>(layout);
    if (detail.confStatus.confModeType != layout.mode) {
        LOG(Info) << "notify change to broadcast multi";
        detail.confStatus.confModeType = layout.mode;
        CallbackToQvosdkHelper::SetConfModeType(layout.mode);
    }
    // Otherwise a change from four pictures to two would leave the last two people of the old one
    // behind.
    std::ranges::fill(detail.picUser, PictureUser());
    detail.broadcastPicture.reset();
    // Numbers cannot be matched to members yet. The layout is already stored, so a later replay
    // can show it.
    if (!detail.m_hasRecvPartInfo) {
        LOG(Info) << "attendee list empty, cache CustomMultiPicNotify";
        return;
    }
    ShowCustomMultiPic(layout);
}

void ConfMemberManager::ShowCustomMultiPic(const Layout& layout) {
    ConfInfoRecord& detail = Detail();
    tagQvoCustomMultiPicInfo& picture = detail.broadcastPicture.emplace();
    // The memcmp below covers the whole record, so places that are not used must be empty and not
    // hold old values.
    picture = {};
    COPY_FIELDS(picture, layout, totalWidth, totalHeight, picMode, activeIndex, imageType,
                isChairViewMultiPic, operatorName);
    picture.picNum = PictureCount(layout);
    for (uint32_t i = 0; i < picture.picNum; ++i) {
        COPY_FIELDS(picture.picInfos[i], layout.places[i], picIndex, left, top, width, height);
        picture.picInfos[i].isSharing = layout.picInfos[i].isSharing != 0;
        // Also fills detail.picUser[i]. A number that nobody has keeps its place in the picture,
        // with userId 0.
        picture.picInfos[i].userId = FindPictureUser(layout.picInfos[i], detail.picUser[i]);
    }
    // A replay is thus told only if its result differs, for example when a userId of 0 has become
    // 12.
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

    // One person before everybody keeps that place, unless the user looks at the picture himself.
    const bool isComposed = detail.confStatus.confModeType == CONF_MODE_MULTI_PICTURE;
    const bool isForOne = m_modeType == CONF_MODE_ROLL_CALL || m_modeType == CONF_MODE_BROADCAST;
    // CONF_MODE_FREE means here that there is no mode to report. During a broadcast with viewType
    // 0 the new picture is told above, but the mode stays CONF_MODE_BROADCAST. A lock overrides
    // both.
    const uint32_t mode = layout.lockView                                      ? CONF_MODE_LOCKED
                          : isComposed && (!isForOne || m_views.viewType == 1) ? CONF_MODE_MULTI_PICTURE
                                                                               : CONF_MODE_FREE;
    if (mode != CONF_MODE_FREE && (isNew || mode != m_modeType)) NotifyUIConfModeTypeChange(mode);
}

/// The userId of who stands in a picture by his number; 0 for nobody that is known.
uint32_t ConfMemberManager::FindPictureUser(const CONFCTRL_S_MULTIPIC_USER& picture, PictureUser& user) {
    constexpr uint32_t kNotInConf = 4;
    const auto deviceType = static_cast<int32_t>(picture.deviceType);
    const std::string number(copying::TextOf(picture.number));
    // Filled before the search, so that a number without a member still leaves its device type and
    // kNotInConf in the record.
    user = {deviceType, kNotInConf, number};
    uint32_t userId = ParticipantUserHelper::GetInstance().FindUserIdByNumberAndType(number, deviceType);
    // If none of the people with the number is in the lists, the result of the search above
    // stands.
    if (deviceType == kAnyDevice) {
        if (const uint32_t preferred = GetPreferredMemberUserId(number)) userId = preferred;
    }
    tagQvoMemberInfo member{};
    if (userId == 0 || !GetMemberOrAudienceInfo(userId, &member)) {
        LOG(Warn) << " not find by number : " << commonutil::PublicUtil::FilterSensitiveWord(number);
        return 0;
    }
    // Replaces the requested type, which may be kAnyDevice, by that of the device found.
    user.clientDeviceType = member.clientDeviceType;
    user.userStatus = member.state;
    return userId;
}

void ConfMemberManager::HandleServerMultiPicNotify(const OkoMsgData& msg) {
    const auto* picture = Payload<tagCONFCTRL_S_SERVER_MULTIPIC_INFO>(msg);
    if (!picture) {
        LOG(Error) << "invalid params";
        return;
    }
    // Starts empty, so fields that are not copied hold no chance values. It lives only until this
    // method returns, so whoever wants to keep the data has to copy it.
    tagServerMultiPicInfo info{};
    COPY_FIELDS(info, *picture, confId, multiPicState, participantId, vasType, shareType);
    CallbackToQvosdkHelper::OnServerMultiPicChanged(&info);
}
