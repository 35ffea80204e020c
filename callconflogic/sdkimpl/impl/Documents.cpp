// The conference's documents.

#include "conffactory/ConfFactory.h"
#include "oko_confctrl/conf_operations.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "util/Copy.h"

int ConfSDKInterfaceImpl::CreateConfDoc(const tagQvoCreateFolderParam* param) {
    // Zeroed first, so that fields not named in COPY_FIELDS hold no random values.
    tagCONFCTRL_S_CREATE_CONF_DOC_PARAM request{};
    COPY_FIELDS(request, *param, confId, permissionType, name);
    return static_cast<int>(ConfFactory::GetInstance().Subjects().documents.CreateConfDoc(request));
}

int ConfSDKInterfaceImpl::DelDocFolder(const tagQvoDeleteFileParam* param) {
    // Calls the conference control function directly and returns its code unchanged, whereas
    // CreateConfDoc goes through the factory's documents object.
    return oko_confctrl_app_doc_delete_folder(param->folderGuid);
}

int ConfSDKInterfaceImpl::GetDocFileList(const tagQvoQueryFileListsParam* param) {
    tagCONFCTRL_S_DOC_QUERY_FILE_LIST_PARAM request{};
    COPY_FIELDS(request, *param, folderGuid, queryValue1, queryValue3, queryValue4, queryValue5, queryValue6);
    // The request is a local record that ends with this method. The returned code is that of the
    // request.
    return oko_confctrl_app_doc_query_file_list(request);
}

int ConfSDKInterfaceImpl::QueryDocAccessUrl(const tagQvoQueryDocAccessUrlParam* param) {
    return GetConfFactory()->QueryDocAccessUrl(param);
}

int ConfSDKInterfaceImpl::ApplyDocOperateRight(const tagQvoApplyDocOperRightParam* param) {
    tagCONFCTRL_S_DOC_OPERATE_RIGHT_PARAM request{};
    COPY_FIELDS(request, *param, appType, confId, isAnonymous);
    // Takes the same way as CreateConfDoc; the cast turns the result into the interface's plain
    // int.
    return static_cast<int>(ConfFactory::GetInstance().Subjects().documents.ApplyDocOperateRight(request));
}
