// Settings of a conference as a whole.

#include "confctrl/conferences.h"
#include "confctrl/lists.h"
#include "confctrl/people.h"
#include "oko_confctrl/attendee_operations.h"
#include "oko_confctrl/conf_operations.h"
#include "oko_os_adapter/vesk.h"

using namespace confctrl;
using Status = tagCONFCTRL_S_CONF_STATUS;

namespace {

/// The host sets a field of the conference's state, and all participants are told.
template <uint32_t event>
int Set(std::string_view operation, uint32_t confHandle, uint32_t Status::*field, uint32_t value) {
    // The event is a template argument and the field a pointer to member, so one function serves
    // all settings that copy one value into one field. The value is stored as given, without a
    // check of its range.
    Request request(operation, confHandle, value);
    request.ByHost().Do([=](Scene& at) {
        // The field is written before Touch, so that whatever follows from the change finds the
        // new value.
        at.conf.status.*field = value;
        at.world.Touch(at.conf);
    });
    // The answer carries the value asked for, which is also the value stored.
    return request.Answer<event>(value);
}

// Gets a finished request, because its two callers have different names and parameters but share
// the work and the result event.
int SetCloudRecording(Request request, uint32_t state) {
    request.ByHost().Do([=](Scene& at) {
        at.conf.status.cloudRecordState = state;
        // This is set when a recording starts and is not cleared when it stops: after state 1 and
        // then 0, cloudRecordState is 0 and cloudRecordOccurred still 1.
        if (state) at.conf.status.cloudRecordOccurred = 1;
        at.world.Touch(at.conf);
    });
    return request.Answer<CONFCTRL_E_EVT_RECORD_CONF_RESULT>(state);
}

constexpr char kGalleryLayout[] = "galleryVideoLayout";
constexpr uint32_t kGalleryView = 2;
// The type has 64 bits, so a 32-bit number of minutes multiplied by it is calculated in 64 bits
// and does not wrap around.
constexpr uint64_t kMinute = 60000;  // milliseconds

}  // namespace

int oko_confctrl_lockconf(uint32_t confHandle, uint32_t isLock) {
    return Set<CONFCTRL_E_EVT_LOCK_CONF_RESULT>("lockconf", confHandle, &Status::isLocked, isLock);
}
int oko_confctrl_open_waiting_room(uint32_t confHandle, uint32_t isOpen) {
    return Set<CONFCTRL_E_EVT_OPEN_WAITING_ROOM_RESULT>("open_waiting_room", confHandle,
                                                        &Status::isOpenWaitingRoom, isOpen);
}
int oko_confctrl_set_call_in_restriction(uint32_t confHandle, uint32_t restriction) {
    Request request("set_call_in_restriction", confHandle, restriction);
    request.ByHost().Do([=](Scene& at) {
        // The field holds the translated restriction, while the answer repeats the number given.
        // Set would store and answer the same value, so it does not fit here.
        at.conf.status.allowJoinUserType = AllowedByRestriction(restriction);
        at.world.Touch(at.conf);
    });
    return request.Answer<CONFCTRL_E_EVT_SET_CALL_IN_RESTRICTION_RESULT>(restriction);
}
int oko_confctrl_set_multi_share_type(uint32_t confHandle, uint32_t multiShareType) {
    return Set<CONFCTRL_E_EVT_SET_MULTISHARE_TYPE_RESULT>("set_multi_share_type", confHandle,
                                                          &Status::multiShareType, multiShareType);
}
int oko_confctrl_modify_interrupt_share_permission(uint32_t confHandle, uint32_t permission) {
    return Set<CONFCTRL_E_EVT_MODIFY_INTERRUPT_SHARE_PERMISSION_RESULT>(
        "modify_interrupt_share_permission", confHandle, &Status::interruptSharePermission, permission);
}
int oko_confctrl_set_water_mark_enable(uint32_t confHandle, uint32_t enable) {
    return Set<CONFCTRL_E_EVT_SET_WATER_MARK_ENABLE_RESULT>("set_water_mark_enable", confHandle,
                                                            &Status::waterMarkState, enable);
}
int oko_confctrl_set_forbidden_screen_shots_enable(uint32_t confHandle, uint32_t enable) {
    return Set<CONFCTRL_E_EVT_SET_FORBIDDEN_SCREEN_SHOTS_ENABLE_RESULT>(
        "set_forbidden_screen_shots_enable", confHandle, &Status::forbiddenScreenShotsEnableType, enable);
}
int oko_confctrl_set_data_guard_audio_enable(uint32_t confHandle, uint32_t enable) {
    return Set<CONFCTRL_E_EVT_SET_DATA_GUARD_AUDIO_ENABLE_RESULT>("set_data_guard_audio_enable", confHandle,
                                                                  &Status::enableDataGuardAudio, enable);
}
int oko_confctrl_set_data_guard_video_enable(uint32_t confHandle, uint32_t enable) {
    return Set<CONFCTRL_E_EVT_SET_DATA_GUARD_VIDEO_ENABLE_RESULT>("set_data_guard_video_enable", confHandle,
                                                                  &Status::enableDataGuardVideo, enable);
}
int oko_confctrl_modify_ummute(uint32_t confHandle, uint32_t isAllow) {
    return Set<CONFCTRL_E_EVT_MODIFY_UNMUTE_RESULT>("modify_ummute", confHandle, &Status::isAllowUnmute,
                                                    isAllow);
}
int oko_confctrl_allow_attendee_rename(uint32_t confHandle, uint32_t isAllow) {
    return Set<CONFCTRL_E_EVT_ALLOW_ATTENDEE_RENAME_RESULT>("allow_attendee_rename", confHandle,
                                                            &Status::isAllowRename, isAllow);
}
int oko_confctrl_allow_attendee_open_camera(uint32_t confHandle, uint32_t isAllow) {
    return Set<CONFCTRL_E_EVT_ALLOW_ATTENDEE_OPEN_CAMERA_RESULT>("allow_attendee_open_camera", confHandle,
                                                                 &Status::isAllowOpenCamera, isAllow);
}
int oko_confctrl_set_camera_permission(uint32_t confHandle, uint32_t permission) {
    return Set<CONFCTRL_E_EVT_SET_CAMERA_PERMISSION_RESULT>("set_camera_permission", confHandle,
                                                            &Status::enableForceCloseCamera, permission);
}
int oko_confctrl_set_chat_permission(uint32_t confHandle, uint32_t permission) {
    // oko_confctrl_send_chat_message reads this field. At 0 it refuses participants who are
    // neither host nor cohost.
    return Set<CONFCTRL_E_EVT_SET_CHAT_PERMISSION_RESULT>("set_chat_permission", confHandle,
                                                          &Status::chatPermission, permission);
}
int oko_confctrl_set_label_permission(uint32_t confHandle, uint32_t permissionType, uint32_t isConfLevel) {
    // The level decides both the field and the result event. The event is a template argument and
    // must be known at compile time, hence two calls instead of one with a chosen event.
    return isConfLevel
               ? Set<CONFCTRL_E_EVT_SET_CONF_ANNOTATION_PERMISSION_RESULT>(
                     "set_label_permission", confHandle, &Status::confLevelAnnotationPermission,
                     permissionType)
               : Set<CONFCTRL_E_EVT_SET_ANNOTATION_PERMISSION_RESULT>(
                     "set_label_permission", confHandle, &Status::annotationPermission, permissionType);
}

// Recording and live streaming.

int oko_confctrl_record_broadcast(uint32_t confHandle, uint32_t isOpen, uint32_t reserved) {
    // The second argument is the new state. The reserved parameter is only passed along with the
    // request.
    return SetCloudRecording(Request("record_broadcast", confHandle, isOpen, reserved), isOpen);
}
int oko_confctrl_rtc_record_broadcast(uint32_t confHandle, uint32_t recordType, uint32_t reserved,
                                      uint32_t isOpenSummary) {
    // The record type itself becomes the recording state, so type 0 stops the recording. The other
    // two parameters do not change the conference.
    return SetCloudRecording(Request("rtc_record_broadcast", confHandle, recordType, reserved, isOpenSummary),
                             recordType);
}
int oko_confctrl_nmx_live(uint32_t confHandle, uint32_t isOpen) {
    return Set<CONFCTRL_E_EVT_NMX_LIVE_RESULT>("nmx_live", confHandle, &Status::cloudLiveState, isOpen);
}
int oko_confctrl_set_ai_conf_record(uint32_t confHandle, uint32_t isOpen) {
    // Stored in summaryState, apart from the state of the cloud recording: neither setting changes
    // the other.
    return Set<CONFCTRL_E_EVT_AI_CONF_RECORD_RESULT>("set_ai_conf_record", confHandle, &Status::summaryState,
                                                     isOpen);
}
int oko_confctrl_set_client_record_mode(uint32_t confHandle, uint32_t recordMode) {
    return Set<CONFCTRL_E_EVT_SET_CLIENT_REC_MODE_RESULT>("set_client_record_mode", confHandle,
                                                          &Status::clientRecordMode, recordMode);
}

/// These servers offer no layouts: recordPictureLayoutAbilities is 0.
int oko_confctrl_set_conf_record_picture_layout(uint32_t confHandle,
                                                const tagCONFCTRL_S_PICTURE_LAYOUT_PARAM& param) {
    // The work returns an error code, unlike the other settings here, whose work returns nothing.
    // The conference stays as it is.
    return Request("set_conf_record_picture_layout", confHandle, param)
        .ByHost()
        .Do([](Scene&) { return sim::kNoSuchEntry; })
        .Answer<CONFCTRL_E_EVT_SET_REC_PICTURE_RESULT>();
}

// Settings that change more than one field.

int oko_confctrl_allow_audience_join(uint32_t confHandle, uint32_t isAllow) {
    return Request("allow_audience_join", confHandle, isAllow)
        .ByHost()
        .Do([=](Scene& at) {
            at.conf.status.isAllowAudienceJoin = isAllow;
            at.world.Touch(at.conf);
            // Allowing the audience also opens the conference, after the field is set. Withdrawing
            // the permission only clears the field and does not undo the opening.
            if (isAllow) at.world.Open(at.conf);
        })
        .Answer<CONFCTRL_E_EVT_ALLOW_AUDIENCE_JOIN_RESULT>(isAllow);
}

int oko_confctrl_lock_share(uint32_t confHandle, uint32_t isLock, uint32_t cancelCurrentShare,
                            uint32_t isLockShareEx) {
    Request request("lock_share", confHandle, isLock, cancelCurrentShare, isLockShareEx);
    request.ByHost().Do([=](Scene& at) {
        at.conf.status.isShareLocked = isLock;
        at.world.Touch(at.conf);
        // A running share is stopped only if the call both locks and asks for it. Unlocking never
        // stops one, whatever cancelCurrentShare says. Sharer can also give null, when there is
        // nobody to stop.
        Member* sharer = isLock && cancelCurrentShare ? at.conf.Sharer() : nullptr;
        if (sharer) at.world.StopShare(*sharer);
    });
    // Both forms do the same work and differ only in the event that answers them. A caller that
    // set isLockShareEx must wait for the EX result.
    return isLockShareEx ? request.Answer<CONFCTRL_E_EVT_LOCK_SHARE_EX_RESULT>(isLock)
                         : request.Answer<CONFCTRL_E_EVT_LOCK_SHARE_RESULT>(isLock);
}

/// The audience of a webinar is not told the conference's state. So it gets an event of its own.
static void Pause(Scene& at, uint32_t isPause) {
    at.conf.status.isPaused = isPause;
    at.world.Touch(at.conf);
    ForAll(at.conf, [=](Member& member) {
        if (member.IsAudience()) Tell<CONFCTRL_E_EVT_WEBINAR_STATES_RESULT>(member, {}, isPause);
    });
}

// This is the call that changes the conference and informs the audience; oko_confctrl_pause_state
// does neither.
int oko_confctrl_pause_conf(uint32_t confHandle, uint32_t isPause) {
    return Request("pause_conf", confHandle, isPause)
        .ByHost()
        .Do([=](Scene& at) { Pause(at, isPause); })
        .Answer<CONFCTRL_E_EVT_PAUSE_CONF_RESULT>(isPause);
}

int oko_confctrl_pause_state(uint32_t confHandle, uint32_t isPause) {
    // Accepted without any work and without a result event, so isPaused keeps its value.
    return Request("pause_state", confHandle, isPause).Accept();
}

int oko_confctrl_set_extend_conf_duration(uint32_t confHandle, uint32_t extendType, uint32_t duration) {
    return Request("set_extend_conf_duration", confHandle, extendType, duration)
        .ByHost()
        .Do([=](Scene& at) {
            // An extension by 15 adds 15 * 60000 = 900000 milliseconds to both fields. extendType
            // plays no part in the calculation.
            at.conf.endTime += duration * kMinute;
            at.conf.extendedBy += duration * kMinute;
            // The status holds the end as text, separately from the number in the conference. Both
            // have to change together, or participants would be shown the old end.
            Put(at.conf.status.endTime, std::to_string(at.conf.endTime));
            at.world.Touch(at.conf);
            // Made after the addition, so it carries the new end, along with the current time. It
            // contains plain numbers only, so one value can serve all members.
            const tagCONFCTRL_S_EXTEND_CONF_NOTIFY notify{0, at.conf.endTime, VESK_GetSystemTime()};
            ForAll(at.conf, [&](Member& member) { Tell<CONFCTRL_E_EVT_EXTEND_CONF_NOTIFY>(member, notify); });
        })
        .Answer<CONFCTRL_E_EVT_SET_EXTEND_CONF_DURATION_RESULT>();
}

int oko_confctrl_set_audience_video_layout(uint32_t confHandle, uint32_t viewMode) {
    return Request("set_audience_video_layout", confHandle, viewMode)
        .ByHost()
        .Do([=](Scene& at) {
            // The status holds the name of a layout and not its number: 2 becomes
            // galleryVideoLayout, and any other number becomes default. The answer still carries
            // the number.
            Put(at.conf.status.audienceVideoLayout, viewMode == kGalleryView ? kGalleryLayout : "default");
            at.world.Touch(at.conf);
        })
        .Answer<CONFCTRL_E_EVT_SET_AUDIENCE_VIDEO_LAYOUT_RESULT>(viewMode);
}

int oko_confctrl_set_custom_info(uint32_t confHandle, const char* customInfo) {
    // The text is copied into the work, so it does not depend on the caller's pointer. Null
    // becomes an empty text, which clears the earlier one.
    return Request("set_custom_info", confHandle, customInfo)
        .ByHost()
        .Do([text = std::string(customInfo ? customInfo : "")](Scene& at) {
            Put(at.conf.status.confText2048, text);
            at.world.Touch(at.conf);
        })
        .Answer<CONFCTRL_E_EVT_SET_CUSTOM_INFO_RESULT>();
}

int oko_confctrl_set_conf_permission_mode(uint32_t confHandle,
                                          const tagCONFCTRL_S_PERMISSION_MODE_LIST& modes) {
    // The list behind the pointer belongs to the caller, so its entries are copied before the
    // request is made, and the work uses the copy.
    const auto wanted = Entries(modes.permissionModes, modes.count);
    return Request("set_conf_permission_mode", confHandle, wanted)
        .ByHost()
        .Do([=](Scene& at) {
            // The status has room for one type and one scope, so of several entries the last one
            // remains. An empty list leaves both as they were.
            for (const auto& mode : wanted) {
                at.conf.status.permissionType = mode.permissionType;
                at.conf.status.scope = mode.scope;
            }
            at.world.Touch(at.conf);
        })
        .Answer<CONFCTRL_E_EVT_SET_CONF_PERMISSION_MODE_RESULT>();
}

// What the user subscribes to. A user who has subscribed gets the complete lists.

static void Subscribe(Scene& at, uint32_t topics, bool isOpen) {
    // Topics are bits, so other subscriptions are untouched. With bits 1 and 2 set, closing bit 2
    // leaves bit 1, and opening a topic twice changes nothing.
    at.me.topics = isOpen ? at.me.topics | topics : at.me.topics & ~topics;
}

/// Sends the answer first, and then the lists.
template <uint32_t event>
static int AnswerAndTell(const Request& request, uint32_t topics) {
    // The lists have to wait for the result event, so they are sent from here and not from the
    // request's work, which only changes the topics.
    return request.Send([=](Scene* at, const Request::Outcome& outcome) {
        outcome.Give<event>();
        // The scene can be null, and then there is only the answer. Members who are not users get
        // no lists.
        if (at && at->me.isUser) TellWholeLists(at->world, at->me, topics);
    });
}

int oko_confctrl_subscribe_conf_info(uint32_t confHandle) {
    Request request("subscribe_conf_info", confHandle);
    // There is no ByHost here or in the other subscriptions, because they change only what the
    // asking member receives.
    request.Do([](Scene& at) { Subscribe(at, kMembers, true); });
    return AnswerAndTell<CONFCTRL_E_EVT_SUBSCRIBE_CONFINFO_RESULT>(request, kMembers);
}

int oko_confctrl_subscribe_conf_notifys(uint32_t confHandle, uint32_t subscribeCollection, uint32_t isOpen) {
    Request request("subscribe_conf_notifys", confHandle, subscribeCollection, isOpen);
    // The work handles the topic of the members whatever subscribeCollection contains; that value
    // is only passed along with the request.
    request.Do([=](Scene& at) { Subscribe(at, kMembers, isOpen); });
    return AnswerAndTell<CONFCTRL_E_EVT_CONFCTRL_SUBSCRIBE_CONF_NOTIFYS_RESULT>(request, kMembers);
}

/// The same without an answer.
static int SubscribeSilently(Request request, uint32_t topics, bool isOpen) {
    // With no result event to wait for, the lists can be sent directly from the work.
    return request
        .Do([=](Scene& at) {
            Subscribe(at, topics, isOpen);
            // The topics are set first and the lists follow. Closing a subscription sends nothing.
            if (isOpen && at.me.isUser) TellWholeLists(at.world, at.me, topics);
        })
        .Accept();
}

int oko_confctrl_subscribe_conf_info_for_3L_audience(uint32_t confHandle, uint32_t isOpen) {
    // The audience has a topic of its own, so this neither opens nor closes the subscription to
    // the members.
    return SubscribeSilently(Request("subscribe_conf_info_for_3L_audience", confHandle, isOpen), kAudience,
                             isOpen);
}
/// A user who waits for a conference gets the same answer as a user inside.
int oko_confctrl_subscribe_pre_conf_info(uint32_t confHandle, uint32_t isOpen) {
    Request request("subscribe_pre_conf_info", confHandle, isOpen);
    // Only opening has a result event. A caller that closes the subscription must not wait for
    // one.
    if (!isOpen) return SubscribeSilently(request, kStart, false);
    request.Do([](Scene& at) { Subscribe(at, kStart, true); });
    return AnswerAndTell<CONFCTRL_E_EVT_SUBSCRIBE_CONFINFO_RESULT>(request, kStart);
}
int oko_confctrl_re_subscribe_audience(uint32_t confHandle) {
    // For somebody already subscribed the topics stay the same, and the effect is that the
    // complete lists are sent once more.
    return SubscribeSilently(Request("re_subscribe_audience", confHandle), kMembers, true);
}

int oko_confctrl_subscribe_by_msg(uint32_t confHandle, uint32_t isOpen, const char* topics) {
    // Maps the names that can occur in the text to topics. No name may be part of another one,
    // because they are searched for as substrings and the longer one would then switch on both
    // topics.
    constexpr std::pair<const char*, uint32_t> kNotifications[] = {
        {"ParticipantsNotify", kMembers},
        {"WaitingListNotify", kWaitingRoom},
        {"WaitingRoomInfoNotify", kWaitingRoomInfo},
        {"WaitingRoomManagerListNotify", kWaitingRoomManagers},
    };
    // A null text counts as empty. A string_view must not be made from a null pointer.
    const std::string_view names = topics ? topics : "";
    uint32_t wanted = 0;
    for (const auto& [name, topic] : kNotifications) {
        // The names are found anywhere in the text, so neither its format nor the order of the
        // names matters. A text with ParticipantsNotify and WaitingListNotify gives kMembers |
        // kWaitingRoom.
        if (names.find(name) != names.npos) wanted |= topic;
    }
    // Names that are not in the table are ignored. If none is known, wanted is 0 and the member's
    // topics stay as they are, but the request is still accepted.
    return SubscribeSilently(Request("subscribe_by_msg", confHandle, isOpen, topics), wanted, isOpen);
}
