/*
 * Joining a room needs no media server here: the call stores the conference handle, numbers the
 * room and posts the success notice for the conference object.
 */
#include <atomic>

#include "confctrl/IConference.h"
#include "confctrl/NMXConferenceImpl.h"
#include "conffactory/IConfFactory.h"
#include "msgcenter/MsgMainThreadMgr.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "sim/world.h"

// The media rooms of the NMX engine, joined at once.

static std::atomic<uint32_t> g_confHandle;
// Counts up from zero, so the first join gets 1; leaving does not reset it.
static std::atomic<uint32_t> g_room;

tagSDKERR NMXAdaptor::RtcOnekeyJoinConf(uint32_t confHandle, uint32_t* joinId, uint32_t, const RoomUserInfo&,
                                        const MainRoomInfo&) {
    g_confHandle = confHandle;
    *joinId = ++g_room;
    // Looks the conference up when the task runs; without one, no notice is sent.
    PostToLogic("room", [] {
        IConference* conf = GetConfFactory()->GetConfObject();
        if (conf) {
            conf->GetNMXConference()->HandleRtcNotifyJoinRoomSuccess(
                {}, {}, {}, sorvik::nmx::SRTC_CLOUD_VIRTUAL_BACKGROUND_OFF, {});
        }
    });
    return 0;
}
uint32_t NMXAdaptor::RtcGetConfHandle() {
    return g_confHandle;
}
uint32_t NMXAdaptor::GetCurrentRoomHandle() {
    return g_room;
}
tagSDKERR NMXAdaptor::RtcLeaveRoom(uint32_t) {
    return 0;
}
