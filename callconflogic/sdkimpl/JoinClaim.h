#pragma once

#include "conffactory/IConfFactory.h"
#include "conffactory/JoinOutcome.h"
#include "devicemgr/DeviceManager.h"
#include "msgcenter/CallbackToQvosdkHelper.h"
#include "util/UtEventNotify.h"
#include "util/UtState.h"

// What all ways into a conference have in common.

/// Joins that come while there is a conference, or another join, are refused.
inline bool IsInConfOrJoining() {
    return GetConfFactory()->IsInConf() || GetConfFactory()->IsInConfOrJoinProcess();
}

/// A join that did not even start has no outcome that would clear the way for the next one.
inline int ReleaseIfRefused(int result, const char* operation) {
    if (result == SDKERR_SUCCESS) return result;
    JoinProgress& progress = qvoconflogic::CallbackToQvosdkHelper::GetJoinProgress();
    progress.isInConf = 0;
    progress.isJoinById = false;
    JoinOutcome::GetInstance().Reset();
    qvoconflogic::CallbackToQvosdkHelper::SetIsInConfOrJoinProcess(0, operation, "");
    return result;
}

enum class JoinSpan { Whole, Local, Remote };  ///< each with the ones before it

/// Measures how long the join takes.
inline void StartJoinTiming(UtJoinType type, JoinSpan span = JoinSpan::Local) {
    UtEventNotify::StartUtEvent("ut_index_join_conf_time_statistics");
    UtEventNotify::StartJoinConfTiming(type);
    if (span >= JoinSpan::Local) UtEventNotify::StartUtEvent("ut_index_join_conf_local");
    if (span >= JoinSpan::Remote) UtEventNotify::StartUtEvent("ut_index_join_conf_remote");
}

/// The devices are to be so when the user is in.
void SetWantedDevices(const auto& wanted) {
    DeviceManager& devices = DeviceManager::GetInstance();
    devices.m_camDetail.status = wanted.isOpenCam != 0;
    devices.m_micDetail.status = wanted.isOpenMic != 0;
    devices.m_spkDetail.status = wanted.isOpenSpk != 0;
}
