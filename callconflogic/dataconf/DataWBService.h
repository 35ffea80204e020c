#pragma once

#include <atomic>
#include <cstdint>

#include "dataconf/DataConfSDKWrapper.h"
#include "msgcenter/Again.h"
#include "msgcenter/MsgTable.h"

class DataConference;

/// The whiteboard of one data conference: one document of one page at a time, shared by whoever holds the
/// token for it. OwnShare asks for the user's. Logic thread only, but for IsWhiteboardActive.
class DataWBService {
public:
    explicit DataWBService(DataConference& conf);
    void Leave();  ///< the data conference is left

    bool Create();  ///< the user's, who has the token
    void CloseOwn();
    void HandleOwner(uint32_t userId);  ///< somebody else has the token, …
    void HandleReleased();              ///< … and has given it back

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

    void ShowPage();  ///< to the user alone
    void PrepareWBSharing() const;
    void Clear();
    void ReportReceived(bool isOn);

    DataConference& m_conf;
    std::atomic<uint32_t> m_tokenOwner = 0;
    std::atomic<uint32_t> m_docID = 0;
    std::atomic<uint32_t> m_pageID = 0;
    bool m_isSender = false;
    bool m_isTold = false;               // that somebody else shows one
    bool m_isReceptionReported = false;  // as begun, to usage events
    Again m_showAgain{"DataWBService::ShowPage", [this] { ShowPage(); }};

    MsgTable<DataWBService> m_messages;
};
