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

/// Who has brought the user into his conference, for the rooms below: tells them how it stands with him, and
/// does what a conference cannot do itself, since it ends with that. This one has brought him nowhere: it
/// stands for the conference factory before there is one. Logic thread only, but for IsInConf.
class ConfOwner {
public:
    virtual ~ConfOwner() = default;
    static ConfOwner& Get();
    static void Set(ConfOwner& owner);  ///< lives as long as the process

    // ---- How it stands with the user ----
    virtual bool IsInConf() { return false; }       ///< there is something to leave, if only a call
    virtual bool IsConfJoined() { return false; }   ///< the servers have let him in, if only to the door
    virtual bool HasConfOrJoin() { return false; }  ///< he is in, or the servers have been asked
    virtual bool IsJoinOwed() { return false; }     ///< the application waits for the outcome of a join
    virtual uint32_t GetConfHandle() { return 0; }  ///< also at the door
    virtual bool IsAnonymousJoin() { return false; }
    virtual bool GetIsUseTempToken() { return false; }
    virtual uint32_t GetMeetingConfigParams() { return 0; }  ///< whether annotators get a dynamic background
    /// The user's planned conferences. Never null from the factory.
    virtual std::shared_ptr<const SortConfSet> GetSortConfSet() { return {}; }
    virtual void GetConfEndInfo(tagQvoConfEndInfo* /*info*/) {}  ///< fills in the conference's id

    // ---- What is kept of the conference, to find it again ----
    virtual tagSDKERR ConfigPublicConfParamCache() { return SDKERR_CONF_NOT_EXIST; }
    virtual void UpdateJoinConfPassword(const SecretText& /*generalPwd*/) {}

    // ---- The outcome of a join, which he tells once ----
    virtual void HandleJoined(const ConfInfoRecord& /*conf*/) {}
    /// Tells where a host wants the user to be: before he is in, he could not go there. The last word counts.
    virtual void TellOnceJoined(const std::function<void()>& tell) { tell(); }
    virtual void HandleJoinFailed(int /*result*/, const char* /*message*/,
                                  const tagQvoConflictConfInfo* /*conflict*/) {}

    // ---- Out of the conference. Its object ends; its memory stays until the running task has returned ----
    virtual tagSDKERR LeaveConfEx(tagQvoLeaveConfMode /*leaveMode*/, uint32_t /*result*/) {
        return SDKERR_CONF_NOT_EXIST;
    }
    /// The same, and has the application told that it is over, unless it was never told of it.
    virtual tagSDKERR LeaveAndTell(tagQvoLeaveConfMode /*leaveMode*/, tagSDKERR /*result*/) {
        return SDKERR_CONF_NOT_EXIST;
    }
    virtual void DestroyConfJoin() {}
    virtual void ForceLogoutAnonymousConf(tagQvoLeaveConfMode /*leaveMode*/) {}
    /// The media room has refused the user for good.
    virtual void FailInRoom(const tagCONFCTRL_S_LEAVE_CONF_PARAM& /*leaveRequest*/, tagSDKERR /*result*/,
                            const std::string& /*message*/) {}
    /// True when the servers have yet to answer a join, which goes on at the door then.
    virtual bool IsSentToWaitingRoomEarly(const OkoMsgData& /*msg*/) { return false; }
    virtual void ReturnToWaitingRoom() {}
    virtual void MoveToBreakoutConf(const std::string& /*confId*/, const SecretText& /*confPwd*/) {}
};
