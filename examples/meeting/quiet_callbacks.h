/*
 * Connects one object to the callback setters of the conference service and its managers, and
 * disconnects it again. Register and Unregister share one private function that differs only in
 * the pointer it passes on, the object or null, so the two cannot drift apart. The service gets a
 * plain pointer, so the object has to live until Unregister or the end of the service.
 */
#pragma once

#include <qvo/sdk/callbacks.h>
#include <qvo/service/conf_ar_assist.h>
#include <qvo/service/conf_ctrl.h>
#include <qvo/service/conf_mgr.h>
#include <qvo/service/conf_share.h>
#include <qvo/service/conf_state.h>
#include <qvo/service/conf_yel.h>
#include <qvo/service/device_mgr.h>
#include <qvo/service/service.h>

/// Receives everything that the library reports, in one object. Derive a class from this one, override the
/// methods that you need, and call Register once. The library reports some things only if the objects of a
/// whole group are registered.
class QuietCallbacks : public QVOSDK::IQvoConfMgrResultCallback,
                       public QVOSDK::IQvoConfMgrNotifyCallback,
                       public QVOSDK::IQvoPrivateConfMgrResultCallback,
                       public QVOSDK::IQvoPrivateConfMgrNotifyCallback,
                       public QVOSDK::IQvoConfStateNotifyCallback,
                       public QVOSDK::IQvoPrivateConfStateNotifyCallback,
                       public QVOSDK::IQvoVideoInfoNotifyCallback,
                       public QVOSDK::IQvoConfCtrlResultCallback,
                       public QVOSDK::IQvoConfCtrlNotifyCallback,
                       public QVOSDK::IQvoPrivateConfCtrlResultCallback,
                       public QVOSDK::IQvoPrivateConfCtrlNotifyCallback,
                       public QVOSDK::IQvoConfShareResultCallback,
                       public QVOSDK::IQvoConfShareNotifyCallback,
                       public QVOSDK::IQvoPrivateConfShareResultCallback,
                       public QVOSDK::IQvoPrivateConfShareNotifyCallback,
                       public QVOSDK::IQvoConfDeviceNotifyCallback,
                       public QVOSDK::IQvoPrivateConfArAssistResultCallback,
                       public QVOSDK::IQvoPrivateConfArAssistNotifyCallback,
                       public QVOSDK::IQvoConfYelResultCallback,
                       public QVOSDK::IQvoConfYelNotifyCallback {
public:
    // Call this on a finished object, not from a base class constructor: until the derived
    // constructor begins, a report would reach the base version of a method and not the override.
    void Register() { Register(this); }
    /// After this call, nothing is reported to this object any more. Not needed after IConfService::UnInit.
    void Unregister() { Register(nullptr); }

protected:
    // Protected and not virtual, so nobody can delete an object through a pointer to this class.
    // It unregisters nothing, and the overrides are already gone when it runs, so call Unregister
    // before destruction begins.
    ~QuietCallbacks() = default;

private:
    // Each setter call converts the pointer to the base class it takes, which may lie at another
    // address within the object; null stays null. Null clears the setters whoever was registered,
    // so Unregister on one object also disconnects another that registered later.
    static void Register(QuietCallbacks* callbacks) {
        // The results of the getters are used without a check, so the service must exist at this
        // point.
        qvoconflogic::IConfService& service = *qvoconflogic::ConfServiceMgr::GetConfService();
        qvoconflogic::IConfMgr& management = *service.GetConfMgr();
        management.SetConfMgrResultCallback(callbacks);
        management.SetConfMgrNotifyCallback(callbacks);
        management.SetPrivateConfMgrResultCallback(callbacks);
        management.SetPrivateConfMgrNotifyCallback(callbacks);
        qvoconflogic::IConfState& state = *service.GetConfState();
        state.SetConfStateNotifyCallback(callbacks);
        state.SetPrivateConfStateNotifyCallback(callbacks);
        // These four setters share one interface, so a single override receives the reports on
        // local, major, normal and share video.
        state.SetLocalVideoInfoNotifyCallback(callbacks);
        state.SetMajorVideoInfoNotifyCallback(callbacks);
        state.SetNormalVideoInfoNotifyCallback(callbacks);
        state.SetShareVideoInfoNotifyCallback(callbacks);
        qvoconflogic::IConfCtrl& control = *service.GetConfCtrl();
        control.SetConfCtrlResultCallback(callbacks);
        control.SetConfCtrlNotifyCallback(callbacks);
        control.SetPrivateConfCtrlResultCallback(callbacks);
        control.SetPrivateConfCtrlNotifyCallback(callbacks);
        qvoconflogic::IConfShare& share = *service.GetConfShare();
        share.SetConfShareResultCallback(callbacks);
        share.SetConfShareNotifyCallback(callbacks);
        share.SetPrivateConfShareResultCallback(callbacks);
        share.SetPrivateConfShareNotifyCallback(callbacks);
        service.GetDeviceMgr()->SetConfDeviceNotifyCallback(callbacks);
        service.GetConfArAssist()->SetPrivateConfArAssistResultCallback(callbacks);
        service.GetConfArAssist()->SetPrivateConfArAssistNotifyCallback(callbacks);
        // A further base class needs its setter called in this function too, or its overrides stay
        // silent.
        service.GetConfYel()->SetConfYelResultCallback(callbacks);
        service.GetConfYel()->SetConfYelNotifyCallback(callbacks);
    }
};
