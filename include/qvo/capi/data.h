#ifndef QVO_CAPI_DATA_H
#define QVO_CAPI_DATA_H

/** Sharing a screen, a window or a camera, drawing on a share, the whiteboard, and remote control of a shared
 * screen.
 *
 * Any thread may call these functions. They wait for the library's own thread and return a code of
 * qvo/result_codes.h, 0 for success, unless a comment says otherwise. Arguments are copied. `userId` is the
 * participant whose share is meant. `confHandle` comes with OnShareConfJoinNotify.
 *
 * Shares run in one of two ways, as `isAux` in OnShareConfJoinNotify tells: in a data conference (0), or over
 * the media engine (1).
 *
 * Functions that show a share, draw on it, turn its pages or ask about it return 0 even if there is no such
 * share, or if the library below refuses the request. So 0 does not prove that they had an effect, and the
 * values that they return may be 0. */

#include "qvo/capi/data_records.h"

#ifdef __cplusplus
#include <vector>
#endif

/* ---- Sharing ---- */

/** Makes the next share begin sooner, and does nothing else. To share a screen, call
 * qvo_conf_start_multi_screen_share in control.h. */
QVO_API int qvo_conf_data_prepare_data_share(const tagQvoPrepareDataShareInfo* prepareInfo);
/** Takes back qvo_conf_data_prepare_data_share. In a data conference, if a share was prepared,
 * OnPrepareDataShareResult (not in C) comes with SDKERR_RELEASE_PREPARED_SHARE, which is no failure. */
QVO_API int qvo_conf_data_release_prepare_data_share(void);
/** Tells that the shared display was turned, folded or replaced. It also holds for later conferences, even if
 * the function returns SDKERR_FAILED because the user is in none. */
QVO_API int qvo_conf_data_update_displayinfo(const tagQvoDisplayInfo* displayInfo);
/** Adds a window to the share (`action` 1) or removes it (0). An added window ends the remote control of the
 * share. Returns 0 but has no effect where the media engine carries the shares. */
QVO_API int qvo_conf_data_set_sharing_app(unsigned int confHandle, QvoWindowHandle shareHwnd,
                                          unsigned int action);
/** Prefers sharp pictures (0) or smooth movement (1). Note that `isQualityFirst`, with which a share begins,
 * has these values the other way round. */
QVO_API int qvo_conf_data_set_share_strategy(unsigned int shareStrategy);
/** Shares the computer's sound as well. Where the media engine carries the shares, OnShareAudioNotify (not in
 * C) reports the result. If a share begins without the sound that the application has asked for, this report
 * also comes in a data conference. */
QVO_API int qvo_conf_data_share_audio(unsigned int isOpen);
/** Shares a camera. Answered by OnStartDataShareNotify. If there is no camera with this index, for example
 * because it was unplugged, the first camera is shared. */
QVO_API int qvo_conf_data_start_camera_share(unsigned int index, unsigned int shareAudio,
                                             unsigned int isQualityFirst);
/** Shares what another device shows. Answered by OnStartDataShareNotify where the media engine carries the
 * shares. In a data conference it only sets the size of the pictures. */
QVO_API int qvo_conf_data_start_cast_share(const tagQvoCastShareConfig* castShareConfig);
/** Ends the user's share. Answered by OnDataShareStopNotify if there was one. The report comes when nothing
 * is sent any more. If the library below refuses the end, it is asked again for about a minute, and with each
 * further call of this function. */
QVO_API int qvo_conf_data_stop_share(void);
#ifdef __cplusplus
/** Hides these windows from the user's shares, and shows all others again. It also holds for later
 * conferences, even if the function returns SDKERR_FAILED because the user is in none. A screen or a window
 * is not shared while these windows cannot be hidden. */
QVO_API int qvo_conf_data_set_skip_privacy_window(const std::vector<QvoWindowHandle>& windowIds);
#endif
/** Sets the window in which the user sees the user's own share. It holds for the current conference, or for
 * the next one if the user is in none. */
QVO_API int qvo_conf_data_set_share_preview(unsigned int preview);
QVO_API int qvo_conf_data_change_resolution(unsigned int width, unsigned int height);
QVO_API int qvo_conf_data_frame_rate(unsigned int frameRate);

/* ---- Showing what others share ---- */

/** Shows what a participant shares in a window; 0 takes the window away. `userId` is the `shareUserId` of the
 * report that tells of the share (OnDataSharingNotify), or the userId of the attendee. Returns
 * SDKERR_NOT_FOUND while that participant shares nothing. Where the media engine carries the shares it
 * returns 0 but shows nothing: there call IConfCtrl::GeneralWatch with WATCH_AUX_SHARE. */
QVO_API int qvo_conf_data_attach_hwnd(unsigned int userId, QvoWindowHandle renderHwnd);
/** Takes away the window that qvo_conf_data_attach_hwnd has set. Returns 0 but has no effect where the media
 * engine carries the shares: there call IConfCtrl::GeneralWatch without this window. */
QVO_API int qvo_conf_data_detach_hwnd(unsigned int userId);
/** Sets the window of an independent annotation (qvo_conf_data_start_ind_anno). */
QVO_API int qvo_conf_data_attach_ind_wnd(QvoWindowHandle hwnd);
/** This function and the next two do not wait. */
QVO_API int qvo_conf_data_set_transparent_wnd(QvoWindowHandle hwnd, unsigned int transparent);
QVO_API int qvo_conf_data_set_rendersize(unsigned int userId, int width, int height);
QVO_API int qvo_conf_data_set_share_paintprop(unsigned int userId, unsigned int isDrawOrigin, int offsetX,
                                              int offsetY);
QVO_API int qvo_conf_data_get_share_paintprop(unsigned int userId, float* scale, int* offsetX, int* offsetY);
QVO_API int qvo_conf_data_get_share_render_scale_offset(unsigned int userId, float* scaleX, float* scaleY,
                                                        int* offsetX, int* offsetY);
QVO_API int qvo_conf_data_get_share_viewfactor(unsigned int userId, float* viewFactor);
/** Asks for the pixels per inch of the sharer's monitor. */
QVO_API int qvo_conf_data_get_share_monitorppi(unsigned int userId, float* ppiX, float* ppiY);
QVO_API int qvo_conf_data_flush_screen_data(unsigned int userId);
QVO_API int qvo_conf_data_get_screen_data(const tagAUXScreenData* screenData);
QVO_API int qvo_conf_data_update_view_info(const tagQvoViewDataInfo* viewInfo);
QVO_API int qvo_conf_data_set_view_aspect_ratio(unsigned int userId, unsigned int viewAspectRatio);
/* The next four functions do not wait. So the thread of a window may call them at any time. */
/** Passes on what the user did in the window of a share that the user controls. How a click or a key is
 * written in `message`, `wParam`, `lParam` and `data` is defined by the conference service, and is in its
 * documents. */
QVO_API int qvo_conf_data_input_windowmsg(unsigned int userId, unsigned int message, unsigned long wParam,
                                          long lParam, void* data, unsigned int length);
QVO_API int qvo_conf_oko_conf_as_set_param(unsigned int confHandle, const tagQvoAsParam* param);
QVO_API int qvo_conf_oko_conf_anno_set_window_attr(unsigned int confHandle, unsigned int userId,
                                                   unsigned int attribute, unsigned int value);
QVO_API int qvo_conf_oko_conf_as_attatch(unsigned int confHandle, unsigned int userId, int channelType,
                                         QvoWindowHandle hwnd, tagRenderMode renderMode);

/* ---- Annotation ---- */

/** Starts drawing on a share. Answered by OnStartAnnotationNotify. Where the media engine carries the shares,
 * it is answered by OnAuxStartAnnotationNotify, which may come twice.
 *
 * On the share of another participant the answer waits for that participant's permission. Where the media
 * engine carries the shares, the user has to watch the share first (IConfCtrl::GeneralWatch). If
 * IConfState::GetEnableRequestAnnotation is 0, SDKERR_FAILED is returned for such a share, and no report
 * comes. If the user draws on this share already, OnStartAnnotationNotify tells so; on the user's own share
 * over the media engine another success is reported. A whiteboard needs no call of this function: all
 * participants may draw on it. */
QVO_API int qvo_conf_data_start_annotation(unsigned int userId);
/** Stops drawing on a share. If the result is not 0, the other participants still see what was drawn. */
QVO_API int qvo_conf_data_stop_annotation(unsigned int userId);
QVO_API int qvo_conf_data_set_pen(const tagQvoPenInfo* penInfo);
QVO_API int qvo_conf_data_set_brush(const tagQvoBrushInfo* brushInfo);
/** Draws a stroke: call start, then update any number of times, then done. Where the media engine carries the
 * shares, 0 as `doneParam` removes the stroke. */
QVO_API int qvo_conf_data_drawannotation_Start(unsigned int userId, const tagQvoPoint* point);
QVO_API int qvo_conf_data_drawannotation_update(unsigned int userId, const tagQvoPoint* point);
QVO_API int qvo_conf_data_drawannotation_done(unsigned int userId, unsigned int doneParam);
QVO_API int qvo_conf_data_erase_annotation(const tagQvoAnnotationSet* annotationSet);
QVO_API int qvo_conf_data_clear_annotation(unsigned int userId);
/** This function and the next find the strokes that a line or a rectangle touches. */
QVO_API int qvo_conf_data_hittestline_annotation(unsigned int userId,
                                                 const tagQvoHitTestLineParam* hitTestLine,
                                                 tagQvoAnnotationSet* annotationSet);
QVO_API int qvo_conf_data_hittestrect_annotation(unsigned int userId,
                                                 const tagQvoHitTestRectParam* hitTestRect,
                                                 tagQvoAnnotationSet* annotationSet);
/** Asks whether anything was drawn. */
QVO_API int qvo_conf_data_is_exist_anno_dets(unsigned int userId, unsigned int* isExist);
/** Does not wait. */
QVO_API int qvo_conf_data_paint_annotation(void);
/** Keeps strokes on their slide while a presentation runs. It holds for the current conference, or for the
 * next one if the user is in none. */
QVO_API int qvo_conf_data_set_anno_follow_pptscreening(unsigned int enable);
/** Does not wait. */
QVO_API int qvo_conf_data_set_anno_wnd_foreground(void);
QVO_API int qvo_conf_data_is_show_annotator_name(unsigned int* isShow);
QVO_API int qvo_conf_data_get_anno_dynamic_bg(unsigned int* ability);
/** Saves the picture of a whiteboard. For other shares with strokes on them call qvo_conf_data_save_pic. If
 * the result is not 0, nothing was saved. */
QVO_API int qvo_conf_data_save_anno_pic(const tagAuxAnnoWaterMarkItem* waterMark);
/** Starts an independent annotation, which has a window of its own. Returns 1 if the media engine does not
 * offer it. Where the media engine carries the shares, it is answered by OnAuxStartAnnotationNotify. */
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
/** Turns to a page. With `sync` 1 the page turns for all participants. */
QVO_API int qvo_conf_data_set_currentpage(unsigned int userId, tagAuxComponentIID ciid, unsigned int docId,
                                          unsigned int pageId, unsigned int sync);
QVO_API int qvo_conf_data_set_bg_color(tagAuxComponentIID ciid, unsigned int bgColor);
QVO_API int qvo_conf_data_set_page_bg_color(tagQvoBgColor* bgColor);
QVO_API int qvo_conf_data_set_zoom(tagQvoDsZoom* zoom);
QVO_API int qvo_conf_data_get_whiteboard_pageinfo(tagQvoPageInfo* pageInfo);
/** Returns the whiteboard's picture, for drawing it in a window. The picture does not change while it is
 * locked. */
QVO_API int qvo_conf_data_get_whiteboard_surface(unsigned int* width, unsigned int* height, void** surface);
QVO_API int qvo_conf_data_lock_whiteboard_surface(unsigned int* width, unsigned int* height, void** surface);
QVO_API int qvo_conf_data_unlock_whiteboard_surface(void);
QVO_API int qvo_conf_data_set_whiteboard_canvassize(const tagQvoSize* size);
QVO_API int qvo_conf_data_set_whiteboard_origin(const tagQvoSize* size);
QVO_API int qvo_conf_data_save_pic(unsigned int userId, const char* path);

/* ---- Control of a shared screen ---- */

/** This function and the next three ask for remote control, end it, refuse it and grant it. A grant ends when
 * the user shares something else, and when the user refuses a further request of the participant.
 * OnShareRemoteControlStatusNotify reports what happens, except that only the refused participant is told of
 * a refusal. Here a userId is the `dataUserId` of qvo_conf_data_get_memberlist, and that report uses the
 * same. Where the media engine carries the shares, the result 1 means that the participant is not there, or
 * that nothing is to be granted or ended. */
QVO_API int qvo_conf_data_request_remotecontrol_right(unsigned int userId);
QVO_API int qvo_conf_data_release_remotecontrol_right(unsigned int userId);
QVO_API int qvo_conf_data_reject_remotecontrol_right(unsigned int userId);
QVO_API int qvo_conf_data_grant_remotecontrol_right(unsigned int userId, unsigned int isGrant);
/** Allows (1) other participants to control this computer, if the user grants it to them. Without this call
 * they cannot. It holds from the next join on, and only in data conferences. */
QVO_API int qvo_conf_data_set_remotecontrol_capacity(unsigned int hasCapacity);

/* ---- Detection of background music. It has no effect on the second media engine ---- */

/** Starts the detection. OnAudioBGMDetectResult tells of music. */
QVO_API int qvo_conf_data_start_bgm_detect(void);
QVO_API int qvo_conf_data_stop_bgm_detect(void);
QVO_API int qvo_conf_data_set_bgm_detect_sensitivity(unsigned int level);

/* ---- State, members and set-up ---- */

QVO_API int qvo_conf_data_is_in_data_conf(unsigned int* isInDataConf);
QVO_API int qvo_conf_data_get_membercount(unsigned int* count);
/** Before the call, `count` is the number of records that fit into `members`; after it, the number of records
 * written. */
QVO_API int qvo_conf_data_get_memberlist(tagQvoDataMemberInfo* members, unsigned int* count);
/** Tells the servers of a data conference that the application is still there. Call it every 30 seconds
 * during a conference. It has no effect where there is no data conference. */
QVO_API int qvo_conf_data_heartbeat(void);
QVO_API int qvo_conf_data_init_data_conf_params(const tagQvoMobileDataConfParams* params);
QVO_API int qvo_conf_data_thread_info(const tagQvoDataConfThreadInfo* threadInfo);
/** Sets the function that receives the data of shares, also for later conferences. It has no effect in a data
 * conference. */
QVO_API int qvo_conf_data_set_data_callback(QvoDataCallback callback);
/** Sets such a function for one conference handle. Does not wait. */
QVO_API int qvo_conf_oko_conf_set_data_callback(unsigned int confHandle, QvoDataCallback callback);

#endif
