#pragma once

// What others share. IConfService::GetConfShare hands it out.

#include "qvo/sdk/list.h"
#include "qvo/sdk/share_callbacks.h"

namespace qvoconflogic {

class IConfShare {
public:
    /// The objects stay the application's; null removes one. When a setter returns, the old object is no
    /// longer called.
    virtual void SetConfShareResultCallback(QVOSDK::IQvoConfShareResultCallback* callback) = 0;
    virtual void SetConfShareNotifyCallback(QVOSDK::IQvoConfShareNotifyCallback* callback) = 0;
    virtual void SetPrivateConfShareResultCallback(QVOSDK::IQvoPrivateConfShareResultCallback* callback) = 0;
    virtual void SetPrivateConfShareNotifyCallback(QVOSDK::IQvoPrivateConfShareNotifyCallback* callback) = 0;

    /// Also for who has registered since it began; all zero when nothing is shared.
    virtual void GetRecvDataSharingInfo(QVOSDK::tagScreenShareInfo* shareInfo) = 0;
    /// Appends to the list.
    virtual void GetRecvAuxSharingInfoList(QVOSDK::QvoList<QVOSDK::tagScreenShareInfo>* shareList) = 0;
    virtual void GetRecvWhiteBoardInfo(QVOSDK::tagWhiteBoardInfo* whiteBoardInfo) = 0;

protected:
    ~IConfShare() = default;
};

}  // namespace qvoconflogic
