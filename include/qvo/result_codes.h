#ifndef QVO_RESULT_CODES_H
#define QVO_RESULT_CODES_H

#include <stdint.h>

/** The result of an operation. 0 means success, and all other values mean a failure.
 *
 * A failure is one of the codes below, or the sum of a base below and a code of a library under this one. A
 * few functions return such a library's code without a base, or 1. 0xFFFFFFFF means that a share or a
 * whiteboard has not begun for an unknown reason. */
typedef uint32_t tagSDKERR;

/** All codes with their numbers. For names in a log:
 *
 *     #define CASE(number, name) case number: return #name;
 *     const char* name_of(tagSDKERR code) {
 *         switch (code) { QVO_RESULT_CODES(CASE) }
 *         return "unknown";
 *     }
 */
#define QVO_RESULT_CODES(X)                                                                                  \
    X(0, SDKERR_SUCCESS)                                                                                     \
                                                                                                             \
    /* General */                                                                                            \
    X(411000001, SDKERR_FAILED)           /* not possible in this state */                                   \
    X(411000002, SDKERR_INVALID_ARGUMENT) /* an argument is null, empty, or too long for its field */        \
    X(411000003, SDKERR_CONF_NOT_EXIST)   /* the user is in no conference, or no call rings */               \
    X(411000004, SDKERR_CONF_EXIST)       /* the user is in a conference or joining one */                   \
    X(411000005, SDKERR_NO_CONF_HANDLE)   /* the conference has no connection to its server */               \
    X(411000006, SDKERR_REFRESH_DEVICES)                                                                     \
    X(411000008, SDKERR_DEVICE_NOT_FOUND)                                                                    \
    X(411000009, SDKERR_MOBILE_ONLY)                                                                         \
    X(411000010, SDKERR_CONF_OPERATE_TIMEOUT)                                                                \
    X(411000012, SDKERR_NO_MEMORY)                                                                           \
    X(411000013, SDKERR_MEDIA_NOT_READY)                                                                     \
    X(411000014, SDKERR_NOT_FOUND)                                                                           \
    X(411000015, SDKERR_NOT_IN_DATA_CONF)                                                                    \
    X(411000016, SDKERR_NOT_IN_CALL_OR_CONF)                                                                 \
    X(411000017, SDKERR_DETECT_BEFORE_CREATE)                                                                \
    X(411000018, SDKERR_WRITE_SLIDER_IMAGE)                                                                  \
    X(411000020, SDKERR_NO_RTC_ENGINE)                                                                       \
    X(411000021, SDKERR_CONF_PAUSED)                                                                         \
    X(411000024, SDKERR_PAIRING_BUSY)                                                                        \
    X(411000025, SDKERR_PAIRING_QUERY)                                                                       \
    X(411000027, SDKERR_PAIRING_ENDED)                                                                       \
    X(411000028, SDKERR_PAIRING_CONF_INFO)                                                                   \
    X(411000031, SDKERR_PAIRING_JOIN_BUSY)                                                                   \
    X(411000032, SDKERR_PAIRING_NO_TOKEN)                                                                    \
    X(411000033, SDKERR_CAMERA_CLOSED)                                                                       \
    X(411000034, SDKERR_CREATE_ENGINE)                                                                       \
    X(411000036, SDKERR_INVALID_SELF_USER_ID)                                                                \
    X(411000037, SDKERR_LANGUAGE_CHANNEL_PENDING)                                                            \
    X(411000038, SDKERR_JOIN_INTERPRET_ROOM)                                                                 \
    X(411000100, SDKERR_REJOIN)                                                                              \
    X(411000102, SDKERR_REQUEST_BUFFER)                                                                      \
    X(411000104, SDKERR_E2EE_SELF_TEST)                                                                      \
    X(411000105, SDKERR_E2EE_LIBRARY)                                                                        \
    X(411000106, SDKERR_DOCUMENT_UNSUPPORTED)                                                                \
    X(411000107, SDKERR_SHARE_RENDER)                                                                        \
    X(411000108, SDKERR_REJOIN_AFTER_BREAK)                                                                  \
    X(411000109, SDKERR_AUDIO_DISCONNECTED)                                                                  \
    X(411000110, SDKERR_SECOND_MONITOR_GONE)                                                                 \
    X(411000111, SDKERR_RELEASE_PREPARED_SHARE)                                                              \
    X(411000112, SDKERR_IN_REMOTE_CONTROL)                                                                   \
    X(411000113, SDKERR_BEING_CONTROLLED)                                                                    \
    X(411000114, SDKERR_LEFT_WHILE_JOINING)                                                                  \
    X(411000115, SDKERR_JOIN_TOO_LONG)                                                                       \
    X(411000116, SDKERR_SWITCH_TEMPLATE)                                                                     \
    X(411000117, SDKERR_CYCLE_AND_HISTORY_OFF)                                                               \
                                                                                                             \
    /* Refusals of the conference servers. The application receives their codes unchanged. */                \
    X(111070005, SDKERR_SERVER_NO_SUCH_CONF)   /* or the conference is over */                               \
    X(111070009, SDKERR_SERVER_WRONG_PASSWORD) /* or it is missing: ask for it, and join again */            \
    X(111070012, SDKERR_SERVER_NO_PERMISSION)                                                                \
    X(111070013, SDKERR_SERVER_NO_SUCH_PARTICIPANT)                                                          \
    X(111070014, SDKERR_SERVER_CONF_LOCKED)                                                                  \
    X(111070015, SDKERR_SERVER_NO_SUCH_ENTRY) /* such as a vote or a booking that does not exist */          \
    X(111070016, SDKERR_SERVER_CONF_FULL)                                                                    \
    X(111070017, SDKERR_SERVER_REMOVED_BY_HOST)                                                              \
    X(111071106, SDKERR_SERVER_IN_ANOTHER_CONF) /* the servers still list the user there */                  \
    X(111100011, SDKERR_SERVER_GUEST_REFUSED)                                                                \
    X(112051014, SDKERR_SERVER_AUDIENCE_FULL)                                                                \
                                                                                                             \
    /* Login and server */                                                                                   \
    X(412100002, SDKERR_MISSING_PARAMETERS)                                                                  \
    X(412100003, SDKERR_LOGIN_TIMEOUT)                                                                       \
    X(412100037, SDKERR_VOICEPRINT_PATH_EMPTY)                                                               \
    X(412100042, SDKERR_SERVER_BUSY) /* the server has answered with the HTTP status 429 */                  \
    X(412100043, SDKERR_NOT_LOGGED_IN)                                                                       \
    X(412100044, SDKERR_LOGIN_REFUSED_FOR_GOOD) /* for SdkPrivateCallConfManager::SetLoginResult */          \
                                                                                                             \
    /* Conference management */                                                                              \
    X(413000003, SDKERR_CONF_MGR_NO_MEMORY)                                                                  \
    X(413000034, SDKERR_ANNOTATION_NO_CONF)                                                                  \
    X(413000106, SDKERR_CONF_KIND_UNSUPPORTED)                                                               \
                                                                                                             \
    /* Conference life */                                                                                    \
    X(414100001, SDKERR_START_DATA_SHARE)                                                                    \
    X(414100002, SDKERR_BREAKOUT_CONF_NOT_EXIST) /* or the argument is null */                               \
    X(414100003, SDKERR_TIMEOUT)                                                                             \
    X(414100006, SDKERR_OFFLINE_NO_ADDRESS)                                                                  \
    X(414100007, SDKERR_PUSHED_RESULT)                                                                       \
    X(414100008, SDKERR_REGISTRATION_WEBSOCKET)                                                              \
    X(414100045, SDKERR_LEFT_BY_SELF)                                                                        \
    X(414100048, SDKERR_INVITATION_REJECTED)                                                                 \
    X(414100049, SDKERR_CONF_ENDED_UNKNOWN)                                                                  \
    X(414100050, SDKERR_WATCH_TOO_MANY) /* this and the next three: see IConfCtrl::GeneralWatch */           \
    X(414100051, SDKERR_WATCH_MAIN_STREAM_TWICE)                                                             \
    X(414100054, SDKERR_WATCH_MISSING_VALUE) /* the userId */                                                \
    X(414100056, SDKERR_WATCH_REPEATED)      /* the window */                                                \
    X(414100062, SDKERR_WEBINAR_CANCELLED)                                                                   \
    X(414100063, SDKERR_CONF_WEBSOCKET)                                                                      \
    X(414100064, SDKERR_OFFLINE_EXCLUDED)                                                                    \
    X(414100070, SDKERR_OFFLINE_DETECT)                                                                      \
    X(414100071, SDKERR_OFFLINE_RESTORE_WEBSOCKET)                                                           \
    X(414100072, SDKERR_OFFLINE_WEBSOCKET_AFTER_INFO)                                                        \
    X(414100073, SDKERR_OFFLINE_WEBSOCKET_AFTER_TOKEN)                                                       \
    X(414100074, SDKERR_ENGINE_LEFT_ROOM)                                                                    \
    X(414100076, SDKERR_P2P_REJECTED)                                                                        \
    X(414100079, SDKERR_OFFLINE_PROXY_NO_ADDRESS)                                                            \
    X(414100081, SDKERR_CONF_ENDED) /* for another reason than those of the next four codes */               \
    X(414100082, SDKERR_CONF_ENDED_REASON_0)                                                                 \
    X(414100083, SDKERR_CONF_ENDED_REASON_1)                                                                 \
    X(414100084, SDKERR_CONF_ENDED_REASON_2)                                                                 \
    X(414100085, SDKERR_CONF_ENDED_REASON_3)                                                                 \
                                                                                                             \
    /* Wake-word engine: this base is added to its results */                                                \
    X(417010100, SDKERR_WAKEUP_BASE)                                                                         \
                                                                                                             \
    /* Sharing and conference server */                                                                      \
    X(420000002, SDKERR_JOIN_CACHE_TYPE)                                                                     \
    X(420000008, SDKERR_DIGITAL_HUMAN)                                                                       \
    X(420000009, SDKERR_SHARE_SCREEN_LOCKED)                                                                 \
    X(420000010, SDKERR_SHARE_NOT_ENCRYPTED) /* see IDeviceMgr::EnableE2EE */                                \
    X(430100001, SDKERR_SHARE_RENDER_OTHER)                                                                  \
    X(430400015, SDKERR_ONLY_CHAIRMAN_SHARES)                                                                \
    X(430600002, SDKERR_ANNOTATION_REFUSED)                                                                  \
                                                                                                             \
    /* Data conference: this base is added to its codes 1401 to 1409 */                                      \
    X(440000000, SDKERR_DATA_CONF_BASE)                                                                      \
                                                                                                             \
    /* Why microphone or speaker stay closed when the computer's sound is connected again */                 \
    X(600000007, SDKERR_MEDIA_PERMISSION_7)  /* the user is not in the conference */                         \
    X(600000008, SDKERR_MEDIA_PERMISSION_8)  /* no microphone works */                                       \
    X(600000009, SDKERR_MEDIA_PERMISSION_9)  /* the host does not allow participants to unmute themselves */ \
    X(600000010, SDKERR_MEDIA_PERMISSION_10) /* the audience may not speak */                                \
    X(600000017, SDKERR_MEDIA_PERMISSION_17) /* no speaker works */                                          \
                                                                                                             \
    /* Media engines: these bases are added to their results, and to their reasons for leaving a room */     \
    X(900000000, SDKERR_ENGINE_BASE)                                                                         \
    X(910000000, SDKERR_ENGINE_LEAVE_BASE)                                                                   \
    X(990000021, SDKERR_MEDIA_UNREACHABLE) /* no media server can be reached through this network */         \
                                                                                                             \
    /* Starting a share, playing audio */                                                                    \
    X(920000001, SDKERR_START_SHARE_12313)                                                                   \
    X(920000002, SDKERR_START_SHARE_CAPTURE)                                                                 \
    X(920000004, SDKERR_START_PLAY_AUDIO)                                                                    \
    X(934000021, SDKERR_START_WHITEBOARD)      /* the media engine does not allow a whiteboard now */        \
    X(990000060, SDKERR_START_WHITEBOARD_BUSY) /* not possible while a participant draws on a share */

enum {
#define QVO_RESULT_CODE(number, name) name = number,
    QVO_RESULT_CODES(QVO_RESULT_CODE)
#undef QVO_RESULT_CODE
};

#endif
