#pragma once

#include <source_location>

#include "conffactory/ConfFactory.h"
#include "devicemgr/DeviceManager.h"
#include "telemetry/UtEventNotify.h"
#include "telemetry/UtState.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Log.h"

// What all ways into a conference have in common.

/// Whoever is in a conference, or on his way into one, joins no other.
inline bool IsElsewhere(std::source_location where = std::source_location::current()) {
    const bool isElsewhere = ConfFactory::GetInstance().Now() != ConfFactory::Where::Out;
    if (isElsewhere) LOG_AT(where, Error) << "fail, conf exist";
    return isElsewhere;
}

enum class JoinSpan { Whole, Local, Remote };  ///< each with the ones before it

/// Measures how long the join takes.
inline void StartJoinTiming(UtJoinType type, JoinSpan span = JoinSpan::Local) {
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
