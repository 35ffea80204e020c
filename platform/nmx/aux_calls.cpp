// The auxiliary stream's functions that are called by number.

#include "nmx_sdk/aux_calls.h"

#include "nmx/nmx_engine.h"
#include "nmx_sdk/aux_messages.h"

namespace nmx {
namespace {

// Pictures have this size whatever the size of the page, both when they are saved and when they
// are handed out as a surface.
constexpr uint32_t kSurfaceWidth = 1280;
constexpr uint32_t kSurfaceHeight = 720;

/// Runs `f` (papers) with the documents and the whiteboard of the user's conference. Refuses outside of one.
template <class F>
uint32_t WithPapers(F f) {
    // The access lasts while `f` runs, so `f` must not keep the papers or a page of them for
    // later.
    sim::Access world;
    sim::Meeting* meeting = world.UsersMeeting();
    return meeting ? f(meeting->papers) : kRefused;
}

uint32_t ResultOf(bool isDone) {
    return isDone ? 0 : kRefused;
}

// The function number alone tells which record lies behind the pointer, so each case must name the
// type that belongs to its number.
template <class Record>
const Record& DataOf(const AuxNativeSdkCallRecord& call) {
    return *static_cast<const Record*>(call.data);
}
/// The memory into which the engine writes the result.
template <class Record>
Record& OutputOf(const AuxNativeSdkCallRecord& call) {
    // Calls carry a const pointer for input and output alike. For the functions that use this, the
    // caller must have passed writable memory of the right type.
    return *static_cast<Record*>(const_cast<void*>(call.data));
}

uint32_t Save(const sim::Page& page, const char* path) {
    return ResultOf(page.Draw(kSurfaceWidth, kSurfaceHeight).Save(path));
}

/// Turns the page for all participants. Only the owner of the whiteboard can do that.
uint32_t TurnToPage(const AuxPage& asked) {
    sim::Access world;
    sim::Meeting* meeting = world.UsersMeeting();
    sim::Member* user = meeting ? meeting->User() : nullptr;
    // `user` is null without a meeting, so this test also protects the use of `meeting` behind it.
    if (!user || meeting->papers.board.owner != user->handle) return kRefused;
    // The page is looked up before anything is shown, so a wrong number leaves the whiteboard as
    // it is.
    if (!meeting->papers.Find(asked.ciid, asked.docId, asked.pageId)) return kRefused;
    world.ShowWhiteBoard(*user, asked.docId, asked.pageId);
    return 0;
}

// The record itself is only read, but its members point to the caller's variables, and the results
// go there. They stay untouched when no page is shown.
uint32_t Describe(const AuxPageInfo& wanted) {
    return WithPapers([&](sim::Papers& papers) {
        const sim::Page* page = papers.Shown();
        if (!page) return kRefused;
        const tagOkoPageInfo info = papers.Describe(*page, papers.board.docId);
        *wanted.reserved1 = 0;
        *wanted.width = static_cast<int32_t>(info.width);
        *wanted.height = static_cast<int32_t>(info.height);
        *wanted.orgX = info.orgX;
        *wanted.orgY = info.orgY;
        *wanted.zoomPercent = static_cast<float>(info.zoomPercent);
        // The suffix matters: a lambda deduces one type from all its returns, and a plain 0 would
        // not match the unsigned kRefused.
        return 0u;
    });
}

/// Documents, their pages, and how these look.
uint32_t CarryOutPageCall(const AuxNativeSdkCallRecord& call) {
    using sim::Page;
    using sim::Papers;
    switch (call.functionId) {
        case AUX_NATIVE_SDK_FUNC_NEW_PAGE: {
            const auto& asked = DataOf<AuxPage>(call);
            return WithPapers([&](Papers& papers) {
                *asked.foundPageId =
                    papers.NewPage(asked.ciid, asked.docId, static_cast<uint32_t>(asked.width),
                                   static_cast<uint32_t>(asked.height));
                // A page number of 0 stands for no page. It is written to the caller's variable as
                // well, so that variable is set even when the call is refused.
                return ResultOf(*asked.foundPageId != 0);
            });
        }
        case AUX_NATIVE_SDK_FUNC_DELETE_PAGE: {
            const auto& asked = DataOf<AuxPage>(call);
            return WithPapers([&](Papers& papers) {
                return ResultOf(papers.DeletePage(asked.ciid, asked.docId, asked.pageId));
            });
        }
        case AUX_NATIVE_SDK_FUNC_SET_CURRENT_PAGE:
            return TurnToPage(DataOf<AuxPage>(call));
        case AUX_NATIVE_SDK_FUNC_GET_CURRENT_PAGE: {
            const auto& asked = DataOf<AuxPage>(call);
            // Only the document on the whiteboard has a current page. Asking for another document
            // gives 0 and a refusal.
            return WithPapers([&](const Papers& papers) {
                *asked.foundPageId = papers.board.docId == asked.docId ? papers.board.pageId : 0;
                return ResultOf(*asked.foundPageId != 0);
            });
        }
        case AUX_NATIVE_SDK_FUNC_GET_PAGE_INFO:
            return Describe(DataOf<AuxPageInfo>(call));

        // These two take records of the application: a component, a document, a page, and then the value.
        case AUX_NATIVE_SDK_FUNC_SET_PAGE_BG_COLOR: {
            const auto* words = static_cast<const uint32_t*>(call.data);
            return WithPapers([&](Papers& papers) {
                // Words 0 to 2 find the page and word 3 is the colour. An unknown page changes
                // nothing and is refused.
                Page* page = papers.Find(words[0], words[1], words[2]);
                if (page) page->color = words[3];
                return ResultOf(page != nullptr);
            });
        }
        case AUX_NATIVE_SDK_FUNC_SET_ZOOM: {
            const auto* words = static_cast<const uint32_t*>(call.data);
            return WithPapers([&](Papers& papers) {
                // The zoom belongs to the document and not to a page: words 0 and 2 are ignored,
                // and the call succeeds without looking the document up.
                papers.zoom[words[1]] = words[3];
                return 0u;
            });
        }
        case AUX_NATIVE_SDK_FUNC_SET_ORIGIN:
            return WithPapers([&](Papers& papers) {
                // The record holds a point and no page number, so the origin is set for the page
                // that is shown now.
                Page* page = papers.Shown();
                if (page) page->origin = DataOf<tagOkoPoint>(call);
                return ResultOf(page != nullptr);
            });
        // The last stop for a function number: CarryOut passes what it does not know to
        // CarryOutOnStrokes, which passes it on to here.
        default:
            return kRefused;
    }
}

}  // namespace

// The call is noted with its number, first parameter and data before it has any effect, so a
// planned refusal leaves everything unchanged.
uint32_t Engine::sendAuxData(const AuxNativeSdkCallRecord* call) {
    if (!call) return kRefused;
    const std::span data(static_cast<const char*>(call->data), call->dataLength);
    if (const uint32_t refusal = Note("sendAuxData", call->functionId, call->param1, data)) return refusal;
    return CarryOut(*call);
}

// Handles the engine's own settings and surfaces here and hands other numbers on, first to the
// functions for strokes and then to those for pages. The result is 0 or a refusal; further results
// go into the caller's memory or into a raised message.
uint32_t Engine::CarryOut(const AuxNativeSdkCallRecord& call) {
    switch (call.functionId) {
        case AUX_NATIVE_SDK_FUNC_START_SHARE_MEDIA:
        case AUX_NATIVE_SDK_FUNC_START_MULTI_SHARE_MEDIA:
            // Nothing starts here, since StartShare does that. The application only gets the
            // message that reports success.
            RaiseAux(AUX_NATIVE_SDK_MSG_START_SHARE_RESULT, 0, 0, {});
            return 0;
        case AUX_NATIVE_SDK_FUNC_CAMERA_SHARE_DEVICE: {
            const sim::Access world;
            // StartShare fills this record and stopScreenShareAux empties it, both while they hold
            // an Access, so it is held here too. Without a shared camera the caller gets an empty
            // record together with a refusal.
            OutputOf<tagOkoShareCamera>(call) = m_sharedCamera;
            return ResultOf(m_sharedCamera.name[0] != 0);
        }
        case AUX_NATIVE_SDK_FUNC_GET_VIEW_FACTOR:
            OutputOf<AuxViewFactor>(call).viewFactor = 1;
            return 0;
        case AUX_NATIVE_SDK_FUNC_SET_SHOW_ANNOTATOR_NAME: {
            const sim::Access world;
            m_drawing.areNamesShown = call.param1 != 0;
            return 0;
        }
        case AUX_NATIVE_SDK_FUNC_IS_SHOW_ANNOTATOR_NAME: {
            const sim::Access world;
            OutputOf<uint32_t>(call) = m_drawing.areNamesShown;
            return 0;
        }

        case AUX_NATIVE_SDK_FUNC_SET_SUPER_RESOLUTION:
            // The first parameter is sent back in the message, so the application sees which
            // setting is confirmed.
            RaiseAux(AUX_NATIVE_SDK_MSG_ENABLE_SR_RESULT, call.param1, 0, {});
            return 0;

        case AUX_NATIVE_SDK_FUNC_START_WB_MEDIA:
            return ShowFirstPage(call);
        case AUX_NATIVE_SDK_FUNC_GET_SURFACE:
        case AUX_NATIVE_SDK_FUNC_LOCK_SURFACE:
            return DrawSurface(call);

        // Settings without any effect here.
        case AUX_NATIVE_SDK_FUNC_STOP_SHARE:
        case AUX_NATIVE_SDK_FUNC_SET_SHARE_STRATEGY:
        case AUX_NATIVE_SDK_FUNC_SET_FRAME_RATE:
        case AUX_NATIVE_SDK_FUNC_PREPARE_SCREEN_SHARE:
        case AUX_NATIVE_SDK_FUNC_PREPARE_CAMERA_SHARE:
        case AUX_NATIVE_SDK_FUNC_MANY_PARTICIPANTS:
        case AUX_NATIVE_SDK_FUNC_SET_SUPPORT_MULTI_SHARE:
        case AUX_NATIVE_SDK_FUNC_SET_DATA_GUARD_AUDIO:
        case AUX_NATIVE_SDK_FUNC_SET_APP_SHARE_HWND:
        case AUX_NATIVE_SDK_FUNC_FORBID_SCREEN_SHOTS:
        case AUX_NATIVE_SDK_FUNC_PAUSE_CURSOR_CAPTURE:
        case AUX_NATIVE_SDK_FUNC_FLUSH_SCREEN_DATA:
        case AUX_NATIVE_SDK_FUNC_ATTACH_HWND:
        case AUX_NATIVE_SDK_FUNC_SKIP_FRAME_CHECK:
        case AUX_NATIVE_SDK_FUNC_SET_DATA_DOT_FREQUENCY:
        case AUX_NATIVE_SDK_FUNC_SET_MAX_RECV_BANDWIDTH:
        case AUX_NATIVE_SDK_FUNC_SET_VIEW_ASPECT_RATIO:
        case AUX_NATIVE_SDK_FUNC_REFRESH_RECORD_LAYOUT:
        case AUX_NATIVE_SDK_FUNC_SET_TRANSPARENT_WND:
        case AUX_NATIVE_SDK_FUNC_START_ANNO:
        case AUX_NATIVE_SDK_FUNC_STOP_ANNO:
        case AUX_NATIVE_SDK_FUNC_ANNO_FOLLOW_PPT:
        case AUX_NATIVE_SDK_FUNC_PAINT_ANNO:
        case AUX_NATIVE_SDK_FUNC_SET_ANNO_WINDOW_ATTRIBUTE:
        case AUX_NATIVE_SDK_FUNC_SET_BG_COLOR:
        case AUX_NATIVE_SDK_FUNC_SET_CANVAS_SIZE:
        case AUX_NATIVE_SDK_FUNC_UNLOCK_SURFACE:
        case AUX_NATIVE_SDK_FUNC_STOP_WB_MEDIA:
        case AUX_NATIVE_SDK_FUNC_RECV_WB:
        case AUX_NATIVE_SDK_FUNC_WATCH_WB:
        case AUX_NATIVE_SDK_FUNC_SET_CONF_DATA_CALLBACK:
        case AUX_NATIVE_SDK_FUNC_SET_DATA_CALLBACK:
        case AUX_NATIVE_SDK_FUNC_SET_AS_PARAM:
        case AUX_NATIVE_SDK_FUNC_INPUT_WND_MSG:
        case AUX_NATIVE_SDK_FUNC_REMOTE_CTRL:
            // These numbers must be listed to succeed: one that is left out goes on to the later
            // functions and ends as a refusal if they do not know it either.
            return 0;
        default:
            return CarryOutOnStrokes(call);
    }
}

/// Functions for drawn lines.
uint32_t Engine::CarryOutOnStrokes(const AuxNativeSdkCallRecord& call) {
    using sim::Page;
    using sim::Papers;
    // Runs a hit test over the strokes on one user's share. The caller gets a pointer into
    // m_drawing.found instead of a copy, so the numbers are good only until the next hit test.
    // When nothing is hit the count is 0, and the pointer must not be read.
    const auto find = [this](const AuxHitTest& test, auto isHit) {
        return WithShareOf(test.userNo, [&](Papers&, Page& page) {
            m_drawing.found.clear();
            for (const sim::Stroke& stroke : page.strokes) {
                if (isHit(stroke)) m_drawing.found.push_back(stroke.id);
            }
            *test.annoIds = m_drawing.found.data();
            *test.count = static_cast<uint32_t>(m_drawing.found.size());
            return 0u;
        });
    };
    switch (call.functionId) {
        case AUX_NATIVE_SDK_FUNC_HIT_TEST_RECT: {
            const auto& test = DataOf<AuxHitTest>(call);
            return find(test, [&](const sim::Stroke& stroke) {
                // For this function the shape is one rectangle; for the line test below it is an
                // array of two points.
                return stroke.IsIn(*static_cast<const tagOkoRect*>(test.shape));
            });
        }
        case AUX_NATIVE_SDK_FUNC_HIT_TEST_LINE: {
            const auto& test = DataOf<AuxHitTest>(call);
            // The two ends of the line lie one after the other in the caller's memory.
            const auto* ends = static_cast<const tagOkoPoint*>(test.shape);
            return find(test, [&](const sim::Stroke& stroke) { return stroke.IsNear(ends[0], ends[1]); });
        }
        case AUX_NATIVE_SDK_FUNC_IS_EXIST_ANNO:
            // Functions whose data has no room for a user number take it from the fourth
            // parameter. The hit tests and the erasing find it in their records.
            return WithShareOf(call.param4, [&](Papers&, const Page& page) {
                OutputOf<uint32_t>(call) = !page.strokes.empty();
                return 0u;
            });
        case AUX_NATIVE_SDK_FUNC_ERASE_ANNO: {
            const auto& erased = DataOf<AuxEraseAnno>(call);
            return WithShareOf(erased.userNo, [&](Papers&, Page& page) {
                // The two pointers mark the beginning and the end of the caller's list. With a
                // count of 0 they are equal and the list is empty.
                page.Erase({erased.annoIds, erased.annoIds + erased.count});
                return 0u;
            });
        }
        case AUX_NATIVE_SDK_FUNC_CLEAR_ANNO:
            return WithShareOf(call.param4, [](Papers&, Page& page) {
                page.strokes.clear();
                return 0u;
            });
        case AUX_NATIVE_SDK_FUNC_SAVE_PICTURE:
            return WithShareOf(call.param4, [&](Papers&, const Page& page) {
                // The data is the path itself, so it must end with a null character; its length is
                // not used.
                return Save(page, static_cast<const char*>(call.data));
            });
        case AUX_NATIVE_SDK_FUNC_SAVE_ANNO_PICTURE: {
            // The path follows directly behind the record, whose own fields are not read. Unlike
            // the function above, this one saves the page shown on the whiteboard and takes no
            // user number.
            constexpr size_t kPathOffset = sizeof(tagOkoSavePictureInfo);
            return WithPapers([&](Papers& papers) {
                const Page* page = papers.Shown();
                return page ? Save(*page, static_cast<const char*>(call.data) + kPathOffset) : kRefused;
            });
        }
        default:
            return CarryOutPageCall(call);
    }
}

/// Draws the whiteboard as a picture.
uint32_t Engine::DrawSurface(const AuxNativeSdkCallRecord& call) {
    const auto& wanted = DataOf<AuxSurface>(call);
    return WithPapers([&](sim::Papers& papers) {
        const sim::Page* page = papers.Shown();
        if (!page) return kRefused;
        // The picture is kept in m_drawing because the caller gets a pointer to its pixels. The
        // next call for a surface replaces it, and the old pointer must not be used after that.
        // Unlocking does not release it.
        m_drawing.surface = page->Draw(kSurfaceWidth, kSurfaceHeight);
        *wanted.width = kSurfaceWidth;
        *wanted.height = kSurfaceHeight;
        *wanted.surface = const_cast<void*>(m_drawing.surface->Data());
        return 0u;
    });
}

/// Shows the first page of the user's own whiteboard.
uint32_t Engine::ShowFirstPage(const AuxNativeSdkCallRecord& call) {
    const auto& size = DataOf<AuxWbMedia>(call);
    sim::Access world;
    sim::Meeting* meeting = world.UsersMeeting();
    // Somebody must own the whiteboard before its first page can be shown.
    if (!meeting || meeting->papers.board.owner == 0) return kRefused;
    sim::Papers& papers = meeting->papers;
    sim::Member* user = meeting->User();
    // For a participant who is not the owner this is a success without any effect: no page is made
    // and none is told.
    if (papers.board.owner != user->handle) return 0;
    // Only the first start makes a document and a page. A repeated start finds a page number other
    // than 0 and keeps what has been drawn.
    if (papers.board.pageId == 0) {
        const uint32_t docId = papers.NewDocument(CONF_COMPONENT_WB);
        // The page needs the number of its document, so the document comes first. Its size is the
        // one in the caller's record.
        const uint32_t pageId = papers.NewPage(CONF_COMPONENT_WB, docId, size.width, size.height);
        world.ShowWhiteBoard(*user, docId, pageId);
    }
    // Told for a page that was already there as well, so a repeated start gets its notice too.
    TellPage(papers.board);
    return 0;
}

}  // namespace nmx
