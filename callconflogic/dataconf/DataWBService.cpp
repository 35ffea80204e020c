#include "dataconf/DataWBService.h"

#include <string_view>

#include "conffactory/AuxDataConfMang.h"
#include "conffactory/ConfReconnector.h"
#include "conffactory/IConfFactory.h"
#include "dataconf/DataLogicManager.h"
#include "dataconf/DataMemManager.h"
#include "dataconf/ShareNotices.h"
#include "oko_conf_sdk/messages.h"
#include "qvo/notifications.h"
#include "util/LogValues.h"
#include "util/PublicUtil.h"
#include "util/UtEventNotify.h"

using This = DataWBService;

namespace {

constexpr uint32_t kWhiteBoardToken = 2;
constexpr uint8_t kRequest = 1;
constexpr uint8_t kRelease = 0;
constexpr uint32_t kWhite = 0xFFFFFFFF;

// For usage events.
constexpr int32_t kWhiteBoardShare = 2;
constexpr int32_t kNoCapture = -2;

}  // namespace

const MsgRow<This> This::kMessages[] = {
    {COMPT_MSG_WB_ON_CURRENT_PAGE_IND, &This::HandleCurrentPageInd},
    {COMPT_MSG_WB_ON_CURRENT_PAGE, &This::HandleCurrentPageLocal},
};

This::DataWBService(DataLogicManager& front)
    : m_front(front), m_messages(*this, kMessages, CK_MSG_MODULE_DATA, &This::IsOfThisConf) {}

void This::SetConfInfo(uint32_t confHandle, const DataConfInfo& info) {
    m_confHandle = confHandle;
    m_confInfo = info;
}

bool This::IsOfThisConf(const OkoMsgData& msg) const {
    if (msg.param3 == m_confHandle) return true;
    LOG(Error) << "conf handle not match!";
    return false;
}

// ---- Starting ----

void This::StartWhiteBoard(uint32_t width, uint32_t height, bool shareAudio, uint32_t shareStrategy) {
    LOG_VALUES(Info, shareAudio, shareStrategy);
    m_shareAudio = shareAudio;
    m_shareStrategy = shareStrategy;
    m_createWBWidth = width;
    m_createWBHeight = height;
    UtEventNotify::StartUtEvent("ut_index_data_share");
    if (AuxDataConfMang::GetInstance().IsAuxShareMode()) return;
    if (const int result = OperateToken(kRequest); result != 0) {
        LOG(Error) << "request token fail";
        return ReportStart(result, "request token failed");
    }
    LOG(Info) << "request token success";
}

void This::HandleTokenMsg(const OkoMsgData& msg) {
    enum Operation : uint32_t { kAnswer = 1, kOwner = 2, kReleased = 3 };
    const auto* token = Payload<tagCOMPT_TOKEN_INFO>(msg);
    if (!token) return LOG(Error) << "token msg is null";
    if (token->tokenType != kWhiteBoardToken) return;
    if (token->operation == kAnswer) HandleTokenMsgAnswer(*token);
    if (token->operation == kOwner && token->result == 0) HandleTokenMsgOwner(*token);
    if (token->operation == kReleased) HandleTokenMsgRelease();
}

void This::HandleTokenMsgAnswer(const tagCOMPT_TOKEN_INFO& token) {
    if (token.result != 0) {
        LOG(Error) << "request whiteboard tok fail";
        return NotifyFailure();
    }
    LOG(Info) << "request whiteboard tok success";
    m_isSender = true;
    CreateNewPageAndDoc();
}

void This::HandleTokenMsgOwner(const tagCOMPT_TOKEN_INFO& token) {
    m_tokenOwner = token.userId;
    if (token.userId == m_selfUserID) {
        LOG(Info) << " send whiteboard success";
        LOG_VALUES(Info, m_shareAudio, m_shareStrategy);
        DataConfSdkWrapper::SetShareStrategy(m_confHandle, m_shareStrategy);
        UtEventNotify::State().shareStrategy = m_shareStrategy;
        if (!std::exchange(m_isSender, true)) CreateNewPageAndDoc();
        m_front.StopDataShareTimer();
    } else {
        LOG(Info) << " receive whiteboard success";
        m_isSender = false;
        m_front.StopShareTimer();
        Report("ut_event_sdk_start_recv_data_share", "start receive whiteboard");
    }
    m_front.SetIsRecordData(true);
}

void This::CreateNewPageAndDoc() {
    LOG(Info) << " CREATE_DOC_PAGE";
    PrepareWBSharing();
    m_docID = DataConfSdkWrapper::createWBNewDoc(m_confHandle);
    if (m_docID != 0) {
        tagQvoSize size{};
        PublicUtil::GetScreenSize(size.width, size.height);
        DataConfSdkWrapper::setWBCurrentPage(m_confHandle, m_docID, 0, 1);
        m_pageID = DataConfSdkWrapper::createWBNewPage(m_confHandle, m_docID, size.width, size.height);
        DataConfSdkWrapper::setWBCurrentPage(m_confHandle, m_docID, m_pageID, 1);
    }
    LOG_VALUES(Info, m_docID, m_pageID, m_createWBWidth, m_createWBHeight);
    if (m_pageID != 0) return;
    NotifyFailure();
    OperateToken(kRelease);
}

/// Tells the others that a whiteboard is coming.
void This::PrepareWBSharing() const {
    const auto update = [this](const char* key, const std::string& text) {
        oko_conf_update_param(m_confHandle, key, text.c_str(), static_cast<uint32_t>(text.size()));
    };
    const std::string self = std::to_string(m_selfUserID);
    update("Param_UpdateLoadedCom", "<LoadedCom><LoadedCom>512</LoadedCom></LoadedCom>");
    update("uc_component_status_update", "<root><component>512</component><index>" + self +
                                             "</index><sender>" + self +
                                             "</sender><status>1</status><src>2</src></root>");
}

// ---- It is shown ----

/// Somebody else turns the page.
void This::HandleCurrentPageInd(const OkoMsgData& msg) {
    if (msg.param1 == 0 || msg.param2 == 0) return;
    m_docID = msg.param1;
    m_pageID = msg.param2;
    LOG_VALUES(Info, m_docID, m_pageID);
    DataConfSdkWrapper::setWBCurrentPage(m_confHandle, m_docID, m_pageID, 0);
}

void This::HandleCurrentPageLocal(const OkoMsgData&) {
    LOG_VALUES(Info, m_isSender);
    if (!IsWhiteboardActive()) return;
    tagQvoWhiteBoardInfo board{m_confHandle, m_docID, m_pageID, m_selfUserID, m_isSender};
    if (m_isSender) {
        ReportStart(0, "");
        SwitchComputerSound(m_shareAudio);
        share::MakeRoom();
    } else {
        if (const DataMemberInfo* sharer = DataMemManager::FindMember(m_tokenOwner)) {
            COPY_FIELDS(board, *sharer, number, name);
            board.shareUserId = sharer->dataUserId;
            board.clientDeviceType = sharer->deviceType;
        }
        GetConfFactory()->HandleDataConfModeSwith(true);
    }
    MsgCenter::NotifyUI(UIMSG_NOTIFY_DATACONF_SHOW_WB, 1, 0, &board);
}

// ---- Ending ----

void This::StopWhiteBoard() {
    LOG(Info) << "start";
    OperateToken(kRelease);
    Report("ut_event_sdk_close_data_share", "stop white board");
    if (!IsWhiteboardActive() || !m_isSender) return;
    NotifyStop();
    share::ReturnToVideos();
    m_front.SetIsRecordData(false);
    SwitchComputerSound(false);
    Clear();
}

void This::HandleTokenMsgRelease() {
    LOG(Info) << " release whiteboard tok success";
    if (IsWhiteboardActive()) {
        NotifyStop();
        if (m_isSender) {
            share::ReturnToVideos();
        } else {
            GetConfFactory()->HandleDataConfModeSwith(false);
            m_front.StopShareTimer();
            Report("ut_event_sdk_stop_recv_data_share", "stop receive whiteboard");
        }
        m_front.SetIsRecordData(false);
        SwitchComputerSound(false);
    }
    Clear();
    m_front.StartShareAfterStop();
}

void This::LeaveWhiteboard() {
    if (IsSendWhiteboard()) {
        constexpr uint32_t kWhiteBoard = 3;
        ConfReconnector::GetInst().SaveDataShareForReconnect(
            {kWhiteBoard, 0, 0, 0, m_shareAudio, m_shareStrategy, m_createWBWidth, m_createWBHeight}, false);
        StopWhiteBoard();
    } else {
        NotifyStop();
    }
    Clear();
    DataConfSdkWrapper::ReleaseHandle(m_confHandle);
    m_confHandle = 0;
}

/// Forgets the board, and its document if it is the user's.
void This::Clear() {
    if (m_isSender && m_docID != 0) DataConfSdkWrapper::deleteWBDoc(m_confHandle, m_docID);
    m_isSender = false;
    m_docID = 0;
    m_pageID = 0;
    m_tokenOwner = 0;
}

// ---- The page ----

void This::SetWhiteboardCanvasSize(const tagQvoSize& size, uint32_t redraw) {
    LOG_VALUES(Info, size.width, size.height);
    DataConfSdkWrapper::SetWBCanvasSize(m_confHandle, size, redraw);
    DataConfSdkWrapper::SetWBBgColor(m_confHandle, kWhite);
    if (IsSendWhiteboard()) DataConfSdkWrapper::setWBPageBgColor(m_confHandle, m_docID, m_pageID, kWhite);
    DataConfSdkWrapper::setWBZoomInfo(m_confHandle, m_docID);
}

void This::SetWhiteboardOrigin(int32_t x, int32_t y) {
    DataConfSdkWrapper::setWBPageOrg(m_confHandle, m_docID, m_pageID, {x, y});
}

void This::GetWhiteboardPageInfo(tagQvoPageInfo* pageInfo) const {
    const tagOkoPageInfo info = DataConfSdkWrapper::getWBPageInfo(m_confHandle, m_docID, m_pageID);
    COPY_FIELDS(*pageInfo, info, reserved1, width, height, orgX, orgY, zoomPercent);
}

// ---- Helpers ----

int This::OperateToken(uint8_t operType) const {
    return DataConfSdkWrapper::SetOperateToken(m_confHandle, m_selfUserID, operType, kWhiteBoardToken);
}

void This::SwitchComputerSound(bool isOn) const {
    share::SwitchComputerSound(m_confInfo.confServerType, m_confHandle, isOn);
}

void This::NotifyFailure() {
    m_front.StopDataShareTimer();
    MsgCenter::NotifyUI(UIMSG_NOTIFY_DATACONF_SHOW_WB, 1, m_isSender);
}

void This::NotifyStop() const {
    MsgCenter::NotifyUI(UIMSG_NOTIFY_DATACONF_SHOW_WB, 0, m_isSender);
}

void This::ReportStart(int32_t reason, const char* reasonDesc) const {
    UtEventNotify::AddUtEventDataShare({.eventName = "ut_event_sdk_start_data_share",
                                        .confId = m_confInfo.confId,
                                        .isSuccess = reason == 0,
                                        .shareType = kWhiteBoardShare,
                                        .reason = reason,
                                        .reasonDesc = reasonDesc,
                                        .isTimed = true,
                                        .isSender = m_selfUserID == m_tokenOwner,
                                        .captureType = kNoCapture});
}

void This::Report(const char* eventName, const char* reasonDesc) const {
    UtEventNotify::AddUtEventDataShare({.eventName = eventName,
                                        .confId = m_confInfo.confId,
                                        .isSuccess = true,
                                        .shareType = kWhiteBoardShare,
                                        .reasonDesc = reasonDesc,
                                        .isSender = m_selfUserID == m_tokenOwner,
                                        .captureType = kNoCapture});
}
