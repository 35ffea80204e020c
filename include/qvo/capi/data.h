#ifndef QVO_CAPI_DATA_H
#define QVO_CAPI_DATA_H

/** Sharing a screen, a window or a camera, and drawing on it; the whiteboard; control of a shared screen.
 *
 * Any thread may call these functions. They wait for the logic thread and return a code of
 * qvo/result_codes.h, 0 for success, unless a comment says otherwise; what their arguments point to is not
 * used after the call. `userId` names the member whose share is meant, and `confHandle` is that of
 * OnShareConfJoinNotify.
 *
 * Those that show, draw, turn pages or ask about a share return 0 as well when there is none, or when the
 * request is refused below: 0 is no proof of their effect, and a question is answered with 0s then. */

#include "qvo/capi/data_records.h"

#ifdef __cplusplus
#include <vector>
#endif

/* ---- Sharing ---- */

/** Only makes the next share begin sooner. Sharing a screen begins with qvo_conf_start_multi_screen_share in
 * control.h. */
QVO_API int qvo_conf_data_prepare_data_share(const tagQvoPrepareDataShareInfo* prepareInfo);
/** In a data conference OnPrepareDataShareResult answers it when a share was prepared: always with
 * SDKERR_RELEASE_PREPARED_SHARE, also when all went well. */
QVO_API int qvo_conf_data_release_prepare_data_share(void);
/** Tells that the shared display was turned, folded or replaced. Also counts for the conferences to come,
 * although it may return SDKERR_FAILED outside of one. */
QVO_API int qvo_conf_data_update_displayinfo(const tagQvoDisplayInfo* displayInfo);
/** Adds a window to the share (`action` 1) or removes it (0). Returns 0 without an effect where the media
 * engine carries the shares. */
QVO_API int qvo_conf_data_set_sharing_app(unsigned int confHandle, QvoWindowHandle shareHwnd,
                                          unsigned int action);
/** 0 for sharp pictures, 1 for smooth ones: the other way round than `isQualityFirst`, with which each share
 * begins. */
QVO_API int qvo_conf_data_set_share_strategy(unsigned int shareStrategy);
/** Shares the computer's sound as well. OnShareAudioNotify tells of it where the media engine carries the
 * shares, and everywhere of a share that begins without the sound it was to have. */
QVO_API int qvo_conf_data_share_audio(unsigned int isOpen);
/** Answered by OnStartDataShareNotify. An index past the list, as after a camera was unplugged, is no
 * failure: the first camera is shared. */
QVO_API int qvo_conf_data_start_camera_share(unsigned int index, unsigned int shareAudio,
                                             unsigned int isQualityFirst);
/** Answered by OnStartDataShareNotify where the media engine carries the shares. In a data conference it only
 * tells how large the pictures are. */
QVO_API int qvo_conf_data_start_cast_share(const tagQvoCastShareConfig* castShareConfig);
/** Answered by OnDataShareStopNotify when the user shared something. */
QVO_API int qvo_conf_data_stop_share(void);
#ifdef __cplusplus
/** These windows, and no others any more, are left out of what others see, in later conferences too. Outside
 * of one it may return SDKERR_FAILED, and counts all the same. */
QVO_API int qvo_conf_data_set_skip_privacy_window(const std::vector<QvoWindowHandle>& windowIds);
#endif
/** The window in which the user sees what he shares. Counts for one conference: his, or the next one when he
 * is in none. */
QVO_API int qvo_conf_data_set_share_preview(unsigned int preview);
QVO_API int qvo_conf_data_change_resolution(unsigned int width, unsigned int height);
QVO_API int qvo_conf_data_frame_rate(unsigned int frameRate);

/* ---- Showing what others share ---- */

QVO_API int qvo_conf_data_attach_hwnd(unsigned int userId, QvoWindowHandle renderHwnd);
/** Returns 0 without an effect where the media engine carries the shares: there IConfCtrl::GeneralWatch ends
 * what a window shows. */
QVO_API int qvo_conf_data_detach_hwnd(unsigned int userId);
/** The window of an annotation of its own. */
QVO_API int qvo_conf_data_attach_ind_wnd(QvoWindowHandle hwnd);
/** These three do not wait. */
QVO_API int qvo_conf_data_set_transparent_wnd(QvoWindowHandle hwnd, unsigned int transparent);
QVO_API int qvo_conf_data_set_rendersize(unsigned int userId, int width, int height);
QVO_API int qvo_conf_data_set_share_paintprop(unsigned int userId, unsigned int isDrawOrigin, int offsetX,
                                              int offsetY);
QVO_API int qvo_conf_data_get_share_paintprop(unsigned int userId, float* scale, int* offsetX, int* offsetY);
QVO_API int qvo_conf_data_get_share_render_scale_offset(unsigned int userId, float* scaleX, float* scaleY,
                                                        int* offsetX, int* offsetY);
QVO_API int qvo_conf_data_get_share_viewfactor(unsigned int userId, float* viewFactor);
/** Pixels per inch of the sharer's monitor. */
QVO_API int qvo_conf_data_get_share_monitorppi(unsigned int userId, float* ppiX, float* ppiY);
QVO_API int qvo_conf_data_flush_screen_data(unsigned int userId);
QVO_API int qvo_conf_data_get_screen_data(const tagAUXScreenData* screenData);
QVO_API int qvo_conf_data_update_view_info(const tagQvoViewDataInfo* viewInfo);
QVO_API int qvo_conf_data_set_view_aspect_ratio(unsigned int userId, unsigned int viewAspectRatio);
/* The thread of a window may call these four at any time: they are handed on, and nobody waits. */
/** What the user did in the window of a controlled share. */
QVO_API int qvo_conf_data_input_windowmsg(unsigned int userId, unsigned int message, unsigned long wParam,
                                          long lParam, void* data, unsigned int length);
QVO_API int qvo_conf_oko_conf_as_set_param(unsigned int confHandle, const tagQvoAsParam* param);
QVO_API int qvo_conf_oko_conf_anno_set_window_attr(unsigned int confHandle, unsigned int userId,
                                                   unsigned int attribute, unsigned int value);
QVO_API int qvo_conf_oko_conf_as_attatch(unsigned int confHandle, unsigned int userId, int channelType,
                                         QvoWindowHandle hwnd, tagRenderMode renderMode);

/* ---- Annotation ---- */

/** Answered by OnStartAnnotationNotify, or OnAuxStartAnnotationNotify, maybe twice, where the media engine
 * carries the shares. On somebody else's share the answer waits for that person's permission.
 * Who annotates already hears so by OnStartAnnotationNotify, but of another success on his own share over
 * the engine. SDKERR_FAILED without an answer: IConfState::GetEnableRequestAnnotation is 0, and the share is
 * somebody else's. On a whiteboard everybody draws without it. */
QVO_API int qvo_conf_data_start_annotation(unsigned int userId);
/** Not 0 when it was refused: others go on seeing what is drawn. */
QVO_API int qvo_conf_data_stop_annotation(unsigned int userId);
QVO_API int qvo_conf_data_set_pen(const tagQvoPenInfo* penInfo);
QVO_API int qvo_conf_data_set_brush(const tagQvoBrushInfo* brushInfo);
/** A stroke: start, any number of updates, done. With 0 as `doneParam` the media engine drops it, where it
 * carries the shares. */
QVO_API int qvo_conf_data_drawannotation_Start(unsigned int userId, const tagQvoPoint* point);
QVO_API int qvo_conf_data_drawannotation_update(unsigned int userId, const tagQvoPoint* point);
QVO_API int qvo_conf_data_drawannotation_done(unsigned int userId, unsigned int doneParam);
QVO_API int qvo_conf_data_erase_annotation(const tagQvoAnnotationSet* annotationSet);
QVO_API int qvo_conf_data_clear_annotation(unsigned int userId);
/** Find the strokes that a line or rectangle touches. */
QVO_API int qvo_conf_data_hittestline_annotation(unsigned int userId,
                                                 const tagQvoHitTestLineParam* hitTestLine,
                                                 tagQvoAnnotationSet* annotationSet);
QVO_API int qvo_conf_data_hittestrect_annotation(unsigned int userId,
                                                 const tagQvoHitTestRectParam* hitTestRect,
                                                 tagQvoAnnotationSet* annotationSet);
/** Whether anything was drawn. */
QVO_API int qvo_conf_data_is_exist_anno_dets(unsigned int userId, unsigned int* isExist);
/** Does not wait. */
QVO_API int qvo_conf_data_paint_annotation(void);
/** Keeps the strokes on their slide while a presentation runs. Counts as long as
 * qvo_conf_data_set_share_preview. */
QVO_API int qvo_conf_data_set_anno_follow_pptscreening(unsigned int enable);
/** Does not wait. */
QVO_API int qvo_conf_data_set_anno_wnd_foreground(void);
QVO_API int qvo_conf_data_is_show_annotator_name(unsigned int* isShow);
QVO_API int qvo_conf_data_get_anno_dynamic_bg(unsigned int* ability);
/** Saves a whiteboard only: anything else that is annotated, qvo_conf_data_save_pic does. Not 0 when
 * nothing was saved. */
QVO_API int qvo_conf_data_save_anno_pic(const tagAuxAnnoWaterMarkItem* waterMark);
/** Returns 1 when the media engine offers no annotation of its own. Answered by OnAuxStartAnnotationNotify
 * where the media engine carries the shares. */
QVO_API int qvo_conf_data_start_ind_anno(const tagQvoIndStartAnnoInfo* startAnnoInfo);
QVO_API int qvo_conf_data_stop_ind_anno(void);

/* ---- Whiteboard ---- */

/** Answered by OnStartWhiteBoardNotify. */
QVO_API int qvo_conf_data_start_whiteboard(unsigned int width, unsigned int height,
                                           unsigned int isPrimaryMonitor, unsigned int shareAudio,
                                           unsigned int isQualityFirst);
/** Answered by OnStopWhiteBoardNotify. */
QVO_API int qvo_conf_data_stop_whiteboard(void);
QVO_API int qvo_conf_data_create_newpage(unsigned int userId, tagAuxComponentIID ciid, unsigned int docId,
                                         int pageWidth, int pageHeight, unsigned int* pageId);
QVO_API int qvo_conf_data_delete_page(unsigned int userId, tagAuxComponentIID ciid, unsigned int docId,
                                      unsigned int pageId);
QVO_API int qvo_conf_data_get_currentpage(unsigned int userId, tagAuxComponentIID ciid, unsigned int docId,
                                          unsigned int* pageId);
/** With `sync` the page turns for everybody. */
QVO_API int qvo_conf_data_set_currentpage(unsigned int userId, tagAuxComponentIID ciid, unsigned int docId,
                                          unsigned int pageId, unsigned int sync);
QVO_API int qvo_conf_data_set_bg_color(tagAuxComponentIID ciid, unsigned int bgColor);
QVO_API int qvo_conf_data_set_page_bg_color(tagQvoBgColor* bgColor);
QVO_API int qvo_conf_data_set_zoom(tagQvoDsZoom* zoom);
QVO_API int qvo_conf_data_get_whiteboard_pageinfo(tagQvoPageInfo* pageInfo);
/** The whiteboard's picture, for drawing it. A locked one stays as it is until it is unlocked. */
QVO_API int qvo_conf_data_get_whiteboard_surface(unsigned int* width, unsigned int* height, void** surface);
QVO_API int qvo_conf_data_lock_whiteboard_surface(unsigned int* width, unsigned int* height, void** surface);
QVO_API int qvo_conf_data_unlock_whiteboard_surface(void);
QVO_API int qvo_conf_data_set_whiteboard_canvassize(const tagQvoSize* size);
QVO_API int qvo_conf_data_set_whiteboard_origin(const tagQvoSize* size);
QVO_API int qvo_conf_data_save_pic(unsigned int userId, const char* path);

/* ---- Control of a shared screen ---- */

/** OnShareRemoteControlStatusNotify tells what becomes of this and of the next three, but for a rejection:
 * only who is rejected hears of that. They name people by the `dataUserId` of qvo_conf_data_get_memberlist,
 * as that report does. Where the media engine carries the shares, 1 means that this person is not there, or
 * that there is nothing to grant or to end. */
QVO_API int qvo_conf_data_request_remotecontrol_right(unsigned int userId);
QVO_API int qvo_conf_data_release_remotecontrol_right(unsigned int userId);
QVO_API int qvo_conf_data_reject_remotecontrol_right(unsigned int userId);
QVO_API int qvo_conf_data_grant_remotecontrol_right(unsigned int userId, unsigned int isGrant);
/** Whether others may control this computer at all: they may not before this is called with 1. Counts from
 * the next join on, in data conferences only. */
QVO_API int qvo_conf_data_set_remotecontrol_capacity(unsigned int hasCapacity);

/* ---- Detection of background music: without an effect on the second media engine ---- */

/** OnAudioBGMDetectResult tells of music. */
QVO_API int qvo_conf_data_start_bgm_detect(void);
QVO_API int qvo_conf_data_stop_bgm_detect(void);
QVO_API int qvo_conf_data_set_bgm_detect_sensitivity(unsigned int level);

/* ---- State, members and set-up ---- */

QVO_API int qvo_conf_data_is_in_data_conf(unsigned int* isInDataConf);
QVO_API int qvo_conf_data_get_membercount(unsigned int* count);
/** `count` holds the room in `members` before the call and the number of members written after it. */
QVO_API int qvo_conf_data_get_memberlist(tagQvoDataMemberInfo* members, unsigned int* count);
QVO_API int qvo_conf_data_heartbeat(void);
QVO_API int qvo_conf_data_init_data_conf_params(const tagQvoMobileDataConfParams* params);
QVO_API int qvo_conf_data_thread_info(const tagQvoDataConfThreadInfo* threadInfo);
/** Without an effect unless shares go over the media engine: OnShareConfJoinNotify tells with `isAux`. */
QVO_API int qvo_conf_data_set_data_callback(QvoDataCallback callback);
/** Does not wait. Each handle has a callback of its own. */
QVO_API int qvo_conf_oko_conf_set_data_callback(unsigned int confHandle, QvoDataCallback callback);

#endif
