#pragma once

#include <cstdint>
#include <string>

#include "qvo/capi/join_records.h"
#include "qvo/private_records.h"

/// Joins of users without an account. Logic thread only.
class AnonymousJoinConf {
public:
    static AnonymousJoinConf& GetInstance();

    void SetInitParamString(const std::string& cachePath);
    // ---- Starting. A result other than 0 says that there will be no outcome ----
    int AnonymousEnterConfWithConfid(const tagQvoAnonymousConfInfo& info);
    int LoginAnonymousQuickJoinConf(const tagQvoAnonymousConfInfo& info);
    int LoginLinkConf(const tagQvoLinkConfInfo& info);
    int JoinConfByLink(const tagQvoLinkConfInfo& info);
    int JoinConfByLinkWithPasswordValue(const tagQvoRandomConfInfo& info);

    // ---- A slider, and a code sent to the phone ----
    int RequestVerifycodeOrGetSlider(const char* phoneNumber, const char* extraText);
    int RefreshSlider();
    int CheckSliderAndRequestVerifycode(uint32_t pointX, uint32_t slideTime);
    int JoinAnonymousConfByVerifycode(const char* verifyCode, uint32_t autoRegMode);

    // ---- What the client's login answers ----
    int EnterAnonymouseConf(const tagQvoOneKeyEnterConfParam& param);  ///< any thread
    int NotifyAnonymousLoginStatus(tagCONFLOGIC_E_ANONYCONF_LOGIN_STATE state,
                                   const tagQvoAnonyLoginResult& result);  ///< any thread
    void OnAnonymousAuthConfNotify(uint32_t result, const tagQvoAnonymousAuthResult& info);
    void OnAnonymousGetConfInfoNotify(uint32_t result,
                                      const tagQvoAnonymousGetConfInfoResultFromServer& info);
    void OnAnonymousSendSmsNotify(uint32_t result);
    void OnAnonymousGetSliderNotify(uint32_t result, const tagQvoAnonymousGetSliderResult& info);
    void OnAnonymousCheckSliderNotify(uint32_t result, const tagQvoAnonymousCheckSliderResult& info);
    void ResetAnonyConfState();

    // ---- For the conference ----
    bool IsAnonymousJoin() const;
    void LogoutAnonymousConf();
    void ForceLogoutAnonymousConf(uint32_t leaveMode);  ///< a tagQvoLeaveConfMode
    void ClearAnonymousRequestInfoConfPwd();
};
