#pragma once

#include "core/pools/object_pool.h"
#include "engine/component.h"

namespace TorqStage {

using namespace TorqEngine;

// Marks a copy that belongs to a pool. Derive to tidy a copy up when it goes back.
class PoolSceneObject : public engine::Component, public IPoolObject {
public:
    void clear() override {}

    BOOST_DESCRIBE_CLASS(PoolSceneObject, (engine::Component), (), (), ())
};

// A pooled component begins each of its lives with `start`, which also shows its object.
class IPoolableComponent : public IMonitoredPoolObject {
public:
    virtual void start() = 0;
};

// An actor or effect that lives many times: a pool hands it out, and `recycle` is the way back. It takes its own steps
// from `start` on. One that stands in the scene by itself has no pool.
class PoolableComponent : public engine::Component, public IPoolableComponent {
public:
    void assignPool(IObjectPool<>* pool) { pool_ = pool, inPool_ = true; }
    bool inPool() const override { return inPool_; }
    void setInPool(bool inPool) override { inPool_ = inPool; }
    void start() override { setEnabled(true); }
    void clear() override {}
    virtual void recycle() {
        if (pool_ && !inPool_) pool_->pushUnsafe(refTo(this));
    }

protected:
    void onCreated() override { setEnabled(false); }

private:
    IObjectPool<>* pool_ = nullptr;
    bool inPool_ = false;

    BOOST_DESCRIBE_CLASS(PoolableComponent, (engine::Component), (), (), ())
};

}  // namespace TorqStage
