// The folder of documents that a conference has at an online service: how the user gets in.

#include "confctrl/ConfInfoRecord.h"
#include "confctrl/IConference.h"
#include "conffactory/ConfFactory.h"
#include "conffactory/ConfRecords.h"
#include "msgcenter/CallbackToQvosdkHelper.h"
#include "oko_confctrl/operations.h"
#include "okowrapper/CallOkoWrapper.h"
#include "qvo_utils/public_util.h"
#include "sipreg/AnonymousJoinConf.h"
#include "util/Copy.h"
#include "util/Log.h"
#include "util/WebAddress.h"

namespace {

/// The user has no account at the document service.
bool IsDocGuest() {
    return AnonymousJoinConf::GetInstance().IsAnonymousJoin() ||
           !CallOkoWrapper::GetEnableOnlineDocsApplication();
}

/// Where the folder opens: for a guest with the pass that the server gave him.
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
    const std::string door = hasPass
                                 ? tempAccessUrl + "&redirect_url="
                                 : baseUrl + "/wrenna-api/auth/sorvik_meeting/oauth2/authorize?redirect_url=";
    return door + commonutil::PublicUtil::urlEncode(baseUrl) + "/sorvik/meeting/" +
           commonutil::PublicUtil::urlEncode(folderGuid);
}

}  // namespace

tagSDKERR ConfFactory::QueryDocAccessUrl(const tagQvoQueryDocAccessUrlParam* param) {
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
    if (m_login.docQuery.isCreating || m_login.docQuery.isApplyingRight) {
        LOG(Error) << "another query is under way";
        return SDKERR_FAILED;
    }
    m_login.docQuery = {.param = *param};
    if (!hasFolder) {
        CreateDocFolder();
    } else if (!param->isCollaborator && IsCurrentConf(param->confId)) {
        LOG(Info) << "QueryDocAccessUrl in conf";
        ApplyDocOperateRight(param->appType);
    } else {
        FinishDocQuery(SDKERR_SUCCESS, "");
    }
    return SDKERR_SUCCESS;
}

tagSDKERR ConfFactory::ClearQueryDocAccessUrlData() {
    m_login.docQuery = {};
    return SDKERR_SUCCESS;
}

void ConfFactory::CreateDocFolder() {
    if (!CallOkoWrapper::GetEnableOnlineDocsApplication()) {
        LOG(Error) << "QueryDocAccessUrl fail, applition not support online docs .";
        return FinishDocQuery(SDKERR_DOCUMENT_UNSUPPORTED, "");
    }
    FactoryLogin::DocQuery& query = m_login.docQuery;
    tagCONFCTRL_S_CREATE_CONF_DOC_PARAM request{};
    COPY_FIELDS(request, query.param, confId, permissionType);
    if (m_conf) CopyText(request.name, m_conf->GetConfDetail().m_selfInfo.displayName);
    query.isCreating = true;
    if (const int result = oko_confctrl_create_conf_doc(request)) FinishDocQuery(result, "");
}

void ConfFactory::ApplyDocOperateRight(uint32_t appType) {
    FactoryLogin::DocQuery& query = m_login.docQuery;
    tagCONFCTRL_S_DOC_OPERATE_RIGHT_PARAM request{appType, {}, IsDocGuest()};
    CopyText(request.confId, query.param.confId);
    query.isApplyingRight = true;
    if (const int result = oko_confctrl_app_doc_operate_right(m_conf->GetConfDetail().confHandle, request)) {
        FinishDocQuery(result, "");
    }
}

void ConfFactory::FinishDocQuery(int result, const std::string& tempAccessUrl) {
    const std::string folderGuid = m_login.docQuery.param.folderGuid;
    ClearQueryDocAccessUrlData();
    if (result) return CallbackToQvosdkHelper::OnQueryDocAccessUrlResult(result, "", "");
    const std::string url = SplicingAccessUrl(tempAccessUrl, folderGuid);
    CallbackToQvosdkHelper::OnQueryDocAccessUrlResult(result, url.c_str(), folderGuid.c_str());
}

bool ConfFactory::IsCurrentConf(std::string_view confId) const {
    return m_conf && !confId.empty() && confId == m_conf->GetConfDetail().confStatus.confId;
}

// ---- The answers. The application may ask for a folder or a right by itself, too ----

void ConfFactory::OnCreateFolderResult(const OkoMsgData& msg) {
    const char* folderGuid = PayloadText(msg);
    const int result = ResultOf(msg, folderGuid[0] ? folderGuid : nullptr);
    FactoryLogin::DocQuery& query = m_login.docQuery;
    LOG(Info) << "OnCreateFolderResult m_InDocCreate : " << query.isCreating;
    if (!query.isCreating) return CallbackToQvosdkHelper::OnCreateFolderResult(result, folderGuid);
    query.isCreating = false;
    if (result) return FinishDocQuery(result, "");
    CopyText(query.param.folderGuid, folderGuid);
    if (!IsCurrentConf(query.param.confId)) return FinishDocQuery(SDKERR_SUCCESS, "");
    LOG(Info) << "OnCreateFolderResult in conf";
    ApplyDocOperateRight(query.param.appType);
}

void ConfFactory::OnApplyDocOperateRightResult(const OkoMsgData& msg) {
    const bool isApplying = m_login.docQuery.isApplyingRight;
    const char* pass = msg.param1 ? "" : PayloadText(msg);
    // Who has no account there cannot get in without it.
    const int result = IsDocGuest() ? ResultOf(msg, pass[0] ? pass : nullptr) : static_cast<int>(msg.param1);
    LOG(Info) << "OnApplyDocOperateRightResult m_InDocApplyOperate : " << isApplying;
    if (isApplying) return FinishDocQuery(result, pass);
    CallbackToQvosdkHelper::OnApplyDocOperateRightResult(result, pass);
}

void ConfFactory::OnDocQueryFileListResult(const OkoMsgData& msg) {
    LOG(Info) << "OnDocQueryFileListResult in";
    const auto* okoFiles = Payload<tagCONFCTRL_S_DOC_FILE_LIST>(msg);
    const int result = ResultOf(msg, okoFiles);
    if (result) {
        LOG(Error) << "OnDocQueryFileListResult:" << result;
        return CallbackToQvosdkHelper::OnQueryDocFileListsResult(result, nullptr);
    }
    CallbackToQvosdkHelper::OnQueryDocFileListsResult(result, &*ToLocal(*okoFiles));
}

void ConfFactory::OnDocDelFolderResult(const OkoMsgData& msg) {
    CallbackToQvosdkHelper::OnDeleteDocumentResult(static_cast<int>(msg.param1));
}

/// The conference has documents: the user may want to work on them.
void ConfFactory::OnApplicationNotify(const OkoMsgData& msg) {
    LOG(Info) << "OnApplicationNotify in";
    if (m_conf) {
        tagCONFCTRL_S_DOC_OPERATE_RIGHT_PARAM request{0, {}, IsDocGuest()};
        CopyText(request.confId, m_conf->GetConfDetail().confStatus.confId);
        oko_confctrl_app_doc_operate_right(m_conf->GetConfDetail().confHandle, request);
    }
    CallbackToQvosdkHelper::OnApplicationNotify(PayloadText(msg));
}
