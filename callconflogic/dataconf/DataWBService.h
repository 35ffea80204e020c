#pragma once

#include <atomic>
#include <cstdint>

#include "dataconf/DataConfSDKWrapper.h"
#include "msgcenter/Again.h"
#include "msgcenter/MsgTable.h"

class DataConference;

/// The whiteboard of one data conference: one document with one page at a time. It belongs to the user or
/// participant who has the token for it. OwnShare requests the token for the user. Logic thread only, except
/// IsWhiteboardActive.
class DataWBService {
public:
    explicit DataWBService(DataConference& conf);
    void Leave();  ///< the data conference is left

    bool Create();  ///< creates the user's whiteboard, once the user has the token
    void CloseOwn();
    void HandleOwner(uint32_t userId);  ///< a participant has the token now
    void HandleReleased();              ///< the participant has given the token back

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

    void ShowPage();  ///< shows the page to the user only
    void PrepareWBSharing() const;
    void Clear();
    void ReportReceived(bool isOn);

    DataConference& m_conf;
    std::atomic<uint32_t> m_tokenOwner = 0;
    std::atomic<uint32_t> m_docID = 0;
    std::atomic<uint32_t> m_pageID = 0;
    bool m_isSender = false;
    bool m_isTold = false;               // the application knows of a participant's whiteboard
    bool m_isReceptionReported = false;  // a usage event has reported its start
    Again m_showAgain{"DataWBService::ShowPage", [this] { ShowPage(); }};

    MsgTable<DataWBService> m_messages;
};
