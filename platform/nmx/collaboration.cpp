#include <cstring>

#include "nmx/engine.h"
#include "nmx_sdk/aux_calls.h"
#include "nmx_sdk/aux_messages.h"
#include "oko_os_adapter/vesk.h"

// Whiteboards, annotation, and what is asked of the auxiliary stream by number.

namespace nmx {
namespace {

media::Person FindPerson(const std::string& userId) {
    sim::Access world;
    sim::Meeting* meeting = world.UsersMeeting();
    const sim::Member* member = meeting ? meeting->FindById(userId) : nullptr;
    return {userId, member ? member->userNo : 0};
}
media::Person FindUser() {
    sim::Access world;
    sim::Meeting* meeting = world.UsersMeeting();
    const sim::Member* user = meeting ? meeting->User() : nullptr;
    return user ? media::Person{user->record.rtcUserId, user->userNo} : media::Person{};
}

tagSRTCWbInfo BoardOf(const media::Person& who, const SRTCWbShareParam& size) {
    tagSRTCWbInfo board{};
    board.width = size.width;
    board.height = size.height;
    board.userNo = who.userNo;
    board.timeStamp = VESK_GetSystemTime();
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

}  // namespace

// ---- Whiteboards ----

/// A smart board draws without documents, and tells of none.
uint32_t Engine::setAuxInitParam(const SRTCAuxInitParam* param) {
    m_drawsByItself = Optional(param).quorbaAnnotationMethod == 1;
    return Note("setAuxInitParam", Optional(param));
}

uint32_t Engine::startWbShareAux(const SRTCWbShareParam* param) {
    const SRTCWbShareParam size = Optional(param);
    const sim::Fate fate = sim::NoteCall("startWbShareAux", size);
    if (fate.refusal) return static_cast<uint32_t>(fate.refusal);
    const media::Person user = FindUser();
    tagSRTCWbInfo board = BoardOf(user, size);
    board.errorCode = fate.failure;
    Answer(fate, [=](auto& handler) { handler.onWbStatusNotify(SRTC_WB_OWN_START, &board); });
    if (fate.failure || !fate.answers) return 0;
    m_hasWhiteBoard = true;
    Answer(fate, [=](auto& handler) { handler.onWbStatusNotify(SRTC_WB_STARTED, &board); });
    return 0;
}

uint32_t Engine::stopWbShareAux() {
    if (const uint32_t refusal = Note("stopWbShareAux")) return refusal;
    const tagSRTCWbInfo board = BoardOf(FindUser(), {});
    Raise([=](auto& handler) { handler.onWbStatusNotify(SRTC_WB_OWN_STOP, &board); });
    if (!m_hasWhiteBoard.exchange(false)) return 0;
    Raise([=](auto& handler) { handler.onWbStatusNotify(SRTC_WB_STOPPED, &board); });
    return 0;
}

void Engine::TellWhiteBoard(const media::Person& who, bool isOn) {
    const tagSRTCWbInfo board = BoardOf(who, {1920, 1080, 0});
    Raise([=](auto& handler) { handler.onWbStatusNotify(isOn ? SRTC_WB_STARTED : SRTC_WB_STOPPED, &board); });
    if (isOn) TellPage();
}

/// The first page can be seen.
void Engine::TellPage() {
    if (m_drawsByItself) return;
    WbBoardInfo page{};
    page.docId = ++m_documents;
    page.pageId = 1;
    RaiseAux(AUX_NATIVE_SDK_MSG_WHITEBOARD_START_SHARE_SUCCESS_NOTIFY, page);
}

// ---- Annotation ----

uint32_t Engine::startIndependentAnnotation(const SRTCIndAnnoParam* param) {
    const SRTCIndAnnoParam asked = Optional(param);
    const std::string userId(asked.userId, strnlen(asked.userId, sizeof asked.userId));
    const sim::Fate fate = sim::NoteCall("startIndependentAnnotation", userId.c_str(), asked);
    if (fate.refusal) return static_cast<uint32_t>(fate.refusal);
    tagSRTCAnnoInfoItem layer = LayerOf(FindPerson(userId), SRTC_ANNO_OWN_START);
    layer.errorCode = fate.failure;
    layer.width = asked.width;
    layer.height = asked.height;
    Answer(fate, [=](auto& handler) { handler.onAnnoStatusResult(SRTC_ANNO_OWN_START, &layer); });
    const media::Person user = FindUser();
    if (fate.failure || !fate.answers || userId != user.userId) return 0;
    sim::After(fate.delay, [=, this] {
        if (m_drawing.SetLayer(user.userId, true)) TellAnnotator(user, true);
    });
    return 0;
}

uint32_t Engine::stopIndependentAnnotation(const SRTCIndAnnoParam* param) {
    const SRTCIndAnnoParam asked = Optional(param);
    const std::string userId(asked.userId, strnlen(asked.userId, sizeof asked.userId));
    if (const uint32_t refusal = Note("stopIndependentAnnotation", userId.c_str(), asked)) return refusal;
    const media::Person who = FindPerson(userId);
    Raise([layer = LayerOf(who, SRTC_ANNO_OWN_STOP)](auto& handler) {
        handler.onAnnoStatusResult(SRTC_ANNO_OWN_STOP, &layer);
    });
    if (m_drawing.SetLayer(userId, false)) TellAnnotator(who, false);
    return 0;
}

void Engine::TellAnnotator(const media::Person& who, bool isOn) {
    Raise([layer = LayerOf(who, isOn ? SRTC_ANNO_STARTED : SRTC_ANNO_STOPPED)](auto& handler) {
        const tagSRTCAnnoInfo info{1, &layer};
        handler.onAnnoStatusNotify(&info);
    });
}

uint32_t Engine::drawAnnotationStart(uint64_t userNo, int32_t x, int32_t y) {
    m_drawing.Begin(userNo, {x, y});
    return Note("drawAnnotationStart", userNo, x, y);
}
uint32_t Engine::drawAnnotationUpdate(uint64_t userNo, int32_t x, int32_t y) {
    m_drawing.Extend({x, y});
    return Note("drawAnnotationUpdate", userNo, x, y);
}
uint32_t Engine::drawAnnotationDone(uint64_t userNo, bool done) {
    m_drawing.Finish(done);
    return Note("drawAnnotationDone", userNo, done);
}

// ---- By number ----

uint32_t Engine::sendAuxData(const AuxNativeSdkCallRecord* call) {
    if (!call) return 1;
    const std::span data(static_cast<const char*>(call->data), call->dataLength);
    if (const uint32_t refusal = Note("sendAuxData", call->functionId, call->param1, data)) return refusal;
    switch (call->functionId) {
        case AUX_NATIVE_SDK_FUNC_START_SHARE_MEDIA:
        case AUX_NATIVE_SDK_FUNC_START_MULTI_SHARE_MEDIA:
            RaiseAux(AUX_NATIVE_SDK_MSG_START_SHARE_RESULT, 0, 0, {});
            break;
        case AUX_NATIVE_SDK_FUNC_START_WB_MEDIA:
            TellPage();
            break;
        case AUX_NATIVE_SDK_FUNC_HIT_TEST_RECT:
        case AUX_NATIVE_SDK_FUNC_HIT_TEST_LINE: {
            const auto& test = *static_cast<const AuxHitTest*>(call->data);
            const auto* corners = static_cast<const Drawing::Point*>(test.shape);
            const std::vector<uint32_t>& found = m_drawing.Find(test.userNo, corners[0], corners[1]);
            *test.annoIds = found.data();
            *test.count = static_cast<uint32_t>(found.size());
            break;
        }
        case AUX_NATIVE_SDK_FUNC_IS_EXIST_ANNO:
            *static_cast<uint32_t*>(const_cast<void*>(call->data)) = m_drawing.IsAny(call->param4);
            break;
        case AUX_NATIVE_SDK_FUNC_ERASE_ANNO: {
            const auto& erased = *static_cast<const AuxEraseAnno*>(call->data);
            m_drawing.Erase({erased.annoIds, erased.annoIds + erased.count});
            break;
        }
        case AUX_NATIVE_SDK_FUNC_CLEAR_ANNO:
            m_drawing.Clear(call->param4);
            break;
        default:
            break;
    }
    return 0;
}

}  // namespace nmx
