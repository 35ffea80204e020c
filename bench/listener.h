#pragma once

#include "every_callback.h"
#include "told/UIDispatcher.h"

/// Registers an application, which gets the reports about conferences as long as it exists.
template <class Application>
class Listener : public EveryCallback<Application> {
public:
    Listener(const Listener&) = delete;
    Listener& operator=(const Listener&) = delete;

protected:
    Listener() { Register(this); }
    ~Listener() { Register(nullptr); }

private:
    static void Register(Listener* listener) {
        auto& dispatcher = UIDispatcher::GetInstance();
        dispatcher.Set<IQvoConfMgrResultCallback>(listener);
        dispatcher.Set<IQvoConfMgrNotifyCallback>(listener);
        dispatcher.Set<IQvoConfStateNotifyCallback>(listener);
    }
};
