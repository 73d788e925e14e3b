#pragma once

namespace TorqEngine {
inline namespace pooling {

// Something that is used again and again: `clear` ends one use and makes it as good as new.
class IPoolObject {
public:
    virtual ~IPoolObject() = default;
    virtual void clear() = 0;
};

// One that knows whether it is waiting in a pool.
class IMonitoredPoolObject : public IPoolObject {
public:
    virtual bool inPool() const = 0;
    virtual void setInPool(bool inPool) = 0;
};

}  // namespace pooling
}  // namespace TorqEngine
