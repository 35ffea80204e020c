#include "conffactory/FactorySubjects.h"

#include <memory>

namespace {

/// The old object ends before the new one begins, because both observe the same messages.
template <class T>
void Renew(T& object) {
    std::destroy_at(&object);
    std::construct_at(&object);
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
