#include "conffactory/FactorySubjects.h"

#include <memory>

namespace {

/// The old object ends before the new one begins, because both observe the same messages.
template <class T>
void Renew(T& life) {
    std::destroy_at(&life);
    std::construct_at(&life);
}

}  // namespace

void FactorySubjects::EndLogin() {
    bookings.HandleLogout();
    documents.HandleLogout();
    history.HandleLogout();
    projection.HandleLogout();
    queries.HandleLogout();
    Renew(login);
}
