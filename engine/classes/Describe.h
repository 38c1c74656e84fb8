// The one description of a class, written in its own source file:
//
//     void Button::Describe(ClassDescription<Button>& about) {
//         about.Base<Component>();
//         about.Field("label", &Button::label);          // templates set it, copies take it along
//         about.ForScripts();                            // what follows is open to scripts as well
//         about.Property("caption", &Button::Caption, &Button::SetCaption);
//         about.Operation("Press", &Button::Press);
//     }
//
// A folder registers its classes from one list: `RegisterClass<Button>("Button")`. Everything that a description names
// crosses through Convert.h; an operation may also be a lambda whose first parameter is the object.
#pragma once

#include <array>
#include <tuple>

#include "engine/classes/Convert.h"
#include "engine/scene/Component.h"

namespace engine {

/// As the last parameter of an operation: whatever else the caller gives, as many values as there are.
struct MoreArguments {
    // A view of the caller's values, not a copy, so an operation must not keep it beyond the call.
    std::span<const Value> values;
    std::vector<std::string> Texts() const {  ///< numbers become texts
        std::vector<std::string> texts;
        for (const Value& value : values) texts.push_back(Convert<std::string>::From(value, nullptr));
        return texts;
    }
};

/// Holds one argument for the time of a call. Lists taken by reference are written back to the caller's.
template <class Parameter>
struct Argument {
    using T = std::decay_t<Parameter>;
    // True for `T&`, false for `const T&` and plain `T`. Only such a parameter can carry changes
    // back to the caller.
    static constexpr bool isPlainReference =
        std::is_lvalue_reference_v<Parameter> && !std::is_const_v<std::remove_reference_t<Parameter>>;
    static constexpr bool isObject = std::is_base_of_v<Object, T>;

    explicit Argument(const Value& given) : given(given) {
        // A parameter of an Object class is held as a Ref, since the object itself must be neither
        // built nor copied here.
        if constexpr (isObject) value = Convert<Ref<T>>::From(given, nullptr);
        else value = Convert<T>::From(given, nullptr);
    }
    // Good for one use per call: a parameter taken by value is moved out of `value`, while a
    // reference parameter sees `value` itself, which is what WriteBack later reads.
    Parameter Pass() {
        if constexpr (isObject) return *value;
        else if constexpr (std::is_lvalue_reference_v<Parameter>) return value;
        else return static_cast<Parameter&&>(value);
    }
    void WriteBack() {
        if constexpr (isPlainReference && !isObject) WriteListBack(given, Convert<T>::To(value, Value()));
    }
    // Kept by reference, so the Value must outlive this Argument. The caller's span and the static
    // `none` in Take both do.
    const Value& given;
    std::conditional_t<isObject, Ref<T>, T> value;
};
template <>
struct Argument<MoreArguments> {
    // There is nothing to convert, so the span is held as given and WriteBack has no work.
    explicit Argument(std::span<const Value> given) : value{given} {}
    MoreArguments Pass() const { return value; }
    void WriteBack() {}
    MoreArguments value;
};

/// Any callable as an operation; `Self` is the class whose object comes first, or void.
template <class Self, class F, class R, class... Args>
class OperationOf final : public OperationInfo {
public:
    explicit OperationOf(F function) : function(std::move(function)) {}
    // SIZE_MAX stands for no upper limit. Otherwise it is the number of parameters, without the
    // object that comes first.
    size_t ArgumentCount() const override { return takesMore ? SIZE_MAX : sizeof...(Args); }
    bool Accepts(size_t position, const Value& argument) const override {
        // Nothing fits any parameter. With `(int, MoreArguments)` there are two parameters, so
        // from position 1 on every value is accepted, and only position 0 is checked by type.
        if (argument.IsNone() || (takesMore && position >= sizeof...(Args) - 1)) return true;
        // One check per parameter, chosen by position. The trailing nullptr keeps the array from
        // having no elements when there are no parameters; it must not be reached, so `position`
        // has to stay below ArgumentCount().
        static constexpr std::array<bool (*)(const Value&), sizeof...(Args) + 1> fits{&Fits<Args>..., nullptr};
        return fits[position](argument);
    }
    // `object` has lost its type and is cast straight back to Self, so it must have been a Self
    // pointer when it became void*. With Self void it is not used.
    Value Call(void* object, std::span<const Value> arguments, const Value& owner) const override {
        return CallWith(object, arguments, owner, std::index_sequence_for<Args...>());
    }

private:
    static constexpr bool takesMore = (std::is_same_v<Args, MoreArguments> || ...);

    template <class Parameter>
    static bool Fits(const Value& v) {
        using T = std::decay_t<Parameter>;
        if constexpr (std::is_same_v<T, MoreArguments>) return true;
        else if constexpr (std::is_base_of_v<Object, T>) return Convert<Ref<T>>::Fits(v);
        else return Convert<T>::Fits(v);
    }
    template <size_t... i>
    Value CallWith(void* object, std::span<const Value> arguments, const Value& owner,
                   std::index_sequence<i...>) const {
        // All arguments are converted before the call and stay in this tuple until the result is
        // made, so references passed to the function remain valid and can be written back.
        std::tuple<Argument<Args>...> held{Take<Args>(arguments, i)...};
        // The stated `-> R` matters: without it, a returned reference would decay to a copy.
        auto invoke = [&]() -> R {
            if constexpr (std::is_void_v<Self>) return function(std::get<i>(held).Pass()...);
            else return std::invoke(function, *static_cast<Self*>(object), std::get<i>(held).Pass()...);
        };
        if constexpr (std::is_void_v<R>) {
            invoke();
            (std::get<i>(held).WriteBack(), ...);
            return {};
        } else {
            // Binds to a returned reference instead of copying. Lists are written back before the
            // result is converted, so a result that refers to a changed argument is read after the
            // change.
            decltype(auto) result = invoke();
            (std::get<i>(held).WriteBack(), ...);
            // A result returned by value stands on its own and gets no owner. One returned by
            // reference may lie inside the object, so it is given the owner that came with the
            // call, or else one made from `object`.
            if constexpr (!std::is_reference_v<R>) return Convert<std::decay_t<R>>::To(result, Value());
            else return Convert<std::decay_t<R>>::To(result, owner.IsNone() ? Owner(object) : owner);
        }
    }
    template <class Parameter>
    static Argument<Parameter> Take(std::span<const Value> arguments, size_t at) {
        // Static because Argument keeps a reference to it. A missing argument is read as if
        // nothing had been given in its place.
        static const Value none;
        // Starting a subspan past the end is undefined, hence the min: for `(int, MoreArguments)`
        // called without arguments, `at` is 1 and the size 0, so the span starts at 0 and is
        // empty.
        if constexpr (std::is_same_v<Parameter, MoreArguments>)
            return Argument<Parameter>(arguments.subspan(std::min(at, arguments.size())));
        else return Argument<Parameter>(at < arguments.size() ? arguments[at] : none);
    }
    // An Object gets a counted Ref. Another class gets a Record whose shared pointer shares an
    // empty one: it points to the object but neither keeps it alive nor deletes it.
    static Value Owner(void* object) {
        if constexpr (std::is_void_v<Self>) return {};
        else if constexpr (std::is_base_of_v<Object, Self>) return Ref<Object>(static_cast<Self*>(object));
        else return Record{std::shared_ptr<void>(std::shared_ptr<void>(), object), &ClassInfo::Of<Self>()};
    }
    F function;
};

// A field that is a plain data member. The void pointers handed to its methods must point to a C,
// not to some base of it, as the casts adjust nothing.
template <class C, class T>
class MemberField final : public FieldInfo {
public:
    explicit MemberField(T C::*member) : member(member) {}
    Value Get(void* object, const Value& owner) const override {
        return Convert<T>::To(static_cast<C*>(object)->*member, owner);
    }
    // Setting a const member does nothing and raises no error; the check at compile time also lets
    // const members be described at all.
    void Set(void* object, const Value& value, const Resolver* resolver) const override {
        if constexpr (!std::is_const_v<T>) ReadInto(static_cast<C*>(object)->*member, value, resolver);
    }
    void Copy(void* to, const void* from, const CopyMap& copies) const override {
        if constexpr (!std::is_const_v<T>)
            Convert<T>::Copy(static_cast<C*>(to)->*member, static_cast<const C*>(from)->*member, copies);
    }

private:
    T C::*member;
};

// A field reached through callables, either member functions or lambdas taking the object. Setter
// is nullptr_t when there is none, and then Set and Copy do nothing.
template <class C, class Getter, class Setter>
class PropertyField final : public FieldInfo {
public:
    PropertyField(Getter get, Setter set) : get(std::move(get)), set(std::move(set)) {}
    Value Get(void* object, const Value& owner) const override {
        using R = std::invoke_result_t<const Getter&, C&>;
        using T = std::decay_t<R>;
        // Applies when the getter returns an lvalue reference to a type that is seen by reference,
        // and an owner is known. The script then gets a view of the real list instead of a
        // converted copy.
        if constexpr (std::is_lvalue_reference_v<R> && SeenByReference<T>)
            if (!owner.IsNone()) {  // the list may lie in another one
                // Calls the getter anew whenever it is run, rather than keeping an address. It
                // captures `this` and `object` as raw pointers, so both must outlive the Place.
                auto find = [this, object] { return const_cast<T*>(&std::invoke(get, *static_cast<C*>(object))); };
                return ViewOf(Place<T>(find, owner));
            }
        decltype(auto) result = std::invoke(get, *static_cast<C*>(object));
        // When the getter returns by value, `result` is a local of this method, so the owner is
        // withheld: nothing in it lies inside the object.
        return Convert<T>::To(result, std::is_reference_v<R> ? owner : Value());
    }
    void Set(void* object, const Value& value, const Resolver* resolver) const override {
        if constexpr (!std::is_same_v<Setter, std::nullptr_t>) {
            using T = std::decay_t<std::invoke_result_t<const Getter&, C&>>;
            // The value is converted to the type the getter returns, so the setter has to accept
            // that type.
            std::invoke(set, *static_cast<C*>(object), Convert<T>::From(value, resolver));
        }
    }
    /// Through the setter, so that it can take its effect; templates list few properties.
    void Copy(void* to, const void* from, const CopyMap& copies) const override {
        if constexpr (!std::is_same_v<Setter, std::nullptr_t>) {
            using T = std::decay_t<std::invoke_result_t<const Getter&, C&>>;
            // `original` is a copy of its own, and `copy` starts as a default value that Convert
            // fills using `copies`. T must therefore be default constructible. The const_cast is
            // there because getters are invoked on a non-const C.
            T original = std::invoke(get, *static_cast<C*>(const_cast<void*>(from))), copy{};
            Convert<T>::Copy(copy, original, copies);
            std::invoke(set, *static_cast<C*>(to), copy);
        }
    }

private:
    Getter get;
    Setter set;
};

// A field of the class rather than of an object: the object, owner and resolver arguments are
// ignored, and there is nothing to copy between objects.
template <class Getter, class Setter>
class StaticField final : public FieldInfo {
public:
    StaticField(Getter get, Setter set) : get(std::move(get)), set(std::move(set)) {}
    Value Get(void*, const Value&) const override {
        using Result = std::invoke_result_t<const Getter&>;
        // A getter returning a reference to such a type gives a live view. It has no owner, so
        // what it refers to must live on by itself.
        if constexpr (SeenByReference<std::remove_reference_t<Result>> && std::is_lvalue_reference_v<Result>)
            return ViewOf(Place(get(), Value()));
        else return Convert<std::decay_t<Result>>::To(get(), Value());
    }
    void Set(void*, const Value& value, const Resolver*) const override {
        if constexpr (!std::is_same_v<Setter, std::nullptr_t>)
            set(Convert<std::decay_t<std::invoke_result_t<const Getter&>>>::From(value, nullptr));
    }
    void Copy(void*, const void*, const CopyMap&) const override {}

private:
    Getter get;
    Setter set;
};

template <class C>
class ClassDescription {
public:
    explicit ClassDescription(ClassInfo& info) : info(info) {}

    /// Wanted when the class derives from another described class; plain components need not say so.
    template <class B>
    void Base() {
        static_assert(std::is_base_of_v<B, C>);
        // Describe runs after RegisterClass has put in its default base, so this one replaces it.
        info.base = &ClassInfo::Of<B>();
    }
    /// Members described from here on are open to scripts, and so is the class.
    void ForScripts() { isForScripts = info.isForScripts = true; }
    // Affects later members only; a class once opened to scripts stays open.
    void NotForScripts() { isForScripts = false; }
    /// Components of lower order get their per-frame callbacks first; 0 unless set.
    void Order(int order) { info.order = order; }

    // D may be a base of C: the member pointer converts to one of C, so a class can describe
    // members it inherits.
    template <class D, class T>
    void Field(const char* name, T D::*member) {
        auto field = std::make_unique<MemberField<C, T>>(member);
        field->isForTemplates = true;
        field->isReadOnly = std::is_const_v<T>;
        Add(name, std::move(field));
    }
    /// For scripts and calls by name only: neither stored in templates nor copied.
    template <class D, class T>
    void State(const char* name, T D::*member) {
        Add(name, std::make_unique<MemberField<C, T>>(member));
    }
    /// The member before this line: the game counts on it, so scripts can't set it to nil.
    void Needed() { info.fields.back()->isNeeded = true; }
    /// Read through `get`, written through `set`; templates may set it, copies take it along when `set` is given.
    template <class Getter, class Setter = std::nullptr_t>
    void Property(const char* name, Getter get, Setter set = nullptr) {
        // Leaving out `set` makes Setter nullptr_t, from which both flags below follow: read-only,
        // and not for templates.
        auto field = std::make_unique<PropertyField<C, Getter, Setter>>(get, set);
        field->isReadOnly = std::is_same_v<Setter, std::nullptr_t>;
        field->isForTemplates = !field->isReadOnly;
        Add(name, std::move(field));
    }
    template <class Getter, class Setter = std::nullptr_t>
    void StaticProperty(const char* name, Getter get, Setter set = nullptr) {
        auto field = std::make_unique<StaticField<Getter, Setter>>(get, set);
        field->isReadOnly = std::is_same_v<Setter, std::nullptr_t>;
        field->isStatic = true;
        Add(name, std::move(field));
    }
    // Keeps the pointer, so the variable must outlive the description. The getter states `-> T&`
    // because returning a copy would rule out the live view in StaticField::Get.
    template <class T>
    void StaticVariable(const char* name, T* variable) {
        StaticProperty(
            name, [variable]() -> T& { return *variable; }, [variable](T value) { *variable = std::move(value); });
    }

    /// A member operation, or a lambda that takes the object first. Several may share a name.
    template <class D, class R, class... Args>
    void Operation(const char* name, R (D::*member)(Args...)) {
        // Self is C even if the member belongs to a base D, because the object pointer at call
        // time is a C.
        AddOperation<C, R, Args...>(name, member);
    }
    template <class D, class R, class... Args>
    void Operation(const char* name, R (D::*member)(Args...) const) {
        AddOperation<C, R, Args...>(name, member);
    }
    // Takes lambdas. `&F::operator()` must name one const function, so generic, overloaded or
    // mutable ones don't compile.
    template <class F>
        requires(!std::is_member_function_pointer_v<F>)
    void Operation(const char* name, F function) {
        // The third argument is never called; it only lets the compiler deduce the result and
        // parameter types.
        AddLambda(name, function, &F::operator());
    }

    template <class R, class... Args>
    void StaticOperation(const char* name, R (*function)(Args...)) {
        AddOperation<void, R, Args...>(name, function)->isStatic = true;
    }
    template <class F>
        requires(!std::is_pointer_v<F>)
    void StaticOperation(const char* name, F function) {
        AddStaticLambda(name, function, &F::operator());
    }

    /// Lets scripts make one.
    template <class... Args>
    void Constructor() {
        // Each argument arrives by the type named in Args and is then handed on as an lvalue, so
        // the constructor copies rather than moves from it.
        auto make = [](Args... args) { return std::make_shared<C>(args...); };
        // Self is void because there is no object yet. Calling this several times with other Args
        // adds one constructor for each.
        auto operation = std::make_unique<OperationOf<void, decltype(make), std::shared_ptr<C>, Args...>>(make);
        operation->isForScripts = isForScripts;
        info.constructors.push_back(std::move(operation));
    }

private:
    // The script flag is taken at this moment, which is why the order of lines in Describe
    // matters.
    void Add(const char* name, std::unique_ptr<FieldInfo> field) {
        field->name = name;
        field->isForScripts = isForScripts;
        info.fields.push_back(std::move(field));
    }
    template <class Self, class R, class... Args, class F>
    OperationInfo* AddOperation(const char* name, F function) {
        info.operations.push_back(std::make_unique<OperationOf<Self, F, R, Args...>>(std::move(function)));
        info.operations.back()->name = name;
        info.operations.back()->isForScripts = isForScripts;
        // The class info owns the operation. The returned pointer stays good as the list grows,
        // since the list moves only the owning pointers.
        return info.operations.back().get();
    }
    template <class F, class R, class Self, class... Args>
    void AddLambda(const char* name, F function, R (F::*)(Self, Args...) const) {
        // Self, the lambda's first parameter, is dropped from the argument list. CallWith passes a
        // C& there, so that parameter has to accept one.
        AddOperation<C, R, Args...>(name, function);
    }
    template <class F, class R, class... Args>
    void AddStaticLambda(const char* name, F function, R (F::*)(Args...) const) {
        AddOperation<void, R, Args...>(name, function)->isStatic = true;
    }

    ClassInfo& info;
    bool isForScripts = false;
};

/// Makes a class known under its name. Twice is fine: the engine may start again in one process.
template <class C>
void RegisterClass(const char* name) {
    ClassInfo& info = ClassInfo::Of<C>();
    // A name already set marks a class as registered. Going on would add its fields and operations
    // a second time.
    if (!info.name.empty()) return;
    info.name = name;
    if constexpr (std::is_base_of_v<Asset, C> && !std::is_same_v<Asset, C>) info.base = &ClassInfo::Of<Asset>();
    if constexpr (std::is_base_of_v<Object, C>) {
        // Bases are set from general to special and the last one stands. A component gets Object
        // here, then Component further down, and then whatever Describe names with Base.
        if (!std::is_same_v<Object, C>) info.base = &ClassInfo::Of<Object>();
        // Abstract classes and those without a default constructor are still registered, but get
        // no maker.
        if constexpr (std::is_default_constructible_v<C> && !std::is_abstract_v<C>)
            info.makeObject = []() -> Object* {
                auto* object = new C;
                ClassInfo::SetDynamicClass(*object, ClassInfo::Of<C>());
                return object;
            };
    } else if constexpr (std::is_default_constructible_v<C> && !std::is_abstract_v<C>) {
        // The shared_ptr<void> remembers how to delete a C, so the record is destroyed properly
        // without its type being known.
        info.makeRecord = []() -> std::shared_ptr<void> { return std::make_shared<C>(); };
    }
    // Comes after the Object default, which would otherwise remain the base of an asset class.
    if constexpr (std::is_base_of_v<Asset, C> && !std::is_same_v<Asset, C>) info.base = &ClassInfo::Of<Asset>();
    if constexpr (std::is_base_of_v<Component, C>) {
        if (!std::is_same_v<Component, C>) info.base = &ClassInfo::Of<Component>();
        // An inherited function's pointer has the type of the class that declares it. If C and its
        // bases leave OnFrame alone, `&C::OnFrame` is a pointer into Component and the types
        // match; an override in C or in a class between them changes the type, and the bit is set.
        auto has = [&](auto own, auto inherited, ComponentCallback bit) {
            if (!std::is_same_v<decltype(own), decltype(inherited)>) info.callbacks |= bit;
        };
        has(&C::OnFrame, &Component::OnFrame, hasFrame);
        has(&C::OnLateFrame, &Component::OnLateFrame, hasLateFrame);
        has(&C::OnFixedStep, &Component::OnFixedStep, hasFixedStep);
        has(&C::OnGui, &Component::OnGui, hasGui);
        has(&C::OnStart, &Component::OnStart, hasStart);
        has(&C::OnQuit, &Component::OnQuit, hasQuit);
        // The three trigger callbacks share one bit, so overriding one of them is enough to set
        // it. The contact callbacks do the same.
        has(&C::OnTriggerEnter, &Component::OnTriggerEnter, hasTriggers);
        has(&C::OnTriggerStay, &Component::OnTriggerStay, hasTriggers);
        has(&C::OnTriggerExit, &Component::OnTriggerExit, hasTriggers);
        has(&C::OnContactEnter, &Component::OnContactEnter, hasContacts);
        has(&C::OnContactStay, &Component::OnContactStay, hasContacts);
        has(&C::OnContactExit, &Component::OnContactExit, hasContacts);
    }
    // An inherited Describe that takes a ClassDescription of the base doesn't match, so its
    // members aren't added twice. A Describe that can't be called from here is passed over without
    // an error.
    if constexpr (requires(ClassDescription<C>& about) { C::Describe(about); }) {
        ClassDescription<C> about(info);
        C::Describe(about);
    }
    // Added last, once base, callbacks and members are filled in.
    ClassInfo::Add(info, &typeid(C));
}

/// Names the values of an enumeration; files write the names, scripts read them as `Type.value`.
template <class E>
void RegisterEnum(const char* name, std::initializer_list<std::pair<const char*, E>> values) {
    ClassInfo& info = ClassInfo::Of<E>();
    if (!info.name.empty()) return;
    info.name = name;
    info.isForScripts = true;
    // Values are stored as int, so an enumeration's values should fit in one. For `{left, right}`
    // counted from zero, the constants are left 0 and right 1.
    for (auto& [constant, value] : values) info.constants.emplace_back(constant, int(value));
    ClassInfo::Add(info);
}

}  // namespace engine
