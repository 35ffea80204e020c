#pragma once

#include "conffactory/ConfFactory.h"
#include "support/with_world.h"

/// The factory at work, outside a conference.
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
