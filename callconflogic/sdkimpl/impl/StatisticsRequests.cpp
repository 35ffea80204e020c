// How well media arrives.

#include "confctrl/NMXConfMediaManager.h"
#include "confctrl/RTCConfMediaManager.h"
#include "people/ConfInfoRecord.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sdkimpl/WithConf.h"
#include "sharing/AuxDataConfMang.h"

// A conference has the manager of its own media engine only: an application that asks for the other's
// statistics gets none.

int ConfSDKInterfaceImpl::GetNmxQosData(tagQvoRtcDialogStreamInfo* info) {
    IConference* conf = GetConfFactory()->GetConfObject();
    if (NMXConfMediaManager* media = conf ? conf->GetNMXConfMediaMgr() : nullptr) media->GetQosData(info);
    return SDKERR_SUCCESS;
}

int ConfSDKInterfaceImpl::GetRtcQosData(tagQvoRtcDialogStreamInfo* info) {
    IConference* conf = GetConfFactory()->GetConfObject();
    RTCConfMediaManager* media = conf ? conf->GetRTCConfMediaMgr() : nullptr;
    if (!media) return SDKERR_SUCCESS;
    media->GetQosData(info);
    info->shareCount = static_cast<uint32_t>(std::size(info->share));
    if (AuxDataConfMang::GetInstance()->GetQosData(info->share, &info->shareCount) == SDKERR_SUCCESS) {
        info->isShareValid = 1;
    }
    return SDKERR_SUCCESS;
}

int ConfSDKInterfaceImpl::SetShareQosInfo(const QVOSDK::tagShareQosInfo* info) {
    IConference* conf = GetConfFactory()->GetConfObject();
    NMXConfMediaManager* media = conf ? conf->GetNMXConfMediaMgr() : nullptr;
    return media ? media->SetShareQosInfo(info) : static_cast<int>(SDKERR_SUCCESS);
}
