/*
 * Ends subscriptions: a whole group in the order they were added, or a single one that may be
 * null.
 */
#include "events/registration.h"

namespace TorqEngine {
inline namespace concurrent {

void RegistrationGroup::addRegistration(Ref<Registration> registration) {
    registrations_.push_back(std::move(registration));
}

void RegistrationGroup::addRegistration(const std::vector<Ref<Registration>>& registrations) {
    registrations_.insert(registrations_.end(), registrations.begin(), registrations.end());
}

void RegistrationGroup::unregister() {
    for (std::size_t i = 0; i < registrations_.size(); ++i) {
        // A copy, because ending it may add to the group and move the vector's storage. The size
        // is read anew each round, so additions are ended too.
        const auto registration = registrations_[i];
        registration->unregister();
    }
    registrations_.clear();
}

void unregisterIfNotNull(const std::shared_ptr<Registration>& registration) {
    if (registration) registration->unregister();
}

}  // namespace concurrent
}  // namespace TorqEngine
