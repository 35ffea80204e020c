#pragma once

#include <qvo/sdk/mgr_callbacks.h>
#include <qvo/sdk/state_callbacks.h>
#include <qvo/service/conf_mgr.h>
#include <qvo/service/conf_state.h>
#include <qvo/service/service.h>

/// All that tells of joining and of the conference, in one object. Derive from this and override what you
/// care for.
class QuietCallbacks : public QVOSDK::IQvoConfMgrResultCallback,
                       public QVOSDK::IQvoConfMgrNotifyCallback,
                       public QVOSDK::IQvoPrivateConfMgrResultCallback,
                       public QVOSDK::IQvoPrivateConfMgrNotifyCallback,
                       public QVOSDK::IQvoConfStateNotifyCallback {
public:
    /// All five interfaces are needed: without one of them, the end of a conference is not reported.
    void Register() {
        qvoconflogic::IConfService& service = *qvoconflogic::ConfServiceMgr::GetConfService();
        service.GetConfMgr()->SetConfMgrResultCallback(this);
        service.GetConfMgr()->SetConfMgrNotifyCallback(this);
        service.GetConfMgr()->SetPrivateConfMgrResultCallback(this);
        service.GetConfMgr()->SetPrivateConfMgrNotifyCallback(this);
        service.GetConfState()->SetConfStateNotifyCallback(this);
    }

protected:
    ~QuietCallbacks() = default;
};
