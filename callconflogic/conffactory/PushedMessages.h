#pragma once

#include "msgcenter/MsgTable.h"
#include "qvo/result_codes.h"
#include "qvo/sdk/mgr_records.h"

struct tagCONFCTRL_S_SUBMIT_CONF_NOTICE_PARAM;

/// Handles what the servers push to a logged-in user: messages, some of which end the user's conference,
/// notices about conferences, and settings of the user's company and of the service. Logic thread only.
class PushedMessages {
public:
    PushedMessages();

    /// Sends a receipt for a notice.
    static tagSDKERR SubmitConfNotice(const tagCONFCTRL_S_SUBMIT_CONF_NOTICE_PARAM* notice);
    const QVOSDK::tagLatestConfNoticeInfo& GetLatestConfNoticeInfo() const;
    uint32_t SetLatestConfNoticeChecked();

private:
    void OnXAQEventConfNotice(const OkoMsgData& msg);
    void OnPushUserMsgResult(const OkoMsgData& msg);
    void OnPushUserMsgInvitationSetting(const OkoMsgData& msg);
    void OnCorpResourceParamChanged(const OkoMsgData& msg);
    void OnCorpResourceRealTimeParamChanged(const OkoMsgData& msg);
    void OnServerDomainNameStrategyChanged(const OkoMsgData& msg);
    void OnCorpEventUpdateCorpType(const OkoMsgData& msg);
    void OnShareVmrInfoNotify(const OkoMsgData& msg);
    void OnSwitchDeployModeNotify(const OkoMsgData& msg);
    void OnRecvAppConfCrtlPara(const OkoMsgData& msg);

    QVOSDK::tagLatestConfNoticeInfo m_latestNotice{};
    static const MsgRow<PushedMessages> kRows[];
    MsgTable<PushedMessages> m_messages;
};
