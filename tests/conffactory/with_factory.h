#pragma once

#include "conffactory/ConfFactory.h"
#include "support/application.h"

/// The factory at work, outside a conference.
class WithFactory : public Application {
protected:
    WithFactory() {
        Do([&] { factory.Init(); });
    }
    ~WithFactory() override {
        Do([&] { factory.Close(); });
    }

    ConfFactory& factory = ConfFactory::GetInstance();
};
