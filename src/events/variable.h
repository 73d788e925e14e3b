#pragma once

#include "events/smart_event.h"

namespace TorqEngine {
inline namespace datastructure {

// A value that can be followed but not set.
template <class T>
class IVariable : public Object {
public:
    // Subscribes until `unhandle`.
    virtual void handle(Procedure<T> handler) = 0;
    // Subscribes for as long as the caller holds the handle.
    [[nodiscard]] virtual Ref<Registration> explicitHandle(Procedure<T> handler) = 0;
    virtual void unhandle() = 0;
    virtual const T& getValue() const = 0;
};

// One observable value. Every assignment is announced, also of an equal value.
template <class T>
class Variable : public IVariable<T> {
public:
    explicit Variable(T value = {}) : value_(std::move(value)) {}

    void handle(Procedure<T> handler) override { registrations_.addRegistration(event_.register_(std::move(handler))); }
    [[nodiscard]] Ref<Registration> explicitHandle(Procedure<T> handler) override {
        return event_.register_(std::move(handler));
    }
    void unhandle() override { registrations_.unregister(); }
    const T& getValue() const override { return value_; }

    virtual void setValue(T newValue) {
        const auto pin = this->weak_from_this().lock();  // a handler may drop the variable
        value_ = newValue;
        event_.fire(newValue);  // the same to every handler, also when one of them sets the next value
    }
    void setValueNoTrigger(T newValue) { value_ = std::move(newValue); }

    // Ends every subscription, those of `explicitHandle` too. The variable stays usable.
    void clear() {
        unhandle();
        event_.clear();
    }
    void dispose() { clear(); }

private:
    T value_;
    SmartEvent<T> event_;  // without an owner: a variable's own handlers must not keep it alive
    RegistrationGroup registrations_;
};

// `a + b` of two variables changes and returns a; with a plain number it only calculates.
template <class N>
class NumberVariable : public Variable<N> {
public:
    using Variable<N>::Variable;
    operator N() const { return this->getValue(); }

    friend NumberVariable& operator+(NumberVariable& a, const NumberVariable& b) {
        a.setValue(a.getValue() + b.getValue());
        return a;
    }
    friend NumberVariable& operator-(NumberVariable& a, const NumberVariable& b) {
        a.setValue(a.getValue() - b.getValue());
        return a;
    }
};

using VariableInt = NumberVariable<std::int32_t>;
using VariableFloat = NumberVariable<float>;
using VariableDouble = NumberVariable<double>;

// Long values read as doubles, and so does the difference to a plain number.
class VariableLong : public Variable<std::int64_t> {
public:
    using Variable::Variable;
    operator double() const { return static_cast<double>(getValue()); }

    friend VariableLong& operator+(VariableLong& a, const VariableLong& b) {
        a.setValue(a.getValue() + b.getValue());
        return a;
    }
    friend VariableLong& operator-(VariableLong& a, const VariableLong& b) {
        a.setValue(a.getValue() - b.getValue());
        return a;
    }
    template <std::integral N>
    friend std::int64_t operator+(const VariableLong& a, N b) {
        return a.getValue() + b;
    }
};

}  // namespace datastructure
}  // namespace TorqEngine
