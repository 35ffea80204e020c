// Sharing screens, windows and cameras, watching what others share, and remote control.

#include <algorithm>
#include <cstring>
#include <map>

#include "confsdk/conference.h"
#include "oko_os_adapter/vesk.h"
#include "sim/data_conf.h"
#include "sim/devices.h"

using namespace confsdk;

namespace {

// These values come from the caller through oko_conf_operate_token and go back to it in the
// answer.
enum TokenType : uint32_t { kShareToken = 1, kWhiteBoardToken = 2 };
// Only the types that need a name here are listed. Any type but kWindow is shared without choosing
// a window first.
enum ShareType : uint32_t { kWindow = 1, kCamera = 3 };

/// This computer's windows, by handle.
std::map<uintptr_t, std::string>& Windows() {
    // The map is created on first use and deliberately not destroyed, so it stays usable while
    // other static objects are torn down. Its callers hold Access, which guards it.
    static auto* windows = new std::map<uintptr_t, std::string>{{0x1001, "Slides"}, {0x1002, "Notes"}};
    return *windows;
}

// Asks for the right to share or to own the whiteboard. kNotPossible means that the request could
// not be made at all. A refused token is a normal answer: the call returns 0 and the event carries
// the refusal.
int AskForToken(Scene& scene, uint32_t tokenType) {
    constexpr uint32_t kAnswer = 1;
    constexpr uint8_t kRefused = 1;
    Conference& conf = scene.conf;
    Member* user = scene.User();
    if (!user || !conf.isJoined) return kNotPossible;
    const bool isShare = tokenType == kShareToken;
    bool isGranted = scene.fate.failure == 0;
    // The world is asked only if no failure is planned, because PrepareShare can change who
    // shares. The whiteboard is granted only while nobody owns it, so an owner who asks again is
    // refused.
    if (isGranted)
        isGranted = isShare ? scene.world.PrepareShare(*user) : user->meeting->papers.board.owner == 0;
    if (isGranted && isShare) conf.Follow(*user->meeting);  // the previous participant no longer shares

    // The last field is 0 for a grant. For a refusal it is the planned failure, but at least 1: a
    // token that is taken without a planned failure gives max(0, 1) = 1, a planned failure of 5
    // gives 5.
    const tagCOMPT_TOKEN_INFO answer{
        kAnswer, tokenType, 0, conf.self,
        isGranted ? uint8_t{0} : std::max<uint8_t>(scene.fate.failure, kRefused)};
    conf.Raise(scene.fate, {COMPT_TOKEN_MSG, 0, 0, Bytes(answer)});
    if (!isGranted) return 0;
    if (!isShare) {
        scene.world.ShowWhiteBoard(*user, 0, 0);
        // The comma runs ReportBoard, which returns nothing, and then yields 0 as the result.
        // Other returns in this file use the same form.
        return conf.ReportBoard(*user->meeting, scene.fate), 0;
    }
    // oko_conf_as_start needs this flag. It is set only after a grant, and the session event
    // follows the token's answer.
    conf.hasShareToken = true;
    conf.Raise(scene.fate, {COMPT_MSG_AS_ON_SHARING_SESSION, 0, 0, Bytes(conf.self)});
    return 0;
}

int ReleaseToken(Scene& scene, uint32_t tokenType) {
    constexpr uint32_t kReleased = 3;
    Conference& conf = scene.conf;
    if (tokenType == kWhiteBoardToken) {
        Member* user = scene.User();
        // No flag is kept for the whiteboard. Whether the user holds its token is read from the
        // meeting, by the member's handle.
        if (!user || user->meeting->papers.board.owner != user->handle) return kNotPossible;
        scene.world.StopWhiteBoard(*user);
        return conf.ReportBoard(*user->meeting, scene.fate), 0;
    }
    // The flag is read and cleared in one step, so a second release is refused and does not stop
    // anything again.
    if (!std::exchange(conf.hasShareToken, false)) return kNotPossible;
    // Sending ends before the share is taken out of the meeting, and before the release is told.
    conf.StopSending();
    Member* user = scene.User();
    if (user && user->record.isSharing) scene.world.StopShare(*user);
    conf.Raise(scene.fate,
               {COMPT_TOKEN_MSG, 0, 0, Bytes(tagCOMPT_TOKEN_INFO{kReleased, kShareToken, 0, conf.self, 0})});
    return 0;
}

/// The number of the participant whose share or whiteboard is seen, for the recording. 0 if there is none.
uint64_t SharersNumber(Scene& scene) {
    Meeting* meeting = scene.FindMeeting();
    if (!meeting) return 0;
    const Conference& conf = scene.conf;
    // Another participant's share comes first, then the user's own, then the whiteboard's owner.
    // The owner is 0 if there is no whiteboard, which leads to 0 as the result.
    const uint32_t sharer = conf.sharer ? conf.sharer : conf.isSending ? conf.self : conf.board.owner;
    for (const auto& [handle, member] : meeting->members) {
        // The sharer is known by the data conference's id, so each member's id is worked out for
        // the comparison. The result is the member's number instead.
        if (sharer != 0 && DataUserId(*member) == sharer) return member->userNo;
    }
    return 0;
}

/// Gives the recording a picture of the share or the whiteboard every 200 ms, until its last callback is
/// removed.
void SendPicturesToRecorder(uint32_t confHandle) {
    constexpr sim::milliseconds kInterval(200);
    constexpr uint32_t kWidth = 640;
    constexpr uint32_t kHeight = 360;
    Access world;
    Conference* conf = FindConference(confHandle);
    // The chain of timers ends here, once the conference is released or its last callback is gone.
    if (!conf || conf->recordCallbacks.empty()) return;
    // The next run is planned before the checks below, so a moment without a share or a page skips
    // one picture and does not end the recording.
    sim::After(kInterval, [=] { SendPicturesToRecorder(confHandle); });
    // The empty braces create a Fate that lives as long as scene, because the reference member is
    // bound to it directly in this initialisation.
    Scene scene{world, *conf, {}};
    const uint64_t userNo = SharersNumber(scene);
    if (userNo == 0) return;

    // A share hides the whiteboard, in line with the order in SharersNumber. The same choice
    // decides which component's callback gets the picture.
    const bool isBoard = conf->sharer == 0 && !conf->isSending;
    const uint32_t component = isBoard ? CONF_COMPONENT_WB : CONF_COMPONENT_AS;
    // The meeting exists, as SharersNumber has just found a member in it and Access is still held.
    Papers& papers = scene.FindMeeting()->papers;
    const Page* page = isBoard ? papers.Shown() : papers.Find(component, 0, 0);
    const auto callback = conf->recordCallbacks.find(component);
    if (!page || callback == conf->recordCallbacks.end()) return;
    sim::Picture picture = page->Draw(kWidth, kHeight);
    if (!isBoard) {  // a moving line, so that the picture changes
        // The line moves one pixel for every 10 units of system time and starts again at the left
        // edge. A time of 12345 gives 1234, and 1234 % 640 gives x = 594.
        const auto x = static_cast<int32_t>(VESK_GetSystemTime() / 10 % kWidth);
        picture.DrawLine({x, 0}, {x, static_cast<int32_t>(kHeight)}, 0xFF202020);
    }
    // The callback runs on the library's thread, without the Access of this function. The closure
    // owns the picture, and the bitmap only points into it, so a receiver that needs the pixels
    // later must copy them. The receiver is a copy as well: a picture already posted still reaches
    // it after the callback is removed.
    Post([=, receiver = callback->second, picture = std::move(picture)] {
        const tagOkoRecordBitmap bitmap{1, picture.Data(), picture.Width(), picture.Height(), 0, userNo};
        receiver(component, &bitmap);
    });
}

/// Writes a value to where the caller has asked for it.
template <class Value>
int WriteValue(const tagOkoAsParam& param, const Value& value) {
    // A buffer that is too small is refused and stays untouched. In a larger one, the bytes behind
    // the value keep their contents.
    if (param.size < sizeof value) return kNotPossible;
    std::memcpy(param.value, &value, sizeof value);
    return 0;
}

}  // namespace

int oko_conf_operate_token(uint32_t confHandle, uint32_t userId, uint8_t operType, uint32_t tokenType,
                           uint32_t, uint32_t) {
    return Request(__func__, confHandle, userId, operType, tokenType).Do([=](Scene& scene) {
        // Type 1 asks for the token. Every other type gives it back.
        return operType == 1 ? AskForToken(scene, tokenType) : ReleaseToken(scene, tokenType);
    });
}

// ---- Settings ----

int oko_conf_as_setparam(uint32_t confHandle, const tagOkoAsParam& param) {
    // The value is copied with its length, so it may contain null bytes and the caller may reuse
    // its buffer afterwards.
    const std::string value(static_cast<const char*>(param.value), param.size);
    return Request(__func__, confHandle, param.id, value).Do([&](Scene& scene) {
        scene.conf.params[param.id] = value;
    });
}

int oko_conf_as_getparam(uint32_t confHandle, const tagOkoAsParam& param) {
    constexpr uint32_t kTwipsPerPixel = 15;  // 96 pixels to the inch
    return Request(__func__, confHandle, param.id).Do([&](Scene& scene) {
        switch (param.id) {
            case AS_PARAM_VIEW_FACTOR:
                // The literal is a double, so the caller needs room for 8 bytes.
                return WriteValue(param, 1.0);
            case AS_PARAM_REMOTE_PPI:
                // Both halves hold the same number, one for each direction: 15 | 15 << 16 is
                // 0x000F000F. It comes from 1440 twips to the inch divided by 96 pixels.
                return WriteValue(param, kTwipsPerPixel | kTwipsPerPixel << 16);
            case AS_PARAM_PAINT_PROP: {
                struct {
                    float scale = 1;
                    int16_t offset[2] = {};
                } paint;
                // Looking up an id that was not set adds an empty entry, which fails the size
                // check and leaves the defaults: scale 1, offset 0. A stored value needs at least
                // 8 bytes. Only its offset is taken over, so the scale in the answer stays 1.
                const std::string& stored = scene.conf.params[param.id];
                if (stored.size() >= sizeof paint)
                    // The offset lies behind the scale, which has 4 bytes.
                    std::memcpy(paint.offset, stored.data() + 4, sizeof paint.offset);
                return WriteValue(param, paint);
            }
            case AS_PARAM_RENDER_SCALE_OFFSET:
                return WriteValue(param, std::array<float, 3>{1, 1, 0});
            case AS_PARAM_QOS: {
                const sim::Network& network = scene.world.GetNetwork();
                tagOkoShareQos qos{1920, 1080, 15, 0, 250000, 3, 0, static_cast<float>(network.lossPercent)};
                qos.qosValue2 = static_cast<uint32_t>(network.jitter.count());
                // The network's delay counts one way and the round trip counts both: 40 ms gives
                // 80.
                qos.rtt = static_cast<uint32_t>(2 * network.delay.count());
                return WriteValue(param, qos);
            }
            default: {
                // Other ids give back what oko_conf_as_setparam has stored, cut to the caller's
                // size. For an id without a stored value the call succeeds and the buffer stays as
                // it was.
                const std::string& stored = scene.conf.params[param.id];
                std::memcpy(param.value, stored.data(), std::min<size_t>(stored.size(), param.size));
                return 0;
            }
        }
    });
}

// ---- Sending ----

int oko_conf_prepare_data_share_info(uint32_t confHandle, const tagOkoPrepareDataShareInfo& info) {
    return Request(__func__, confHandle, info).Do([](Scene& scene) { scene.conf.isPrepared = true; });
}
// This must come before oko_conf_release, which reports a share that is still prepared as misuse.
int oko_conf_release_prepared_data_share_info(uint32_t confHandle) {
    return Request(__func__, confHandle).Do([](Scene& scene) { scene.conf.isPrepared = false; });
}
int oko_conf_update_display_info(uint32_t confHandle, const tagOkoDisplayInfo& info) {
    return Request(__func__, confHandle, info).Accept();
}

int oko_conf_as_set_sharetype(uint32_t confHandle, uint32_t shareType) {
    return Request(__func__, confHandle, shareType).Do([=](Scene& scene) {
        scene.conf.shareType = shareType;
    });
}
int oko_conf_as_set_sharing_display(uint32_t confHandle, uint32_t index) {
    return Request(__func__, confHandle, index).Do([=](Scene& scene) {
        // The index is checked but not stored. For a window share it has no meaning and any value
        // passes, so the share type has to be set first.
        const bool isWindow = scene.conf.shareType == kWindow;
        return isWindow || index < sim::kScreenCount ? 0 : int{kNotPossible};
    });
}

int oko_conf_as_setsharingapp(uint32_t confHandle, uintptr_t hwnd, uint32_t flag) {
    return Request(__func__, confHandle, hwnd, flag).Do([=](Scene& scene) {
        // Choosing needs a window that exists. Taking back does not, so a window that was closed
        // meanwhile can still be deselected.
        if (flag != 0 && !Windows().contains(hwnd)) return int{kNotPossible};
        // With flag 0 the choice is cleared only if it is this window. If 0x1001 is chosen, a call
        // for 0x1002 with flag 0 changes nothing.
        if (flag != 0 || scene.conf.sharedWindow == hwnd) scene.conf.sharedWindow = flag != 0 ? hwnd : 0;
        return 0;
    });
}

int oko_conf_as_set_sharing_camera(uint32_t confHandle, const tagOkoShareCamera& camera) {
    return Request(__func__, confHandle, camera).Do([&](Scene& scene) { scene.conf.camera = camera; });
}
int oko_conf_as_get_sharing_camera(uint32_t confHandle, tagOkoShareCamera* camera) {
    return Request(__func__, confHandle).Do([=](Scene& scene) { *camera = scene.conf.camera; });
}

int oko_conf_as_getapplist(uint32_t confHandle, tagOkoAppWndInfo* windows, uint32_t* count) {
    return Request(__func__, confHandle).Do([=](Scene&) {
        // The count comes in as the capacity and goes out as the number of windows, even if they
        // do not all fit. With room for 1 and the two initial windows, one entry is written and
        // the count becomes 2, so the caller can ask again with more room.
        const uint32_t capacity = *count;
        *count = 0;
        for (const auto& [hwnd, title] : Windows()) {
            if (*count < capacity) windows[*count] = {hwnd, title.c_str(), 0};
            ++*count;
        }
    });
}

int oko_conf_set_skip_privacy_window(uint32_t confHandle, const uintptr_t* windows, uint32_t count) {
    return Request(__func__, confHandle, std::vector<uintptr_t>(windows, windows + count)).Accept();
}

int oko_conf_as_start(uint32_t confHandle) {
    return Request(__func__, confHandle).Do([](Scene& scene) {
        // A window share needs a chosen window. Other types have their source without one.
        const bool hasSource = scene.conf.shareType != kWindow || scene.conf.sharedWindow != 0;
        Member* user = scene.User();
        if (!scene.conf.hasShareToken || !hasSource || !user) return int{kNotPossible};
        // A user who already shares in the meeting is not started again. If the world does not
        // allow the share, nothing is sent.
        if (!user->record.isSharing && !scene.world.StartShare(*user)) return int{kNotPossible};
        scene.conf.StartSending();
        return 0;
    });
}

int oko_conf_as_start_new(uint32_t confHandle) {
    return Request(__func__, confHandle).Accept();
}

int oko_conf_as_stop(uint32_t confHandle) {
    return Request(__func__, confHandle).Do([](Scene& scene) { scene.conf.StopSending(); });
}

int oko_conf_as_resolution_changed(uint32_t confHandle, uint32_t width, uint32_t height,
                                   uint32_t bitsPerPixel) {
    return Request(__func__, confHandle, width, height, bitsPerPixel).Accept();
}
int oko_conf_as_flush_screendata(uint32_t confHandle) {
    return Request(__func__, confHandle).Accept();
}
int oko_conf_as_set_data_dot_frequence(uint32_t confHandle, uint32_t frequency) {
    return Request(__func__, confHandle, frequency).Accept();
}
int oko_conf_as_set_capture_trace(uint32_t confHandle, uint32_t enable) {
    return Request(__func__, confHandle, enable).Accept();
}
int oko_conf_set_encoder_method(uint32_t confHandle, uint32_t method) {
    return Request(__func__, confHandle, method).Accept();
}
int oko_conf_set_share_role(uint32_t confHandle, uint32_t role) {
    return Request(__func__, confHandle, role).Accept();
}
int oko_conf_set_frame_rate(uint32_t confHandle, uint32_t frameRate) {
    return Request(__func__, confHandle, frameRate).Accept();
}
// This does not go through Request, so it needs no existing conference and does not report a
// missing one as misuse.
int oko_conf_set_surfaceview_handle(uint32_t confHandle, uintptr_t surface) {
    return sim::NoteCall(__func__, confHandle, surface).refusal;
}
int oko_conf_as_view_create(uint32_t confHandle, uint32_t width, uint32_t height, uint32_t bitsPerPixel) {
    return Request(__func__, confHandle, width, height, bitsPerPixel).Accept();
}
int oko_conf_as_view_updata_data_ex(uint32_t confHandle, uint32_t value1, uint32_t value2, uint32_t value3,
                                    uint32_t value4, uint32_t value5, uint32_t value6) {
    return Request(__func__, confHandle, value1, value2, value3, value4, value5, value6).Accept();
}

// ---- Receiving ----

int oko_conf_as_attach(uint32_t confHandle, uint32_t channel, uintptr_t hwnd, uint32_t renderMode) {
    return Request(__func__, confHandle, channel, hwnd, renderMode).Accept();
}
int oko_conf_as_detach(uint32_t confHandle, uint32_t channel) {
    return Request(__func__, confHandle, channel).Accept();
}
int oko_conf_as_set_transparentwindow(uint32_t confHandle, uintptr_t hwnd, uint32_t flag) {
    return Request(__func__, confHandle, hwnd, flag).Accept();
}

int oko_conf_reg_record_callback(uint32_t confHandle, uint32_t componentId, OkoConfRecordCallback callback) {
    return Request(__func__, confHandle, componentId, callback != nullptr).Do([=](Scene& scene) {
        auto& callbacks = scene.conf.recordCallbacks;
        // This has to be read before the map changes. Only the step from no callback to the first
        // one starts the timer chain, and a callback for a second component is served by the chain
        // that runs already.
        const bool isFirst = callbacks.empty();
        // A null callback removes the registration. The casts to void give both branches the same
        // type, which the conditional operator needs.
        callback ? void(callbacks[componentId] = callback) : void(callbacks.erase(componentId));
        if (isFirst && callback)
            sim::After(sim::milliseconds(1), [=] { SendPicturesToRecorder(confHandle); });
    });
}

// ---- Remote control ----

namespace {
// These values serve twice: as the action that callers pass in, and as param2 of the event that
// reports it.
enum Privilege : uint32_t { kRelease = 0, kGrant = 1, kReject = 4 };

void TellControl(const Conference& conf, Privilege action, uint32_t userId) {
    conf.Raise({COMPT_MSG_AS_ON_PRIVILEGE, kPrivilegeControl, action, Bytes(userId)});
}
}  // namespace

/// Other participants always let the user control their shares, unless a test lets the request fail.
int oko_conf_as_request_privilege(uint32_t confHandle, uint32_t privilege) {
    return Request(__func__, confHandle, privilege).Do([](Scene& scene) {
        // There is nothing to control unless another participant shares.
        if (scene.conf.sharer == 0) return int{kNotPossible};
        // A rejection names the participant who shares, while a grant names the user who has
        // received control.
        if (scene.fate.failure) return TellControl(scene.conf, kReject, scene.conf.sharer), 0;
        if (scene.fate.answers == 0) return 0;  // the participant who shares has not decided yet
        // From here on oko_conf_as_inputwndmsg accepts the user's input.
        scene.conf.controller = scene.conf.self;
        return TellControl(scene.conf, kGrant, scene.conf.self), 0;
    });
}

int oko_conf_as_set_privilege(uint32_t confHandle, uint32_t userId, uint32_t privilege, uint32_t action) {
    return Request(__func__, confHandle, userId, privilege, action).Do([=](Scene& scene) {
        // Control can be given only while the user is sending, and only if the conference was
        // created with the kCanBeControlled capability.
        if (action == kGrant && !(scene.conf.isSending && scene.conf.canBeControlled))
            return int{kNotPossible};
        if (action == kReject) return 0;  // only the other participant is told
        // A grant replaces whoever was in control. A release clears the controller only if it is
        // this participant: with 7 in control, a release for 9 leaves 7 in place, though the event
        // for 9 is still raised.
        if (action == kGrant || scene.conf.controller == userId) {
            scene.conf.controller = action == kGrant ? userId : 0;
        }
        TellControl(scene.conf, action == kGrant ? kGrant : kRelease, userId);
        return 0;
    });
}

int oko_conf_as_inputwndmsg(uint32_t confHandle, uint32_t message, uintptr_t wParam, intptr_t lParam,
                            void* data, uint32_t length) {
    // Null data gives an empty view whatever the length says, so no bytes are read through a null
    // pointer.
    const std::string_view bytes(static_cast<const char*>(data), data ? length : 0);
    return Request(__func__, confHandle, message, wParam, lParam, bytes).Do([](Scene& scene) {
        // Input is accepted only while the user controls another's share, after a grant in
        // oko_conf_as_request_privilege. It is recorded for tests and has no further effect.
        return scene.conf.controller == scene.conf.self ? 0 : int{kNotPossible};
    });
}

// ---- This computer's windows ----

namespace sim {

uintptr_t OpenWindow(const std::string& title) {
    const Access world;
    // The new handle is one above the highest: after 0x1001 and 0x1002 comes 0x1003. With no
    // window left, numbering starts at 0x1001 again, so the handle of a closed window can return.
    const uintptr_t hwnd = Windows().empty() ? 0x1001 : Windows().rbegin()->first + 1;
    Windows()[hwnd] = title;
    return hwnd;
}

void CloseWindow(uintptr_t window) {
    const Access world;
    // Closing a handle that is not in the map changes nothing.
    Windows().erase(window);
}

}  // namespace sim
