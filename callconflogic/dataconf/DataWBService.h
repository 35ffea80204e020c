#pragma once

#include <atomic>
#include <cstdint>

#include "dataconf/DataConfInfo.h"
#include "dataconf/DataConfSDKWrapper.h"
#include "msgcenter/MsgTable.h"

struct tagCOMPT_TOKEN_INFO;
class DataLogicManager;

/// The data conference's whiteboard: one document of one page at a time, shared by whoever holds the token
/// for it. Logic thread only, but for IsWhiteboardActive.
class DataWBService {
public:
    explicit DataWBService(DataLogicManager& front);

    void SetConfInfo(uint32_t confHandle, const DataConfInfo& info);
    void SetSelfUserID(uint32_t userId) { m_selfUserID = userId; }
    void LeaveWhiteboard();  ///< the data conference is left

    /// What becomes of it is reported.
    void StartWhiteBoard(uint32_t width, uint32_t height, bool shareAudio, uint32_t shareStrategy);
    void StopWhiteBoard();
    void HandleTokenMsg(const OkoMsgData& msg);

    bool IsWhiteboardActive() const { return m_tokenOwner != 0 && m_docID != 0 && m_pageID != 0; }
    bool IsSendWhiteboard() const { return m_tokenOwner != 0 && m_isSender; }
    bool IsRecvWhiteboard() const { return m_tokenOwner != 0 && !m_isSender; }

    // ---- The page that is shown ----
    AnnoPage GetPage() const { return {CONF_COMPONENT_WB, m_docID, m_pageID}; }
    void SetWhiteboardCanvasSize(const tagQvoSize& size, uint32_t redraw);
    void SetWhiteboardOrigin(int32_t x, int32_t y);
    void GetWhiteboardPageInfo(tagQvoPageInfo* pageInfo) const;

private:
    bool IsOfThisConf(const OkoMsgData& msg) const;
    void HandleCurrentPageInd(const OkoMsgData& msg);
    void HandleCurrentPageLocal(const OkoMsgData& msg);
    static const MsgRow<DataWBService> kMessages[];

    void HandleTokenMsgAnswer(const tagCOMPT_TOKEN_INFO& token);
    void HandleTokenMsgOwner(const tagCOMPT_TOKEN_INFO& token);
    void HandleTokenMsgRelease();
    void CreateNewPageAndDoc();
    void PrepareWBSharing() const;
    void Clear();
    int OperateToken(uint8_t operType) const;
    void SwitchComputerSound(bool isOn) const;
    void NotifyFailure();
    void NotifyStop() const;
    void ReportStart(int32_t reason, const char* reasonDesc) const;
    void Report(const char* eventName, const char* reasonDesc) const;

    DataLogicManager& m_front;
    uint32_t m_confHandle = 0;
    DataConfInfo m_confInfo;
    uint32_t m_selfUserID = 0;

    std::atomic<uint32_t> m_tokenOwner = 0;
    std::atomic<uint32_t> m_docID = 0;
    std::atomic<uint32_t> m_pageID = 0;
    bool m_isSender = false;

    // The user's last request
    bool m_shareAudio = false;
    uint32_t m_shareStrategy = 0;
    uint32_t m_createWBWidth = 0;
    uint32_t m_createWBHeight = 0;

    MsgTable<DataWBService> m_messages;
};
