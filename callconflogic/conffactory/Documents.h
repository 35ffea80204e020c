#pragma once

#include <optional>
#include <string>

#include "msgcenter/AnswerTable.h"
#include "qvo/capi/control_records.h"

struct tagCONFCTRL_S_CREATE_CONF_DOC_PARAM;
struct tagCONFCTRL_S_DOC_OPERATE_RIGHT_PARAM;
struct tagCONFCTRL_S_DOC_QUERY_FILE_LIST_PARAM;

/// Gives the user access to the folder of documents that a conference has at an online service. Logic thread
/// only.
class Documents {
public:
    Documents();

    tagSDKERR DelDocFolder(const char* folderGuid);
    tagSDKERR GetDocFileList(const tagCONFCTRL_S_DOC_QUERY_FILE_LIST_PARAM& request);
    tagSDKERR CreateConfDoc(const tagCONFCTRL_S_CREATE_CONF_DOC_PARAM& request);
    /// Asks for a right in the current conference.
    tagSDKERR ApplyDocOperateRight(const tagCONFCTRL_S_DOC_OPERATE_RIGHT_PARAM& request);
    /// The address at which the user's browser opens a folder, which may have to be created first. One query
    /// at a time.
    tagSDKERR QueryDocAccessUrl(const tagQvoQueryDocAccessUrlParam* param);
    void ClearQueryDocAccessUrlData() { m_query.reset(); }
    /// Fails the requests whose answers open or list documents, because the next account must not get them.
    void HandleLogout();

private:
    /// What a question is for: an action, the user's access to documents, or a step of QueryDocAccessUrl.
    enum class Purpose : uint8_t { Change, Access, Query };
    struct Question {
        Purpose purpose;
        std::string confId = {};  ///< for which conference a right is asked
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
