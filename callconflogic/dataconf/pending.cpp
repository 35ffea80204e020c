#include "util/Pending.h"
#include "dataconf/DataLogicManager.h"

// clang-format off
QVO_PENDING DataLogicManager& DataLogicManager::GetInstance() { static auto& instance = *new DataLogicManager; return instance; }
QVO_PENDING void DataLogicManager::SetLogPath(const std::string&, uint32_t) {}
QVO_PENDING void DataLogicManager::JoinConf(const DataConfInfo&) {}
QVO_PENDING void DataLogicManager::ClearBeforeMigration() {}
QVO_PENDING void DataLogicManager::SetShareTypeAfterMigration(uint32_t) {}
QVO_PENDING void DataLogicManager::SetConfInitSession(const tagQvoAuxDataConfInfo&) {}
QVO_PENDING uint32_t DataLogicManager::GetCurrentShareType() { return 0; }
QVO_PENDING bool DataLogicManager::IsSendSharing() { return false; }
QVO_PENDING void DataLogicManager::StartWhiteBoard(uint32_t, uint32_t, uint32_t, uint32_t, uint32_t) {}
QVO_PENDING uint32_t DataLogicManager::AssignBandWidthForData(bool) { return 0; }
QVO_PENDING int DataLogicManager::SetDataConfThreadInfo(const tagQvoDataConfThreadInfo*) { return SDKERR_FAILED; }
QVO_PENDING void DataLogicManager::SetEnableAnnonatorDynamicBackground(bool) {}
QVO_PENDING void DataLogicManager::SetPingWaitMode(uint32_t) {}
QVO_PENDING void DataLogicManager::SetMediaTransMode(uint32_t, uint32_t) {}
QVO_PENDING void DataLogicManager::SetHasProxy(uint32_t) {}
QVO_PENDING int DataLogicManager::EnableHookFrames(bool) { return SDKERR_FAILED; }
QVO_PENDING void DataLogicManager::SetSharingAppHwnd(uint32_t, QvoWindowHandle, uint32_t) {}
QVO_PENDING int DataLogicManager::AttachIndWindow(QvoWindowHandle) { return SDKERR_FAILED; }
QVO_PENDING int DataLogicManager::StartIndAnno(const tagQvoIndStartAnnoInfo*) { return SDKERR_FAILED; }
QVO_PENDING int DataLogicManager::StopIndAnno() { return SDKERR_FAILED; }
QVO_PENDING int DataLogicManager::GetAnnoDynamicBackground(uint32_t*) { return SDKERR_FAILED; }
QVO_PENDING void DataLogicManager::SetRemoteControlCapacity(uint32_t) {}
QVO_PENDING void DataLogicManager::HeartBeat() {}
