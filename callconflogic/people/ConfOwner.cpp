#include "people/ConfOwner.h"

#include <atomic>

namespace {

std::atomic<ConfOwner*> g_owner{nullptr};

}  // namespace

ConfOwner& ConfOwner::Get() {
    static auto& nobody = *new ConfOwner;
    ConfOwner* owner = g_owner;
    return owner ? *owner : nobody;
}

void ConfOwner::Set(ConfOwner& owner) {
    g_owner = &owner;
}
