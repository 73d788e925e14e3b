#pragma once

#include "core/process_wide.h"

namespace TorqEngine {

// A service that one part of the game needs and another one gives. T is its interface; an interface whose functions do
// nothing stands in until the real service is installed.
template <class T>
class Service {
public:
    static T& get() {
        if (!*installed()) *installed() = std::make_shared<T>();
        return **installed();
    }
    static void install(Ref<T> service) { *installed() = std::move(service); }

private:
    static ProcessWide<Ref<T>>& installed() {
        static constinit ProcessWide<Ref<T>> holder;
        return holder;
    }
};

}  // namespace TorqEngine
