#include "conffactory/Documents.h"

#include "conffactory/AnonymousJoinConf.h"
#include "conffactory/CallOkoWrapper.h"
#include "oko_confctrl/events.h"
#include "oko_confctrl/operations.h"
#include "people/ConfRecords.h"
#include "people/CurrentConf.h"
#include "qvo_utils/public_util.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Copy.h"
#include "util/Log.h"
#include "util/WebAddress.h"

namespace {

/// Whether the user has no account at the document service.
bool IsDocGuest() {
    return AnonymousJoinConf::GetInstance().IsAnonymousJoin() ||
           !CallOkoWrapper::GetEnableOnlineDocsApplication();
}

/// The address at which the folder opens. For a guest, it contains the pass that the server has given.
std::string SplicingAccessUrl(const std::string& tempAccessUrl, const std::string& folderGuid) {
    std::string baseUrl = CallOkoWrapper::GetOnlineDocHost();
    if (baseUrl.empty()) {
        baseUrl = WebAddressOnly(commonutil::PublicUtil::GetUrlFromCommonConfig("onlineDocBaseUrl"));
    }
    LOG(Info) << "SplicingAccessUrl folderGuid:" << folderGuid << " onlineDocBaseUrl:" << baseUrl
              << " enableOnlineDocsApplication:" << CallOkoWrapper::GetEnableOnlineDocsApplication();
    const bool hasPass = !tempAccessUrl.empty() && IsDocGuest();
    if (baseUrl.empty() || folderGuid.empty() || (hasPass && WebAddressOnly(tempAccessUrl).empty()))
        return {};
    const std::string signInUrl =
        hasPass ? tempAccessUrl + "&redirect_url="
                : baseUrl + "/wrenna-api/auth/sorvik_meeting/oauth2/authorize?redirect_url=";
    return signInUrl + commonutil::PublicUtil::urlEncode(baseUrl) + "/sorvik/meeting/" +
           commonutil::PublicUtil::urlEncode(folderGuid);
}

bool IsCurrentConf(std::string_view confId) {
    const ConfInfoRecord* conf = CurrentConf();
    return conf && !confId.empty() && confId == conf->confStatus.confId;
}

}  // namespace

const MsgRow<Documents> Documents::kRows[] = {
    {CONFCTRL_E_EVT_CREATE_FOLDER_RESULT, &Documents::OnCreateFolderResult},
    {CONFCTRL_E_EVT_APPLY_DOC_OPER_RIGHT_RESULT, &Documents::OnApplyDocOperateRightResult},
    {CONFCTRL_E_EVT_DOC_QUERY_FILE_LIST_RESULT, &Documents::OnDocQueryFileListResult},
    {CONFCTRL_E_EVT_DOC_DEL_FOLDER_RESULT, &Documents::OnDocDelFolderResult},
    {CONFCTRL_E_EVT_APPLICATIONS_NOTIFY, &Documents::OnApplicationNotify},
};

Documents::Documents() : m_answers(*this, kRows) {}

// ---- Requests of the application ----

tagSDKERR Documents::DelDocFolder(const char* folderGuid) {
    return m_answers.Ask(CONFCTRL_E_EVT_DOC_DEL_FOLDER_RESULT, {Purpose::Change},
                         [&] { return oko_confctrl_app_doc_delete_folder(folderGuid); });
}

tagSDKERR Documents::GetDocFileList(const tagCONFCTRL_S_DOC_QUERY_FILE_LIST_PARAM& request) {
    return m_answers.AskForList(CONFCTRL_E_EVT_DOC_QUERY_FILE_LIST_RESULT, {Purpose::Access},
                                [=] { return oko_confctrl_app_doc_query_file_list(request); });
}

tagSDKERR Documents::CreateConfDoc(const tagCONFCTRL_S_CREATE_CONF_DOC_PARAM& request) {
    return CreateFolder(request, Purpose::Change);
}

tagSDKERR Documents::ApplyDocOperateRight(const tagCONFCTRL_S_DOC_OPERATE_RIGHT_PARAM& request) {
    return ApplyRight(request, Purpose::Access);
}

tagSDKERR Documents::QueryDocAccessUrl(const tagQvoQueryDocAccessUrlParam* param) {
    if (!param) return SDKERR_INVALID_ARGUMENT;
    LOG(Info) << "QueryDocAccessUrl confId:" << param->confId << " isCollaborator:" << param->isCollaborator
              << " folderGuid:" << param->folderGuid << " permissionType:" << param->permissionType
              << " appType:" << param->appType;
    const bool hasConfId = param->confId[0] != '\0';
    const bool hasFolder = param->folderGuid[0] != '\0';
    if (!hasConfId && !hasFolder) {
        LOG(Error) << "QueryDocAccessUrl folderGuid and confId is nill";
        CallbackToQvosdkHelper::OnQueryDocAccessUrlResult(SDKERR_INVALID_ARGUMENT, "", "");
        return SDKERR_INVALID_ARGUMENT;
    }
    if (m_query) {
        LOG(Error) << "another query is under way";
        return SDKERR_FAILED;
    }
    m_query = *param;
    if (!hasFolder) {
        CreateQueriedFolder();
    } else if (!param->isCollaborator && IsCurrentConf(param->confId)) {
        LOG(Info) << "QueryDocAccessUrl in conf";
        ApplyQueriedRight();
    } else {
        FinishQuery(SDKERR_SUCCESS, "");
    }
    return SDKERR_SUCCESS;
}

void Documents::HandleLogout() {
    m_answers.Refuse(SDKERR_NOT_LOGGED_IN,
                     [](const Question& question) { return question.purpose != Purpose::Change; });
}

// ---- The steps ----

tagSDKERR Documents::CreateFolder(const tagCONFCTRL_S_CREATE_CONF_DOC_PARAM& request, Purpose purpose) {
    return m_answers.Ask(CONFCTRL_E_EVT_CREATE_FOLDER_RESULT, {purpose},
                         [&] { return oko_confctrl_create_conf_doc(request); });
}

tagSDKERR Documents::ApplyRight(const tagCONFCTRL_S_DOC_OPERATE_RIGHT_PARAM& request, Purpose purpose) {
    const ConfInfoRecord* conf = CurrentConf();
    if (!conf || !conf->confHandle) return SDKERR_CONF_NOT_EXIST;
    return m_answers.Ask(CONFCTRL_E_EVT_APPLY_DOC_OPER_RIGHT_RESULT, {purpose, conf->confStatus.confId},
                         [&] { return oko_confctrl_app_doc_operate_right(conf->confHandle, request); });
}

void Documents::CreateQueriedFolder() {
    if (!CallOkoWrapper::GetEnableOnlineDocsApplication()) {
        LOG(Error) << "QueryDocAccessUrl fail, applition not support online docs .";
        return FinishQuery(SDKERR_DOCUMENT_UNSUPPORTED, "");
    }
    tagCONFCTRL_S_CREATE_CONF_DOC_PARAM request{};
    COPY_FIELDS(request, *m_query, confId, permissionType);
    if (const ConfInfoRecord* conf = CurrentConf()) CopyText(request.name, conf->m_selfInfo.name);
    if (const tagSDKERR result = CreateFolder(request, Purpose::Query)) FinishQuery(result, "");
}

void Documents::ApplyQueriedRight() {
    tagCONFCTRL_S_DOC_OPERATE_RIGHT_PARAM request{m_query->appType, {}, IsDocGuest()};
    CopyText(request.confId, m_query->confId);
    if (const tagSDKERR result = ApplyRight(request, Purpose::Query)) FinishQuery(result, "");
}

void Documents::FinishQuery(uint32_t result, const std::string& tempAccessUrl) {
    if (!m_query) return;
    const std::string folderGuid = m_query->folderGuid;
    m_query.reset();
    if (result) {
        return CallbackToQvosdkHelper::OnQueryDocAccessUrlResult(static_cast<int>(result), "", "");
    }
    const std::string url = SplicingAccessUrl(tempAccessUrl, folderGuid);
    if (url.empty()) return CallbackToQvosdkHelper::OnQueryDocAccessUrlResult(SDKERR_FAILED, "", "");
    CallbackToQvosdkHelper::OnQueryDocAccessUrlResult(SDKERR_SUCCESS, url.c_str(), folderGuid.c_str());
}

// ---- The answers ----

void Documents::OnCreateFolderResult(const OkoMsgData& msg) {
    const std::optional<Question> question = m_answers.Take(msg);
    if (!question) return;
    const char* folderGuid = PayloadText(msg);
    const int result = ResultOf(msg, folderGuid[0] ? folderGuid : nullptr);
    LOG(Info) << "OnCreateFolderResult m_InDocCreate : " << (question->purpose == Purpose::Query);
    if (question->purpose == Purpose::Change)
        return CallbackToQvosdkHelper::OnCreateFolderResult(result, folderGuid);
    if (result || !m_query) return FinishQuery(static_cast<uint32_t>(result), "");
    CopyText(m_query->folderGuid, folderGuid);
    if (!IsCurrentConf(m_query->confId)) return FinishQuery(SDKERR_SUCCESS, "");
    LOG(Info) << "OnCreateFolderResult in conf";
    ApplyQueriedRight();
}

void Documents::OnApplyDocOperateRightResult(const OkoMsgData& msg) {
    const std::optional<Question> question = m_answers.Take(msg);
    if (!question) return;
    const char* pass = msg.param1 ? "" : PayloadText(msg);
    // A guest cannot open the folder without the pass.
    const int result = IsDocGuest() ? ResultOf(msg, pass[0] ? pass : nullptr) : static_cast<int>(msg.param1);
    LOG(Info) << "OnApplyDocOperateRightResult m_InDocApplyOperate : "
              << (question->purpose == Purpose::Query);
    if (question->purpose == Purpose::Query) return FinishQuery(static_cast<uint32_t>(result), pass);
    // The user may be in the next conference by now, where this right does not hold.
    const ConfInfoRecord* conf = CurrentConf();
    const bool isOtherConf = conf && question->confId != conf->confStatus.confId;
    CallbackToQvosdkHelper::OnApplyDocOperateRightResult(isOtherConf ? SDKERR_CONF_NOT_EXIST : result, pass);
}

void Documents::OnDocQueryFileListResult(const OkoMsgData& msg) {
    LOG(Info) << "OnDocQueryFileListResult in";
    if (!m_answers.Take(msg)) return;
    const auto* okoFiles = Payload<tagCONFCTRL_S_DOC_FILE_LIST>(msg);
    const int result = ResultOf(msg, okoFiles);
    if (result) {
        LOG(Error) << "OnDocQueryFileListResult:" << result;
        return CallbackToQvosdkHelper::OnQueryDocFileListsResult(result, nullptr);
    }
    CallbackToQvosdkHelper::OnQueryDocFileListsResult(result, &*ToLocal(*okoFiles));
}

void Documents::OnDocDelFolderResult(const OkoMsgData& msg) {
    if (m_answers.Take(msg)) CallbackToQvosdkHelper::OnDeleteDocumentResult(static_cast<int>(msg.param1));
}

/// The conference has documents, so the library asks for the right to work on them.
void Documents::OnApplicationNotify(const OkoMsgData& msg) {
    LOG(Info) << "OnApplicationNotify in";
    if (const ConfInfoRecord* conf = CurrentConf()) {
        tagCONFCTRL_S_DOC_OPERATE_RIGHT_PARAM request{0, {}, IsDocGuest()};
        CopyText(request.confId, conf->confStatus.confId);
        ApplyDocOperateRight(request);
    }
    CallbackToQvosdkHelper::OnApplicationNotify(PayloadText(msg));
}
