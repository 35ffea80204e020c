/*
 * Keeps one list of message numbers and names, from which other code generates what it needs by
 * passing a macro for X. Here the list becomes the constants of INTERNAL_E_MSG; in MsgCenter.cpp
 * it becomes rows of kOkoMessages, where the name is also the text for the log. Those rows follow
 * the events of conference control in one table that is searched by halves, so the numbers must
 * ascend and the first may not be lower than the last of those events. A static_assert there stops
 * the build if the order is broken.
 */
#pragma once

#include <cstdint>

/// The library's own messages, from timers and from callbacks of one component to another: number and name.
/// They share their numbers with the conference-control library's events. Most of them are never sent any
/// more, because a LogicTimer or a task does that work. Their numbers must not be used for anything else.
#define QVO_INTERNAL_MESSAGES(X)                                      \
    X(0xF000, CONFMEMBER_E_EVT_MUTE_SELF)                             \
    X(0xF100, VIRTUAL_BACKGROUND_NOTIFY)                              \
    X(0xF101, VIRTUAL_BACKGROUND_RESTART_SEG_PROCESS)                 \
    X(0xF102, VIRTUAL_BACKGROUND_SET_PARAMETER_RESULT)                \
    X(0xF103, VIRTUAL_BACKGROUND_NEED_CLOSE_CAMERA)                   \
    X(0xF200, NOTIFY_RECONNECT_REJOIN_CONF)                           \
    X(0xF300, AUDIO_QUALITY_CHECK_TIMEROUT_CALLBACK)                  \
    X(0xF301, QOS_CMS_BROAD_RECOVER_TIMEROUT_CALLBACK)                \
    X(0xF400, TQCLOUD_HEARTBEAT_TIMER_CALLBACK)                       \
    X(0xF401, TQCLOUD_HEARTBEAT_TIMEROUT_CALLBACK)                    \
    X(0xF800, OFFLINE_JOIN_E_EVT_TIMER_CALLBACK)                      \
    X(0xF801, OFFLINE_JOIN_E_EVT_SIGNAL_PROXY_DETECT)                 \
    X(0xF802, OFFLINE_JOIN_E_EVT_RECONNECT_WS_STATUS)                 \
    X(0xF900, QVOLOGIN_E_EVT_NOTIFY)                                  \
    X(0xF901, OFFLINE_JOIN_JUDGEMTE_EVT_TIMER_CALLBACK)               \
    X(0xFA00, CAPTURE_TYPE_NOTIFY_CALLBACK)                           \
    X(0xFA01, CPU_DETECT_E_EVT_TIMER_CALLBACK)                        \
    X(0xFA02, MEMORY_DETECT_E_EVT_TIMER_CALLBACK)                     \
    X(0xFB00, NOTIFY_RECONNECT_DELAT_RIMER)                           \
    X(0xFB01, LOCALRECORDER_DATA_FRAME_TIMEROUT_CALLBACK)             \
    X(0xFB02, LOCALRECORDER_MAIN_FRAME_TIMEROUT_CALLBACK)             \
    X(0xFB03, LOCALRECORDER_CREATE_FILE_FAILED_CALLBACK)              \
    X(0xFB04, LOCALRECORDER_ALLOCATE_BUFFER_FAILED)                   \
    X(0xFB05, LOCALRECORDER_IO_OPERATE_DELAY)                         \
    X(0xFB06, LOCALRECORDER_CHECK_DISK_CALLBACK)                      \
    X(0xFB07, LOCALRECORDER_IO_OPERATE_ERROR)                         \
    X(0xFB08, LOCALRECORDER_FFMPEG_TRANSCODE_RESULT)                  \
    X(0xFB09, LOCALRECORDER_CREATE_FILE_DIR_FAILED_CALLBACK)          \
    X(0xFB0A, LOCALRECORDER_AUDIO_FRAME_TIMEROUT_CALLBACK)            \
    X(0xFB0B, LOCALRECORDER_FFMPEG_INIT_FUNC_TIME)                    \
    X(0xFC00, DATA_SHARE_TIMEOUT_CALLBACK)                            \
    X(0xFC01, DATA_SHARE_RECV_SHARE_TIMEOUT_CALLBACK)                 \
    X(0xFD00, JOIN_CONF_TIMEROUT_CALLBACK)                            \
    X(0xFD01, GET_BIG_PARAM_RETRY_TIMEOUT_CALLBACK)                   \
    X(0xFE00, DETECT_E_EVT_TIMER_CALLBACK)                            \
    X(0xFF00, HTTP_E_EVT_CALLBACK)                                    \
    X(0xFFF0, SIP_E_EVT_CONFIGANDREG)                                 \
    X(0xFFF1, ANONY_E_EVT_NOTIFYLOGINSTATE)                           \
    X(0xFFF2, ANONY_E_EVT_ENTERCONF)                                  \
    X(0xFFF3, PING_E_EVT_CALLBACK)                                    \
    X(0xFFF4, PING_E_EVT_TIMER)                                       \
    X(0xFFF5, SIP_E_EVT_ACCOUNT_LOGGOUT)                              \
    X(0xFFF7, DISTRIBUTE_CORP_RESOURCE)                               \
    X(0xFFF8, DISTRIBUTE_USER_RESOURCE)                               \
    X(0xFFF9, SIP_E_EVT_CONFIGANDREG_DEFAULT)                         \
    X(0xF0000, PARSE_PACKET_ERROR_TIMER_CALLBACK)                     \
    X(0xF0001, TQCLOUD_MEDIA_SEPARATE_STATUS_TIMEROUT_TIMER_CALLBACK) \
    X(0xF0002, DETECT_E_EVT_RESULT_CALLBACK)                          \
    X(0xF0004, TQCLOUD_CHECK_WORKSPACEPLUGIN_PATH_TIMER_CALLBACK)     \
    X(0xF0005, IVR_PLAY_TIMER_TIME_OUT)                               \
    X(0xF0006, MRC_DETECT_E_EVT_CALLBACK)                             \
    X(0xF0007, MRC_DNS_RESOLVE_E_EVT_CALLBACK)                        \
    X(0xF0008, SAVE_CONF_PARAMS_TO_DB)                                \
    X(0xF000A, DATA_CONF_RECV_READY)                                  \
    X(0xF000B, JOIN_CONF_YEL_MNG_LINK_TIMER_TIME_OUT)                 \
    X(0xF000C, CREATE_DIGITAL_HUMANCHAT_CALLBACK)                     \
    X(0xF000D, QUERY_DIGITAL_HUMANCHAT_CALLBACK)                      \
    X(0xF000E, DIGITAL_HUMAN_JOIN_RTC_ROOM_RESULT)                    \
    X(0xF000F, DIGITAL_HUMAN_START_CHAT_TIMER)                        \
    X(0xF0010, DIGITAL_HUMAN_WSS_HEART_BEAT_TIMER)                    \
    X(0xF0011, DIGITAL_HUMAN_DELETE_CHATJOB_LAYTER)                   \
    X(0xF0012, DIGITAL_HUMAN_FIRST_VIDEO_FRAME)                       \
    X(0xF0013, DIGITAL_HUMAN_START_SPEAKING)                          \
    X(0xF0014, DIGITAL_HUMAN_STOP_SPEAKING)                           \
    X(0xF0015, RECONNECT_TO_STOP_TASK)                                \
    X(0xF0016, RECONNECT_TO_START_TASK)                               \
    X(0xF0017, DIGITAL_HUMAN_ERROR_LEAVE_CONF)                        \
    X(0xF0018, ZAVO_TASK_RECONNECT_TIMER)                             \
    X(0xF0019, KVT_TASK_RECONNECT_TIMER)                              \
    X(0xF001A, TRANSLATOR_GET_TOKEN_RESULT)                           \
    X(0xF001C, WAKEUP_SDK_NOTIFY)                                     \
    X(0xF001D, PROXY_AUTH_ERROR_DOT_DATA)                             \
    X(0xF001E, ZERO_WATCH_REQUEST)                                    \
    X(0xF001F, REGULATOR_TO_ON_ATTENDEE_LIST_CHANGED)                 \
    X(0xF0020, MRC_JOIN_ROOM_FAILED_CALLBACK)

// The type is fixed to uint32_t, the type of msgId in MsgCenter, so a constant can be given to
// MsgCenter::Post without a cast, and numbers above 0xFFFF fit: 0xF0020 is 983072. The enum is
// unscoped, so its names share the surrounding scope and must differ from all others there.
// Whoever changes a number must also look at kSilentOko in MsgCenter.cpp, which repeats some of
// them in decimal: 62464 is 0xF400, TQCLOUD_HEARTBEAT_TIMER_CALLBACK, and 64001 is 0xFA01,
// CPU_DETECT_E_EVT_TIMER_CALLBACK.
enum INTERNAL_E_MSG : uint32_t {
// Turns one entry into one enumerator: X(0xFF00, HTTP_E_EVT_CALLBACK) becomes HTTP_E_EVT_CALLBACK
// = 0xFF00 with a comma behind it. The comma after the last entry is allowed in an enum. The
// compiler refuses a name that is listed twice, but accepts a number that is; a search by number
// would then find only the first of the two rows.
#define QVO_MESSAGE_ID(id, name) name = id,
    // The list is expanded at this point, so the macro must be defined before it and can be
    // removed right after, which keeps it out of the files that include this header. A new entry
    // needs no change here, and the size of the dispatcher's table follows as well, because
    // MsgCenter.cpp counts the rows.
    QVO_INTERNAL_MESSAGES(QVO_MESSAGE_ID)
#undef QVO_MESSAGE_ID
};
