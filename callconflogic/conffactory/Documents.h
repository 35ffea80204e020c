#pragma once

#include <optional>
#include <string>

#include "msgcenter/AnswerTable.h"
#include "qvo/capi/control_records.h"

struct tagCONFCTRL_S_CREATE_CONF_DOC_PARAM;
struct tagCONFCTRL_S_DOC_OPERATE_RIGHT_PARAM;
struct tagCONFCTRL_S_DOC_QUERY_FILE_LIST_PARAM;

/// The folder of documents that a conference has at an online service: how the user gets in. Logic thread
/// only.
class Documents {
public:
    Documents();

    tagSDKERR DelDocFolder(const char* folderGuid);
    tagSDKERR GetDocFileList(const tagCONFCTRL_S_DOC_QUERY_FILE_LIST_PARAM& request);
    tagSDKERR CreateConfDoc(const tagCONFCTRL_S_CREATE_CONF_DOC_PARAM& request);
    /// In the current conference.
    tagSDKERR ApplyDocOperateRight(const tagCONFCTRL_S_DOC_OPERATE_RIGHT_PARAM& request);
    /// The address at which the user's browser opens a folder, which may have to be created first. One query
    /// at a time.
    tagSDKERR QueryDocAccessUrl(const tagQvoQueryDocAccessUrlParam* param);
    void ClearQueryDocAccessUrlData() { m_query.reset(); }
    /// What opens or lists documents is not for the next account. Whoever waits for it has a failure.
    void HandleLogout();

private:
    /// What is asked for: that something is done, what the user may see, or a part of the query.
    enum class Purpose : uint8_t { Deed, Access, Query };
    struct Question {
        Purpose purpose;
        std::string confId = {};  ///< where a right is to hold
    };

    tagSDKERR CreateFolder(const tagCONFCTRL_S_CREATE_CONF_DOC_PARAM& request, Purpose purpose);
    tagSDKERR ApplyRight(const tagCONFCTRL_S_DOC_OPERATE_RIGHT_PARAM& request, Purpose purpose);
    void CreateQueriedFolder();
    void ApplyQueriedRight();
    void FinishQuery(uint32_t result, const std::string& tempAccessUrl);

    void OnCreateFolderResult(const OkoMsgData& msg);
    void OnApplyDocOperateRightResult(const OkoMsgData& msg);
    void OnDocQueryFileListResult(const OkoMsgData& msg);
    void OnDocDelFolderResult(const OkoMsgData& msg);
    void OnApplicationNotify(const OkoMsgData& msg);

    std::optional<tagQvoQueryDocAccessUrlParam> m_query;
    static const MsgRow<Documents> kRows[];
    AnswerTable<Documents, Question> m_answers;
};
