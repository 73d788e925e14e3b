#pragma once

#include <initializer_list>
#include <vector>

#include "core/compare.h"
#include "core/object.h"
#include "core/ordered_map.h"

namespace TorqEngine {
inline namespace concurrent {

// A subscription, or several ended together. Whoever holds it stays subscribed; letting go of it ends it at once.
class Registration : public Object {
public:
    virtual void unregister() = 0;
};

// Subscriptions that end together, from the first to the last. Stays usable afterwards.
class RegistrationGroup : public Registration {
public:
    RegistrationGroup() = default;
    RegistrationGroup(std::initializer_list<Ref<Registration>> registrations) : registrations_(registrations) {}

    void addRegistration(Ref<Registration> registration);
    void addRegistration(const std::vector<Ref<Registration>>& registrations);
    RegistrationGroup& operator+=(Ref<Registration> registration) {
        addRegistration(std::move(registration));
        return *this;
    }
    void unregister() override;

private:
    std::vector<Ref<Registration>> registrations_;
};

// One subscription for each key.
template <class T>
class RegistrationMap : public Registration {
public:
    // Throws when the key has one already; the new subscription then ends with its last holder.
    void addRegistration(const T& key, Ref<Registration> registration) {
        registrations_.add(key, std::move(registration));
    }
    bool isRegistered(const T& key) const { return registrations_.contains(key); }
    void unregister(const T& key) {
        if (const auto* found = registrations_.find(key)) {
            const auto registration = *found;
            registration->unregister();
            registrations_.remove(key);
        }
    }
    void unregister() override {
        for (const auto& [key, registration] : OrderedMap(registrations_)) registration->unregister();
        registrations_.clear();
    }

private:
    OrderedMap<T, Ref<Registration>> registrations_;
};

// Any number of subscriptions for each key.
template <class T>
class RegistrationGroupMap : public Registration {
public:
    void addRegistration(const T& key, Ref<Registration> registration) {
        auto& group = groups_[key];
        if (!group) group = make<RegistrationGroup>();
        group->addRegistration(std::move(registration));
    }
    void unregister(const T& key) {
        if (const auto* found = groups_.find(key)) {
            const auto group = *found;
            group->unregister();
            groups_.remove(key);
        }
    }
    void unregister() override {
        for (const auto& [key, group] : OrderedMap(groups_)) group->unregister();
        groups_.clear();
    }

private:
    OrderedMap<T, Ref<RegistrationGroup>> groups_;
};

// Ends a subscription that may not have been made yet.
void unregisterIfNotNull(const std::shared_ptr<Registration>& registration);

}  // namespace concurrent
}  // namespace TorqEngine
