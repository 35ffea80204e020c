#pragma once

// Shares. IConfService::GetConfShare returns this interface.

#include "qvo/sdk/list.h"
#include "qvo/sdk/share_callbacks.h"

namespace qvoconflogic {

class IConfShare {
public:
    /// The library does not delete these objects; null removes one. When a setter has returned, the old
    /// object is not called any more.
    virtual void SetConfShareResultCallback(QVOSDK::IQvoConfShareResultCallback* callback) = 0;
    virtual void SetConfShareNotifyCallback(QVOSDK::IQvoConfShareNotifyCallback* callback) = 0;
    virtual void SetPrivateConfShareResultCallback(QVOSDK::IQvoPrivateConfShareResultCallback* callback) = 0;
    virtual void SetPrivateConfShareNotifyCallback(QVOSDK::IQvoPrivateConfShareNotifyCallback* callback) = 0;

    /// Returns the share that runs now. All fields are 0 if there is none.
    virtual void GetRecvDataSharingInfo(QVOSDK::tagScreenShareInfo* shareInfo) = 0;
    /// Appends all shares to the list, where the media engine carries them.
    virtual void GetRecvAuxSharingInfoList(QVOSDK::QvoList<QVOSDK::tagScreenShareInfo>* shareList) = 0;
    virtual void GetRecvWhiteBoardInfo(QVOSDK::tagWhiteBoardInfo* whiteBoardInfo) = 0;

protected:
    ~IConfShare() = default;
};

}  // namespace qvoconflogic
