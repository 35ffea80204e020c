/*
 * Keeps track of the one whiteboard in a data conference by its token owner, document and page,
 * and passes its changes between the library and the application. For the user's own whiteboard,
 * OwnShare obtains the token and calls Create, and the library's report of the current page then
 * completes the start. For a participant's, the token and the page may become known in either
 * order, and the application is told once both are there. Clear resets the shared state at the end
 * of either kind.
 */
#include "dataconf/DataWBService.h"

#include <string_view>

#include "dataconf/DataConference.h"
#include "dataconf/ShareFollower.h"
#include "dataconf/ShareNotices.h"
#include "msgcenter/NoticeRecords.h"
#include "qvo/notifications.h"
#include "telemetry/UtEventNotify.h"
#include "util/LogValues.h"
#include "util/PublicUtil.h"

namespace {

// All four bytes are 0xFF, so the order of the color channels does not matter.
constexpr uint32_t kWhite = 0xFFFFFFFF;

}  // namespace

const MsgRow<DataWBService> DataWBService::kMessages[] = {
    {COMPT_MSG_WB_ON_CURRENT_PAGE_IND, &DataWBService::HandleCurrentPageInd},
    {COMPT_MSG_WB_ON_CURRENT_PAGE, &DataWBService::HandleCurrentPageLocal},
};

DataWBService::DataWBService(DataConference& conf)
    : m_conf(conf), m_messages(*this, kMessages, CK_MSG_MODULE_DATA, &DataWBService::IsOfThisConf) {}

// Decides for the message table which messages belong here; param3 carries the conference handle.
// A handle of 0 matches nothing, so a message with an empty param3 is not accepted before there is
// a conference.
bool DataWBService::IsOfThisConf(const OkoMsgData& msg) const {
    if (m_conf.handle != 0 && msg.param3 == m_conf.handle) return true;
    LOG(Error) << "conf handle not match!";
    return false;
}

void DataWBService::Leave() {
    // Has to come before Clear, which resets m_isTold. The end of the user's own whiteboard is
    // told by OwnShare instead.
    if (m_isTold) MsgCenter::NotifyUI(UIMSG_NOTIFY_DATACONF_SHOW_WB);
    Clear();
    m_messages.Close();
}

// ---- The user's own whiteboard ----

bool DataWBService::Create() {
    LOG(Info) << " CREATE_DOC_PAGE";
    // Has to come before the assignments below: HandleReleased does nothing for a sender, and its
    // Clear would wipe the new owner and ids.
    if (m_isTold) HandleReleased();  // a participant's whiteboard, which this one replaces
    PrepareWBSharing();
    m_isSender = true;
    m_tokenOwner = m_conf.selfUserId;
    m_docID = DataConfSdkWrapper::createWBNewDoc(m_conf.handle);
    if (m_docID != 0) {
        tagQvoSize size{};
        PublicUtil::GetScreenSize(size.width, size.height);
        DataConfSdkWrapper::setWBCurrentPage(m_conf.handle, m_docID, 0, 1);
        m_pageID = DataConfSdkWrapper::createWBNewPage(m_conf.handle, m_docID, size.width, size.height);
        DataConfSdkWrapper::setWBCurrentPage(m_conf.handle, m_docID, m_pageID, 1);
    }
    LOG_VALUES(Info, m_docID, m_pageID);
    // After a failure the user remains owner and sender. OwnShare then either calls Create again
    // when whiteboards have been loaded, or ends the share, which leads to CloseOwn.
    return m_pageID != 0;
}

void DataWBService::CloseOwn() {
    // OwnShare also calls this when a participant may have taken the token. HandleOwner has then
    // reset m_isSender, and the participant's whiteboard must stay untouched.
    if (!m_isSender) return;
    if (m_docID != 0) DataConfSdkWrapper::deleteWBDoc(m_conf.handle, m_docID);
    Clear();
}

/// Tells the participants that a whiteboard will follow.
void DataWBService::PrepareWBSharing() const {
    const auto update = [this](const char* key, const std::string& text) {
        oko_conf_update_param(m_conf.handle, key, text.c_str(), static_cast<uint32_t>(text.size()));
    };
    const std::string userNumber = std::to_string(m_conf.selfUserId);
    update("Param_UpdateLoadedCom", "<LoadedCom><LoadedCom>512</LoadedCom></LoadedCom>");
    update("uc_component_status_update", "<root><component>512</component><index>" + userNumber +
                                             "</index><sender>" + userNumber +
                                             "</sender><status>1</status><src>2</src></root>");
}

// ---- The shown page changes ----

/// A participant turns the page.
void DataWBService::HandleCurrentPageInd(const OkoMsgData& msg) {
    // An incomplete message must not overwrite a page that is already known.
    if (msg.param1 == 0 || msg.param2 == 0) return;
    m_docID = msg.param1;
    m_pageID = msg.param2;
    LOG_VALUES(Info, m_docID, m_pageID);
    ShowPage();
}

/// Repeated until the library accepts it; otherwise the user would not see the whiteboard until the
/// participant turns the page.
void DataWBService::ShowPage() {
    // A repeat reads the ids again, so if the page has been turned meanwhile, the newer page is
    // shown.
    m_showAgain.After(DataConfSdkWrapper::setWBCurrentPage(m_conf.handle, m_docID, m_pageID, 0));
}

/// Another page is shown now. The user's next strokes are for that page.
void DataWBService::HandleCurrentPageLocal(const OkoMsgData& msg) {
    // A page of another document does not change m_pageID, because strokes and settings would then
    // combine this document with a foreign page.
    if (msg.param1 == m_docID && msg.param2 != 0) m_pageID = msg.param2;
    LOG_VALUES(Info, m_isSender, m_pageID);
    if (!IsWhiteboardActive()) return;
    tagQvoWhiteBoardInfo board{m_conf.handle, m_docID, m_pageID, m_conf.selfUserId, m_isSender};
    // The first page of the user's whiteboard makes HandleRunning complete the start. On later
    // pages it returns false, and IsRunning lets the notice through.
    if (m_isSender) {
        // The user's whiteboard is being stopped.
        if (!m_conf.own.HandleRunning() && !m_conf.own.IsRunning()) return;
        share::MakeRoom();
    } else {
        if (const DataMemberInfo* sharer = m_conf.members.FindMember(m_tokenOwner)) {
            COPY_FIELDS(board, sharer->ToRecord(), number, name);
            board.shareUserId = sharer->dataUserId;
            board.clientDeviceType = sharer->deviceType;
        }
        // Only from here on do HandleReleased and Leave tell the application that a participant's
        // whiteboard has ended.
        m_isTold = true;
        ShareFollower::Get().HandleDataConfModeSwith(true);
        m_conf.UpdateIsRecordData();
    }
    MsgCenter::NotifyUI<UIMSG_NOTIFY_DATACONF_SHOW_WB>(1, 0, &board);
}

// ---- A participant's whiteboard ----

void DataWBService::HandleOwner(uint32_t userId) {
    LOG(Info) << " receive whiteboard success";
    if (userId != m_tokenOwner) ReportReceived(false);  // the previous whiteboard has ended
    // A page that came before the token was not told to the application, because the whiteboard
    // was not active yet. Example: page 5 arrives while the owner is 0, then HandleOwner(7) gets 0
    // from the exchange and shows page 5 again. A second HandleOwner(7) gets 7 and does not. The
    // new owner must be stored before ShowPage, or the resulting page report would be dropped too.
    const bool isPageKnown = m_tokenOwner.exchange(userId) == 0 && m_pageID != 0;
    m_isSender = false;
    if (isPageKnown) ShowPage();
    m_conf.stay->timeOuts.StopShareTimer();
    ReportReceived(true);
}

void DataWBService::HandleReleased() {
    if (m_isSender) return;
    LOG(Info) << " release whiteboard tok success";
    // Saved first, because Clear resets it.
    const bool wasTold = m_isTold;
    Clear();
    if (!wasTold) return;
    MsgCenter::NotifyUI(UIMSG_NOTIFY_DATACONF_SHOW_WB);
    ShareFollower::Get().HandleDataConfModeSwith(false);
    m_conf.stay->timeOuts.StopShareTimer();
    m_conf.UpdateIsRecordData();
}

void DataWBService::Clear() {
    ReportReceived(false);
    // A pending repeat would otherwise ask the library to show page 0 of document 0.
    m_showAgain.Stop();
    m_isSender = false;
    m_isTold = false;
    m_docID = 0;
    m_pageID = 0;
    m_tokenOwner = 0;
}

void DataWBService::ReportReceived(bool isOn) {
    constexpr int32_t kWhiteBoard = 2;
    constexpr int32_t kNoCapture = -2;
    // Keeps start and stop events in pairs: the calls true, true, false, false send one start and
    // one stop. Callers may therefore report without checking the state.
    if (std::exchange(m_isReceptionReported, isOn) == isOn) return;
    UtEventNotify::AddUtEventDataShare(
        {.eventName = isOn ? "ut_event_sdk_start_recv_data_share" : "ut_event_sdk_stop_recv_data_share",
         .confId = m_conf.stay->way.info.confId,
         .isSuccess = true,
         .shareType = kWhiteBoard,
         .reasonDesc = isOn ? "start receive whiteboard" : "stop receive whiteboard",
         .captureType = kNoCapture});
}

// ---- Settings of the page ----

void DataWBService::SetWhiteboardCanvasSize(const tagQvoSize& size, uint32_t redraw) {
    LOG_VALUES(Info, size.width, size.height);
    DataConfSdkWrapper::SetWBCanvasSize(m_conf.handle, size, redraw);
    DataConfSdkWrapper::SetWBBgColor(m_conf.handle, kWhite);
    // The page itself is colored only on the user's own whiteboard; a participant's page is left
    // as it is.
    if (IsSendWhiteboard()) DataConfSdkWrapper::setWBPageBgColor(m_conf.handle, m_docID, m_pageID, kWhite);
    DataConfSdkWrapper::setWBZoomInfo(m_conf.handle, m_docID);
}

void DataWBService::SetWhiteboardOrigin(int32_t x, int32_t y) {
    DataConfSdkWrapper::setWBPageOrg(m_conf.handle, m_docID, m_pageID, {x, y});
}

// `pageInfo` must not be null. Only the fields named below are written, and the others keep their
// values.
void DataWBService::GetWhiteboardPageInfo(tagQvoPageInfo* pageInfo) const {
    const tagOkoPageInfo info = DataConfSdkWrapper::getWBPageInfo(m_conf.handle, m_docID, m_pageID);
    COPY_FIELDS(*pageInfo, info, reserved1, width, height, orgX, orgY, zoomPercent);
}
