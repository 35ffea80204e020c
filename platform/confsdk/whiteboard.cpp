// Documents with their pages, and what is drawn on them and on shares.

#include "oko_conf_sdk/whiteboard.h"

#include "confsdk/conference.h"

using namespace confsdk;

namespace {

// Carries out the whiteboard calls: documents and their pages, how pages look, pictures of them,
// and the lines drawn on pages and shares. Many calls pack their name and arguments into a Request
// and hand a lambda to WithPapers or WithPage, which find the meeting's papers or the page first
// and answer kNotPossible if there is none. A line is drawn in three calls, start, update and
// done; until the last it lives in scene.conf.stroke, outside any page. Surfaces and hit tests
// hand out pointers to data kept in the conference, which the next call of the same kind replaces.
constexpr uint32_t kSurfaceWidth = 1280;
// Surfaces and saved pictures are all drawn at this one size, whatever width and height the page
// was created with.
constexpr uint32_t kSurfaceHeight = 720;

/// A request about documents. `f` (scene, papers) carries it out.
template <class F>
int WithPapers(const Request& request, F f) {
    // Callers pass lambdas that write to their own local variables, so this relies on Do running
    // the function before it returns.
    return request.Do([=](Scene& scene) {
        Meeting* meeting = scene.FindMeeting();
        return meeting ? f(scene, meeting->papers) : int{kNotPossible};
    });
}

/// A request about one page. `f` (scene, page) carries it out.
template <class F>
int WithPage(const Request& request, uint32_t ciid, uint32_t docId, uint32_t pageId, F f) {
    return WithPapers(request, [=](Scene& scene, Papers& papers) {
        Page* page = papers.Find(ciid, docId, pageId);
        // The lambda's return type is deduced, so kNotPossible is turned into an int to match the
        // plain 0 below.
        if (!page) return int{kNotPossible};
        // Whatever f returns is dropped: once the page is found, the result is 0. A caller whose
        // work can fail has to carry that out through a captured variable, as Save does.
        f(scene, *page);
        return 0;
    });
}

// Draws the page that the papers report as shown; the caller cannot choose one. Without a meeting
// or a shown page it returns null and leaves width and height unwritten.
const void* Surface(const char* operation, uint32_t confHandle, uint32_t* width, uint32_t* height) {
    const void* pixels = nullptr;
    // Only pixels is captured by reference, because the lambda must change the local variable
    // itself. Copies of width and height will do, as they are pointers to the caller's variables.
    WithPapers({operation, confHandle}, [=, &pixels](Scene& scene, Papers& papers) {
        const Page* page = papers.Shown();
        if (!page) return int{kNotPossible};
        // The picture is kept in the conference because the caller gets a bare pointer to its
        // data, which has to outlast this call. Drawing again replaces the picture, so a pointer
        // from an earlier call must no longer be used.
        scene.conf.surface = page->Draw(kSurfaceWidth, kSurfaceHeight);
        *width = kSurfaceWidth;
        *height = kSurfaceHeight;
        pixels = scene.conf.surface->Data();
        return 0;
    });
    return pixels;
}

// Draws a page afresh and writes it to path, without touching the surface kept in the conference.
// A missing page and a file that could not be written both give kNotPossible.
int Save(const Request& request, uint32_t ciid, uint32_t docId, uint32_t pageId, const char* path) {
    bool isSaved = false;
    const int result = WithPage(request, ciid, docId, pageId, [&](Scene&, const Page& page) {
        isSaved = page.Draw(kSurfaceWidth, kSurfaceHeight).Save(path);
    });
    // A result other than 0 is passed on as it is. If the page was found (0) but isSaved is still
    // false, the 0 becomes kNotPossible.
    return result == 0 && !isSaved ? int{kNotPossible} : result;
}

/// Gives the caller the ids of a user's lines for which `f` returns true.
template <class F>
void Find(Conference& conf, const Page& page, uint32_t userId, const uint32_t** annoIds, uint32_t* count,
          F f) {
    // The ids stay in the conference so that the caller can read them after the call. Clearing the
    // list here ends the use of ids handed out by an earlier hit test.
    conf.found.clear();
    for (const sim::Stroke& stroke : page.strokes) {
        // The user must match exactly; no value of userId stands for all users. With no match
        // count becomes 0, and annoIds must then not be read.
        if (stroke.userId == userId && f(stroke)) conf.found.push_back(stroke.id);
    }
    *annoIds = conf.found.data();
    *count = static_cast<uint32_t>(conf.found.size());
}

}  // namespace

// ---- Pages ----

int oko_conf_ds_new_doc(uint32_t confHandle, uint32_t ciid, uint32_t* docId) {
    // __func__ is used outside the lambda on purpose: inside, it would name the lambda's own call
    // operator instead of this function.
    return WithPapers({__func__, confHandle, ciid}, [=](Scene&, Papers& papers) {
        *docId = papers.NewDocument(ciid);
        return 0;
    });
}

int oko_conf_ds_delete_doc(uint32_t confHandle, uint32_t ciid, uint32_t docId) {
    return WithPapers({__func__, confHandle, ciid, docId}, [=](Scene&, Papers& papers) {
        return papers.DeleteDocument(ciid, docId) ? 0 : int{kNotPossible};
    });
}

int oko_conf_ds_new_page(uint32_t confHandle, uint32_t ciid, uint32_t docId, uint32_t width, uint32_t height,
                         uint32_t* pageId) {
    return WithPapers({__func__, confHandle, ciid, docId, width, height}, [=](Scene&, Papers& papers) {
        *pageId = papers.NewPage(ciid, docId, width, height);
        // Page number 0 means that no page was made. The caller's pageId is written in either
        // case, so it holds 0 after a failure.
        return *pageId ? 0 : int{kNotPossible};
    });
}

int oko_conf_ds_delete_page(uint32_t confHandle, uint32_t ciid, uint32_t docId, uint32_t pageId) {
    return WithPapers({__func__, confHandle, ciid, docId, pageId}, [=](Scene&, Papers& papers) {
        return papers.DeletePage(ciid, docId, pageId) ? 0 : int{kNotPossible};
    });
}

int oko_conf_ds_get_current_page(uint32_t confHandle, uint32_t ciid, uint32_t docId, uint32_t* pageId) {
    // Asking about a document that is not on the board is no error, but gives page 0. With page 5
    // of document 2 on the board, document 2 gives 5 and document 3 gives 0.
    return WithPapers({__func__, confHandle, ciid, docId}, [=](Scene&, Papers& papers) {
        *pageId = papers.board.docId == docId ? papers.board.pageId : 0;
        return 0;
    });
}

/// A user who only watches the whiteboard can turn the page, too. It then changes for this user alone.
int oko_conf_ds_set_current_page(uint32_t confHandle, uint32_t ciid, uint32_t docId, uint32_t pageId,
                                 uint32_t sync) {
    return WithPapers({__func__, confHandle, ciid, docId, pageId, sync}, [=](Scene& scene, Papers& papers) {
        // Page 0 is let through without a search, as it stands for no page; any other number must
        // belong to an existing page.
        if (pageId != 0 && !papers.Find(ciid, docId, pageId)) return int{kNotPossible};
        Member* user = scene.User();
        // The shared board turns only if the local user owns it. For others nothing is changed
        // here, and only the event below is raised.
        if (user && papers.board.owner == user->handle) scene.world.ShowWhiteBoard(*user, docId, pageId);
        // Raised for owners and watchers alike, but not for page 0, where there is no page to
        // report.
        if (pageId != 0) scene.conf.Raise({COMPT_MSG_WB_ON_CURRENT_PAGE, docId, pageId});
        return 0;
    });
}

int oko_conf_ds_flush_current_page(uint32_t confHandle, uint32_t ciid) {
    return Request(__func__, confHandle, ciid).Accept();
}

int oko_conf_ds_get_pageinfo(uint32_t confHandle, uint32_t ciid, uint32_t docId, uint32_t pageId,
                             tagOkoPageInfo* info) {
    return WithPapers({__func__, confHandle, ciid, docId, pageId}, [=](Scene&, Papers& papers) {
        const Page* page = papers.Find(ciid, docId, pageId);
        if (!page) return int{kNotPossible};
        *info = papers.Describe(*page, docId);
        return 0;
    });
}

// ---- How pages look ----

int oko_conf_ds_set_bgcolor(uint32_t confHandle, uint32_t ciid, uint32_t color) {
    // No page is changed here: each keeps its own color, which oko_conf_ds_set_page_bgcolor sets.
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
    return WithPapers({__func__, confHandle, ciid, docId, zoomType, zoomPercent, reserved1, sync},
                      [=](Scene&, Papers& papers) {
                          // Stored by document number alone, so a new percentage replaces the
                          // earlier one for that document. zoomType goes into the request but does
                          // not affect what is stored.
                          papers.zoom[docId] = zoomPercent;
                          return 0;
                      });
}

int oko_conf_ds_set_canvas_size(uint32_t confHandle, uint32_t ciid, int32_t width, int32_t height,
                                uint32_t redraw) {
    return Request(__func__, confHandle, ciid, width, height, redraw).Accept();
}

int oko_conf_ds_set_dispmode(uint32_t confHandle, uint32_t ciid, uint32_t dispMode) {
    return Request(__func__, confHandle, ciid, dispMode).Accept();
}

// ---- Pictures of pages ----

const void* oko_conf_ds_get_surfacebmp(uint32_t confHandle, uint32_t, uint32_t* width, uint32_t* height) {
    return Surface(__func__, confHandle, width, height);
}
const void* oko_conf_ds_lock_surfacebmp(uint32_t confHandle, uint32_t, uint32_t* width, uint32_t* height) {
    // Draws anew just as oko_conf_ds_get_surfacebmp does and stores the result in the same place,
    // so either call replaces the picture returned by the other.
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
    // What is drawn on a share is kept on a page as well, found under the component
    // CONF_COMPONENT_AS with 0 for both document and page.
    return Save({__func__, confHandle, path}, CONF_COMPONENT_AS, 0, 0, path);
}

// ---- Annotating ----

static int Annotate(Scene& scene) {
    // There must be a share to draw on: either this side is sending one, or someone else is the
    // sharer, where 0 means nobody.
    if (!scene.conf.isSending && scene.conf.sharer == 0) return kNotPossible;
    scene.conf.SetAnnotated(true);
    return 0;
}
int oko_conf_as_begin_annotation(uint32_t confHandle) {
    return Request(__func__, confHandle).Do(&Annotate);
}
int oko_conf_as_begin_annotation_new(uint32_t confHandle, const tagOkoStartAnnoInfo& info) {
    return Request(__func__, confHandle, info).Do(&Annotate);
}
int oko_conf_as_recv_start(uint32_t confHandle, uint32_t width, uint32_t height) {
    return Request(__func__, confHandle, width, height).Accept();
}
int oko_conf_as_end_annotation(uint32_t confHandle) {
    // Needs no running share, unlike the start, so annotating can still be ended after the share
    // has stopped.
    return Request(__func__, confHandle).Do([](Scene& scene) { scene.conf.SetAnnotated(false); });
}

int oko_conf_annotation_create_start(uint32_t confHandle, uint32_t ciid, uint32_t docId, uint32_t pageId,
                                     uint32_t type, uint32_t subType, int32_t x, int32_t y) {
    return WithPapers({__func__, confHandle, ciid, docId, pageId, type, subType, x, y},
                      [=](Scene& scene, Papers& papers) {
                          if (!papers.Find(ciid, docId, pageId)) return int{kNotPossible};
                          // The line begins with one point, and a line still unfinished from an
                          // earlier start is replaced. Its id is taken now, so a line that is
                          // cancelled later uses up a number.
                          scene.conf.stroke = sim::Stroke{papers.NewNumber(), scene.conf.self, {{x, y}}};
                          // Remembered because the update and done calls are not told the document
                          // and page.
                          scene.conf.strokePage = {docId, pageId};
                          return 0;
                      });
}

int oko_conf_annotation_create_update(uint32_t confHandle, uint32_t ciid, const tagOkoPoint& point) {
    return Request(__func__, confHandle, ciid, point.x, point.y).Do([&](Scene& scene) {
        // Points are taken only between start and done; outside of that there is no line to add
        // them to.
        if (!scene.conf.stroke) return int{kNotPossible};
        scene.conf.stroke->points.push_back(point);
        return 0;
    });
}

int oko_conf_annotation_create_done(uint32_t confHandle, uint32_t ciid, uint32_t isCancel, uint32_t* annoId) {
    return WithPapers({__func__, confHandle, ciid, isCancel}, [=](Scene& scene, Papers& papers) {
        Conference& conf = scene.conf;
        // Taking the line out before any check means that no outcome leaves a half-drawn line
        // behind. A second done without a new start therefore fails.
        const auto stroke = std::exchange(conf.stroke, std::nullopt);
        // The page is looked up again because it may have been deleted since the start. The
        // component is not remembered, so ciid must be the same as in the start call.
        Page* page = papers.Find(ciid, conf.strokePage.first, conf.strokePage.second);
        // These cases share one answer and leave annoId unwritten.
        if (!stroke || !page || isCancel != 0) return int{kNotPossible};
        *annoId = stroke->id;
        page->strokes.push_back(*stroke);
        const Member* user = scene.User();
        // The event needs a local user, whose number it carries; the line itself is added to the
        // page either way.
        if (conf.areNamesShown && user) {
            conf.Raise({COMPT_MSG_ANNO_ADD_NAME_DISPLAY, 0, 0,
                        Bytes(tagCOMPT_ANNO_NAME_INFO{user->userNo, {}, {}})});
        }
        return 0;
    });
}

int oko_conf_annotation_delete(uint32_t confHandle, uint32_t ciid, uint32_t docId, uint32_t pageId,
                               const uint32_t* annoIds, uint32_t count) {
    // The ids are copied first, as the caller may pass the very list that a hit test handed out
    // from the conference. A count of 0 gives an empty list.
    const std::vector<uint32_t> ids(annoIds, annoIds + count);
    return WithPage({__func__, confHandle, ciid, docId, pageId, ids}, ciid, docId, pageId,
                    [&](Scene&, Page& page) { page.Erase(ids); });
}

int oko_conf_annotation_clear(uint32_t confHandle, uint32_t ciid, uint32_t docId, uint32_t pageId) {
    // Removes the lines of all users, while the page itself stays with its color and origin.
    return WithPage({__func__, confHandle, ciid, docId, pageId}, ciid, docId, pageId,
                    [](Scene&, Page& page) { page.strokes.clear(); });
}

int oko_conf_annotation_hittest_line(uint32_t confHandle, uint32_t ciid, uint32_t docId, uint32_t pageId,
                                     int32_t startX, int32_t startY, int32_t endX, int32_t endY,
                                     uint32_t hitMode, uint32_t userId, const uint32_t** annoIds,
                                     uint32_t* count) {
    return WithPage({__func__, confHandle, ciid, docId, pageId, hitMode, userId}, ciid, docId, pageId,
                    [=](Scene& scene, const Page& page) {
                        Find(scene.conf, page, userId, annoIds, count, [=](const sim::Stroke& stroke) {
                            // The two points are the ends of the tested line. hitMode is part of
                            // the request only and does not influence which lines are found.
                            return stroke.IsNear({startX, startY}, {endX, endY});
                        });
                    });
}

int oko_conf_annotation_hittest_rect(uint32_t confHandle, uint32_t ciid, uint32_t docId, uint32_t pageId,
                                     const tagOkoRect& rect, uint32_t hitMode, uint32_t userId,
                                     const uint32_t** annoIds, uint32_t* count) {
    return WithPage({__func__, confHandle, ciid, docId, pageId, hitMode, userId}, ciid, docId, pageId,
                    [&](Scene& scene, const Page& page) {
                        Find(scene.conf, page, userId, annoIds, count,
                             [&](const sim::Stroke& stroke) { return stroke.IsIn(rect); });
                    });
}

int oko_conf_annotation_is_exist_anno_dets(uint32_t confHandle, uint32_t ciid, uint32_t* isExist) {
    return WithPapers({__func__, confHandle, ciid}, [=](Scene&, Papers& papers) {
        *isExist = papers.IsAnythingDrawn(ciid);
        return 0;
    });
}

// ---- Pens, brushes and names ----

int oko_conf_annotation_set_pen(uint32_t confHandle, uint32_t ciid, uint32_t penType,
                                const tagOkoAnnoPen& pen, tagOkoAnnoPen* old) {
    // The previous pen goes to old, so the caller can put it back later. old is written without a
    // check and must point to a pen.
    return Request(__func__, confHandle, ciid, penType, pen).Do([&](Scene& scene) {
        *old = std::exchange(scene.conf.pen, pen);
    });
}

int oko_conf_annotation_set_brush(uint32_t confHandle, uint32_t ciid, uint32_t value1, uint32_t value2,
                                  tagOkoAnnoBrush* old) {
    return Request(__func__, confHandle, ciid, value1, value2).Do([=](Scene& scene) {
        *old = std::exchange(scene.conf.brush, {{value1, value2}});
    });
}

int oko_conf_annotation_set_annoname_display_ctrl(uint32_t confHandle, uint32_t ciid, uint32_t isDisplay) {
    return Request(__func__, confHandle, ciid, isDisplay).Do([=](Scene& scene) {
        // Read when a line is done, so switching it on raises no events for lines finished before.
        // Any value other than 0 means on.
        scene.conf.areNamesShown = isDisplay != 0;
    });
}
int oko_conf_annotation_add_annot_name(uint32_t confHandle, uint32_t ciid,
                                       const tagCOMPT_ANNO_NAME_INFO& name) {
    return Request(__func__, confHandle, ciid, name).Accept();
}
int oko_conf_annotation_reg_customer_type(uint32_t confHandle, uint32_t ciid, const uint32_t* types,
                                          uint32_t count, uint32_t typeCount) {
    // The types are copied so that the request holds the values themselves and not just the
    // caller's pointer.
    return Request(__func__, confHandle, ciid, std::vector<uint32_t>(types, types + count), typeCount)
        .Accept();
}
int oko_conf_annotation_set_annot_window_attribute(uint32_t confHandle, uint32_t attribute, uintptr_t value) {
    return Request(__func__, confHandle, attribute, value).Accept();
}
