/*
 * Declares the requests for drawing on documents, on the whiteboard and on shared content, and for
 * reading the resulting pictures. A document id comes from oko_conf_ds_new_doc, goes into
 * oko_conf_ds_new_page, and both ids then tell the page and annotation calls where to work. For a
 * share the caller passes 0 for both instead. An annotation is built by a start, any number of
 * updates and a done call. The ids for deleting come from that done call or from a hit test.
 * Results come back through pointers, because the return value only says whether the request
 * succeeded.
 */
#pragma once

#include <cstdint>

#include "oko_conf_sdk/conf.h"

// Documents, which include the whiteboard, and annotation on them and on shares. `ciid` is the component. A
// page is identified by component, document and page id. A share has document 0 and page 0.

struct tagOkoPageInfo {
    uint32_t reserved1;
    uint32_t width;
    uint32_t height;
    // The origin is signed, as in oko_conf_ds_set_page_origin, so it can be negative. Keep it
    // signed in calculations with the unsigned width and height, or a negative origin turns into a
    // huge number.
    int32_t orgX;
    int32_t orgY;
    uint32_t reserved2;
    uint32_t reserved3;
    uint32_t zoomPercent;
};

struct tagOkoSavePictureInfo {
    uint32_t value1;
    uint32_t value2;
    uint32_t value3;
    // The two 16-bit values share one 32-bit word: they lie at offsets 12 and 14, `value6` follows
    // at 16, and the record has 20 bytes without padding. Widening one of them moves what comes
    // after it.
    uint16_t value4;
    uint16_t value5;
    uint32_t value6;
};

struct tagOkoPoint {
    int32_t x;
    int32_t y;
};

struct tagOkoRect {
    // These are four edges, not a position and a size. A caller that has x, y, width and height
    // must add them up before a hit test.
    int32_t left;
    int32_t top;
    int32_t right;
    int32_t bottom;
};

/// What is annotated (size and resolution of the picture), and which participant annotates.
struct tagOkoStartAnnoInfo {
    uint32_t width;
    uint32_t height;
    uint32_t ppix;
    uint32_t ppiy;
    // This is the 64-bit number that tagCOMPT_ANNO_NAME_INFO also carries, not the 32-bit `userId`
    // of the hit tests.
    uint64_t userNo;
    uintptr_t hwnd;
};

struct tagOkoAnnoPen {
    uint32_t values[4];
};
struct tagOkoAnnoBrush {
    uint32_t values[2];
};

// Pages.

[[nodiscard]] int oko_conf_ds_new_doc(uint32_t confHandle, uint32_t ciid, uint32_t* docId);
[[nodiscard]] int oko_conf_ds_delete_doc(uint32_t confHandle, uint32_t ciid, uint32_t docId);
// The document has to exist first, since `docId` is an input here. The new page's id is written to
// `pageId`.
[[nodiscard]] int oko_conf_ds_new_page(uint32_t confHandle, uint32_t ciid, uint32_t docId, uint32_t width,
                                       uint32_t height, uint32_t* pageId);
[[nodiscard]] int oko_conf_ds_delete_page(uint32_t confHandle, uint32_t ciid, uint32_t docId,
                                          uint32_t pageId);
[[nodiscard]] int oko_conf_ds_get_current_page(uint32_t confHandle, uint32_t ciid, uint32_t docId,
                                               uint32_t* pageId);
// Both ids are inputs. With `sync` 0 the change is not meant for the other participants.
[[nodiscard]] int oko_conf_ds_set_current_page(uint32_t confHandle, uint32_t ciid, uint32_t docId,
                                               uint32_t pageId, uint32_t sync);
// Takes neither document nor page, so it works on whatever page is current. Set the page before
// calling this.
[[nodiscard]] int oko_conf_ds_flush_current_page(uint32_t confHandle, uint32_t ciid);
[[nodiscard]] int oko_conf_ds_get_pageinfo(uint32_t confHandle, uint32_t ciid, uint32_t docId,
                                           uint32_t pageId, tagOkoPageInfo* info);

// How pages look. `sync` 1: for all participants.

[[nodiscard]] int oko_conf_ds_set_bgcolor(uint32_t confHandle, uint32_t ciid, uint32_t color);
// Colours one page and can do so for all participants, while oko_conf_ds_set_bgcolor names only
// the component and has no `sync`.
[[nodiscard]] int oko_conf_ds_set_page_bgcolor(uint32_t confHandle, uint32_t ciid, uint32_t docId,
                                               uint32_t pageId, uint32_t color, uint32_t sync);
[[nodiscard]] int oko_conf_ds_set_page_origin(uint32_t confHandle, uint32_t ciid, uint32_t docId,
                                              uint32_t pageId, int32_t x, int32_t y, uint32_t sync,
                                              uint32_t redraw);
// Zoom is set for a document, without a page id, although tagOkoPageInfo reports `zoomPercent`
// with each page.
[[nodiscard]] int oko_conf_ds_set_zoom(uint32_t confHandle, uint32_t ciid, uint32_t docId, uint32_t zoomType,
                                       uint32_t zoomPercent, uint32_t reserved1, uint32_t sync);
[[nodiscard]] int oko_conf_ds_set_canvas_size(uint32_t confHandle, uint32_t ciid, int32_t width,
                                              int32_t height, uint32_t redraw);
[[nodiscard]] int oko_conf_ds_set_dispmode(uint32_t confHandle, uint32_t ciid, uint32_t dispMode);

// The pictures of the pages, with 32 bits per pixel.

const void* oko_conf_ds_get_surfacebmp(uint32_t confHandle, uint32_t ciid, uint32_t* width, uint32_t* height);
/// The picture stays as it is until it is unlocked.
const void* oko_conf_ds_lock_surfacebmp(uint32_t confHandle, uint32_t ciid, uint32_t* width,
                                        uint32_t* height);
// Belongs after each successful oko_conf_ds_lock_surfacebmp. Finish reading the picture first,
// because its content may change from here on. At 4 bytes per pixel, a picture of 1920 x 1080 has
// 8,294,400 bytes to copy.
[[nodiscard]] int oko_conf_ds_unlock_surfacebmp(uint32_t confHandle, uint32_t ciid);
[[nodiscard]] int oko_conf_ds_saveas_picture(uint32_t confHandle, uint32_t ciid, uint32_t docId,
                                             uint32_t pageId, const char* path);
[[nodiscard]] int oko_conf_ds_saveas_pictureex(uint32_t confHandle, uint32_t ciid, uint32_t docId,
                                               uint32_t pageId, const char* path,
                                               const tagOkoSavePictureInfo& info);

// Annotation.

[[nodiscard]] int oko_conf_as_begin_annotation(uint32_t confHandle);
// Passes the picture's size, its resolution and the annotating participant along, where
// oko_conf_as_begin_annotation gets nothing but the handle.
[[nodiscard]] int oko_conf_as_begin_annotation_new(uint32_t confHandle, const tagOkoStartAnnoInfo& info);
[[nodiscard]] int oko_conf_as_recv_start(uint32_t confHandle, uint32_t width, uint32_t height);
[[nodiscard]] int oko_conf_as_end_annotation(uint32_t confHandle);
// Page and type are fixed here for the whole annotation. The update and done calls name only the
// component, so they cannot tell two unfinished annotations of one component apart: end one before
// starting the next.
[[nodiscard]] int oko_conf_annotation_create_start(uint32_t confHandle, uint32_t ciid, uint32_t docId,
                                                   uint32_t pageId, uint32_t type, uint32_t subType,
                                                   int32_t x, int32_t y);
[[nodiscard]] int oko_conf_annotation_create_update(uint32_t confHandle, uint32_t ciid,
                                                    const tagOkoPoint& point);
// Ends the annotation begun by oko_conf_annotation_create_start, and with `isCancel` set drops it.
// Keep the id if the annotation may have to be deleted later.
[[nodiscard]] int oko_conf_annotation_create_done(uint32_t confHandle, uint32_t ciid, uint32_t isCancel,
                                                  uint32_t* annoId);
// The ids may come straight from a hit test, as long as no other hit test runs in between.
// Otherwise copy them first.
[[nodiscard]] int oko_conf_annotation_delete(uint32_t confHandle, uint32_t ciid, uint32_t docId,
                                             uint32_t pageId, const uint32_t* annoIds, uint32_t count);
[[nodiscard]] int oko_conf_annotation_clear(uint32_t confHandle, uint32_t ciid, uint32_t docId,
                                            uint32_t pageId);
/// The ids belong to the library and are valid until the next hit test.
[[nodiscard]] int oko_conf_annotation_hittest_line(uint32_t confHandle, uint32_t ciid, uint32_t docId,
                                                   uint32_t pageId, int32_t startX, int32_t startY,
                                                   int32_t endX, int32_t endY, uint32_t hitMode,
                                                   uint32_t userId, const uint32_t** annoIds,
                                                   uint32_t* count);
// The library points `annoIds` at its own array, so the caller must not free it. A later hit test,
// by line or by rectangle, ends its validity.
[[nodiscard]] int oko_conf_annotation_hittest_rect(uint32_t confHandle, uint32_t ciid, uint32_t docId,
                                                   uint32_t pageId, const tagOkoRect& rect, uint32_t hitMode,
                                                   uint32_t userId, const uint32_t** annoIds,
                                                   uint32_t* count);
// The answer is in `isExist`. A return value of 0 means that the question was answered, not that
// there are no annotations.
[[nodiscard]] int oko_conf_annotation_is_exist_anno_dets(uint32_t confHandle, uint32_t ciid,
                                                         uint32_t* isExist);
/// The previous pen or brush is written to `old`.
[[nodiscard]] int oko_conf_annotation_set_pen(uint32_t confHandle, uint32_t ciid, uint32_t penType,
                                              const tagOkoAnnoPen& pen, tagOkoAnnoPen* old);
[[nodiscard]] int oko_conf_annotation_set_brush(uint32_t confHandle, uint32_t ciid, uint32_t value1,
                                                uint32_t value2, tagOkoAnnoBrush* old);
[[nodiscard]] int oko_conf_annotation_set_annoname_display_ctrl(uint32_t confHandle, uint32_t ciid,
                                                                uint32_t isDisplay);
// The declaration is enough for a reference. A caller that fills in the record needs messages.h.
struct tagCOMPT_ANNO_NAME_INFO;
// Answers COMPT_MSG_ANNO_ADD_NAME_DISPLAY. The message's data is valid only during the callback,
// so copy the record if the name is looked up later. The name field has 256 bytes, including the
// terminating zero.
[[nodiscard]] int oko_conf_annotation_add_annot_name(uint32_t confHandle, uint32_t ciid,
                                                     const tagCOMPT_ANNO_NAME_INFO& name);
// `count` and `typeCount` are separate values of the same type, so the compiler does not notice
// when they are swapped.
[[nodiscard]] int oko_conf_annotation_reg_customer_type(uint32_t confHandle, uint32_t ciid,
                                                        const uint32_t* types, uint32_t count,
                                                        uint32_t typeCount);
[[nodiscard]] int oko_conf_annotation_set_annot_window_attribute(uint32_t confHandle, uint32_t attribute,
                                                                 uintptr_t value);
