#pragma once

#include <cstdint>
#include <list>
#include <map>
#include <string>

#include "conffactory/ConfReconnector.h"
#include "oko_confctrl/event_payloads.h"
#include "qvo/sdk/waiting_room.h"

/// The user in a conference, however often the connection breaks: from the way in until he has left, was put
/// out, or could not come back. Then another one takes its place, which stands for none until it begins. So
/// nothing in here is ever cleared.
class Stay {
public:
    Stay() { SetCurrentStay(wishes, reconnector); }
    /// Observes nothing from now on. The next one may be made.
    void Close() { reconnector.Close(); }

    StayWishes wishes;
    ConfReconnector reconnector{wishes};

    bool isOfflineJoin = false;
    bool isUseTempToken = false;
    bool isConfirmedByClient = false;  // an interpreter's languages
    bool isSubscribedWhileWaiting = false;
    bool isMicMutedForPhone = false;
    std::map<std::string, QVOSDK::tagWaitingRoomManagerInfo> waitingRoomManagers;  // by participant id

    struct DrivenInterpreter {
        std::string interpreterPID;
        std::string driveKey;
        std::string driveText;
        uint32_t state = 0;
        uint32_t driveValue = 0;
        uint32_t language = 0;
    };
    std::list<DrivenInterpreter> drivenInterpreters;

    /// Until the connection breaks: the next one finds out anew.
    struct Connection {
        tagCONFCTRL_S_DATACONF_PARAMS dataConfParams{};
        uint32_t enableAnnotatorDynamicBackground = 0;
        std::string mrcDetectSn;
        uint32_t noStreamSecond = 0;
        uint32_t lastZubPort = 0;
        uint32_t tcp2udpCount = 0;
    } connection;
};
