// Whiteboards and annotation.

#include <cstring>

#include "nmx/nmx_engine.h"
#include "nmx_sdk/aux_messages.h"

namespace nmx {
namespace {

// A handle that is not among the members gives an empty person and no error. TellWhiteBoard relies
// on this when it passes the owner of a board that nobody shows.
media::Person PersonOf(const sim::Meeting& meeting, uint32_t handle) {
    const auto member = meeting.members.find(handle);
    if (member == meeting.members.end()) return {};
    return {EngineId(member->second->record.rtcUserId), member->second->userNo};
}
// Looks the user up under its own sim::Access and returns values, so callers need no access of
// their own. The person keeps the given id even if no member has it; only userNo then falls back
// to 0.
media::Person FindPerson(const EngineId& userId) {
    sim::Access world;
    sim::Meeting* meeting = world.UsersMeeting();
    const sim::Member* member = meeting ? meeting->FindById(userId) : nullptr;
    return {userId, member ? member->userNo : 0};
}

// Fields not set here stay zero, so errorCode says success until a caller sets it. The answers to
// the user's own start and stop pass 0 as the start time.
tagSRTCWbInfo BoardOf(const media::Person& person, uint64_t startTime) {
    tagSRTCWbInfo board{};
    board.width = 1920;
    board.height = 1080;
    board.userNo = person.userNo;
    board.timeStamp = startTime;
    Put(board.userId, person.userId);
    return board;
}

// The error code, width and height stay zero here; only startIndependentAnnotation fills them in
// afterwards.
tagSRTCAnnoInfoItem LayerOf(const media::Person& person, tagSRTCAnnoStatus status) {
    tagSRTCAnnoInfoItem layer{};
    layer.status = status;
    layer.userNo = person.userNo;
    Put(layer.userId, person.userId);
    return layer;
}

}  // namespace

// ---- What the user is told of whiteboards and annotation, including the user's own ----

void Engine::OnChange(const sim::Change& change) {
    // When the meeting is over, nothing is told and m_drawing stays as it was.
    if (!change.isOver) TellDrawing(change.meeting);
}

// Compares the meeting with what m_drawing says the user was last told, and tells only the
// differences. It must therefore run after the world has changed, and a second call without a
// change tells nothing. If annotators 1 and 2 were told and now 2 and 3 draw, 1 is reported as
// stopped and 3 as started, while 2 is not mentioned.
void Engine::TellDrawing(const sim::Meeting& meeting, const sim::Fate& fate) {
    // The test for an empty id comes first because a meeting with an empty roomId would otherwise
    // count as joined.
    if (m_drawing.roomId.empty() || m_drawing.roomId != meeting.roomId) return;
    TellWhiteBoard(meeting, fate);
    std::map<uint32_t, media::Person> annotators;
    // Whole persons are kept, not just handles: someone who has left the meeting can no longer be
    // looked up when the end of their layer is told.
    for (const uint32_t handle : meeting.papers.annotators) annotators[handle] = PersonOf(meeting, handle);
    const auto previous = std::exchange(m_drawing.annotators, annotators);
    const auto tell = [&](const media::Person& person, tagSRTCAnnoStatus status) {
        // The layer is captured by value, and info is built inside the handler call, because info
        // holds a pointer that has to refer to the event's own copy.
        Answer(fate, [layer = LayerOf(person, status)](auto& handler) {
            const tagSRTCAnnoInfo info{1, &layer};
            handler.onAnnoStatusNotify(&info);
        });
    };
    for (const auto& [handle, person] : previous) {
        if (!annotators.contains(handle)) tell(person, SRTC_ANNO_STOPPED);
    }
    for (const auto& [handle, person] : annotators) {
        if (!previous.contains(handle)) tell(person, SRTC_ANNO_STARTED);
    }
}

/// After a break, the servers report again whose whiteboard is shown.
void Engine::TellWhiteBoardAgain() {
    sim::Access world;
    const sim::Meeting* meeting = m_drawing.roomId.empty() ? nullptr : world.FindRoom(m_drawing.roomId);
    if (!meeting) return;
    // Forgetting only the board makes its present owner look new, so the start is told again, and
    // the page too if there is one. The annotators are kept and are not repeated.
    m_drawing.board = {};
    TellDrawing(*meeting);
}

// When the owner changes from 3 to 5, the user hears that the board of 3 has stopped, then that
// the board of 5 has started, and then about the page. If only the page changes, just the last
// step happens.
void Engine::TellWhiteBoard(const sim::Meeting& meeting, const sim::Fate& fate) {
    const sim::WhiteBoard current = meeting.papers.board;
    const sim::WhiteBoard previous = std::exchange(m_drawing.board, current);
    const auto tell = [&](tagSRTCWbStatus status, const tagSRTCWbInfo& board) {
        // Captures a copy of the board, since the caller's board is a local or a temporary.
        Answer(fate, [=](auto& handler) { handler.onWbStatusNotify(status, &board); });
    };
    if (previous.owner != current.owner) {
        tagSRTCWbInfo ended{};  // only says whose whiteboard it was
        // boardOwner still holds the previous owner here. It must be read before it is replaced
        // below, as that person may already have left the meeting.
        Put(ended.userId, m_drawing.boardOwner.userId);
        if (previous.owner) tell(SRTC_WB_STOPPED, ended);
        m_drawing.boardOwner = PersonOf(meeting, current.owner);
        if (current.owner) tell(SRTC_WB_STARTED, BoardOf(m_drawing.boardOwner, current.startTime));
    }
    const auto owner = meeting.members.find(current.owner);
    // The user's library already knows the user's own pages.
    if (owner == meeting.members.end() || owner->second->isUser) return;
    if (previous.docId != current.docId || previous.pageId != current.pageId) TellPage(current);
}

/// Reports that the page can be seen. A smart board draws without documents, so there is no page to report.
void Engine::TellPage(const sim::WhiteBoard& board) {
    // A page id of 0 counts as no page. startWbShareAux shows a new board with zeros, so its start
    // alone reports no page.
    if (m_isSmartBoard || board.pageId == 0) return;
    WbBoardInfo page{};
    page.docId = board.docId;
    page.pageId = board.pageId;
    RaiseAux(AUX_NATIVE_SDK_MSG_WHITEBOARD_START_SHARE_SUCCESS_NOTIFY, page);
}

// ---- Whiteboards. A participant who starts one takes it over from the previous owner ----

uint32_t Engine::setAuxInitParam(const SRTCAuxInitParam* param) {
    // Each call sets the flag anew, and a value other than 1 clears it. TellPage reads it.
    m_isSmartBoard = Optional(param).quorbaAnnotationMethod == 1;
    return Note("setAuxInitParam", Optional(param));
}

// A refusal is the return value and raises no event. A planned failure returns 0 and arrives as
// errorCode in the SRTC_WB_OWN_START event, with the whiteboard left as it was.
uint32_t Engine::startWbShareAux(const SRTCWbShareParam* param) {
    const sim::Fate fate = sim::NoteCall("startWbShareAux", Optional(param));
    if (fate.refusal) return static_cast<uint32_t>(fate.refusal);
    sim::Access world;
    sim::Meeting* meeting = world.UsersMeeting();
    sim::Member* user = meeting ? meeting->User() : nullptr;
    if (!user || !user->isInRoom || user->place != sim::Place::Inside) return kRefused;
    tagSRTCWbInfo board = BoardOf(PersonOf(*meeting, user->handle), 0);
    board.errorCode = fate.failure;
    // The answer to the user's own request goes out before TellDrawing reports the new owner, and
    // it is given for failures as well.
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
    // The media servers do not get the request, so all others still see the whiteboard.
    if (!world.GetNetwork().isMediaUp) return 0;
    sim::Meeting* meeting = world.UsersMeeting();
    sim::Member* user = meeting ? meeting->User() : nullptr;
    // Only the present owner can stop the board. After a takeover by someone else, the former
    // owner is refused.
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
    // The array may be filled to its end without a terminator, so strnlen limits the read to its
    // size.
    const EngineId userId({asked.userId, strnlen(asked.userId, sizeof asked.userId)});
    const sim::Fate fate = sim::NoteCall("startIndependentAnnotation", userId.c_str(), asked);
    if (fate.refusal) return static_cast<uint32_t>(fate.refusal);
    tagSRTCAnnoInfoItem layer = LayerOf(FindPerson(userId), SRTC_ANNO_OWN_START);
    layer.errorCode = fate.failure;
    layer.width = asked.width;
    layer.height = asked.height;
    Answer(fate, [=](auto& handler) { handler.onAnnoStatusResult(SRTC_ANNO_OWN_START, &layer); });
    // After a failure the layer is not switched on, yet the call returns 0, because the event has
    // already carried the code.
    return fate.failure ? 0 : SetOwnLayer(userId, true, fate);
}

uint32_t Engine::stopIndependentAnnotation(const SRTCIndAnnoParam* param) {
    const SRTCIndAnnoParam asked = Optional(param);
    const EngineId userId({asked.userId, strnlen(asked.userId, sizeof asked.userId)});
    // Unlike the start, this has no planned failure to report: it is either refused here or
    // carried out, so the event goes through Raise and SetOwnLayer gets an empty fate.
    if (const uint32_t refusal = Note("stopIndependentAnnotation", userId.c_str(), asked)) return refusal;
    Raise([layer = LayerOf(FindPerson(userId), SRTC_ANNO_OWN_STOP)](auto& handler) {
        handler.onAnnoStatusResult(SRTC_ANNO_OWN_STOP, &layer);
    });
    return SetOwnLayer(userId, false, {});
}

/// All participants see the user's own layer. The layer of another participant is only shown to the user.
uint32_t Engine::SetOwnLayer(const EngineId& userId, bool isOn, const sim::Fate& fate) {
    sim::Access world;
    sim::Meeting* meeting = world.UsersMeeting();
    sim::Member* user = meeting ? meeting->User() : nullptr;
    // An id other than the user's own is no error. The caller's event has been raised by then, and
    // the world stays as it is.
    if (!user || userId != user->record.rtcUserId) return 0;
    world.SetAnnotating(*user, isOn);
    TellDrawing(*meeting, fate);
    return 0;
}

uint32_t Engine::drawAnnotationStart(uint64_t userNo, int32_t x, int32_t y) {
    if (const uint32_t refusal = Note("drawAnnotationStart", userNo, x, y)) return refusal;
    // The share is looked up even though the page is not used yet: it refuses a userNo that nobody
    // in the meeting has, and it gives access to the papers that number the stroke.
    return WithShareOf(userNo, [&](sim::Papers& papers, sim::Page&) {
        // The stroke stays with the user until drawAnnotationDone puts it on the page. Starting
        // again replaces an unfinished one.
        m_drawing.stroke = sim::Stroke{papers.NewNumber(), 0, {{x, y}}};
        m_drawing.strokeUserNo = userNo;
        return 0u;
    });
}
uint32_t Engine::drawAnnotationUpdate(uint64_t userNo, int32_t x, int32_t y) {
    if (const uint32_t refusal = Note("drawAnnotationUpdate", userNo, x, y)) return refusal;
    // Nothing is read from the world here, but its lock guards m_drawing.
    const sim::Access world;
    if (!m_drawing.stroke) return kRefused;
    m_drawing.stroke->points.push_back({x, y});
    return 0;
}
uint32_t Engine::drawAnnotationDone(uint64_t userNo, bool done) {
    if (const uint32_t refusal = Note("drawAnnotationDone", userNo, done)) return refusal;
    const uint32_t result = WithShareOf(userNo, [&](sim::Papers&, sim::Page& page) {
        // Takes the stroke out before the checks, so it is gone afterwards even if it belongs to
        // another share or `done` is false.
        const auto stroke = std::exchange(m_drawing.stroke, std::nullopt);
        if (!stroke || m_drawing.strokeUserNo != userNo) return kRefused;
        if (done) page.strokes.push_back(*stroke);
        // The suffix is needed: both returns of the lambda must have the type of kRefused.
        return 0u;
    });
    // AskForName opens its own access, so it is called after the one in WithShareOf has ended. A
    // discarded line asks for no name.
    if (result == 0 && done) AskForName();
    return result;
}

/// Asks for the user's name, to show it beside the drawn line.
void Engine::AskForName() {
    sim::Access world;
    sim::Meeting* meeting = world.UsersMeeting();
    const sim::Member* user = meeting ? meeting->User() : nullptr;
    if (!user || !m_drawing.areNamesShown) return;
    RaiseAux(AUX_NATIVE_SDK_MSG_ANNO_ADD_NAME_DISPLAY, SRTCAnnoName{user->userNo, {}});
}

}  // namespace nmx
