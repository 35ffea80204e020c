#pragma once

#include <map>
#include <string>

#include "msgcenter/MsgTable.h"
#include "qvo/sdk/waiting_room.h"

/// The waiting room: its notice, the participants who can let the user in, and changes to the waiting user.
/// Logic thread only.
class WaitingRoom {
public:
    WaitingRoom();
    void Close() { m_messages.Close(); }  ///< observes nothing from now on

private:
    bool IsOfThisConf(const OkoMsgData& msg) const;
    void HandleWaitingRoomInfo(const OkoMsgData& msg);
    void HandleWaitingRoomDynamicInfoNotify(const OkoMsgData& msg);
    void HandleWaitingRoomManagerList(const OkoMsgData& msg);
    void HandleWaitingRoomSelfUpdate(const OkoMsgData& msg);
    void HandleHandsUpResult(const OkoMsgData& msg);

    std::map<std::string, QVOSDK::tagWaitingRoomManagerInfo> m_managers;  // by participant id
    static const MsgRow<WaitingRoom> kRows[];
    MsgTable<WaitingRoom> m_messages;
};
