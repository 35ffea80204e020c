/*
 * Answers the conference library's requests with a refusal and does nothing else. The parameters
 * are unnamed, so no argument is read, no output is written and no callback is kept or called.
 * Functions that return a status give kNotBuilt, and the two that return a picture give nullptr. A
 * caller must therefore check the return value before it reads an output or waits for an event.
 * Calls may come in any order, as nothing is remembered between them.
 */
#include "oko_conf_sdk/conf.h"
#include "oko_conf_sdk/messages.h"
#include "oko_conf_sdk/sharing.h"
#include "oko_conf_sdk/whiteboard.h"
#include "pending.h"

// A request that is not built yet is refused, so that nobody waits for its event.

namespace {
// Any value but 0 would do, since 0 means that a request was accepted. This one equals
// kNotInitialized in conference.h, so a caller cannot tell the two apart by number.
constexpr int kNotBuilt = 1;
}

// clang-format off
QVO_PENDING int oko_conf_init(uint32_t, const tagOkoConfInitInfo&) { return kNotBuilt; }
// There is nothing to shut down, because oko_conf_init above has started nothing.
QVO_PENDING int oko_conf_uninit() { return kNotBuilt; }
QVO_PENDING int oko_conf_set_log_path(const char*) { return kNotBuilt; }
// The callback is not called, not even with a timeout, and the ping id is not written. A caller
// that goes on after the refusal would wait for good.
QVO_PENDING int oko_conf_ping_request(const char (*)[128], uint32_t, OkoConfPingCallback, uint32_t, uint32_t*, uint32_t, uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_conf_set_local_ip(const char*) { return kNotBuilt; }
// The handle is not written, not even with 0. A caller should set it to 0 beforehand if it looks
// at it after a failure.
QVO_PENDING int oko_conf_new(DataConfDataCallback, const DataConfNewInfo&, uint32_t, uint32_t*) { return kNotBuilt; }
// The callback is dropped here and in the two registrations below, so the caller has nothing to
// unregister later.
QVO_PENDING int oko_conf_reg_component_callback(uint32_t, uint32_t, DataConfDataCallback) { return kNotBuilt; }
QVO_PENDING int oko_conf_set_data_callback(uint32_t, DataConfAppCallback) { return kNotBuilt; }
QVO_PENDING int oko_conf_reg_record_callback(uint32_t, uint32_t, OkoConfRecordCallback) { return kNotBuilt; }
// Neither the connection status nor the join event follows. The return value is the whole answer.
QVO_PENDING int oko_conf_join(uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_conf_load_component(uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_conf_init_session(uint32_t, const DataConfSessionInfo&) { return kNotBuilt; }
QVO_PENDING int oko_conf_heart(uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_conf_leave(uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_conf_release(uint32_t) { return kNotBuilt; }
// Asking for a token and giving one back are refused alike, and no COMPT_TOKEN_MSG follows.
QVO_PENDING int oko_conf_operate_token(uint32_t, uint32_t, uint8_t, uint32_t, uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_conf_update_param(uint32_t, const char*, const char*, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_conf_mediatrans_mode_notify(uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_conf_set_max_recv_band_width(uint32_t, uint32_t) { return kNotBuilt; }
// The result structure stays as the caller has left it, so its level must not be taken for an
// answer.
QVO_PENDING int oko_conf_adjust_cpu_level(uint32_t, uint32_t, tagOkoCpuLevelResult*) { return kNotBuilt; }
QVO_PENDING int oko_conf_as_setparam(uint32_t, const tagOkoAsParam&) { return kNotBuilt; }
// The structure is const, but it carries a pointer to the buffer for the value. That buffer is not
// filled here.
QVO_PENDING int oko_conf_as_getparam(uint32_t, const tagOkoAsParam&) { return kNotBuilt; }
QVO_PENDING int oko_conf_prepare_data_share_info(uint32_t, const tagOkoPrepareDataShareInfo&) { return kNotBuilt; }
QVO_PENDING int oko_conf_release_prepared_data_share_info(uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_conf_update_display_info(uint32_t, const tagOkoDisplayInfo&) { return kNotBuilt; }
QVO_PENDING int oko_conf_as_set_sharetype(uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_conf_as_set_sharing_display(uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_conf_as_setsharingapp(uint32_t, uintptr_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_conf_as_set_sharing_camera(uint32_t, const tagOkoShareCamera&) { return kNotBuilt; }
// The camera is not written, so the caller's structure keeps its old contents.
QVO_PENDING int oko_conf_as_get_sharing_camera(uint32_t, tagOkoShareCamera*) { return kNotBuilt; }
// The count is input and output in one. After the refusal it still holds the capacity that the
// caller passed, which must not be read as a number of windows.
QVO_PENDING int oko_conf_as_getapplist(uint32_t, tagOkoAppWndInfo*, uint32_t*) { return kNotBuilt; }
QVO_PENDING int oko_conf_set_skip_privacy_window(uint32_t, const uintptr_t*, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_conf_as_start(uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_conf_as_start_new(uint32_t) { return kNotBuilt; }
// Stopping is refused like starting. Code that cleans up should not repeat the call until it
// returns 0.
QVO_PENDING int oko_conf_as_stop(uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_conf_as_resolution_changed(uint32_t, uint32_t, uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_conf_as_flush_screendata(uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_conf_as_set_data_dot_frequence(uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_conf_as_set_capture_trace(uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_conf_set_encoder_method(uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_conf_set_share_role(uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_conf_set_frame_rate(uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_conf_set_surfaceview_handle(uintptr_t) { return kNotBuilt; }
QVO_PENDING int oko_conf_as_view_create(uint32_t, uint32_t, uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_conf_as_view_updata_data_ex(uint32_t, uint32_t, uint32_t, uint32_t, uint32_t, uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_conf_as_attach(uint32_t, uint32_t, uintptr_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_conf_as_detach(uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_conf_as_inputwndmsg(uint32_t, uintptr_t, uint32_t, uintptr_t, intptr_t, uintptr_t) { return kNotBuilt; }
QVO_PENDING int oko_conf_as_set_transparentwindow(uint32_t, uintptr_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_conf_as_save(uint32_t, const char*) { return kNotBuilt; }
QVO_PENDING int oko_conf_as_request_privilege(uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_conf_as_set_privilege(uint32_t, uint32_t, uint32_t, uint32_t) { return kNotBuilt; }
// No document id is handed out. The page and annotation requests further down take such ids, so a
// caller should stop at this refusal.
QVO_PENDING int oko_conf_ds_new_doc(uint32_t, uint32_t, uint32_t*) { return kNotBuilt; }
QVO_PENDING int oko_conf_ds_delete_doc(uint32_t, uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_conf_ds_new_page(uint32_t, uint32_t, uint32_t, uint32_t, uint32_t, uint32_t*) { return kNotBuilt; }
QVO_PENDING int oko_conf_ds_delete_page(uint32_t, uint32_t, uint32_t, uint32_t) { return kNotBuilt; }
// The page id is not written, which differs from an answer that there is no current page.
QVO_PENDING int oko_conf_ds_get_current_page(uint32_t, uint32_t, uint32_t, uint32_t*) { return kNotBuilt; }
QVO_PENDING int oko_conf_ds_set_current_page(uint32_t, uint32_t, uint32_t, uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_conf_ds_flush_current_page(uint32_t, uint32_t) { return kNotBuilt; }
// The page information is left untouched, so its fields are valid only if the caller has filled
// them.
QVO_PENDING int oko_conf_ds_get_pageinfo(uint32_t, uint32_t, uint32_t, uint32_t, tagOkoPageInfo*) { return kNotBuilt; }
QVO_PENDING int oko_conf_ds_set_bgcolor(uint32_t, uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_conf_ds_set_page_bgcolor(uint32_t, uint32_t, uint32_t, uint32_t, uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_conf_ds_set_page_origin(uint32_t, uint32_t, uint32_t, uint32_t, int32_t, int32_t, uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_conf_ds_set_zoom(uint32_t, uint32_t, uint32_t, uint32_t, uint32_t, uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_conf_ds_set_canvas_size(uint32_t, uint32_t, int32_t, int32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_conf_ds_set_dispmode(uint32_t, uint32_t, uint32_t) { return kNotBuilt; }
// The return value is a pointer here, so the refusal is nullptr instead of a code. Returning
// kNotBuilt would not compile, as an int constant other than 0 does not convert to a pointer. The
// two size outputs are not written.
QVO_PENDING const void* oko_conf_ds_get_surfacebmp(uint32_t, uint32_t, uint32_t*, uint32_t*) { return nullptr; }
// No lock is taken when nullptr comes back, so there is nothing to unlock afterwards.
QVO_PENDING const void* oko_conf_ds_lock_surfacebmp(uint32_t, uint32_t, uint32_t*, uint32_t*) { return nullptr; }
QVO_PENDING int oko_conf_ds_unlock_surfacebmp(uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_conf_ds_saveas_picture(uint32_t, uint32_t, uint32_t, uint32_t, const char*) { return kNotBuilt; }
QVO_PENDING int oko_conf_ds_saveas_pictureex(uint32_t, uint32_t, uint32_t, uint32_t, const char*, const tagOkoSavePictureInfo&) { return kNotBuilt; }
// Annotation is refused from its start to its end, so a caller should not enter a drawing state on
// the strength of these calls.
QVO_PENDING int oko_conf_as_begin_annotation(uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_conf_as_begin_annotation_new(uint32_t, const tagOkoStartAnnoInfo&) { return kNotBuilt; }
QVO_PENDING int oko_conf_as_recv_start(uint32_t, uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_conf_as_end_annotation(uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_conf_annotation_create_start(uint32_t, uint32_t, uint32_t, uint32_t, uint32_t, uint32_t, int32_t, int32_t) { return kNotBuilt; }
QVO_PENDING int oko_conf_annotation_create_update(uint32_t, uint32_t, const tagOkoPoint&) { return kNotBuilt; }
// No annotation id is written. A line that the caller shows as a preview has no counterpart to
// delete later.
QVO_PENDING int oko_conf_annotation_create_done(uint32_t, uint32_t, uint32_t, uint32_t*) { return kNotBuilt; }
QVO_PENDING int oko_conf_annotation_delete(uint32_t, uint32_t, uint32_t, uint32_t, const uint32_t*, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_conf_annotation_clear(uint32_t, uint32_t, uint32_t, uint32_t) { return kNotBuilt; }
// Neither the list pointer nor the count is written, here and in the rectangle test below. Both
// should be initialised by a caller that loops over the result.
QVO_PENDING int oko_conf_annotation_hittest_line(uint32_t, uint32_t, uint32_t, uint32_t, int32_t, int32_t, int32_t, int32_t, uint32_t, uint32_t, const uint32_t**, uint32_t*) { return kNotBuilt; }
QVO_PENDING int oko_conf_annotation_hittest_rect(uint32_t, uint32_t, uint32_t, uint32_t, const tagOkoRect&, uint32_t, uint32_t, const uint32_t**, uint32_t*) { return kNotBuilt; }
// The flag is not written, so the refusal does not mean that there are no annotations.
QVO_PENDING int oko_conf_annotation_is_exist_anno_dets(uint32_t, uint32_t, uint32_t*) { return kNotBuilt; }
// The last parameter would receive a pen. It is not written, so a caller that restores the
// previous pen from it needs its own copy. The same goes for the brush below.
QVO_PENDING int oko_conf_annotation_set_pen(uint32_t, uint32_t, uint32_t, const tagOkoAnnoPen&, tagOkoAnnoPen*) { return kNotBuilt; }
QVO_PENDING int oko_conf_annotation_set_brush(uint32_t, uint32_t, uint32_t, uint32_t, tagOkoAnnoBrush*) { return kNotBuilt; }
QVO_PENDING int oko_conf_annotation_set_annoname_display_ctrl(uint32_t, uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_conf_annotation_add_annot_name(uint32_t, uint32_t, const tagCOMPT_ANNO_NAME_INFO&) { return kNotBuilt; }
QVO_PENDING int oko_conf_annotation_reg_customer_type(uint32_t, uint32_t, const uint32_t*, uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_conf_annotation_set_annot_window_attribute(uint32_t, uint32_t, uintptr_t) { return kNotBuilt; }
