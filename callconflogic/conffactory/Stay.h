#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <utility>

#include "confctrl/Interpretation.h"
#include "confctrl/LanguageRejoin.h"
#include "confctrl/MediaNet.h"
#include "confctrl/NoStream.h"
#include "conffactory/ConfReconnector.h"
#include "conffactory/WaitingRoom.h"
#include "qvo/capi/member_records.h"
#include "util/Secret.h"

/// The user in a conference, however often the connection breaks: from the way in until he has left, was put
/// out, or could not come back. Then another one takes its place, which stands for none until it begins. So
/// nothing in here is cleared for the next one.
class Stay {
public:
    Stay() { SetCurrentStay(wishes, reconnector); }
    /// Observes nothing from now on. The next one may be made.
    void Close() {
        reconnector.Close();
        languageRejoin.Close();
        interpretation.Close();
        waitingRoom.Close();
        connection->Close();
    }
    /// The connection has broken: the next one finds out anew.
    void RenewConnection() {
        connection->Close();
        Retire(std::exchange(connection, std::make_unique<Connection>()));
        interpretation.isTaskDeclined = false;
    }

    StayWishes wishes;
    uint32_t acceptedInvitation = 0;  ///< the handle of the one that has brought him, or 0
    bool isInvited = false;           ///< the library has accepted that, and the user was not asked
    std::string caller;               ///< the number of the participant who has called or invited the user
    ConfReconnector reconnector{wishes};
    LanguageRejoin languageRejoin;
    Interpretation interpretation;
    WaitingRoom waitingRoom;

    bool hasBeenInside = false;  ///< not only on his way, at the door, or called
    bool isOfflineJoin = false;
    bool isUseTempToken = false;
    bool isSubscribedWhileWaiting = false;
    std::optional<tagQvoRecordWhenEndInfo> cloudRecording;  ///< of the conference, for its end
    /// As it was when he went to a breakout conference.
    struct MainConf {
        SecretText pwd;  ///< of his role there
        bool isCameraOpen = false;
        bool isMicOpen = false;
        bool isMicToOpen = false;  ///< after a phone call, or with the computer's sound
    } mainConf;

    struct Connection {
        void Close() {
            mediaNet.Close();
            noStream.Close();
        }
        MediaNet mediaNet;
        NoStream noStream{mediaNet};
    };
    std::unique_ptr<Connection> connection = std::make_unique<Connection>();
};
