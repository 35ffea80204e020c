// Whiteboards, annotation, and what is asked of the auxiliary stream by number.

#include <cstring>

#include "nmx/nmx_engine.h"
#include "nmx_sdk/aux_calls.h"
#include "nmx_sdk/aux_messages.h"

namespace nmx {
namespace {

constexpr uint32_t kRefused = 1;
constexpr uint32_t kSurfaceWidth = 1280;
constexpr uint32_t kSurfaceHeight = 720;

media::Person PersonOf(const sim::Meeting& meeting, uint32_t handle) {
    const auto member = meeting.members.find(handle);
    if (member == meeting.members.end()) return {};
    return {EngineId(member->second->record.rtcUserId), member->second->userNo};
}
media::Person FindPerson(const EngineId& userId) {
    sim::Access world;
    sim::Meeting* meeting = world.UsersMeeting();
    const sim::Member* member = meeting ? meeting->FindById(userId) : nullptr;
    return {userId, member ? member->userNo : 0};
}

tagSRTCWbInfo BoardOf(const media::Person& who, uint64_t startTime) {
    tagSRTCWbInfo board{};
    board.width = 1920;
    board.height = 1080;
    board.userNo = who.userNo;
    board.timeStamp = startTime;
    Put(board.userId, who.userId);
    return board;
}

tagSRTCAnnoInfoItem LayerOf(const media::Person& who, tagSRTCAnnoStatus status) {
    tagSRTCAnnoInfoItem layer{};
    layer.status = status;
    layer.userNo = who.userNo;
    Put(layer.userId, who.userId);
    return layer;
}

/// Runs `f` (papers, page) with what somebody shares: his whiteboard, or else his screen.
template <class F>
uint32_t OnShareOf(uint64_t userNo, F f) {
    sim::Access world;
    sim::Meeting* meeting = world.UsersMeeting();
    if (!meeting) return kRefused;
    sim::Papers& papers = meeting->papers;
    for (const auto& [handle, member] : meeting->members) {
        if (member->userNo != userNo) continue;
        sim::Page* shown = papers.board.owner == handle ? papers.Shown() : nullptr;
        return f(papers, shown ? *shown : *papers.Find(CONF_COMPONENT_AS, 0, handle));
    }
    return kRefused;
}

/// Runs `f` (papers) with what the user's conference draws on.
template <class F>
uint32_t OnPapers(F f) {
    sim::Access world;
    sim::Meeting* meeting = world.UsersMeeting();
    return meeting ? f(meeting->papers) : kRefused;
}

uint32_t ResultOf(bool isDone) {
    return isDone ? 0 : kRefused;
}

template <class Record>
const Record& DataOf(const AuxNativeSdkCallRecord& call) {
    return *static_cast<const Record*>(call.data);
}
/// Where the engine is to write what was asked for.
template <class Record>
Record& OutputOf(const AuxNativeSdkCallRecord& call) {
    return *static_cast<Record*>(const_cast<void*>(call.data));
}

}  // namespace

// ---- What the user is told of the others, and of himself as they see him ----

void Engine::OnChange(const sim::Change& change) {
    if (!change.isOver) TellDrawing(change.meeting);
}

void Engine::TellDrawing(const sim::Meeting& meeting, const sim::Fate& fate) {
    if (m_drawing.roomId.empty() || m_drawing.roomId != meeting.roomId) return;
    TellWhiteBoard(meeting, fate);
    std::map<uint32_t, media::Person> annotators;
    for (const uint32_t handle : meeting.papers.annotators) annotators[handle] = PersonOf(meeting, handle);
    const auto before = std::exchange(m_drawing.annotators, annotators);
    const auto tell = [&](const media::Person& who, tagSRTCAnnoStatus status) {
        Answer(fate, [layer = LayerOf(who, status)](auto& handler) {
            const tagSRTCAnnoInfo info{1, &layer};
            handler.onAnnoStatusNotify(&info);
        });
    };
    for (const auto& [handle, who] : before) {
        if (!annotators.contains(handle)) tell(who, SRTC_ANNO_STOPPED);
    }
    for (const auto& [handle, who] : annotators) {
        if (!before.contains(handle)) tell(who, SRTC_ANNO_STARTED);
    }
}

/// After a break, the servers tell once more whose whiteboard there is.
void Engine::TellWhiteBoardAgain() {
    sim::Access world;
    const sim::Meeting* meeting = m_drawing.roomId.empty() ? nullptr : world.FindRoom(m_drawing.roomId);
    if (!meeting) return;
    m_drawing.board = {};
    TellDrawing(*meeting);
}

void Engine::TellWhiteBoard(const sim::Meeting& meeting, const sim::Fate& fate) {
    const sim::WhiteBoard now = meeting.papers.board;
    const sim::WhiteBoard before = std::exchange(m_drawing.board, now);
    const auto tell = [&](tagSRTCWbStatus status, const tagSRTCWbInfo& board) {
        Answer(fate, [=](auto& handler) { handler.onWbStatusNotify(status, &board); });
    };
    if (before.owner != now.owner) {
        tagSRTCWbInfo ended{};  // nothing but whose it was
        Put(ended.userId, m_drawing.boardOwner.userId);
        if (before.owner) tell(SRTC_WB_STOPPED, ended);
        m_drawing.boardOwner = PersonOf(meeting, now.owner);
        if (now.owner) tell(SRTC_WB_STARTED, BoardOf(m_drawing.boardOwner, now.startTime));
    }
    const auto owner = meeting.members.find(now.owner);
    if (owner == meeting.members.end() || owner->second->isUser) return;  // he knows his own pages
    if (before.docId != now.docId || before.pageId != now.pageId) TellPage(now);
}

/// The page can be seen. A smart board draws without documents, and tells of none.
void Engine::TellPage(const sim::WhiteBoard& board) {
    if (m_drawsByItself || board.pageId == 0) return;
    WbBoardInfo page{};
    page.docId = board.docId;
    page.pageId = board.pageId;
    RaiseAux(AUX_NATIVE_SDK_MSG_WHITEBOARD_START_SHARE_SUCCESS_NOTIFY, page);
}

// ---- Whiteboards. Who starts one takes over ----

uint32_t Engine::setAuxInitParam(const SRTCAuxInitParam* param) {
    m_drawsByItself = Optional(param).quorbaAnnotationMethod == 1;
    return Note("setAuxInitParam", Optional(param));
}

uint32_t Engine::startWbShareAux(const SRTCWbShareParam* param) {
    const sim::Fate fate = sim::NoteCall("startWbShareAux", Optional(param));
    if (fate.refusal) return static_cast<uint32_t>(fate.refusal);
    sim::Access world;
    sim::Meeting* meeting = world.UsersMeeting();
    sim::Member* user = meeting ? meeting->User() : nullptr;
    if (!user || !user->isInRoom || user->place != sim::Place::Inside) return kRefused;
    tagSRTCWbInfo board = BoardOf(PersonOf(*meeting, user->handle), 0);
    board.errorCode = fate.failure;
    Answer(fate, [=](auto& handler) { handler.onWbStatusNotify(SRTC_WB_OWN_START, &board); });
    if (fate.failure) return 0;
    world.ShowWhiteBoard(*user, 0, 0);
    TellDrawing(*meeting, fate);
    return 0;
}

uint32_t Engine::stopWbShareAux() {
    const sim::Fate fate = sim::NoteCall("stopWbShareAux");
    if (fate.refusal) return static_cast<uint32_t>(fate.refusal);
    sim::Access world;
    if (!world.GetNetwork().isMediaUp) return 0;  // everybody else goes on seeing it
    sim::Meeting* meeting = world.UsersMeeting();
    sim::Member* user = meeting ? meeting->User() : nullptr;
    if (!user || meeting->papers.board.owner != user->handle) return kRefused;
    const tagSRTCWbInfo board = BoardOf(PersonOf(*meeting, user->handle), 0);
    Answer(fate, [=](auto& handler) { handler.onWbStatusNotify(SRTC_WB_OWN_STOP, &board); });
    world.StopWhiteBoard(*user);
    TellDrawing(*meeting, fate);
    return 0;
}

// ---- Annotation ----

uint32_t Engine::startIndependentAnnotation(const SRTCIndAnnoParam* param) {
    const SRTCIndAnnoParam asked = Optional(param);
    const EngineId userId({asked.userId, strnlen(asked.userId, sizeof asked.userId)});
    const sim::Fate fate = sim::NoteCall("startIndependentAnnotation", userId.c_str(), asked);
    if (fate.refusal) return static_cast<uint32_t>(fate.refusal);
    tagSRTCAnnoInfoItem layer = LayerOf(FindPerson(userId), SRTC_ANNO_OWN_START);
    layer.errorCode = fate.failure;
    layer.width = asked.width;
    layer.height = asked.height;
    Answer(fate, [=](auto& handler) { handler.onAnnoStatusResult(SRTC_ANNO_OWN_START, &layer); });
    return fate.failure ? 0 : SetOwnLayer(userId, true, fate);
}

uint32_t Engine::stopIndependentAnnotation(const SRTCIndAnnoParam* param) {
    const SRTCIndAnnoParam asked = Optional(param);
    const EngineId userId({asked.userId, strnlen(asked.userId, sizeof asked.userId)});
    if (const uint32_t refusal = Note("stopIndependentAnnotation", userId.c_str(), asked)) return refusal;
    Raise([layer = LayerOf(FindPerson(userId), SRTC_ANNO_OWN_STOP)](auto& handler) {
        handler.onAnnoStatusResult(SRTC_ANNO_OWN_STOP, &layer);
    });
    return SetOwnLayer(userId, false, {});
}

/// Everybody sees the user's own layer. Those of others he only looks at.
uint32_t Engine::SetOwnLayer(const EngineId& userId, bool isOn, const sim::Fate& fate) {
    sim::Access world;
    sim::Meeting* meeting = world.UsersMeeting();
    sim::Member* user = meeting ? meeting->User() : nullptr;
    if (!user || userId != user->record.rtcUserId) return 0;
    world.SetAnnotating(*user, isOn);
    TellDrawing(*meeting, fate);
    return 0;
}

uint32_t Engine::drawAnnotationStart(uint64_t userNo, int32_t x, int32_t y) {
    if (const uint32_t refusal = Note("drawAnnotationStart", userNo, x, y)) return refusal;
    return OnShareOf(userNo, [&](sim::Papers& papers, sim::Page&) {
        m_drawing.stroke = sim::Stroke{papers.NewNumber(), 0, {{x, y}}};
        m_drawing.strokeUserNo = userNo;
        return 0u;
    });
}
uint32_t Engine::drawAnnotationUpdate(uint64_t userNo, int32_t x, int32_t y) {
    if (const uint32_t refusal = Note("drawAnnotationUpdate", userNo, x, y)) return refusal;
    const sim::Access world;
    if (!m_drawing.stroke) return kRefused;
    m_drawing.stroke->points.push_back({x, y});
    return 0;
}
uint32_t Engine::drawAnnotationDone(uint64_t userNo, bool done) {
    if (const uint32_t refusal = Note("drawAnnotationDone", userNo, done)) return refusal;
    const uint32_t result = OnShareOf(userNo, [&](sim::Papers&, sim::Page& page) {
        const auto stroke = std::exchange(m_drawing.stroke, std::nullopt);
        if (!stroke || m_drawing.strokeUserNo != userNo) return kRefused;
        if (done) page.strokes.push_back(*stroke);
        return 0u;
    });
    if (result == 0 && done) AskForName();
    return result;
}

/// Beside what the user has drawn.
void Engine::AskForName() {
    sim::Access world;
    sim::Meeting* meeting = world.UsersMeeting();
    const sim::Member* user = meeting ? meeting->User() : nullptr;
    if (!user || !m_drawing.areNamesShown) return;
    RaiseAux(AUX_NATIVE_SDK_MSG_ANNO_ADD_NAME_DISPLAY, SRTCAnnoName{user->userNo, {}});
}

// ---- By number ----

uint32_t Engine::sendAuxData(const AuxNativeSdkCallRecord* call) {
    if (!call) return kRefused;
    const std::span data(static_cast<const char*>(call->data), call->dataLength);
    if (const uint32_t refusal = Note("sendAuxData", call->functionId, call->param1, data)) return refusal;
    return CarryOut(*call);
}

uint32_t Engine::CarryOut(const AuxNativeSdkCallRecord& call) {
    switch (call.functionId) {
        case AUX_NATIVE_SDK_FUNC_START_SHARE_MEDIA:
        case AUX_NATIVE_SDK_FUNC_START_MULTI_SHARE_MEDIA:
            RaiseAux(AUX_NATIVE_SDK_MSG_START_SHARE_RESULT, 0, 0, {});
            return 0;
        case AUX_NATIVE_SDK_FUNC_CAMERA_SHARE_DEVICE: {
            const sim::Access world;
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
            RaiseAux(AUX_NATIVE_SDK_MSG_ENABLE_SR_RESULT, call.param1, 0, {});
            return 0;

        // Settings that make no difference here.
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
            return 0;
        default:
            return CarryOutOnPages(call);
    }
}

uint32_t Engine::CarryOutOnPages(const AuxNativeSdkCallRecord& call) {
    using sim::Page;
    using sim::Papers;
    const auto save = [](const Page& page, const char* path) {
        return ResultOf(page.Draw(kSurfaceWidth, kSurfaceHeight).Save(path));
    };
    const auto find = [this](const AuxHitTest& test, auto isHit) {
        return OnShareOf(test.userNo, [&](Papers&, Page& page) {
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
        // ---- What is drawn ----
        case AUX_NATIVE_SDK_FUNC_HIT_TEST_RECT: {
            const auto& test = DataOf<AuxHitTest>(call);
            return find(test, [&](const sim::Stroke& stroke) {
                return stroke.IsIn(*static_cast<const tagOkoRect*>(test.shape));
            });
        }
        case AUX_NATIVE_SDK_FUNC_HIT_TEST_LINE: {
            const auto& test = DataOf<AuxHitTest>(call);
            const auto* ends = static_cast<const tagOkoPoint*>(test.shape);
            return find(test, [&](const sim::Stroke& stroke) { return stroke.IsNear(ends[0], ends[1]); });
        }
        case AUX_NATIVE_SDK_FUNC_IS_EXIST_ANNO:
            return OnShareOf(call.param4, [&](Papers&, const Page& page) {
                OutputOf<uint32_t>(call) = !page.strokes.empty();
                return 0u;
            });
        case AUX_NATIVE_SDK_FUNC_ERASE_ANNO: {
            const auto& erased = DataOf<AuxEraseAnno>(call);
            return OnShareOf(erased.userNo, [&](Papers&, Page& page) {
                page.Erase({erased.annoIds, erased.annoIds + erased.count});
                return 0u;
            });
        }
        case AUX_NATIVE_SDK_FUNC_CLEAR_ANNO:
            return OnShareOf(call.param4, [](Papers&, Page& page) {
                page.strokes.clear();
                return 0u;
            });
        case AUX_NATIVE_SDK_FUNC_SAVE_PICTURE:
            return OnShareOf(call.param4, [&](Papers&, const Page& page) {
                return save(page, static_cast<const char*>(call.data));
            });
        case AUX_NATIVE_SDK_FUNC_SAVE_ANNO_PICTURE: {
            constexpr size_t kPathOffset = sizeof(tagOkoSavePictureInfo);
            return OnPapers([&](Papers& papers) {
                const Page* page = papers.Shown();
                return page ? save(*page, static_cast<const char*>(call.data) + kPathOffset) : kRefused;
            });
        }

        // ---- Pages ----
        case AUX_NATIVE_SDK_FUNC_NEW_PAGE: {
            const auto& asked = DataOf<AuxPage>(call);
            return OnPapers([&](Papers& papers) {
                *asked.foundPageId =
                    papers.NewPage(asked.ciid, asked.docId, static_cast<uint32_t>(asked.width),
                                   static_cast<uint32_t>(asked.height));
                return ResultOf(*asked.foundPageId != 0);
            });
        }
        case AUX_NATIVE_SDK_FUNC_DELETE_PAGE: {
            const auto& asked = DataOf<AuxPage>(call);
            return OnPapers([&](Papers& papers) {
                return ResultOf(papers.DeletePage(asked.ciid, asked.docId, asked.pageId));
            });
        }
        case AUX_NATIVE_SDK_FUNC_SET_CURRENT_PAGE: {
            const auto& asked = DataOf<AuxPage>(call);
            sim::Access world;
            sim::Meeting* meeting = world.UsersMeeting();
            sim::Member* user = meeting ? meeting->User() : nullptr;
            if (!user || meeting->papers.board.owner != user->handle) return kRefused;
            if (!meeting->papers.Find(asked.ciid, asked.docId, asked.pageId)) return kRefused;
            world.ShowWhiteBoard(*user, asked.docId, asked.pageId);
            return 0;
        }
        case AUX_NATIVE_SDK_FUNC_GET_CURRENT_PAGE: {
            const auto& asked = DataOf<AuxPage>(call);
            return OnPapers([&](const Papers& papers) {
                *asked.foundPageId = papers.board.docId == asked.docId ? papers.board.pageId : 0;
                return ResultOf(*asked.foundPageId != 0);
            });
        }
        case AUX_NATIVE_SDK_FUNC_GET_PAGE_INFO: {
            const auto& wanted = DataOf<AuxPageInfo>(call);
            return OnPapers([&](Papers& papers) {
                const Page* page = papers.Shown();
                if (!page) return kRefused;
                const tagOkoPageInfo info = papers.Describe(*page, papers.board.docId);
                *wanted.reserved1 = 0;
                *wanted.width = static_cast<int32_t>(info.width);
                *wanted.height = static_cast<int32_t>(info.height);
                *wanted.orgX = info.orgX;
                *wanted.orgY = info.orgY;
                *wanted.zoomPercent = static_cast<float>(info.zoomPercent);
                return 0u;
            });
        }

        // ---- How they look. The records are the application's: a document and a page, and then the value
        // ----
        case AUX_NATIVE_SDK_FUNC_SET_PAGE_BG_COLOR: {
            const auto* words = static_cast<const uint32_t*>(call.data);
            return OnPapers([&](Papers& papers) {
                Page* page = papers.Find(words[0], words[1], words[2]);
                if (page) page->color = words[3];
                return ResultOf(page != nullptr);
            });
        }
        case AUX_NATIVE_SDK_FUNC_SET_ZOOM: {
            const auto* words = static_cast<const uint32_t*>(call.data);
            return OnPapers([&](Papers& papers) {
                papers.zoom[words[1]] = words[3];
                return 0u;
            });
        }
        case AUX_NATIVE_SDK_FUNC_SET_ORIGIN:
            return OnPapers([&](Papers& papers) {
                Page* page = papers.Shown();
                if (page) page->origin = DataOf<tagOkoPoint>(call);
                return ResultOf(page != nullptr);
            });
        case AUX_NATIVE_SDK_FUNC_GET_SURFACE:
        case AUX_NATIVE_SDK_FUNC_LOCK_SURFACE: {
            const auto& wanted = DataOf<AuxSurface>(call);
            return OnPapers([&](Papers& papers) {
                const Page* page = papers.Shown();
                if (!page) return kRefused;
                m_drawing.surface = page->Draw(kSurfaceWidth, kSurfaceHeight);
                *wanted.width = kSurfaceWidth;
                *wanted.height = kSurfaceHeight;
                *wanted.surface = const_cast<void*>(m_drawing.surface->Data());
                return 0u;
            });
        }

        // ---- The first page of the user's own whiteboard ----
        case AUX_NATIVE_SDK_FUNC_START_WB_MEDIA: {
            const auto& size = DataOf<AuxWbMedia>(call);
            sim::Access world;
            sim::Meeting* meeting = world.UsersMeeting();
            if (!meeting || meeting->papers.board.owner == 0) return kRefused;
            sim::Papers& papers = meeting->papers;
            sim::Member* user = meeting->User();
            if (papers.board.owner != user->handle) return 0;
            if (papers.board.pageId == 0) {
                const uint32_t docId = papers.NewDocument(CONF_COMPONENT_WB);
                const uint32_t pageId = papers.NewPage(CONF_COMPONENT_WB, docId, size.width, size.height);
                world.ShowWhiteBoard(*user, docId, pageId);
            }
            TellPage(papers.board);
            return 0;
        }
        default:
            return kRefused;
    }
}

}  // namespace nmx
