// Ordered lists of callbacks that can be compared and removed: events, click handlers, completion callbacks.
#pragma once

#include <concepts>
#include <memory>
#include <vector>

#include "engine/base/Log.h"
#include "engine/base/Ref.h"

namespace engine {

/// One thing to call. Script functions derive from it as well.
template <class... Args>
class Callback {
public:
    virtual ~Callback() = default;
    virtual void Call(Args... args) = 0;
    virtual bool Equals(const Callback& other) const { return this == &other; }
    virtual bool IsGone() const { return false; }  ///< its object was destroyed: skip and drop it
};

/// Callbacks run in the order in which they were added, over a snapshot: each may add, remove and raise again. An
/// error ends only the callback it came from. A delegate is also the type of a single callback parameter; made from a
/// function, a lambda, or an object and one of its members.
template <class... Args>
class Delegate {
public:
    using Entry = std::shared_ptr<Callback<Args...>>;

    Delegate() = default;
    Delegate(std::nullptr_t) {}
    explicit Delegate(Entry entry) { Add(std::move(entry)); }
    Delegate(void (*function)(Args...)) {
        if (function) Add(std::make_shared<Function>(function));
    }
    /// Each lambda has an identity of its own: keep the delegate to remove it again.
    template <class F>
        requires(std::invocable<F&, Args...> && !std::is_pointer_v<std::decay_t<F>> &&
                 !std::same_as<std::decay_t<F>, Delegate>)
    Delegate(F&& closure) {
        Add(std::make_shared<Closure<std::decay_t<F>>>(std::forward<F>(closure)));
    }
    template <class T, class U>
        requires std::derived_from<T, U>
    Delegate(T* object, void (U::*member)(Args...)) {
        Add(std::make_shared<Member<T, U>>(object, member));
    }

    bool IsSet() const { return entries && !entries->empty(); }
    explicit operator bool() const { return IsSet(); }
    size_t Count() const { return entries ? entries->size() : 0; }

    void Add(const Delegate& other) {
        if (other.entries)
            for (auto& entry : *other.entries) Add(entry);
    }
    template <class T, class U>
    void Add(T* object, void (U::*member)(Args...)) {
        Add(Delegate(object, member));
    }
    void Add(Entry entry) {
        auto next = std::make_shared<List>(entries ? *entries : List());
        next->push_back(std::move(entry));
        entries = std::move(next);
    }
    /// Removes the last run of callbacks equal to `other`'s; without one nothing changes.
    void Remove(const Delegate& other) {
        if (!entries || !other.IsSet() || other.Count() > Count()) return;
        const List &all = *entries, &sought = *other.entries;
        for (size_t at = all.size() - sought.size() + 1; at-- > 0;) {
            bool isEqual = true;
            for (size_t i = 0; i < sought.size() && isEqual; ++i) isEqual = AreEqual(*all[at + i], *sought[i]);
            if (!isEqual) continue;
            auto next = std::make_shared<List>(all);
            next->erase(next->begin() + at, next->begin() + at + sought.size());
            entries = std::move(next);
            return;
        }
    }
    template <class T, class U>
    void Remove(T* object, void (U::*member)(Args...)) {
        Remove(Delegate(object, member));
    }
    void Clear() { entries.reset(); }

    void operator()(Args... args) const {
        auto snapshot = entries;
        if (!snapshot) return;
        bool hasGone = false;
        for (auto& entry : *snapshot) {
            if (entry->IsGone()) hasGone = true;
            else Guarded("callback", [&] { entry->Call(args...); });
        }
        if (hasGone && entries == snapshot) DropGone();
    }

    template <class Visit>
    void ForEach(Visit&& visit) const {
        if (auto snapshot = entries)
            for (auto& entry : *snapshot) visit(entry);
    }

    friend bool operator==(const Delegate& a, const Delegate& b) {
        if (a.Count() != b.Count()) return false;
        for (size_t i = 0; i < a.Count(); ++i)
            if (!AreEqual(*(*a.entries)[i], *(*b.entries)[i])) return false;
        return true;
    }

private:
    using List = std::vector<Entry>;

    static bool AreEqual(const Callback<Args...>& a, const Callback<Args...>& b) { return &a == &b || a.Equals(b); }

    void DropGone() const {
        auto next = std::make_shared<List>();
        for (auto& entry : *entries)
            if (!entry->IsGone()) next->push_back(entry);
        entries = std::move(next);
    }

    struct Function : Callback<Args...> {
        explicit Function(void (*function)(Args...)) : function(function) {}
        void Call(Args... args) override { function(args...); }
        bool Equals(const Callback<Args...>& other) const override {
            auto* same = dynamic_cast<const Function*>(&other);
            return same && same->function == function;
        }
        void (*function)(Args...);
    };
    template <class F>
    struct Closure : Callback<Args...> {
        explicit Closure(F closure) : closure(std::move(closure)) {}
        void Call(Args... args) override { closure(args...); }
        F closure;
    };
    template <class T, class U>
    struct Member : Callback<Args...> {
        static constexpr bool isEngineObject = std::derived_from<T, Object>;
        using Pointer = std::conditional_t<isEngineObject, Ref<T>, T*>;

        Member(T* object, void (U::*member)(Args...)) : object(object), member(member) {}
        void Call(Args... args) override { ((*object).*member)(args...); }
        bool IsGone() const override { return !object; }
        bool Equals(const Callback<Args...>& other) const override {
            auto* same = dynamic_cast<const Member*>(&other);
            return same && same->object == object && same->member == member;
        }
        Pointer object;
        void (U::*member)(Args...);
    };

    mutable std::shared_ptr<const List> entries;
};

}  // namespace engine
