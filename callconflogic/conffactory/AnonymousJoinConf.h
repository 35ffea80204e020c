#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "conffactory/Join.h"
#include "conffactory/MixedAnswers.h"
#include "msgcenter/LogicTimer.h"
#include "msgcenter/MsgTable.h"
#include "qvo/capi/join_records.h"
#include "qvo/private_records.h"
#include "util/Secret.h"

struct tagQvoAnonymousLogin;
struct tagQvoLinkJoinConfInfo;
struct tagQvoSliderInfo;

/// Joins of users without an account, and joins through links. It asks the client's login for one step after
/// the other, and then hands the conference to the factory. Logic thread only.
///
///     by id:   authorisation -> conference -> login -> EnterAnonymouseConf
///     by link: [random number of the link ->] conference -> login -> …, or the login does it all
class AnonymousJoinConf {
public:
    static AnonymousJoinConf& GetInstance();

    /// Sets the folder for the pictures of sliders. If it is empty, they are written to the folder of the
    /// user's data.
    void SetInitParamString(const std::string& folder) { m_dataFolder = folder; }

    /// The service's own address, for requests that name no server. Empty if it is not known.
    static std::string OwnServer();

    // ---- Starting. After a result other than 0, no outcome is reported ----
    int AnonymousEnterConfWithConfid(const tagQvoAnonymousConfInfo& info);
    int LoginAnonymousQuickJoinConf(const tagQvoAnonymousConfInfo& info);
    int LoginLinkConf(const tagQvoLinkConfInfo& info);
    int JoinConfByLink(const tagQvoLinkConfInfo& info);
    int JoinConfByLinkWithPasswordValue(const tagQvoRandomConfInfo& info);

    // ---- Verification, which some servers ask for: a slider, and a code sent to the phone ----
    int RequestVerifycodeOrGetSlider(const char* phoneNumber, const char* extraText);
    int RefreshSlider();
    int CheckSliderAndRequestVerifycode(uint32_t pointX, uint32_t slideTime);
    int JoinAnonymousConfByVerifycode(const char* verifyCode, uint32_t autoRegMode);
    /// The request of the last join. A verification code continues this join.
    const tagQvoAnonymousConfInfo& GetRequest() const { return *m_request; }

    // ---- Answers of the client's login ----
    void OnAnonymousAuthConfNotify(uint32_t result, const tagQvoAnonymousAuthResult& info);
    void OnAnonymousGetConfInfoNotify(uint32_t result,
                                      const tagQvoAnonymousGetConfInfoResultFromServer& info);
    void OnAnonymousSendSmsNotify(uint32_t result);
    void OnAnonymousGetSliderNotify(uint32_t result, const tagQvoAnonymousGetSliderResult& info);
    void OnAnonymousCheckSliderNotify(uint32_t result, const tagQvoAnonymousCheckSliderResult& info);
    void NotifyAnonymousLoginStatus(tagCONFLOGIC_E_ANONYCONF_LOGIN_STATE state,
                                    const tagQvoAnonyLoginResult& result);
    void EnterAnonymouseConf(const tagQvoOneKeyEnterConfParam& param);
    void JoinOfflineLinkConf(const tagQvoLinkJoinConfInfo& link);
    void ResetAnonyConfState() { m_isAnonymousConf = true; }
    /// No join waits for the login any more. The client may not know this yet, and may still want to enter
    /// the conference.
    void GiveUpLogin();

    // ---- For the conference ----
    bool IsAnonymousJoin() const { return m_isAnonymousConf; }
    bool isQuickJoin = false;  ///< from the start of a quick join until the conference is left
    void LogoutAnonymousConf();
    void ForceLogoutAnonymousConf(tagQvoLeaveConfMode leaveMode);
    void ClearAnonymousRequestInfoConfPwd();

private:
    /// Which join goes on when a step has failed.
    enum class Successor { Nobody, OfflineJoin, RefusedOfflineJoin };

    AnonymousJoinConf();
    template <class Record>
    static void AskLogin(uint32_t event, const Record& request) {
        MsgCenter::GetInstance().NotifyLogicEvent(event, 0, 0, &request, sizeof request);
    }
    /// Asks a question whose answer does not name the question.
    template <class Record>
    void Ask(Join::Wait answer, uint32_t event, const WipedRecord<Record>& request);
    static void Await(Join::Wait answer);
    void AwaitLogin(const char* confId);
    static bool TakeAnswer(Join::Wait answer, const std::string& confId = "");
    bool MayEnter(std::string_view confId);
    bool IsOfGivenUpJoin(std::string_view confId) const;
    static void EnterAsGuest(const tagQvoOneKeyEnterConfParam& param);
    void LogOutAnonymously();

    static const char* ClientTypeText(uint32_t clientType);
    static void SetServerParams(tagQvoAnonymousConfInfo& info);
    int AskForAuthorisation(const tagQvoAnonymousConfInfo& info);
    void SearchAgain();
    std::string UuidKey() const;
    std::string GetUuidByKey() const;
    int RequestAnonymousConfInfo(const std::string& verifyCode, const std::string& uuid,
                                 uint32_t autoRegMode);
    void OnAnonymousGetConfInfoNotifyFailed(uint32_t notification, uint32_t result);
    void OnAnonymousGetConfInfoNotifySucceed(uint32_t notification,
                                             const tagQvoAnonymousGetConfInfoResultFromServer& info);
    void FillLogin(tagQvoAnonymousLogin& login, const tagQvoAnonymousGetConfInfoResultFromServer& info) const;
    static void OnLoggedIn(const tagQvoAnonyLoginResult& result);
    void OnLoginFailed(const tagQvoAnonyLoginResult& result);

    // The offline join beside this one
    static bool HasGuaranteedAddresses();
    int StartAnonymousOfflineJoin(const tagQvoAnonymousConfInfo& info) const;
    std::optional<int> StartBesideOfflineJoin(const tagQvoAnonymousConfInfo& info) const;
    static Successor HandOver(uint32_t result, const std::function<int()>& startOfflineJoin);
    static bool YieldToOfflineJoin(int32_t statusOtherwise, std::function<void()> goOn);

    // Links: LinkJoin.cpp
    void GetAnonymousLinkInfoToLocal(const tagQvoLinkConfInfo& link);
    int StartRandomOfflineJoin() const;
    void OnGetLinkConfRandomInfoNotify(const OkoMsgData& msg);
    static void OnLinkJoinFailed(uint32_t result, const char* reason);

    // A code and a slider: AnonymousVerify.cpp
    template <class Record>
    void AskToVerify(uint32_t event, const Record& request, void (*tell)(uint32_t result));
    bool TakeVerification();
    void HandleNoVerification();
    void RequestVerifyCode(const char* checkToken);
    static void TellCode(uint32_t result);
    static void TellSlider(uint32_t result, const tagQvoSliderInfo* slider);
    static void TellNoSlider(uint32_t result);

    static const MsgRow<AnonymousJoinConf> kRows[];

    bool m_isAnonymousConf = false;  // the user is logged in as a guest
    WipedRecord<tagQvoAnonymousConfInfo> m_request;
    WipedRecord<tagQvoRandomConfInfo> m_randomLinkRequest;
    SecretText m_random;  // names the user to the servers
    std::string m_clientType;

    bool m_isVerifyCodeRoute = false;
    bool m_isSliderPassed = false;
    std::string m_phoneNumber;
    std::string m_verifyParam;
    std::string m_sliderKey;
    uint32_t m_verificationsDue = 0;
    void (*m_tellVerification)(uint32_t result) = nullptr;  // reports the answer that the user waits for
    LogicTimer m_verificationLimit;
    uint32_t m_autoRegMode = 0;
    uint32_t m_redirects = 0;  // how often this join was sent on to another server
    std::string m_dataFolder;
    MixedAnswers m_searches;  // answers about authorisations and conferences
    // The conference for which the client is logging the guest in. Empty after the client's answer.
    std::optional<std::string> m_loginConfId;
    // The logins that were given up: the conference, or an empty text for a link that names none, and the
    // running time in milliseconds.
    std::map<std::string, uint64_t, std::less<>> m_givenUpLogins;
    LogicTimer m_takenLogin;  // runs while the client may repeat its success

    MsgTable<AnonymousJoinConf> m_messages;
};
