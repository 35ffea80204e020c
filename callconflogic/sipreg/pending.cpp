#include "sipreg/AnonymousJoinConf.h"
#include "sipreg/SipRegister.h"
#include "util/Pending.h"

// clang-format off
QVO_PENDING SipRegister& SipRegister::GetInstance() { static auto& instance = *new SipRegister; return instance; }
QVO_PENDING uint32_t SipRegister::GetConfMode() const { return 1; }
QVO_PENDING std::string SipRegister::GetUserId() const { return {}; }
QVO_PENDING std::string SipRegister::GetThirdUserId() const { return {}; }
QVO_PENDING std::string SipRegister::GetLoginAppId() const { return {}; }
QVO_PENDING std::string SipRegister::GetCorpId() const { return {}; }
QVO_PENDING const tagQvoCorpResourceParam& SipRegister::GetCorpResourceInfo() const { static tagQvoCorpResourceParam none{}; return none; }
QVO_PENDING bool SipRegister::IsCaVerifyOn() const { return false; }
QVO_PENDING tagQvoTlsParam SipRegister::GetTlsParam() const { return {}; }
QVO_PENDING WipedRecord<tagQvoLoginProxy> SipRegister::GetProxyParam() const { return {}; }
QVO_PENDING void SipRegister::ConfigProxyParam(const tagQvoLoginProxy&) {}
QVO_PENDING uint32_t SipRegister::GetDataConfParam1() const { return 0; }
QVO_PENDING uint32_t SipRegister::GetDataConfParam2() const { return 0; }
QVO_PENDING uint32_t SipRegister::GetDataConfParam3() const { return 0; }
QVO_PENDING uint32_t SipRegister::GetDataConfParam4() const { return 0; }
QVO_PENDING uint32_t SipRegister::GetDataConfParam5() const { return 0; }
QVO_PENDING uint32_t SipRegister::GetDataConfParam6() const { return 0; }
QVO_PENDING void SipRegister::LogOut() {}
QVO_PENDING void SipRegister::NotifyLeaveConf(bool) {}

QVO_PENDING AnonymousJoinConf& AnonymousJoinConf::GetInstance() { static auto& instance = *new AnonymousJoinConf; return instance; }
QVO_PENDING void AnonymousJoinConf::SetInitParamString(const std::string&) {}
QVO_PENDING bool AnonymousJoinConf::IsAnonymousJoin() const { return false; }
QVO_PENDING void AnonymousJoinConf::LogoutAnonymousConf() {}
QVO_PENDING void AnonymousJoinConf::ForceLogoutAnonymousConf(uint32_t) {}
QVO_PENDING void AnonymousJoinConf::ClearAnonymousRequestInfoConfPwd() {}
