#pragma once

#include <cstdint>

#include "msgcenter/AnswerTable.h"
#include "msgcenter/MsgTable.h"
#include "qvo/result_codes.h"
#include "telemetry/UtEventParams.h"

struct tagCONFCTRL_S_ANSWER_REQUEST_PARAM;
struct tagQvoAnswerParam;

/// Requests and answers between participants: to record, to share, to annotate, to bring the assistant.
/// Conference control names participants by participant ids, the application by user ids. Requests from
/// unknown participants are not reported. Logic thread only.
class Permissions {
public:
    Permissions();

    tagSDKERR RequestLocalRecordPermission();
    tagSDKERR RequestStartCloudRecord();
    tagSDKERR AnswerLocalRecordPermissionRequest(const tagQvoAnswerParam* answer);
    tagSDKERR AnswerStartCloudRecordRequest(const tagQvoAnswerParam* answer);
    tagSDKERR AnswerInviteIntelligentAssistantRequest(const tagQvoAnswerParam* answer);
    /// Starts annotating the share of this participant, or the user's own share.
    tagSDKERR StartShareAnnotation(uint32_t userId);

    /// Asks for any permission. Answered by OnRequestPermissionResult.
    int Request(uint32_t confHandle, uint32_t point);

private:
    /// The permission that was asked for. The answer names only the conference.
    struct AskedPoint {
        uint32_t confHandle;
        uint32_t point;
    };

    bool IsWanted(const OkoMsgData& msg) const;
    using UtPermissionEvent = int (*)(int32_t result, int32_t type, UtText from, UtText to);
    using OkoAnswer = int (*)(uint32_t confHandle, const tagCONFCTRL_S_ANSWER_REQUEST_PARAM& answer);
    tagSDKERR RequestRecord(int (*request)(uint32_t confHandle), UtPermissionEvent event);
    void ReportRecordRequest(uint32_t result, const char* event);
    tagSDKERR Answer(const tagQvoAnswerParam* answer, const char* noAnswerText, OkoAnswer send,
                     UtPermissionEvent event);

    void OnRequestLocalRecordPermissionResult(const OkoMsgData& msg);
    void OnRequestLocalRecordPermissionParamResult(const OkoMsgData& msg);
    void OnRequestStartCloudRecordResult(const OkoMsgData& msg);
    void OnRequestStartCloudRecordParamResult(const OkoMsgData& msg);
    void OnAnswerLocalRecordPermissionRequestResult(const OkoMsgData& msg);
    void OnAnswerStartCloudRecordRequestResult(const OkoMsgData& msg);
    void OnAnswerInviteIntelligentAssistantRequestResult(const OkoMsgData& msg);
    void HandleInviteIntelligentAssistantResult(const OkoMsgData& msg);
    void HandleOperateIntelligentAssistantResult(const OkoMsgData& msg);
    void HandleRequestInviteIntelligentAssistantResult(const OkoMsgData& msg);
    void OnRecvLocalRecordPermissionRequest(const OkoMsgData& msg);
    void OnRecvStartCloudRecordRequest(const OkoMsgData& msg);
    void OnRecvInviteIntelligentAssistantRequest(const OkoMsgData& msg);
    void OnRecvAnswerLocalRecordPermissionReqeust(const OkoMsgData& msg);
    void OnRecvAnswerStartCloudRecordReqeust(const OkoMsgData& msg);
    void OnRecvAnswerInviteIntelligentAssistantRequestResult(const OkoMsgData& msg);
    void HandleRequestPermission(const OkoMsgData& msg);
    void HandleAnswerPermission(const OkoMsgData& msg);
    void HandleRequestPermissionNotify(const OkoMsgData& msg);
    void HandleAnswerPermissionNotify(const OkoMsgData& msg);
    void OnInviteShareNotify(const OkoMsgData& msg);
    void OnAnswerShareNotify(const OkoMsgData& msg);
    void OnRecvRequestAnnotationResult(const OkoMsgData& msg);
    void OnRequestAnnotationResult(const OkoMsgData& msg);
    void OnResponseAnnotationNotify(const OkoMsgData& msg);

    static const MsgRow<Permissions> kRows[];
    static const MsgRow<Permissions> kAskedRows[];
    AnswerTable<Permissions, AskedPoint> m_askedPoints;
    MsgTable<Permissions> m_messages;
};
