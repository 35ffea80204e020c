#pragma once

#include "confctrl/ConfHistory.h"
#include "conffactory/Bookings.h"
#include "conffactory/ConfNotices.h"
#include "conffactory/ConfQueries.h"
#include "conffactory/Documents.h"
#include "conffactory/Permissions.h"
#include "conffactory/PlannedConfs.h"
#include "conffactory/Projection.h"
#include "conffactory/PushedMessages.h"

/// What the factory hands its operations on to. Each subject has its own state and hears the messages that
/// are about it, for as long as what it is about lives. Logic thread only.
struct FactorySubjects {
    explicit FactorySubjects(ConfPair& pair) : queries(pair) {}

    void EndLogin();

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
};
