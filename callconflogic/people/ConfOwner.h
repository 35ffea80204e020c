#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "qvo/result_codes.h"

enum tagQvoLeaveConfMode : uint32_t;
class SecretText;
class SortConfSet;
struct tagCONFCTRL_S_LEAVE_CONF_PARAM;
struct ConfInfoRecord;
struct OkoMsgData;
struct tagQvoConfEndInfo;
struct tagQvoConflictConfInfo;

/// The conference factory, as the folders below it see it. It tells where the user is, and does what a
/// conference cannot do itself, because the conference ends with it. This base class has empty defaults, in
/// use until the factory registers itself. Logic thread only, except IsInConf.
class ConfOwner {
public:
    virtual ~ConfOwner() = default;
    static ConfOwner& Get();
    static void Set(ConfOwner& owner);  ///< lives as long as the process

    // ---- Where the user is ----
    /// In a conference, joining one, or being called.
    virtual bool IsInConf() { return false; }
    /// The servers have let the user in, maybe only to the waiting room. Stays true during a rejoin.
    virtual bool IsConfJoined() { return false; }
    /// The user was in this conference before the present join, and not only joining or waiting.
    virtual bool HasBeenInside() { return false; }
    /// There is a conference, or the servers have been asked to let the user in.
    virtual bool HasConfOrJoin() { return false; }
    /// The application waits for the outcome of a join.
    virtual bool IsJoinOutcomePending() { return false; }
    virtual uint32_t GetConfHandle() { return 0; }  ///< also in the waiting room
    virtual bool IsAnonymousJoin() { return false; }
    virtual bool GetIsUseTempToken() { return false; }
    virtual uint32_t GetMeetingConfigParams() { return 0; }  ///< whether annotators get a dynamic background
    /// The user's planned conferences. Null only without a factory.
    virtual std::shared_ptr<const SortConfSet> GetSortConfSet() { return {}; }
    /// Fills in the conference's id.
    virtual void GetConfEndInfo(tagQvoConfEndInfo* /*info*/) {}

    // ---- Kept for a later join ----
    virtual tagSDKERR ConfigPublicConfParamCache() { return SDKERR_CONF_NOT_EXIST; }
    virtual void UpdateJoinConfPassword(const SecretText& /*generalPwd*/) {}

    // ---- The outcome of a join, which the application is told once ----
    virtual void HandleJoined(const ConfInfoRecord& /*conf*/) {}
    /// Calls `tell` at once, or after the join that is under way. `tell` reports that a host sends the user
    /// to another conference. The user can go there only after the join. Only the last `tell` is kept.
    virtual void TellOnceJoined(const std::function<void()>& tell) { tell(); }
    virtual void HandleJoinFailed(int /*result*/, const char* /*message*/,
                                  const tagQvoConflictConfInfo* /*conflict*/) {}

    // ---- Leaving. The conference's object ends at once, and its memory is freed after the running task ----
    virtual tagSDKERR LeaveConfEx(tagQvoLeaveConfMode /*leaveMode*/, uint32_t /*result*/) {
        return SDKERR_CONF_NOT_EXIST;
    }
    /// The same, and tells the application that the conference has ended, if it has been told of this
    /// conference.
    virtual tagSDKERR LeaveAndTell(tagQvoLeaveConfMode /*leaveMode*/, tagSDKERR /*result*/) {
        return SDKERR_CONF_NOT_EXIST;
    }
    /// The conference that the user was in is over for all participants. The user leaves, and the application
    /// is told. From a breakout conference, the user returns to the main one.
    virtual void HandleConfOver() {}
    virtual void DestroyConfJoin() {}
    virtual void ForceLogoutAnonymousConf(tagQvoLeaveConfMode /*leaveMode*/) {}
    /// Ends the join because the media room has refused the user, and the library does not try again.
    virtual void FailInRoom(const tagCONFCTRL_S_LEAVE_CONF_PARAM& /*leaveRequest*/, tagSDKERR /*result*/,
                            const std::string& /*message*/) {}
    /// The servers may send the user to the waiting room before they answer the join. Then this takes the
    /// message, goes on in the waiting room and returns true.
    virtual bool IsSentToWaitingRoomEarly(const OkoMsgData& /*msg*/) { return false; }
    virtual void ReturnToWaitingRoom() {}
    virtual void MoveToBreakoutConf(const std::string& /*confId*/, const SecretText& /*confPwd*/) {}
};
