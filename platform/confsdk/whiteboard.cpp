#include "oko_conf_sdk/whiteboard.h"

#include <algorithm>
#include <cmath>

#include "confsdk/conference.h"

// Documents with their pages, and what is drawn on them and on shares.

using namespace confsdk;

namespace {

constexpr uint32_t kSurfaceWidth = 1280;
constexpr uint32_t kSurfaceHeight = 720;
constexpr uint32_t kDefaultZoom = 100;

/// A request about one page. `f` (scene, page).
template <class F>
int WithPage(const Request& request, uint32_t ciid, uint32_t docId, uint32_t pageId, F f) {
    return request.Do([=](Scene& at) {
        Page* page = at.conf.FindPage(ciid, docId, pageId);
        if (!page) return int{kNotPossible};
        f(at, *page);
        return 0;
    });
}

const void* Surface(const char* operation, uint32_t confHandle, uint32_t* width, uint32_t* height) {
    const void* pixels = nullptr;
    Request(operation, confHandle).Do([&](Scene& at) {
        Conference& conf = at.conf;
        const Page* page = conf.FindPage(CONF_COMPONENT_WB, conf.board.docId, conf.board.pageId);
        if (!page) return;
        conf.surface = page->Draw(kSurfaceWidth, kSurfaceHeight);
        *width = kSurfaceWidth;
        *height = kSurfaceHeight;
        pixels = conf.surface->Data();
    });
    return pixels;
}

int Save(const Request& request, uint32_t ciid, uint32_t docId, uint32_t pageId, const char* path) {
    bool isSaved = false;
    const int result = WithPage(request, ciid, docId, pageId, [&](Scene&, const Page& page) {
        isSaved = page.Draw(kSurfaceWidth, kSurfaceHeight).Save(path);
    });
    return result == 0 && !isSaved ? int{kNotPossible} : result;
}

/// Gives the caller the strokes of one user with a point of which `f` is true.
template <class F>
void Find(Conference& conf, const Page& page, uint32_t userId, const uint32_t** annoIds, uint32_t* count,
          F f) {
    conf.found.clear();
    for (const Stroke& stroke : page.strokes) {
        if (stroke.userId == userId && std::ranges::any_of(stroke.points, f)) conf.found.push_back(stroke.id);
    }
    *annoIds = conf.found.data();
    *count = static_cast<uint32_t>(conf.found.size());
}

double DistanceToLine(tagOkoPoint point, tagOkoPoint from, tagOkoPoint to) {
    const double dx = to.x - from.x;
    const double dy = to.y - from.y;
    const double length = dx * dx + dy * dy;
    const double along = length > 0 ? ((point.x - from.x) * dx + (point.y - from.y) * dy) / length : 0;
    const double part = std::clamp(along, 0.0, 1.0);
    return std::hypot(point.x - from.x - part * dx, point.y - from.y - part * dy);
}

}  // namespace

// ---- Pages ----

int oko_conf_ds_new_doc(uint32_t confHandle, uint32_t ciid, uint32_t* docId) {
    return Request(__func__, confHandle, ciid).Do([=](Scene& at) {
        *docId = ++at.conf.lastNumber;
        at.conf.documents[{ciid, *docId}];
    });
}

int oko_conf_ds_delete_doc(uint32_t confHandle, uint32_t ciid, uint32_t docId) {
    return Request(__func__, confHandle, ciid, docId).Do([=](Scene& at) {
        return at.conf.documents.erase({ciid, docId}) ? 0 : int{kNotPossible};
    });
}

int oko_conf_ds_new_page(uint32_t confHandle, uint32_t ciid, uint32_t docId, uint32_t width, uint32_t height,
                         uint32_t* pageId) {
    return Request(__func__, confHandle, ciid, docId, width, height).Do([=](Scene& at) {
        const auto document = at.conf.documents.find({ciid, docId});
        if (document == at.conf.documents.end()) return int{kNotPossible};
        *pageId = ++at.conf.lastNumber;
        document->second[*pageId] = {.width = width, .height = height};
        return 0;
    });
}

int oko_conf_ds_delete_page(uint32_t confHandle, uint32_t ciid, uint32_t docId, uint32_t pageId) {
    return WithPage({__func__, confHandle, ciid, docId, pageId}, ciid, docId, pageId, [=](Scene& at, Page&) {
        at.conf.documents[{ciid, docId}].erase(pageId);
    });
}

int oko_conf_ds_get_current_page(uint32_t confHandle, uint32_t ciid, uint32_t docId, uint32_t* pageId) {
    return Request(__func__, confHandle, ciid, docId).Do([=](Scene& at) {
        *pageId = at.conf.board.docId == docId ? at.conf.board.pageId : 0;
    });
}

int oko_conf_ds_set_current_page(uint32_t confHandle, uint32_t ciid, uint32_t docId, uint32_t pageId,
                                 uint32_t sync) {
    return Request(__func__, confHandle, ciid, docId, pageId, sync).Do([=](Scene& at) {
        if (pageId != 0 && !at.conf.FindPage(ciid, docId, pageId)) return int{kNotPossible};
        return at.conf.ShowPage(docId, pageId, true), 0;
    });
}

int oko_conf_ds_flush_current_page(uint32_t confHandle, uint32_t ciid) {
    return Request(__func__, confHandle, ciid).Accept();
}

int oko_conf_ds_get_pageinfo(uint32_t confHandle, uint32_t ciid, uint32_t docId, uint32_t pageId,
                             tagOkoPageInfo* info) {
    return WithPage({__func__, confHandle, ciid, docId, pageId}, ciid, docId, pageId,
                    [=](Scene& at, const Page& page) {
                        const auto zoom = at.conf.zoom.find(docId);
                        *info = {.width = page.width,
                                 .height = page.height,
                                 .orgX = page.origin.x,
                                 .orgY = page.origin.y,
                                 .zoomPercent = zoom == at.conf.zoom.end() ? kDefaultZoom : zoom->second};
                    });
}

// ---- How they look ----

int oko_conf_ds_set_bgcolor(uint32_t confHandle, uint32_t ciid, uint32_t color) {
    return Request(__func__, confHandle, ciid, color).Accept();
}

int oko_conf_ds_set_page_bgcolor(uint32_t confHandle, uint32_t ciid, uint32_t docId, uint32_t pageId,
                                 uint32_t color, uint32_t sync) {
    return WithPage({__func__, confHandle, ciid, docId, pageId, color, sync}, ciid, docId, pageId,
                    [=](Scene&, Page& page) { page.color = color; });
}

int oko_conf_ds_set_page_origin(uint32_t confHandle, uint32_t ciid, uint32_t docId, uint32_t pageId,
                                int32_t x, int32_t y, uint32_t sync, uint32_t redraw) {
    return WithPage({__func__, confHandle, ciid, docId, pageId, x, y, sync, redraw}, ciid, docId, pageId,
                    [=](Scene&, Page& page) {
                        page.origin = {x, y};
                    });
}

int oko_conf_ds_set_zoom(uint32_t confHandle, uint32_t ciid, uint32_t docId, uint32_t zoomType,
                         uint32_t zoomPercent, uint32_t reserved1, uint32_t sync) {
    return Request(__func__, confHandle, ciid, docId, zoomType, zoomPercent, reserved1, sync)
        .Do([=](Scene& at) { at.conf.zoom[docId] = zoomPercent; });
}

int oko_conf_ds_set_canvas_size(uint32_t confHandle, uint32_t ciid, int32_t width, int32_t height,
                                uint32_t redraw) {
    return Request(__func__, confHandle, ciid, width, height, redraw).Accept();
}

int oko_conf_ds_set_dispmode(uint32_t confHandle, uint32_t ciid, uint32_t dispMode) {
    return Request(__func__, confHandle, ciid, dispMode).Accept();
}

// ---- Their pictures ----

const void* oko_conf_ds_get_surfacebmp(uint32_t confHandle, uint32_t, uint32_t* width, uint32_t* height) {
    return Surface(__func__, confHandle, width, height);
}
const void* oko_conf_ds_lock_surfacebmp(uint32_t confHandle, uint32_t, uint32_t* width, uint32_t* height) {
    return Surface(__func__, confHandle, width, height);
}
int oko_conf_ds_unlock_surfacebmp(uint32_t confHandle, uint32_t ciid) {
    return Request(__func__, confHandle, ciid).Accept();
}

int oko_conf_ds_saveas_picture(uint32_t confHandle, uint32_t ciid, uint32_t docId, uint32_t pageId,
                               const char* path) {
    return Save({__func__, confHandle, ciid, docId, pageId, path}, ciid, docId, pageId, path);
}
int oko_conf_ds_saveas_pictureex(uint32_t confHandle, uint32_t ciid, uint32_t docId, uint32_t pageId,
                                 const char* path, const tagOkoSavePictureInfo& info) {
    return Save({__func__, confHandle, ciid, docId, pageId, path, info}, ciid, docId, pageId, path);
}
int oko_conf_as_save(uint32_t confHandle, const char* path) {
    return Save({__func__, confHandle, path}, CONF_COMPONENT_AS, 0, 0, path);
}

// ---- Annotating ----

int oko_conf_as_begin_annotation(uint32_t confHandle) {
    return Request(__func__, confHandle).Do([](Scene& at) { at.conf.SetAnnotated(true); });
}
int oko_conf_as_begin_annotation_new(uint32_t confHandle, const tagOkoStartAnnoInfo& info) {
    return Request(__func__, confHandle, info).Do([](Scene& at) { at.conf.SetAnnotated(true); });
}
int oko_conf_as_recv_start(uint32_t confHandle, uint32_t width, uint32_t height) {
    return Request(__func__, confHandle, width, height).Accept();
}
int oko_conf_as_end_annotation(uint32_t confHandle) {
    return Request(__func__, confHandle).Do([](Scene& at) { at.conf.SetAnnotated(false); });
}

int oko_conf_annotation_create_start(uint32_t confHandle, uint32_t ciid, uint32_t docId, uint32_t pageId,
                                     uint32_t type, uint32_t subType, int32_t x, int32_t y) {
    return WithPage({__func__, confHandle, ciid, docId, pageId, type, subType, x, y}, ciid, docId, pageId,
                    [=](Scene& at, Page&) {
                        at.conf.stroke = Stroke{++at.conf.lastNumber, at.conf.self, {{x, y}}};
                        at.conf.strokePage = {docId, pageId};
                    });
}

int oko_conf_annotation_create_update(uint32_t confHandle, uint32_t ciid, const tagOkoPoint& point) {
    return Request(__func__, confHandle, ciid, point.x, point.y).Do([&](Scene& at) {
        if (!at.conf.stroke) return int{kNotPossible};
        at.conf.stroke->points.push_back(point);
        return 0;
    });
}

int oko_conf_annotation_create_done(uint32_t confHandle, uint32_t ciid, uint32_t isCancel, uint32_t* annoId) {
    return Request(__func__, confHandle, ciid, isCancel).Do([=](Scene& at) {
        Conference& conf = at.conf;
        const auto stroke = std::exchange(conf.stroke, std::nullopt);
        Page* page = conf.FindPage(ciid, conf.strokePage.first, conf.strokePage.second);
        if (!stroke || !page || isCancel != 0) return int{kNotPossible};
        *annoId = stroke->id;
        page->strokes.push_back(*stroke);
        const Member* user = at.User();
        if (conf.areNamesShown && user) {
            conf.Raise({COMPT_MSG_ANNO_ADD_NAME_DISPLAY, 0, 0,
                        Bytes(tagCOMPT_ANNO_NAME_INFO{user->userNo, {}, {}})});
        }
        return 0;
    });
}

int oko_conf_annotation_delete(uint32_t confHandle, uint32_t ciid, uint32_t docId, uint32_t pageId,
                               const uint32_t* annoIds, uint32_t count) {
    const std::vector<uint32_t> ids(annoIds, annoIds + count);
    return WithPage(
        {__func__, confHandle, ciid, docId, pageId, ids}, ciid, docId, pageId, [&](Scene&, Page& page) {
            std::erase_if(page.strokes,
                          [&](const Stroke& stroke) { return std::ranges::count(ids, stroke.id) > 0; });
        });
}

int oko_conf_annotation_clear(uint32_t confHandle, uint32_t ciid, uint32_t docId, uint32_t pageId) {
    return WithPage({__func__, confHandle, ciid, docId, pageId}, ciid, docId, pageId,
                    [](Scene&, Page& page) { page.strokes.clear(); });
}

int oko_conf_annotation_hittest_line(uint32_t confHandle, uint32_t ciid, uint32_t docId, uint32_t pageId,
                                     int32_t startX, int32_t startY, int32_t endX, int32_t endY,
                                     uint32_t hitMode, uint32_t userId, const uint32_t** annoIds,
                                     uint32_t* count) {
    constexpr double kNear = 10;
    return WithPage({__func__, confHandle, ciid, docId, pageId, hitMode, userId}, ciid, docId, pageId,
                    [=](Scene& at, const Page& page) {
                        Find(at.conf, page, userId, annoIds, count, [=](tagOkoPoint point) {
                            return DistanceToLine(point, {startX, startY}, {endX, endY}) <= kNear;
                        });
                    });
}

int oko_conf_annotation_hittest_rect(uint32_t confHandle, uint32_t ciid, uint32_t docId, uint32_t pageId,
                                     const tagOkoRect& rect, uint32_t hitMode, uint32_t userId,
                                     const uint32_t** annoIds, uint32_t* count) {
    return WithPage({__func__, confHandle, ciid, docId, pageId, hitMode, userId}, ciid, docId, pageId,
                    [&](Scene& at, const Page& page) {
                        Find(at.conf, page, userId, annoIds, count, [&](tagOkoPoint point) {
                            return point.x >= rect.left && point.x <= rect.right && point.y >= rect.top &&
                                   point.y <= rect.bottom;
                        });
                    });
}

int oko_conf_annotation_is_exist_anno_dets(uint32_t confHandle, uint32_t ciid, uint32_t* isExist) {
    return Request(__func__, confHandle, ciid).Do([=](Scene& at) {
        for (const auto& [key, pages] : at.conf.documents) {
            for (const auto& [pageId, page] : pages) *isExist |= key.first == ciid && !page.strokes.empty();
        }
    });
}

// ---- Pens, brushes and names ----

int oko_conf_annotation_set_pen(uint32_t confHandle, uint32_t ciid, uint32_t penType,
                                const tagOkoAnnoPen& pen, tagOkoAnnoPen* old) {
    return Request(__func__, confHandle, ciid, penType, pen).Do([&](Scene& at) {
        *old = std::exchange(at.conf.pen, pen);
    });
}

int oko_conf_annotation_set_brush(uint32_t confHandle, uint32_t ciid, uint32_t value1, uint32_t value2,
                                  tagOkoAnnoBrush* old) {
    return Request(__func__, confHandle, ciid, value1, value2).Do([=](Scene& at) {
        *old = std::exchange(at.conf.brush, {{value1, value2}});
    });
}

int oko_conf_annotation_set_annoname_display_ctrl(uint32_t confHandle, uint32_t ciid, uint32_t isDisplay) {
    return Request(__func__, confHandle, ciid, isDisplay).Do([=](Scene& at) {
        at.conf.areNamesShown = isDisplay != 0;
    });
}
int oko_conf_annotation_add_annot_name(uint32_t confHandle, uint32_t ciid,
                                       const tagCOMPT_ANNO_NAME_INFO& name) {
    return Request(__func__, confHandle, ciid, name).Accept();
}
int oko_conf_annotation_reg_customer_type(uint32_t confHandle, uint32_t ciid, const uint32_t* types,
                                          uint32_t count, uint32_t typeCount) {
    return Request(__func__, confHandle, ciid, std::vector<uint32_t>(types, types + count), typeCount)
        .Accept();
}
int oko_conf_annotation_set_annot_window_attribute(uint32_t confHandle, uint32_t attribute, uintptr_t value) {
    return Request(__func__, confHandle, attribute, value).Accept();
}
