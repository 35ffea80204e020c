// What all participants are to see: pictures of several participants, and locked views.

#include "confctrl/composed_pictures.h"

#include <algorithm>
#include <cmath>

#include "confctrl/people.h"
#include "oko_confctrl/attendee_operations.h"

namespace confctrl {

namespace {

using Picture = CONFCTRL_S_CUSTOM_MULTIPIC_INFO;

// The size of the whole picture, which Arrange divides into equal cells.
constexpr uint32_t kWidth = 1920;
constexpr uint32_t kHeight = 1080;
// ShowView chooses among these values for the picture's mode; 0 means that nothing is shown to all
// participants.
constexpr uint32_t kComposed = 1;  // modes of a conference
constexpr uint32_t kRollCall = 2;
constexpr uint32_t kBroadcast = 3;

/// Places the first participants side by side, in rows of equal size.
void Arrange(const Meeting& conf, Picture& picture, uint32_t places) {
    // Needs at least one place, since 0 would give no columns and a division by zero below. For 5
    // places the root is about 2.24, so there are 3 columns.
    const auto columns = static_cast<uint32_t>(std::ceil(std::sqrt(places)));
    // Rounds up, so that a last row that is only partly filled still counts: 5 places in 3 columns
    // need (5 + 2) / 3 = 2 rows.
    const uint32_t rows = (places + columns - 1) / columns;
    picture.totalWidth = kWidth;
    picture.totalHeight = kHeight;
    ForAll(conf, [&](const Member& member) {
        // picNum counts the places taken so far and so is the next free index. The picture must
        // come in with 0.
        const uint32_t index = picture.picNum;
        // Once all places are taken, the remaining members are passed over one by one. The
        // audience never takes a place.
        if (index == places || member.IsAudience()) return;
        CONFCTRL_S_MULTIPIC_USER& user = picture.picInfos[picture.picNum++];
        Put(user.number, member.record.number);
        user.deviceType = static_cast<uint32_t>(member.record.clientDeviceType);
        user.isSharing = member.record.isSharing;
        const uint32_t width = kWidth / columns;
        const uint32_t height = kHeight / rows;
        // The index, left edge, top edge, width and height. In 3 columns and 2 rows a cell is 640
        // by 540, so index 4 lies at 640, 540.
        picture.places[index] = {index, index % columns * width, index / columns * height, width, height};
    });
}

void TellView(Member& member) {
    Tell<CONFCTRL_E_EVT_PARTICIPANT_VIEW_NOTIFY>(member, [&] { return member.meeting->picture; });
}
void TellServerPicture(Member& member) {
    Tell<CONFCTRL_E_EVT_CONFCTRL_SERVER_MULTIPIC_NOTIFY>(member,
                                                         [&] { return member.meeting->serverPicture; });
}

}  // namespace

void TellPictures(Member& user) {
    const Meeting& conf = *user.meeting;
    // A locked view takes precedence over the composed picture, so at most one of these two events
    // is sent. The servers' picture is independent of both.
    if (conf.picture.lockView) {
        TellView(user);
    } else if (conf.picture.mode) {
        Tell<CONFCTRL_E_EVT_CUSTOM_BROADCAST_MULTIPIC_NOTIFY>(user, [&] { return conf.picture; });
    }
    if (conf.serverPicture.multiPicState) TellServerPicture(user);
}

void ShowView(Meeting& conf, const Member* watched, bool isLocked) {
    // A named participant comes before a composed picture, and that counts only if it has places
    // filled.
    uint32_t mode = watched ? kBroadcast : conf.picture.picNum ? kComposed : 0;
    if (mode == 0 && !isLocked) {  // all participants still watch one who is called up or broadcast
        ForAll(conf, [&](const Member& member) {
            // Somebody called up replaces anyone found before, while somebody broadcast counts
            // only if nobody has been found yet. So a roll call wins wherever it stands in the
            // order.
            if (!member.record.isRollCall && (!member.record.isBroadcasted || watched)) return;
            watched = &member;
            mode = member.record.isRollCall ? kRollCall : kBroadcast;
        });
    }
    // Only these three fields change. The arranged places stay, so the composed picture can return
    // when nobody is watched any more.
    conf.picture.lockView = isLocked;
    conf.picture.mode = mode;
    Put(conf.picture.watchPid, watched ? watched->record.participantId : "");
    ForAll(conf, TellView);
}

void ShowServerPicture(Meeting& conf, const Member* large) {
    // Starting from an empty picture removes the previous large participant. If there is no new
    // one, the state stays 0 and this tells all participants that the picture has ended.
    conf.serverPicture = {};
    Put(conf.serverPicture.confId, conf.info.id);
    conf.serverPicture.multiPicState = large != nullptr;
    if (large) Put(conf.serverPicture.participantId, large->record.participantId);
    ForAll(conf, TellServerPicture);
}

}  // namespace confctrl

using namespace confctrl;

/// Shows as many participants as the mode has places.
int oko_confctrl_broadcast_multi_picture(uint32_t confHandle, uint32_t isBroadcast, uint32_t pictureMode) {
    return Request("broadcast_multi_picture", confHandle, isBroadcast, pictureMode)
        .ByHost()
        .Do([=](Scene& at) {
            // Built from zero, so ending the broadcast leaves no places and no watched participant
            // behind.
            Picture picture{};
            picture.picMode = pictureMode;
            // Gives 1 or 0, and 1 is the value of kComposed.
            picture.mode = isBroadcast != 0;
            picture.activeIndex = -1;
            // The whole picture is replaced below, so the lock has to be carried over or it would
            // be lost.
            picture.lockView = at.conf.picture.lockView;
            Put(picture.operatorName, at.me.record.name);
            // Arrange needs at least one place, and the upper limit bounds the entries that it
            // fills. Mode 0 thus shows one participant, while picMode keeps the number as given.
            if (isBroadcast) Arrange(at.conf, picture, std::clamp(pictureMode, 1u, kMaxMultiPictures));
            at.conf.picture = picture;
            at.conf.status.confModeType = picture.mode;
            at.world.Touch(at.conf);
            ForAll(at.conf, [&](Member& member) {
                Tell<CONFCTRL_E_EVT_CUSTOM_BROADCAST_MULTIPIC_NOTIFY>(member, [&] { return picture; });
            });
        })
        .Accept();
}
