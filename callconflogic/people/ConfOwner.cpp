/*
 * Keeps the registered owner in an atomic pointer; before Set, Get returns a default that is never
 * freed.
 */
#include "people/ConfOwner.h"

#include <atomic>

namespace {

std::atomic<ConfOwner*> g_owner{nullptr};

}  // namespace

ConfOwner& ConfOwner::Get() {
    static auto& none = *new ConfOwner;
    ConfOwner* owner = g_owner;
    return owner ? *owner : none;
}

void ConfOwner::Set(ConfOwner& owner) {
    g_owner = &owner;
}
