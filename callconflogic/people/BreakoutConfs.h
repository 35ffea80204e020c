#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "qvo/sdk/breakout.h"
#include "util/Secret.h"

struct tagCONFCTRL_S_BREAKOUT_ATTENDEE_LIST;
struct tagCONFCTRL_S_BREAKOUT_SETTING_INFO;
struct tagCONFCTRL_S_BREAKOUT_SUBCONF_LIST;

/// How the user comes to one, or from there to the main conference.
enum BreakoutJoinType : uint32_t { kRejoin = 1, kJoinBreakout = 2, kReturnToMain = 3 };

/// The breakout conferences of the user's conference: who belongs where, which of them run, and who is there
/// now. Logic thread only.
class BreakoutConfs {
public:
    using PeopleList = std::shared_ptr<const std::vector<QVOSDK::tagBreakoutConfAttendeeInfo>>;

    // ---- As they are planned ----
    static std::vector<QVOSDK::tagBreakoutSubConfInfo> GetSubConfListBeforeBreakoutConf();
    static std::vector<QVOSDK::tagBreakoutConfAttendeeInfo> GetAttendeesListBeforeBreakoutConf();
    static QVOSDK::tagBreakoutConfBasicSetting GetBreakoutConfSetting();

    // ---- As they run ----
    static std::vector<QVOSDK::tagBreakoutSubConfInfo> GetDynamicBreakoutSubcofList();
    static PeopleList GetDynamicBreakoutConfAttendeesList();
    /// Also who could be sent there.
    static PeopleList GetAllBreakoutAttendeesInfo();
    static QVOSDK::tagBasicConfInfoInBreakoutConf GetBreakoutConfInfo();
    static std::string GetMainConfId();  ///< while the user is in a breakout conference
    static SecretText GetMainConfPwd();  ///< as everybody has it
    static void ClearMainConfId();       ///< with its passwords

    // ---- As the servers tell. What is returned may be shared with the application ----
    static std::shared_ptr<const QVOSDK::tagBreakoutConfSetting> TakeSetting(
        const tagCONFCTRL_S_BREAKOUT_SETTING_INFO& plan);
    static std::shared_ptr<const QVOSDK::tagConfInfoInBreakoutConf> TakeRunning(
        const tagCONFCTRL_S_BREAKOUT_SUBCONF_LIST& list);
    static void UpdateEverybody(const tagCONFCTRL_S_BREAKOUT_ATTENDEE_LIST& list);
    static void UpdatePresent(const tagCONFCTRL_S_BREAKOUT_ATTENDEE_LIST& list);
    /// The groups have ended: nobody tells any more who leaves.
    static void ForgetPresent();

    static void Clear();  ///< but for the way back to the main conference
};
