#pragma once

namespace qvoconflogic {

class IConfArAssist;
class IConfCtrl;
class IConfMgr;
class IConfShare;
class IConfState;
class IConfYel;
class IDeviceMgr;

// The interface objects of the service. They hold no state and are never destroyed.

IConfMgr& ConfMgrObject();
IDeviceMgr& DeviceMgrObject();
IConfCtrl& ConfCtrlObject();
IConfState& ConfStateObject();
IConfShare& ConfShareObject();
IConfYel& ConfYelObject();
IConfArAssist& ConfArAssistObject();

}  // namespace qvoconflogic
