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

/// How the user joins a breakout conference, or the main one from there.
enum BreakoutJoinType : uint32_t { kRejoin = 1, kJoinBreakout = 2, kReturnToMain = 3 };

/// The breakout conferences of the user's conference: the plan, those that run, and their participants. Logic
/// thread only.
class BreakoutConfs {
public:
    using ParticipantList = std::shared_ptr<const std::vector<QVOSDK::tagBreakoutConfAttendeeInfo>>;

    // ---- As they are planned ----
    static std::vector<QVOSDK::tagBreakoutSubConfInfo> GetSubConfListBeforeBreakoutConf();
    static std::vector<QVOSDK::tagBreakoutConfAttendeeInfo> GetAttendeesListBeforeBreakoutConf();
    static QVOSDK::tagBreakoutConfBasicSetting GetBreakoutConfSetting();

    // ---- As they run ----
    static std::vector<QVOSDK::tagBreakoutSubConfInfo> GetDynamicBreakoutSubcofList();
    static ParticipantList GetDynamicBreakoutConfAttendeesList();
    /// Also participants who could be moved to a breakout conference.
    static ParticipantList GetAllBreakoutAttendeesInfo();
    static QVOSDK::tagBasicConfInfoInBreakoutConf GetBreakoutConfInfo();
    static std::string GetMainConfId();  ///< while the user is in a breakout conference
    static SecretText GetMainConfPwd();  ///< the one for participants
    static void ClearMainConfId();       ///< its passwords as well

    // ---- Reports from the servers. The application may share the returned records ----
    static std::shared_ptr<const QVOSDK::tagBreakoutConfSetting> TakeSetting(
        const tagCONFCTRL_S_BREAKOUT_SETTING_INFO& plan);
    static std::shared_ptr<const QVOSDK::tagConfInfoInBreakoutConf> TakeRunning(
        const tagCONFCTRL_S_BREAKOUT_SUBCONF_LIST& list);
    static void UpdateEverybody(const tagCONFCTRL_S_BREAKOUT_ATTENDEE_LIST& list);
    static void UpdatePresent(const tagCONFCTRL_S_BREAKOUT_ATTENDEE_LIST& list);
    /// Called when the breakout conferences have ended, because the servers do not report then who leaves
    /// them. No breakout conference runs any more.
    static void ForgetPresent();

    /// Keeps the id and the passwords of the main conference, so that the user can go back there.
    static void Clear();
};
