/*
 * Defines the methods of SipRegister and AnonymousJoinConf with fixed answers. Methods that return
 * an int give SDKERR_FAILED, those without a result do nothing, and the getters return empty, zero
 * or false values, except for GetConfMode. No method reads its arguments or stores anything, so
 * the order of calls does not matter and a setter never changes what a getter returns.
 */
#include "util/Pending.h"
#include "qvo/result_codes.h"
#include "sipreg/AnonymousJoinConf.h"
#include "sipreg/SipRegister.h"

// clang-format off
QVO_PENDING SipRegister& SipRegister::GetInstance() { static auto& instance = *new SipRegister; return instance; }
// Returns 1 rather than 0, because callers may expect one of the two modes that the header names,
// 1 or 5.
QVO_PENDING uint32_t SipRegister::GetConfMode() const { return 1; }
// Callers read the empty text as an unknown border controller.
QVO_PENDING std::string SipRegister::GetSbcInfo() const { return {}; }
QVO_PENDING std::string SipRegister::GetUserId() const { return {}; }
QVO_PENDING std::string SipRegister::GetThirdUserId() const { return {}; }
QVO_PENDING std::string SipRegister::GetLoginAppId() const { return {}; }
QVO_PENDING std::string SipRegister::GetCorpId() const { return {}; }
// The method returns a reference, so the record has to be static; a local one would be gone when
// the caller reads it. LoginInfo's own record, which sets isVideo and noLowestWatchLevel to 1, is
// not consulted.
QVO_PENDING const tagQvoCorpResourceParam& SipRegister::GetCorpResourceInfo() const { static tagQvoCorpResourceParam none{}; return none; }
// Independent of LoginInfo, whose constructor sets verifyMode to 1.
QVO_PENDING bool SipRegister::IsCaVerifyOn() const { return false; }
QVO_PENDING tagQvoTlsParam SipRegister::GetTlsParam() const { return {}; }
// Each call builds a new record, so what a caller does to it affects no other caller.
QVO_PENDING WipedRecord<tagQvoLoginProxy> SipRegister::GetProxyParam() const { return {}; }
QVO_PENDING void SipRegister::ConfigProxyParam(const tagQvoLoginProxy&) {}
QVO_PENDING uint32_t SipRegister::GetDataConfParam1() const { return 0; }
QVO_PENDING uint32_t SipRegister::GetDataConfParam2() const { return 0; }
QVO_PENDING uint32_t SipRegister::GetDataConfParam3() const { return 0; }
QVO_PENDING uint32_t SipRegister::GetDataConfParam4() const { return 0; }
QVO_PENDING uint32_t SipRegister::GetDataConfParam5() const { return 0; }
QVO_PENDING uint32_t SipRegister::GetDataConfParam6() const { return 0; }
QVO_PENDING uint32_t SipRegister::GetEnableReportShareContent() const { return 0; }
QVO_PENDING void SipRegister::LogOut() {}
QVO_PENDING void SipRegister::NotifyLeaveConf(bool) {}

// Created on first use and never deleted, so code that runs while the process exits can still call
// it.
QVO_PENDING AnonymousJoinConf& AnonymousJoinConf::GetInstance() { static auto& instance = *new AnonymousJoinConf; return instance; }
QVO_PENDING void AnonymousJoinConf::SetInitParamString(const std::string&) {}
// Callers therefore take every join for one with an account.
QVO_PENDING bool AnonymousJoinConf::IsAnonymousJoin() const { return false; }
QVO_PENDING void AnonymousJoinConf::LogoutAnonymousConf() {}
QVO_PENDING void AnonymousJoinConf::ForceLogoutAnonymousConf(uint32_t) {}
QVO_PENDING void AnonymousJoinConf::ClearAnonymousRequestInfoConfPwd() {}
// The failure is returned at once, and nothing is queued for the logic thread.
QVO_PENDING int SipRegister::ConfigAndRegisterSip(const tagQvoLoginParam&) { return SDKERR_FAILED; }
QVO_PENDING int SipRegister::ConfigForRegSip() { return SDKERR_FAILED; }
QVO_PENDING int SipRegister::ConfigByQuickAnonymousJoinConf(const tagQvoLoginParam&) { return SDKERR_FAILED; }
QVO_PENDING int SipRegister::DistributeCorpResource(const tagQvoCorpResourceParam&) { return SDKERR_FAILED; }
QVO_PENDING int SipRegister::DistributeUserResource(const tagQvoUserResourceParam&) { return SDKERR_FAILED; }
QVO_PENDING int SipRegister::DistributeAppIdAuthInfo(const char*, const char*) { return SDKERR_FAILED; }
QVO_PENDING int SipRegister::DistributeAppUserId(const char*) { return SDKERR_FAILED; }
QVO_PENDING int SipRegister::DistributeConfigures(const tagCK_CONF_S_KWZ_CONFIG_RESULT&) { return SDKERR_FAILED; }
// The status is not kept, so GetSipRegisteredIP stays empty, which means that nothing is
// registered.
QVO_PENDING void SipRegister::SetSipStatus(tagQvoRegisterStateType) {}
QVO_PENDING std::string SipRegister::GetSipRegisteredIP() const { return {}; }
QVO_PENDING void SipRegister::SetYelLoginStatus(Qvo_LOGINLOGIC_E_YEL_STATUS) {}
// Stays false whatever SetYelLoginStatus was given.
QVO_PENDING bool SipRegister::IsYelLoggedIn() const { return false; }
QVO_PENDING void SipRegister::ConfigTlsParam(const tagQvoTlsParam&) {}
// By the header, a result other than 0 from the methods that start a join means that no outcome
// follows, so a caller should not wait for one after a failure.
QVO_PENDING int AnonymousJoinConf::AnonymousEnterConfWithConfid(const tagQvoAnonymousConfInfo&) { return SDKERR_FAILED; }
QVO_PENDING int AnonymousJoinConf::LoginAnonymousQuickJoinConf(const tagQvoAnonymousConfInfo&) { return SDKERR_FAILED; }
QVO_PENDING int AnonymousJoinConf::LoginLinkConf(const tagQvoLinkConfInfo&) { return SDKERR_FAILED; }
QVO_PENDING int AnonymousJoinConf::JoinConfByLink(const tagQvoLinkConfInfo&) { return SDKERR_FAILED; }
QVO_PENDING int AnonymousJoinConf::JoinConfByLinkWithPasswordValue(const tagQvoRandomConfInfo&) { return SDKERR_FAILED; }
QVO_PENDING int AnonymousJoinConf::RequestVerifycodeOrGetSlider(const char*, const char*) { return SDKERR_FAILED; }
QVO_PENDING int AnonymousJoinConf::RefreshSlider() { return SDKERR_FAILED; }
QVO_PENDING int AnonymousJoinConf::CheckSliderAndRequestVerifycode(uint32_t, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int AnonymousJoinConf::JoinAnonymousConfByVerifycode(const char*, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int AnonymousJoinConf::EnterAnonymouseConf(const tagQvoOneKeyEnterConfParam&) { return SDKERR_FAILED; }
QVO_PENDING int AnonymousJoinConf::NotifyAnonymousLoginStatus(tagCONFLOGIC_E_ANONYCONF_LOGIN_STATE, const tagQvoAnonyLoginResult&) { return SDKERR_FAILED; }
QVO_PENDING void AnonymousJoinConf::OnAnonymousAuthConfNotify(uint32_t, const tagQvoAnonymousAuthResult&) {}
QVO_PENDING void AnonymousJoinConf::OnAnonymousGetConfInfoNotify(uint32_t, const tagQvoAnonymousGetConfInfoResultFromServer&) {}
QVO_PENDING void AnonymousJoinConf::OnAnonymousSendSmsNotify(uint32_t) {}
QVO_PENDING void AnonymousJoinConf::OnAnonymousGetSliderNotify(uint32_t, const tagQvoAnonymousGetSliderResult&) {}
QVO_PENDING void AnonymousJoinConf::OnAnonymousCheckSliderNotify(uint32_t, const tagQvoAnonymousCheckSliderResult&) {}
QVO_PENDING void AnonymousJoinConf::ResetAnonyConfState() {}
