#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "qvo/sdk/breakout.h"
#include "util/Secret.h"

struct tagCONFCTRL_S_BREAKOUT_ATTENDEE_LIST;
struct tagCONFCTRL_S_BREAKOUT_SETTING_INFO;
struct tagCONFCTRL_S_BREAKOUT_SUBCONF_LIST;

/// The breakout conferences of the user's conference: who belongs where, which of them run, and who is there
/// now. Logic thread only.
class BreakoutConfs {
public:
    // ---- As they are planned ----
    static std::vector<QVOSDK::tagBreakoutSubConfInfo> GetSubConfListBeforeBreakoutConf();
    static std::vector<QVOSDK::tagBreakoutConfAttendeeInfo> GetAttendeesListBeforeBreakoutConf();
    static QVOSDK::tagBreakoutConfBasicSetting GetBreakoutConfSetting();

    // ---- As they run ----
    static std::vector<QVOSDK::tagBreakoutSubConfInfo> GetDynamicBreakoutSubcofList();
    static std::vector<QVOSDK::tagBreakoutConfAttendeeInfo> GetDynamicBreakoutConfAttendeesList();
    /// Also who could be sent there.
    static std::vector<QVOSDK::tagBreakoutConfAttendeeInfo> GetAllBreakoutAttendeesInfo();
    static QVOSDK::tagBasicConfInfoInBreakoutConf GetBreakoutConfInfo();
    static std::string GetMainConfId();  ///< while the user is in a breakout conference
    static SecretText GetMainConfPwd(bool isHost);
    static void ClearMainConfId();  ///< with its passwords

    // ---- As the servers tell. What is returned may be shared with the application ----
    static std::shared_ptr<const QVOSDK::tagBreakoutConfSetting> TakeSetting(
        const tagCONFCTRL_S_BREAKOUT_SETTING_INFO& plan);
    static std::shared_ptr<const QVOSDK::tagConfInfoInBreakoutConf> TakeRunning(
        const tagCONFCTRL_S_BREAKOUT_SUBCONF_LIST& list);
    /// The user may become host of the main conference, or cease to be, while the breakout conferences run.
    static void TakeHostPwd(std::string_view confId, std::string_view hostPwd);
    static void UpdateEverybody(const tagCONFCTRL_S_BREAKOUT_ATTENDEE_LIST& list);
    static void UpdatePresent(const tagCONFCTRL_S_BREAKOUT_ATTENDEE_LIST& list);

    static void Clear();  ///< but for the way back to the main conference
};
