// The conference's documents.

#include "conffactory/ConfFactory.h"
#include "oko_confctrl/request_records.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "util/Copy.h"

namespace {

// Fetches the object from the factory on each call, so no reference is kept between requests.
Documents& Docs() {
    return ConfFactory::GetInstance().Subjects().documents;
}

}  // namespace

int ConfSDKInterfaceImpl::CreateConfDoc(const tagQvoCreateFolderParam* param) {
    // The empty braces zero the request first, so a field that COPY_FIELDS does not name has a
    // defined value.
    tagCONFCTRL_S_CREATE_CONF_DOC_PARAM request{};
    COPY_FIELDS(request, *param, confId, permissionType, name);
    return static_cast<int>(Docs().CreateConfDoc(request));
}

// Only folderGuid is read from the parameter.
int ConfSDKInterfaceImpl::DelDocFolder(const tagQvoDeleteFileParam* param) {
    return static_cast<int>(Docs().DelDocFolder(param->folderGuid));
}

int ConfSDKInterfaceImpl::GetDocFileList(const tagQvoQueryFileListsParam* param) {
    tagCONFCTRL_S_DOC_QUERY_FILE_LIST_PARAM request{};
    // Each field to be sent must be named here. A field left out of this list keeps its zero value
    // in the request.
    COPY_FIELDS(request, *param, folderGuid, queryValue1, queryValue3, queryValue4, queryValue5, queryValue6);
    return static_cast<int>(Docs().GetDocFileList(request));
}

int ConfSDKInterfaceImpl::QueryDocAccessUrl(const tagQvoQueryDocAccessUrlParam* param) {
    // The factory gets the application's parameter as it is, without a request record in between.
    return GetConfFactory()->QueryDocAccessUrl(param);
}

int ConfSDKInterfaceImpl::ApplyDocOperateRight(const tagQvoApplyDocOperRightParam* param) {
    tagCONFCTRL_S_DOC_OPERATE_RIGHT_PARAM request{};
    COPY_FIELDS(request, *param, appType, confId, isAnonymous);
    return static_cast<int>(Docs().ApplyDocOperateRight(request));
}
