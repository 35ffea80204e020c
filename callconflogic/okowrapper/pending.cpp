// clang-format off
#include "okowrapper/CallOkoWrapper.h"
#include "qvo/result_codes.h"
#include "util/Pending.h"


// Gives CallOkoWrapper methods that do no work: arguments are ignored and nothing is stored.
// Methods returning int report SDKERR_FAILED, those returning uint32_t give 0, those returning a
// reference give an empty object, and the void ones just return. No state links a setter to its
// getter, so a value passed to one can't be read back through the other.
QVO_PENDING int CallOkoWrapper::SetOkoCfgFromLogin(const tagQvoLoginParam&, const tagQvoLoginParam&) { return SDKERR_FAILED; }
// The result is a reference, so the empty object is a function-local static: it is built on the
// first call and stays valid after the return, where a temporary would dangle.
QVO_PENDING const CallOkoWrapper::Servers& CallOkoWrapper::GetServers() { static const Servers nothing{}; return nothing; }
QVO_PENDING const std::vector<std::string>& CallOkoWrapper::GetZubAddrList() { static const std::vector<std::string> nothing{}; return nothing; }
QVO_PENDING const std::string& CallOkoWrapper::GetSelfBindNumber() { static const std::string nothing{}; return nothing; }
QVO_PENDING const std::string& CallOkoWrapper::GetStgAddress() { static const std::string nothing{}; return nothing; }
QVO_PENDING void CallOkoWrapper::SetCorpResourceInfo(const tagQvoCorpResourceParam&) {}
QVO_PENDING void CallOkoWrapper::SetUserResourceInfo(const tagQvoUserResourceParam&) {}
QVO_PENDING int CallOkoWrapper::SetCfgFromServer(const tagCK_CONF_S_KWZ_CONFIG_RESULT&) { return SDKERR_FAILED; }
QVO_PENDING void CallOkoWrapper::ClearAllParam() {}
QVO_PENDING uint32_t CallOkoWrapper::GetBarrageSwitch() { return {}; }
QVO_PENDING uint32_t CallOkoWrapper::GetCorpResourceFlag1() { return {}; }
QVO_PENDING uint32_t CallOkoWrapper::GetCorpResourceFlag2() { return {}; }
QVO_PENDING uint32_t CallOkoWrapper::GetEnableOnlineDocsApplication() { return {}; }
// The caller gets no sign that the value was dropped: GetEnableRequestAnnotation() still gives 0
// after a call with 1.
QVO_PENDING void CallOkoWrapper::SetEnableRequestAnnotation(uint32_t) {}
QVO_PENDING uint32_t CallOkoWrapper::GetEnableRequestAnnotation() { return {}; }
QVO_PENDING void CallOkoWrapper::SetOnlineDocHost(const std::string&) {}
QVO_PENDING const std::string& CallOkoWrapper::GetOnlineDocHost() { static const std::string nothing{}; return nothing; }
// The output is not written, so the caller must check the result before reading the volume.
QVO_PENDING int CallOkoWrapper::GetMicVolume(uint32_t*) { return SDKERR_FAILED; }
QVO_PENDING int CallOkoWrapper::GetSpkVolume(uint32_t*) { return SDKERR_FAILED; }
QVO_PENDING int CallOkoWrapper::SetMicVolume(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int CallOkoWrapper::SetSpkVolume(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int CallOkoWrapper::ChangeVmrInfo(const tagQvoChangeVmrInfo&) { return SDKERR_FAILED; }
QVO_PENDING int CallOkoWrapper::DeleteConf(const char*, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int CallOkoWrapper::GetVmrList(const tagQvoServerAddr&) { return SDKERR_FAILED; }
QVO_PENDING int CallOkoWrapper::AddAttendeeWithPwd(const tagQvoAddAttendeeWithPwdParam&) { return SDKERR_FAILED; }
