#pragma once

#include "core/pools/pool_object.h"

namespace TorqStage {

using namespace TorqEngine;

// A pooled component begins each of its lives with `start`, which also shows its object.
class IPoolableComponent : public IMonitoredPoolObject {
public:
    virtual void start() = 0;
};

}  // namespace TorqStage
