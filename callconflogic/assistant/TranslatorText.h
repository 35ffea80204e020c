#pragma once

#include <cstdint>
#include <initializer_list>
#include <optional>
#include <string>

#include "assistant/TaskReconnector.h"
#include "msgcenter/MsgTable.h"
#include "oko_confctrl/events.h"
#include "telemetry/UtSend.h"
#include "util/Secret.h"

/// What is needed to have a conference translated.
struct TranslatorBindInfo {
    std::string bindText2;  ///< passed on as it is
    std::string taskUuid;
    std::string wssUrl;  ///< of the translation service
    std::string acURL;   ///< where its tokens come from
    std::string localAuthAppId;
    SecretText credential;
    uint32_t useProxy = 0;
};

/// Keeps a translation of the current conference running: gets a token, opens the link to the service with
/// it, and starts anew whenever that fails. There is one at a time. Not used so far. Logic thread only.
class TranslatorText {
public:
    TranslatorText();

    /// Does nothing if this task runs already. If another one runs, that ends.
    void StartTask(const TranslatorBindInfo& bindInfo);
    void EndTask();

private:
    void StopTask();
    void GetToken();
    static void OnGetTokenCallback(uint32_t request, int32_t enCode, uint32_t statuscode,
                                   const std::string& body);
    void AddAiInterpretEvent(int32_t result, std::initializer_list<ut::Field> fields) const;

    bool IsExpected(const OkoMsgData&) const { return m_bindInfo.has_value(); }
    void HandleGetTokenResult(const OkoMsgData& msg);
    void HandleKvtSocketStatusNotify(const OkoMsgData& msg);
    void HandleRecvHisMsgNotify(const OkoMsgData& msg);

    std::optional<TranslatorBindInfo> m_bindInfo;  // of the task, if there is one
    uint32_t m_tokenRequest = 0;                   // the number of the last request
    TaskReconnector m_reconnector;

    static constexpr MsgRow<TranslatorText> kMessages[] = {
        {TRANSLATOR_GET_TOKEN_RESULT, &TranslatorText::HandleGetTokenResult},
        {CONFCTRL_E_EVT_KVT_WEBSOCKT_STATUS_NOTIFY, &TranslatorText::HandleKvtSocketStatusNotify},
        {CONFCTRL_E_EVT_RECV_HIS_MSG_NOTIFY, &TranslatorText::HandleRecvHisMsgNotify}};
    MsgTable<TranslatorText> m_messages{*this, kMessages, CK_MSG_MODULE_OKO, &TranslatorText::IsExpected};
};
