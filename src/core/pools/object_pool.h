#pragma once

#include <algorithm>
#include <limits>
#include <mutex>
#include <vector>

#include "core/callback.h"
#include "core/log_util.h"
#include "core/pools/pool_object.h"

namespace TorqEngine {
inline namespace pooling {

// A pool of one kind of object, however it makes them.
template <class P = void>
class IObjectPool {
public:
    virtual ~IObjectPool() = default;
    virtual void push(P obj) = 0;
    virtual P pop() = 0;
    virtual void preload(int size, const Procedure<P>& customAction = {}) = 0;
};

// A pool whose kind of object nobody needs to know: pooled objects hand themselves back through it.
template <>
class IObjectPool<> : public Object {
public:
    virtual void pushUnsafe(const Ref<Object>& obj) = 0;
    virtual Ref<Object> popUnsafe() = 0;
};

// Keeps objects for later use, the last one that came back on top. P is how the pool holds them: a `Ref`, or a link to
// something that the scene owns. Objects that are out belong to whoever took them. Make pools with `make`: what is to
// be there from the start is made last, so that subclasses take part in it.
template <class P>
class ObjectPool : public IObjectPool<>, public IObjectPool<P> {
public:
    using Element = typename P::element_type;

    explicit ObjectPool(Function<P> createFn) : createFn(std::move(createFn)) {}
    ObjectPool(Function<P> createFn, Procedure<P> onPoolDispose, int initSize)
        : ObjectPool(std::move(createFn), {}, {}, std::move(onPoolDispose), initSize) {}
    ObjectPool(Function<P> createFn, Procedure<P> deactivateFn, Procedure<P> activateFn, Procedure<P> onPoolDispose,
               int initSize)
        : createFn(std::move(createFn)),
          deactivateFn(std::move(deactivateFn)),
          activateFn(std::move(activateFn)),
          onPoolDispose(std::move(onPoolDispose)),
          initSize_(initSize) {}
    void init() { preload(initSize_); }

    // Never throws: an object that fails to be deactivated is reported and dropped.
    void push(P obj) override {
        if (!obj) return;
        try {
            checkUsable();
            if (deactivateFn) deactivateFn(obj);
            if (pool.size() < most_) return pool.push_back(std::move(obj));
            generatedNum_ = std::max(generatedNum_ - 1, 0);  // those from before a `flush` don't count
            if (onPoolDispose) onPoolDispose(obj);
        } catch (...) {
            LogUtil::logException(Exception::current());
        }
    }
    // An idle object, or a new one when there is none.
    P pop() override {
        checkUsable();
        P obj;
        while (!obj && !pool.empty()) {
            obj = std::move(pool.back());
            pool.pop_back();
            if (!obj) LogUtil::logError("Null Object detected in ObjectPool");
        }
        if (!obj) {
            obj = create();
            ++generatedNum_;
        }
        if (activateFn) activateFn(obj);
        return obj;
    }
    // Makes objects until `size` have been made in all, those that are out included.
    void preload(int size, const Procedure<P>& customAction = {}) override {
        checkUsable();
        if (generatedNum_ >= size) return;
        most_ = std::max(most_, static_cast<std::size_t>(size));
        for (int i = generatedNum_; i < size; ++i) {
            P obj = create();
            if (customAction) customAction(obj);
            push(std::move(obj));
        }
        generatedNum_ = size;
    }

    void pushUnsafe(const Ref<Object>& obj) final {
        const auto element = as<Element>(obj);
        if (obj && !element) throw TypeCastError("A pool of " + typeName<Element>() + " was given: " + obj->toString());
        push(P(element));
    }
    Ref<Object> popUnsafe() final {
        const P obj = pop();
        if constexpr (std::is_polymorphic_v<Element>)
            return refTo(dynamic_cast<Object*>(obj.get()));
        else
            throw NotSupportedError(typeName<Element>() + " is no Object");
    }

    // Lets so many objects lie idle and releases whatever comes back beyond. Without it all of them stay.
    void keepAtMost(int idle) { most_ = static_cast<std::size_t>(idle); }

    int count() const { return static_cast<int>(pool.size()); }
    // How many objects the pool has made and not released; -1 once it has been disposed of.
    int generatedNum() const { return generatedNum_; }

    // Releases the idle objects. The pool stays usable.
    virtual void flush() {
        checkUsable();
        while (!pool.empty()) {
            const P obj = std::move(pool.back());
            pool.pop_back();
            if (onPoolDispose) onPoolDispose(obj);
        }
        generatedNum_ = 0;
    }
    // Releases the idle objects for good.
    virtual void dispose() {
        checkUsable();
        for (std::size_t i = pool.size(); i-- > 0;)
            if (onPoolDispose) onPoolDispose(pool[i]);
        pool.clear();
        generatedNum_ = -1;
        createFn = {};
        deactivateFn = activateFn = onPoolDispose = {};
    }

protected:
    ObjectPool() = default;  // for subclasses that set the callbacks themselves

    virtual P create() { return createFn(); }

    std::vector<P> pool;
    Function<P> createFn;
    Procedure<P> deactivateFn, activateFn, onPoolDispose;

private:
    void checkUsable() const {
        if (generatedNum_ < 0) throw InvalidOperationError("The pool has been disposed of");
    }

    int generatedNum_ = 0;
    int initSize_ = 0;
    std::size_t most_ = std::numeric_limits<std::size_t>::max();
};

// A pool of records that have a constructor without arguments.
template <class T>
class CtorObjectPool : public ObjectPool<Ref<T>> {
public:
    explicit CtorObjectPool(int initSize = 0)
        : ObjectPool<Ref<T>>(&std::make_shared<T>, clearOne, {}, clearOne, initSize) {}

private:
    static void clearOne(const Ref<T>& obj) { obj->clear(); }
};

// The same for records that know whether they are in a pool. Tells of objects that are put back twice.
template <class T>
class MonitoredCtorObjectPool : public ObjectPool<Ref<T>> {
    using Base = ObjectPool<Ref<T>>;

public:
    explicit MonitoredCtorObjectPool(int initSize = 0)
        : Base(
              made, putBack, taken, [](const Ref<T>& obj) { obj->clear(); }, initSize) {}

    void preload(int size, const Procedure<Ref<T>>& customAction = {}) override {
        Base::preload(size, [&](const Ref<T>& obj) {
            if (customAction) customAction(obj);
            obj->setInPool(false);
        });
    }

private:
    static Ref<T> made() {
        Ref<T> obj = std::make_shared<T>();
        obj->setInPool(true);
        return obj;
    }
    static void putBack(const Ref<T>& obj) {
        if (obj->inPool()) LogUtil::logError("Error! Object is already in pool! " + typeName<T>());
        obj->clear();
        obj->setInPool(true);
    }
    static void taken(const Ref<T>& obj) {
        if (!obj->inPool()) LogUtil::logError("Error! Object is not in pool! " + typeName<T>());
        obj->setInPool(false);
    }
};

// Any thread may push and pop.
template <class P>
class ThreadSafeObjectPool : public ObjectPool<P> {
public:
    using ObjectPool<P>::ObjectPool;
    ThreadSafeObjectPool(Function<P> generator, int initSize) : ObjectPool<P>(std::move(generator), {}, initSize) {}
    ThreadSafeObjectPool(Function<P> generator, Procedure<P> activateFn, Procedure<P> disposeFn, int initSize)
        : ObjectPool<P>(std::move(generator), {}, std::move(activateFn), std::move(disposeFn), initSize) {}

    void push(P obj) override {
        const std::lock_guard lock(lockObject_);
        ObjectPool<P>::push(std::move(obj));
    }
    P pop() override {
        const std::lock_guard lock(lockObject_);
        return ObjectPool<P>::pop();
    }

private:
    std::recursive_mutex lockObject_;  // callbacks may use the pool
};

// Holds every object that it has made, also those that are out.
template <class P>
class KeepAlivePool : public ObjectPool<P> {
public:
    using ObjectPool<P>::ObjectPool;

    const std::vector<P>& items() const { return items_; }
    void flush() override {
        items_.clear();
        ObjectPool<P>::flush();
    }
    void dispose() override {
        items_.clear();
        ObjectPool<P>::dispose();
    }

protected:
    P create() override { return items_.emplace_back(ObjectPool<P>::create()); }

private:
    std::vector<P> items_;
};

// During a bulk operation objects that come back are parked as they are: whoever asks next gets them without their
// having been put away in between.
template <class P>
class BulkObjectPool {
public:
    BulkObjectPool(Function<P> createFn, Procedure<P> deactivateFn, Procedure<P> activateFn, Procedure<P> disposeFn,
                   int initSize)
        : pool_(std::move(createFn), std::move(deactivateFn), activateFn, disposeFn, initSize),
          tempPool_([this] { return pool_.pop(); }, {}, activateFn, disposeFn, 0) {
        pool_.init();
    }
    BulkObjectPool(const BulkObjectPool&) = delete;
    BulkObjectPool& operator=(const BulkObjectPool&) = delete;

    void beginBulkOp() { bulkMode_ = true; }
    void finishBulkOp() {
        bulkMode_ = false;
        while (tempPool_.count() > 0) pool_.push(tempPool_.pop());
    }
    void push(P obj) { (bulkMode_ ? tempPool_ : pool_).push(std::move(obj)); }
    P pop() { return (bulkMode_ ? tempPool_ : pool_).pop(); }
    void preload(int size) { pool_.preload(size); }
    void dispose() {
        tempPool_.dispose();
        pool_.dispose();
    }

private:
    ObjectPool<P> pool_, tempPool_;
    bool bulkMode_ = false;
};

}  // namespace pooling
}  // namespace TorqEngine
