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

/// The objects to which the factory passes its requests on, one for each subject. Each has its own state,
/// handles its own messages, and lives as long as its subject. Logic thread only.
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

    /// Replaced when the account logs out.
    struct Login {
        PlannedConfs planned;
        PushedMessages pushed;
    } login;
};
