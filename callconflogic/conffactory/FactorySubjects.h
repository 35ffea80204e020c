#pragma once

#include "conffactory/Bookings.h"
#include "conffactory/ConfHistory.h"
#include "conffactory/ConfNotices.h"
#include "conffactory/ConfQueries.h"
#include "conffactory/Documents.h"
#include "conffactory/Interpretation.h"
#include "conffactory/MediaNet.h"
#include "conffactory/NoStream.h"
#include "conffactory/Permissions.h"
#include "conffactory/PlannedConfs.h"
#include "conffactory/Projection.h"
#include "conffactory/PushedMessages.h"
#include "conffactory/WaitingRoom.h"

/// What the factory hands its operations on to. Each subject has its own state and hears the messages that
/// are about it, for as long as what it is about lives. Logic thread only.
struct FactorySubjects {
    explicit FactorySubjects(ConfPair& pair) : queries(pair) {}

    void EndLogin();
    void EndConnection();
    void EndStay();

    Bookings bookings;
    ConfHistory history;
    ConfNotices notices;
    ConfQueries queries;
    Documents documents;
    Permissions permissions;
    Projection projection;

    /// Until the account logs out.
    struct Login {
        PlannedConfs planned;
        PushedMessages pushed;
    } login;

    /// Until the conference was left, however often it is joined again meanwhile.
    struct Stay {
        Interpretation interpretation;
        WaitingRoom waitingRoom;
    } stay;

    /// Until the conference was left, or the connection to it was lost.
    struct Connection {
        MediaNet mediaNet;
        NoStream noStream{mediaNet};
    } connection;
};
