#include "conffactory/ConfJoinJudgement.h"
#include "conffactory/ConfReconnector.h"
#include "conffactory/NMXConfJoin.h"
#include "conffactory/OfflineJoin.h"
#include "conffactory/P2PConfRecord.h"
#include "conffactory/RTCConfJoin.h"
#include "conffactory/SignatureInfo.h"
#include "util/OfflineJoinTemplate.h"
#include "util/Pending.h"

// clang-format off
QVO_PENDING tagQvoSignatureInfo ToSignatureInfo(const tagCONFCTRL_S_SIGNATURE_INFO&) { return {}; }
QVO_PENDING void FillRoomInfo(tagQvoSignatureInfo&, const tagCONFCTRL_S_NMX_JOIN_INFO&) {}

QVO_PENDING ConfJoin::ConfJoin(int32_t confServerType, const std::string& corpId) : m_confServerType(confServerType), m_corpId(corpId) {}
QVO_PENDING void ConfJoin::Close() {}
QVO_PENDING tagSDKERR ConfJoin::AllowAudienceEnterConf() { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR ConfJoin::GuestWaitingEnterConf() { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR ConfJoin::HandleJoinConfResult(const tagQvoSignatureInfo&, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR ConfJoin::LeaveConfEx(uint32_t, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING NMXConfJoin::NMXConfJoin(const std::string& corpId) : ConfJoin(1, corpId) {}
QVO_PENDING tagSDKERR NMXConfJoin::EnterConfOneKeyEx(const tagQvoOneKeyEnterConfParamEx&, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR NMXConfJoin::RejoinRtcConfFromLiveWebinar() { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR NMXConfJoin::LeaveConfEx(uint32_t, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR NMXConfJoin::EndConf() { return SDKERR_FAILED; }
QVO_PENDING RTCConfJoin::RTCConfJoin(const std::string& corpId) : ConfJoin(5, corpId) {}
QVO_PENDING tagSDKERR RTCConfJoin::EnterConfOneKeyEx(const tagQvoOneKeyEnterConfParamEx&, uint32_t) { return SDKERR_FAILED; }

QVO_PENDING ConfReconnector::ConfReconnector() = default;
QVO_PENDING ConfReconnector& ConfReconnector::GetInst() { static auto& instance = *new ConfReconnector; return instance; }
QVO_PENDING void ConfReconnector::NotifyReconnectStatusForConf(uint32_t, tagQvoConfNetBreakReason) {}
QVO_PENDING bool ConfReconnector::NeedRejoinByReconnect(const tagQvoConfEndInfo&) { return false; }
QVO_PENDING void ConfReconnector::RejoinConfByReconnect(int32_t) {}
QVO_PENDING void ConfReconnector::ReJoinFailedByReconnect(bool) {}
QVO_PENDING void ConfReconnector::RejoinSuccessByReconnect() {}
QVO_PENDING void ConfReconnector::StopRejoinDelayTimer() {}
QVO_PENDING void ConfReconnector::ClearReconnectInfo() {}
QVO_PENDING void ConfReconnector::ClearReconnectInfoAfterConf() {}
QVO_PENDING void ConfReconnector::SaveLocalRecordInfo() {}
QVO_PENDING void ConfReconnector::SaveDataShareForReconnect(const DataShareParam&, bool) {}
QVO_PENDING void ConfReconnector::SaveDataShareForReconnectMobile(const MobileDataShareParam&, bool) {}
QVO_PENDING void ConfReconnector::SaveGeneralWatchForReconnect(const std::vector<QVOSDK::tagGeneralWatchItemParam>&) {}
QVO_PENDING void ConfReconnector::SaveReconnectAudioRecordState(uint32_t) {}
QVO_PENDING void ConfReconnector::ReportAudioRecordStateByReconnect() {}
QVO_PENDING void ConfReconnector::ReportTelCallStateByReconnect() {}
QVO_PENDING void ConfReconnector::ReStartAfterReconnetForMedia() {}
QVO_PENDING void ConfReconnector::ReStartAfterReconnetConfCtrl() {}
QVO_PENDING void ConfReconnector::ReStartLocalRecordAfterReconnect() {}
QVO_PENDING bool ConfReconnector::ReStartShareAfterReconnect() { return false; }
QVO_PENDING void ConfReconnector::NMXMediaSaveJoinRoomInfo(const tagCONFCTRL_S_NMX_JOIN_INFO&) {}
QVO_PENDING tagSDKERR ConfReconnector::NMXMediaLeaveRoom(const tagCONFCTRL_S_NMX_JOIN_INFO&) { return SDKERR_FAILED; }
QVO_PENDING void ConfReconnector::NMXMediaRegisterCallBack() {}
QVO_PENDING tagSDKERR ConfReconnector::NMXMediaOneKeyJoin() { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR ConfReconnector::NMXMediaRejoinSuccess(const tagQvoMrcNegoInfo&, const tagQvoMediaSiteInfo&, const tagQvoAuxDataJoinInfo&, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR ConfReconnector::NMXMediaRejoinFailed() { return SDKERR_FAILED; }
QVO_PENDING void ConfReconnector::NMXMediaInterpretLeaveRoomForReJoin() {}
QVO_PENDING tagSDKERR ConfReconnector::NMXMediaInterpretRefreshSignature(const std::string&) { return SDKERR_FAILED; }
QVO_PENDING void ConfReconnector::NMXMediaInterpretReJoinRoom(const tagCONFCTRL_S_LANGUAGE_ROOM_INFO&) {}
QVO_PENDING void ConfReconnector::NMXMediaInterpretReJoinSuccess(const std::string&) {}
QVO_PENDING void ConfReconnector::NMXMediaInterpretReJoinFailed(const std::string&) {}
QVO_PENDING bool ConfReconnector::IsRejoiningInterpretRoom() const { return false; }
QVO_PENDING void ConfReconnector::NMXMediaInterpretWorkStateRecord(const std::string&, uint32_t) {}
QVO_PENDING void ConfReconnector::NMXMediaInterpretSetEnableOriginalChannel(uint32_t, uint32_t) {}

QVO_PENDING ConfJoinJudgement::ConfJoinJudgement() = default;
QVO_PENDING ConfJoinJudgement& ConfJoinJudgement::GetInstance() { static auto& instance = *new ConfJoinJudgement; return instance; }
QVO_PENDING void ConfJoinJudgement::UpdateJoinConfByIdCache(const std::string&, const SecretText&, const tagQvoConfAdvanceSet&) {}
QVO_PENDING void ConfJoinJudgement::UpdateJoinConfByNonceCache(const tagQvoNonceConfInfo&) {}
QVO_PENDING void ConfJoinJudgement::CleanCache() {}
QVO_PENDING void ConfJoinJudgement::UpdateLoginResult(uint32_t) {}
QVO_PENDING void ConfJoinJudgement::CleanCounter() {}
QVO_PENDING tagSDKERR ConfJoinJudgement::JoinConfUsingCache() { return SDKERR_JOIN_CACHE_TYPE; }

QVO_PENDING P2PConfRecord& P2PConfRecord::GetInstance() { static auto& instance = *new P2PConfRecord; return instance; }
QVO_PENDING void P2PConfRecord::UpdateP2PConfRecord(const ConfCreater::CreateConfParam&, bool) {}
QVO_PENDING void P2PConfRecord::UpdateP2PConfRecord(const tagQvoConfIncomingInfo&, const std::string&) {}
QVO_PENDING void P2PConfRecord::UpdateStartTime() {}
QVO_PENDING void P2PConfRecord::UpdateJoinRoomTime() {}
QVO_PENDING void P2PConfRecord::GetP2PConfRecord(QVOSDK::tagP2PConfRecordInfo*) {}
QVO_PENDING void P2PConfRecord::GetCalleeInfo(QVOSDK::tagP2PConfRecordInfo*) const {}
QVO_PENDING void P2PConfRecord::ClearAll() {}

QVO_PENDING OfflineJoin::OfflineJoin() = default;
QVO_PENDING OfflineJoin& OfflineJoin::GetInstance() { static auto& instance = *new OfflineJoin; return instance; }
QVO_PENDING void OfflineJoin::SetBasicInfo(const tagOfflineJoinBasicInfo&) {}
QVO_PENDING void OfflineJoin::SetCfgInfo(const OfflineJoinCfgInfo&) {}
QVO_PENDING void OfflineJoin::SetConfctrlServerParam(const tagOfflineJoinServerParam&) {}
QVO_PENDING void OfflineJoin::SetLocalIp(const std::string&) {}
QVO_PENDING void OfflineJoin::ClearCfgInfo() {}
QVO_PENDING tagSDKERR OfflineJoin::StartNormalOfflineJoin(const JoinConfParam&, const tagQvoConfAdvanceSet&) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR OfflineJoin::StartAnnoymousOfflineJoin(const JoinConfParam&, const tagQvoConfAdvanceSet&) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR OfflineJoin::StartLinkOfflineJoin(const tagQvoLinkJoinConfInfo&) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR OfflineJoin::StartRandomOfflineJoin(const LinkRandomJoinInfo&) { return SDKERR_FAILED; }
QVO_PENDING bool OfflineJoin::GetIsOfflineJoinConf(const std::string&, const std::string&) const { return false; }
QVO_PENDING bool OfflineJoin::CheckNeedOfflineJoin(uint32_t) const { return false; }
QVO_PENDING int OfflineJoin::StartConfMngDetect(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING void OfflineJoin::ClearDetectReqQueue() {}

QVO_PENDING OfflineJoinTemplate& OfflineJoinTemplate::GetInstance() { static auto& instance = *new OfflineJoinTemplate; return instance; }
QVO_PENDING void OfflineJoinTemplate::SetGuaranteedIpAddresses(const std::string&) {}
QVO_PENDING bool OfflineJoinTemplate::GetConfctrlServer(const std::string&, bool&, std::vector<ConfctrlServerInfo>&) const { return false; }
