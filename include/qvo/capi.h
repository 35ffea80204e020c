#ifndef QVO_CAPI_H
#define QVO_CAPI_H

/** The whole C API. An application that uses it alone starts like this:
 *
 *      qvo_set_uinotify_callback(OnNotify);
 *      qvo_set_init_param(&param);
 *
 * and ends with qvo_conf_uninit. It covers joining, devices, control, sharing and recording. The pictures of
 * others, lists of people, chat, breakout conferences and the login need the C++ interfaces of qvo/service/
 * and qvo/private.h. They alone tell which languages are interpreted, and when others mute the user, make him
 * a host, or ask him to speak, to interpret or to let them record. The permission to use the microphone needs
 * them, too: before IConfCtrl::SetDevicePermission the first media engine is told that there is none, and
 * perhaps sends no sound.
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
#include "qvo/capi/pairing.h"
#include "qvo/capi/query.h"
#include "qvo/capi/record.h"
#include "qvo/notifications.h"
#include "qvo/result_codes.h"

#endif
