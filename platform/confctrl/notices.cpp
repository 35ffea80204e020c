/*
 * Carries news from the simulated conferences to the user's client as confctrl events. The
 * functions in namespace sim take a conference, look up its Meeting through Access by id, and do
 * nothing to it if it is gone. Calls are announced with a record that CallTo builds and a fresh
 * handle, while other notices go to the member who is the user, or to the account as a whole with
 * handle 0.
 */
#include "confctrl/notices.h"

#include <algorithm>

#include "confctrl/events.h"
#include "confctrl/languages.h"
#include "confctrl/people.h"
#include "confctrl/settings.h"
#include "sim/notices.h"

namespace confctrl {

// The call starts zeroed, so a field not set below stays 0 or empty.
tagCONFCTRL_S_CONF_INCOMING_INFO CallTo(const Meeting& conf, const std::string& callerName) {
    tagCONFCTRL_S_CONF_INCOMING_INFO call{};
    call.mediaType = conf.status.mediaType;
    call.confServerType = static_cast<int32_t>(conf.info.engine);
    call.isVideoCall = conf.info.isVideo;
    call.isP2PConf = conf.isCall;
    call.callTime = conf.startTime / 1000;
    Put(call.subject, conf.info.subject);
    Put(call.confId, conf.info.id);
    Put(call.name, callerName);
    // Serves as the caller's number unless a member of this name is found below.
    Put(call.number, "+99300001");
    for (const auto& [handle, member] : conf.members) {
        // The loop does not stop at a match, so with two members of the same name the number of
        // the later one stays.
        if (member->record.name == callerName) Put(call.number, std::string(member->record.number));
    }
    const std::string calleeName = LocalConfName();
    Put(call.calleeName, calleeName.empty() ? "User" : calleeName);
    return call;
}

}  // namespace confctrl

namespace sim {

namespace {

// The event must have a row in kOkoEventRows, because the row found is used without a check.
confctrl::Event EventOf(const Notice& notice, uint32_t confHandle) {
    const auto* row = std::ranges::find(kOkoEventRows, notice.event, &OkoEventRow::event);
    const bool hasResultFirst = row->params == OkoEventParams::ResultValue;
    // With value 7 and secondValue 9, a ResultValue row gets 7, 9, 9 and other rows get 7, 7, 9. A
    // null record needs length 0.
    const auto* bytes = static_cast<const char*>(notice.record);
    return {notice.event,
            PlaceEventParams(row->params, confHandle, notice.value,
                             hasResultFirst ? notice.secondValue : notice.value, notice.secondValue),
            {bytes, bytes + notice.length}};
}

/// The call has a new handle, with which the user is not in the conference yet.
template <uint32_t event>
void TellOfCall(const Conference& conf, const std::string& callerName) {
    Access world;
    const Meeting* meeting = world.FindMeeting(conf.Id());
    if (!meeting) return;
    const auto call = confctrl::CallTo(*meeting, callerName);
    const uint32_t handle = Access::NewUserHandle();
    confctrl::TellUser(confctrl::MakeEvent<event>({handle, handle}, call));
}

}  // namespace

// Returns whether the user was told. A user who is called or waits counts as present; only
// Place::Gone does not.
bool Send(const Conference& conf, const Notice& notice) {
    Access world;
    Meeting* meeting = world.FindMeeting(conf.Id());
    Member* user = meeting ? meeting->User() : nullptr;
    const bool isUserPresent = user && user->place != Place::Gone;
    if (isUserPresent) {
        confctrl::Tell(*user, EventOf(notice, user->handle));
    } else {
        // No event carries the record away here, so its inner memory must be freed now.
        confctrl::ReleaseInnerMemory(notice.record, notice.length);
    }
    return isUserPresent;
}

void SendToAccount(const Notice& notice) {
    const Access world;
    confctrl::TellUser(EventOf(notice, 0));
}

void FailRecording(const Conference& conf, uint32_t reason) {
    Access world;
    Meeting* meeting = world.FindMeeting(conf.Id());
    // The exchange clears the state and yields the old one, so a second failure in a row tells
    // nobody.
    if (!meeting || !std::exchange(meeting->status.cloudRecordState, 0)) return;
    world.Touch(*meeting);
    confctrl::ForAll(*meeting, [=](Member& member) {
        confctrl::Tell<CONFCTRL_E_EVT_RECORD_ERR_CONF_NOTIFY>(member, {}, reason);
    });
}

void Interpret(const Conference& conf, const std::string& language, bool isOn) {
    Access world;
    Meeting* meeting = world.FindMeeting(conf.Id());
    if (!meeting) return;
    for (tagCONFCTRL_S_LANGUAGE& channel : meeting->channels) {
        if (channel.name == language) channel.isWorking = isOn;
    }
    // Runs even if no channel has this name.
    confctrl::ForAll(*meeting, confctrl::TellInterpreters);
}

void InviteUser(const Conference& conf, const std::string& callerName) {
    TellOfCall<CONFCTRL_E_EVT_CONFCTRL_INVITE_INCOMMING>(conf, callerName);
}
void TellMissedCall(const Conference& conf, const std::string& callerName) {
    TellOfCall<CONFCTRL_E_EVT_SEND_P2P_CONF_RECORD_NOTIFY>(conf, callerName);
}

void GiveUpCalling(const Conference& conf) {
    Access world;
    Meeting* meeting = world.FindMeeting(conf.Id());
    Member* user = meeting ? meeting->User() : nullptr;
    // A user who has already entered, or left, must not get a hangup. The place itself is not
    // changed here.
    if (!user || user->place != Place::Called) return;
    tagCONFCTRL_S_HANGUP_INFO hangup{};
    confctrl::Put(hangup.confId, conf.Id());
    confctrl::Tell<CONFCTRL_E_EVT_INVITE_HANGUP_INFO>(*user, hangup);
}

}  // namespace sim
