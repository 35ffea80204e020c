#pragma once

#include "conffactory/ConfFactory.h"
#include "support/with_world.h"

/// The conference factory has started, and the user is in no conference.
class WithFactory : public WithWorld {
protected:
    WithFactory() {
        Do([&] { factory.Init(); });
    }
    ~WithFactory() override {
        Do([&] { factory.Close(); });
    }

    ConfFactory& factory = *GetConfFactory();
};
