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

/// What is known of the user in one conference, however often the connection breaks. It begins with the join
/// and ends when the user has left, was removed, or could not rejoin. Then a new object replaces it, so no
/// value is cleared for the next conference. Outside of a conference, the object is unused.
class Stay {
public:
    Stay() { SetCurrentStay(wishes, reconnector); }
    /// Observes nothing from now on. After this, the next Stay may be made.
    void Close() {
        reconnector.Close();
        languageRejoin.Close();
        interpretation.Close();
        waitingRoom.Close();
        connection->Close();
    }
    /// The connection has broken. The next one begins with new values.
    void RenewConnection() {
        connection->Close();
        Retire(std::exchange(connection, std::make_unique<Connection>()));
        interpretation.isTaskDeclined = false;
    }

    StayWishes wishes;
    uint32_t acceptedInvitation = 0;  ///< the handle of the invitation that has brought the user here, or 0
    std::string invitedTo;            ///< the id of the conference to which that invitation leads, or empty
    bool isInvited = false;           ///< the library has accepted that invitation without asking the user
    std::string caller;               ///< the number of the participant who has called or invited the user
    ConfReconnector reconnector{wishes};
    LanguageRejoin languageRejoin;
    Interpretation interpretation;
    WaitingRoom waitingRoom;

    bool hasBeenInside = false;  ///< the user was in the conference, and not only joining, waiting or called
    bool isOfflineJoin = false;
    bool isUseTempToken = false;
    bool isSubscribedWhileWaiting = false;
    std::optional<tagQvoRecordWhenEndInfo> cloudRecording;  ///< reported when the conference ends
    /// The state in the main conference when the user left it for a breakout conference.
    struct MainConf {
        SecretText pwd;  ///< for the user's role there
        bool isCameraOpen = false;
        bool isMicOpen = false;
        bool isMicToOpen = false;  ///< it was to open after a phone call, or when sound is available again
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
