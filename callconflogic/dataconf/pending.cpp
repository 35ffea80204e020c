#include "dataconf/DataLogicManager.h"
#include "util/Pending.h"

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
