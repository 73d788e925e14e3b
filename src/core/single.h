#pragma once

#include "core/process_wide.h"

namespace TorqEngine {

// The base of classes that exist once in the process: class ShopController final : public Single<ShopController>
// `Base` is what the class derives from besides.
template <class T, class Base = Object>
class Single : public Base {
public:
    using Base::Base;
    static const Ref<T>& instance() { return singleton<T>(); }
};

}  // namespace TorqEngine
