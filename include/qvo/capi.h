#ifndef QVO_CAPI_H
#define QVO_CAPI_H

/** The whole C API. An application that uses C alone starts with
 *
 *      qvo_set_uinotify_callback(OnNotify);
 *      qvo_set_init_param(&param);
 *
 * and ends with qvo_conf_uninit. The C functions cover joining, devices, control, sharing and recording.
 *
 * These need the C++ interfaces of qvo/service/ and qvo/private.h:
 * - the login;
 * - the permission to use the microphone (IConfCtrl::SetDevicePermission). Before that call the first media
 *   engine is told that there is no microphone, and may send no sound;
 * - the pictures of other participants, the list of participants, chat, votes, roll calls, and breakout
 *   conferences;
 * - the list of languages that are interpreted;
 * - the report that a device was plugged in or removed (IQvoConfDeviceNotifyCallback). In C, call
 *   qvo_media_get_devices again each time when the list of devices is shown;
 * - the reports that another participant has made the user a host, or asks the user to speak, to interpret or
 *   to allow a recording. In C, UIMSG_NOTIFY_DEVICES_STATE tells that a host has muted the user.
 */

#include "qvo/capi/booking.h"
#include "qvo/capi/client.h"
#include "qvo/capi/control.h"
#include "qvo/capi/data.h"
#include "qvo/capi/display.h"
#include "qvo/capi/document.h"
#include "qvo/capi/init.h"
#include "qvo/capi/interpret.h"
#include "qvo/capi/join.h"
#include "qvo/capi/join_notify_records.h"
#include "qvo/capi/media.h"
#include "qvo/capi/member_records.h"
#include "qvo/capi/notice_records.h"
#include "qvo/capi/pairing.h"
#include "qvo/capi/query.h"
#include "qvo/capi/record.h"
#include "qvo/notifications.h"
#include "qvo/result_codes.h"

#endif
