// How each type of the program turns into a Value and back. Included where classes are described, nowhere else.
#pragma once

#include <algorithm>
#include <array>
#include <concepts>
#include <functional>
#include <limits>
#include <optional>

#include "engine/base/Curve.h"
#include "engine/base/Delegate.h"
#include "engine/base/Text.h"
#include "engine/classes/ClassInfo.h"
#include "engine/script/ScriptRoutine.h"

namespace engine {

// A declaration is enough for the is_base_of tests below, which need a complete type only for the
// derived side.
class Asset;

// A type of its own lets a handler tell a value of the wrong kind from other failures, while code
// that catches Error still gets it.
struct WrongKind : Error {
    using Error::Error;
};
// Being noreturn, it can end a function that returns a value without a dummy return after it.
[[noreturn]] void ThrowWrongKind(const char* wanted, const Value& given);
void CheckOwner(const Value& owner);  ///< throws when what a list belongs to is gone
/// Puts the items of a changed copy back into the caller's list, or into a script's plain table.
void WriteListBack(const Value& to, const Value& changed);
double NumberOf(const Value& value);  ///< none is 0; throws for anything that is no number
// Cuts fractions towards zero, gives 0 for NaN and clamps huge numbers to what int64_t can hold.
int64_t WholeNumberOf(const Value& value);
int EnumerationOf(const ClassInfo& type, const Value& value);  ///< a number or the constant's name
Color ColorOf(const Value& value);                             ///< also "#rrggbb", "#rrggbbaa" and lists of numbers
Curve CurveOf(const Value& value);
// The list must have exactly `count` items; maps and other lengths throw.
std::vector<float> FloatsOf(const Value& value, size_t count);
// Entries that fail are logged and skipped, so the caller gets no exception for them and the field
// keeps its value.
void FillFields(const ClassInfo& type, void* object, const Container& from, const Resolver* resolver);
// Both pointers must be to objects of `type`. Fields not marked for templates stay as they are in
// `to`.
void CopyFields(const ClassInfo& type, void* to, const void* from, const CopyMap& copies);

/// `To` makes a value, `From` reads one, `Fits` chooses between overloads, `Copy` copies a field of a template.
/// A type without a conversion does not compile into a description.
template <class T>
struct Convert;

// Ignores the copy map, which suits types that hold no reference to redirect into the copied
// objects.
template <class T>
struct PlainCopy {
    static void Copy(T& to, const T& from, const CopyMap&) { to = from; }
};

template <>
struct Convert<Value> : PlainCopy<Value> {
    static Value To(const Value& v, const Value&) { return v; }
    static Value From(const Value& v, const Resolver*) { return v; }
    // Takes any argument, so among overloads with equally many parameters it has to be declared
    // after the more specific ones to give them a chance.
    static bool Fits(const Value&) { return true; }
};

template <>
struct Convert<bool> : PlainCopy<bool> {
    static Value To(bool v, const Value&) { return v; }
    // None and 0 read as false, other numbers as true; text throws through NumberOf.
    static bool From(const Value& v, const Resolver*) {
        if (auto* b = v.As<bool>()) return *b;
        return NumberOf(v) != 0;
    }
    // Stricter than From: a number can be read as a bool, but it does not select an overload that
    // wants one.
    static bool Fits(const Value& v) { return v.As<bool>(); }
};

template <class T>
    requires(std::integral<T> && !std::same_as<T, bool>)
struct Convert<T> : PlainCopy<T> {
    // Whole numbers of all widths cross as int64_t, so readers have one type to ask for.
    static Value To(T v, const Value&) { return int64_t(v); }
    // Clamped to the range of int64_t, not to that of T: 300 read into a uint8_t wraps to 44.
    static T From(const Value& v, const Resolver*) { return T(WholeNumberOf(v)); }
    static bool Fits(const Value& v) { return v.As<int64_t>() || v.As<double>(); }
};

template <std::floating_point T>
struct Convert<T> : PlainCopy<T> {
    static Value To(T v, const Value&) { return double(v); }
    static T From(const Value& v, const Resolver*) { return T(NumberOf(v)); }
    // The same test as for whole numbers, so overloads that differ only in int against float are
    // told apart by their order of declaration, not by the argument.
    static bool Fits(const Value& v) { return v.As<int64_t>() || v.As<double>(); }
};

template <class T>
    requires std::is_enum_v<T>
struct Convert<T> : PlainCopy<T> {
    // Crosses as its number; names are understood on the way in only.
    static Value To(T v, const Value&) { return int64_t(v); }
    static T From(const Value& v, const Resolver*) { return T(EnumerationOf(ClassInfo::Of<T>(), v)); }
    // A constant's name can be read by From but does not fit here, so that text selects an
    // overload that takes text.
    static bool Fits(const Value& v) { return v.As<int64_t>() || v.As<double>(); }
};

template <>
struct Convert<std::string> : PlainCopy<std::string> {
    static Value To(const std::string& v, const Value&) { return v; }
    // Numbers turn into text, which also lets FillFields read a key that was written as a number.
    // A bool or an object throws.
    static std::string From(const Value& v, const Resolver*) {
        if (v.IsNone()) return {};
        if (auto* text = v.As<std::string>()) return *text;
        if (auto* number = v.As<int64_t>()) return ToText(*number);
        if (auto* number = v.As<double>()) return ToText(*number);
        ThrowWrongKind("text", v);
    }
    // A number does not fit, although From would read it, so an overload that takes numbers gets
    // it.
    static bool Fits(const Value& v) { return v.As<std::string>(); }
};

template <>
struct Convert<const char*> {  ///< results only
    // There is no From: the pointer would refer to text that nobody keeps. A null pointer becomes
    // none rather than empty text.
    static Value To(const char* v, const Value&) { return v ? Value(v) : Value(); }
};

template <class T>
struct Convert<std::optional<T>> : PlainCopy<std::optional<T>> {
    static Value To(const std::optional<T>& v, const Value& owner) { return v ? Convert<T>::To(*v, owner) : Value(); }
    // None is the empty state, so it has to be caught before T's own conversion, which for a
    // number would turn it into 0.
    static std::optional<T> From(const Value& v, const Resolver* resolver) {
        if (v.IsNone()) return std::nullopt;
        return Convert<T>::From(v, resolver);
    }
    static bool Fits(const Value& v) { return Convert<T>::Fits(v); }
};

/// Script functions and tables, and lists of any kind, as they are.
template <>
struct Convert<std::shared_ptr<ScriptValue>> : PlainCopy<std::shared_ptr<ScriptValue>> {
    // A function or table whose script is gone is handed out as none, so the receiver has just one
    // case of absence to test.
    static Value To(const std::shared_ptr<ScriptValue>& v, const Value&) {
        return v && !v->IsGone() ? Value(v) : Value();
    }
    static std::shared_ptr<ScriptValue> From(const Value& v, const Resolver*) {
        if (v.IsNone()) return nullptr;
        if (auto* script = v.As<std::shared_ptr<ScriptValue>>()) return *script;
        ThrowWrongKind("script function or table", v);
    }
    // Tables fit as well as functions, since one type stands for both.
    static bool Fits(const Value& v) { return v.As<std::shared_ptr<ScriptValue>>(); }
};
template <>
struct Convert<std::shared_ptr<Container>> : PlainCopy<std::shared_ptr<Container>> {
    static Value To(const std::shared_ptr<Container>& v, const Value&) { return v ? Value(v) : Value(); }
    static std::shared_ptr<Container> From(const Value& v, const Resolver*) {
        if (v.IsNone()) return nullptr;
        // The pointer is handed on, not the items: whoever receives it changes the same container.
        if (auto* list = v.As<std::shared_ptr<Container>>()) return *list;
        ThrowWrongKind("list or map", v);
    }
    static bool Fits(const Value& v) { return v.As<std::shared_ptr<Container>>(); }
};

/// A routine that the program made but did not start, or a script function that becomes one.
template <>
struct Convert<Routine> {
    // Takes a non-const reference because the routine is moved out of `v` and into the record.
    static Value To(Routine& v, const Value&) {
        return v ? Value(Record{std::make_shared<Routine>(std::move(v)), &ClassInfo::Of<Routine>()}) : Value();
    }
    static Routine From(const Value& v, const Resolver*) {
        if (v.IsNone()) return {};
        // A function is tested for before the record, and a script table falls through to the
        // throw below.
        if (auto* script = v.As<std::shared_ptr<ScriptValue>>(); script && (*script)->IsFunction())
            return RoutineOf(*script);
        auto* record = v.As<Record>();
        if (!record || record->type != &ClassInfo::Of<Routine>()) ThrowWrongKind("routine or function", v);
        // The move empties the shared record, so a second reader of the same record no longer
        // finds the routine in it.
        return std::move(*static_cast<Routine*>(record->object.get()));  // a routine runs once
    }
    static bool Fits(const Value& v) {
        if (auto* script = v.As<std::shared_ptr<ScriptValue>>()) return (*script)->IsFunction();
        auto* record = v.As<Record>();
        return record && record->type == &ClassInfo::Of<Routine>();
    }
};

/// Small values that cross whole; files write them as a list of numbers.
template <class T, size_t count>
struct ConvertNumbers : PlainCopy<T> {
    static Value To(const T& v, const Value&) { return v; }
    static T From(const Value& v, const Resolver*) {
        // The type itself is asked for first, as scripts pass it whole; a list then has to have
        // exactly `count` numbers.
        if (auto* same = v.As<T>()) return *same;
        if (v.IsNone()) return {};
        auto n = FloatsOf(v, count);
        // The branches are discarded at compile time, because braces with too many numbers would
        // not compile for the smaller types.
        if constexpr (count == 2) return T{n[0], n[1]};
        else if constexpr (count == 3) return T{n[0], n[1], n[2]};
        else return T{n[0], n[1], n[2], n[3]};
    }
    // A list of numbers does not fit, although From reads one; it is a form for files, not for
    // choosing an overload.
    static bool Fits(const Value& v) { return v.As<T>(); }
};
template <>
struct Convert<Vector2> : ConvertNumbers<Vector2, 2> {};
template <>
struct Convert<Vector3> : ConvertNumbers<Vector3, 3> {};
template <>
struct Convert<Vector4> : ConvertNumbers<Vector4, 4> {};
template <>
struct Convert<Rect> : ConvertNumbers<Rect, 4> {};
template <>
struct Convert<Quaternion> : PlainCopy<Quaternion> {
    static Value To(const Quaternion& v, const Value&) { return v; }
    /// Files write Euler angles.
    static Quaternion From(const Value& v, const Resolver*) {
        // A whole quaternion passes unchanged. A list is taken as three angles, so writing the
        // four components throws.
        if (auto* same = v.As<Quaternion>()) return *same;
        if (v.IsNone()) return {};
        auto n = FloatsOf(v, 3);
        return Quaternion::Euler(n[0], n[1], n[2]);
    }
    static bool Fits(const Value& v) { return v.As<Quaternion>(); }
};
template <>
struct Convert<Color> : PlainCopy<Color> {
    static Value To(const Color& v, const Value&) { return v; }
    static Color From(const Value& v, const Resolver*) { return ColorOf(v); }
    static bool Fits(const Value& v) { return v.As<Color>(); }
};
template <>
struct Convert<Color32> : PlainCopy<Color32> {
    // Widened to Color, so scripts meet one colour type; for the same reason Fits asks for Color
    // and not for Color32.
    static Value To(const Color32& v, const Value&) { return Color(v); }
    static Color32 From(const Value& v, const Resolver*) { return ColorOf(v); }
    static bool Fits(const Value& v) { return v.As<Color>(); }
};

/// Files write a number that never changes, or keys: [time, value], joined by straight lines, or
/// [time, value, slope before, slope after].
template <>
struct Convert<Curve> : PlainCopy<Curve> {
    // The record holds a copy, so changing it leaves the field alone until the curve is assigned
    // back.
    static Value To(const Curve& v, const Value&) {
        return Record{std::make_shared<Curve>(v), &ClassInfo::Of<Curve>()};
    }
    static Curve From(const Value& v, const Resolver*) { return CurveOf(v); }
    static bool Fits(const Value& v) {
        auto* record = v.As<Record>();
        return record && record->type == &ClassInfo::Of<Curve>();
    }
};

/// Handles and bare pointers to scene objects and components. Files name the target by its path.
template <class T>
struct Convert<Ref<T>> {
    // Whatever T is, the value holds a Ref<Object>, which is the one handle type that From and
    // Fits ask for.
    static Value To(const Ref<T>& v, const Value&) { return v ? Value(Ref<Object>(v.Get())) : Value(); }
    static Ref<T> From(const Value& v, const Resolver* resolver) {
        if (v.IsNone()) return {};
        const ClassInfo& type = ClassInfo::Of<T>();
        if (auto* object = v.As<Ref<Object>>()) {
            // A handle to something gone reads as empty. This has to come before the class is
            // asked for, which needs a live object.
            if (!*object) return {};
            if (!(*object)->Class().DerivesFrom(type)) ThrowWrongKind(type.name.c_str(), v);
            return static_cast<T*>(object->Get());
        }
        auto* path = v.As<std::string>();
        // A path can be followed only with a resolver, so text without one is of the wrong kind.
        if (!path || !resolver) ThrowWrongKind(type.name.c_str(), v);
        // Nothing checks the class again after this cast; it relies on FindObject honouring the
        // type it was given.
        return static_cast<T*>(resolver->FindObject(*path, type));
    }
    static bool Fits(const Value& v) {
        auto* object = v.As<Ref<Object>>();
        // An empty handle fits every handle type, in step with From, which reads it as empty.
        return object && (!*object || (*object)->Class().DerivesFrom(ClassInfo::Of<T>()));
    }
    // CopyOf decides which object the copy refers to. Plain assignment would leave a copied object
    // pointing at parts of its template. The cast expects an object of the same class back.
    static void Copy(Ref<T>& to, const Ref<T>& from, const CopyMap& copies) {
        to = from ? static_cast<T*>(copies.CopyOf(from.Get())) : nullptr;
    }
};
template <std::derived_from<Object> T>
struct Convert<T*> {
    static Value To(T* v, const Value&) { return v ? Value(Ref<Object>(v)) : Value(); }
    // The handle ends with this call. The bare pointer does not notice when its object goes, so it
    // must not be kept.
    static T* From(const Value& v, const Resolver* resolver) { return Convert<Ref<T>>::From(v, resolver).Get(); }
    static bool Fits(const Value& v) { return Convert<Ref<T>>::Fits(v); }
};
template <std::derived_from<Object> T>
struct Convert<T> {
    // Objects cross by reference, and there is no From, so they can be results but not parameters
    // by value.
    static Value To(const T& v, const Value&) { return Ref<Object>(&v); }
};

/// Plain objects. Assets are shared between copies and named in files; other records are copied with their owner.
template <class T>
struct Convert<std::shared_ptr<T>> {
    // Assets are not filled in place by Into and not duplicated by Copy, since others use the same
    // one.
    static constexpr bool isAsset = std::is_base_of_v<Asset, T>;

    // Of(*v) names the class the object really is where that is registered, so members of a
    // derived class can be reached through a pointer to its base.
    static Value To(const std::shared_ptr<T>& v, const Value&) {
        if (!v) return {};
        return Record{std::const_pointer_cast<std::remove_const_t<T>>(v), &ClassInfo::Of(*v)};
    }
    static std::shared_ptr<T> From(const Value& v, const Resolver* resolver) {
        const ClassInfo& type = ClassInfo::Of<std::remove_const_t<T>>();
        if (v.IsNone()) return nullptr;
        if (auto* record = v.As<Record>()) {
            if (!record->type->DerivesFrom(type)) ThrowWrongKind(type.name.c_str(), v);
            // A cast from void moves no address, so a described base has to lie at the very start
            // of the derived object. ClassInfo::Of tests the same before it names a derived class.
            return std::static_pointer_cast<T>(record->object);
        }
        if (auto* name = v.As<std::string>(); name && resolver)
            return std::static_pointer_cast<T>(resolver->FindAsset(*name, type));
        // With a resolver, a class that has makeRecord is enough. Without one it must also list a
        // constructor, so a script cannot get round a class that offers none by passing a map.
        bool canBeMade = type.makeRecord && (resolver || !type.constructors.empty());  // not each by scripts
        if (auto* map = v.As<std::shared_ptr<Container>>(); map && canBeMade) {
            // Made with its defaults first, then filled: an entry that fails is logged, and the
            // record still comes back.
            auto made = type.makeRecord();
            FillFields(type, made.get(), **map, resolver);
            return std::static_pointer_cast<T>(made);
        }
        ThrowWrongKind(type.name.c_str(), v);
    }
    static bool Fits(const Value& v) {
        auto* record = v.As<Record>();
        return record && record->type->DerivesFrom(ClassInfo::Of<std::remove_const_t<T>>());
    }
    /// A map changes only the fields it names, so that the rest keeps what the constructor chose.
    static void Into(std::shared_ptr<T>& to, const Value& v, const Resolver* resolver) {
        // Filling in place keeps the pointer, so others that share the record see the change. With
        // nothing there yet, an asset, or a value that is no map, the pointer itself is replaced.
        auto* map = v.As<std::shared_ptr<Container>>();
        if (to && map && !isAsset) FillFields(ClassInfo::Of<std::remove_const_t<T>>(), to.get(), **map, resolver);
        else to = From(v, resolver);
    }
    static void Copy(std::shared_ptr<T>& to, const std::shared_ptr<T>& from, const CopyMap& copies) {
        const ClassInfo& type = ClassInfo::Of<std::remove_const_t<T>>();
        // Without makeRecord there is no way to build a second one, so such a record is shared
        // like an asset.
        if (isAsset || !from || !type.makeRecord) {
            to = from;
            return;
        }
        // The copy gets a record of its own, so later changes to one do not reach the other.
        // Fields not marked for templates keep what the constructor chose.
        auto made = type.makeRecord();
        CopyFields(type, made.get(), from.get(), copies);
        to = std::static_pointer_cast<T>(made);
    }
};
/// Objects that somebody else owns for as long as the program runs: singletons, table rows.
template <class T>
    requires(!std::derived_from<T, Object> && std::is_class_v<T>)
struct Convert<T*> {
    static Value To(T* v, const Value& owner) {
        if (!v) return {};
        auto* target = const_cast<std::remove_const_t<T>*>(v);
        auto* record = owner.As<Record>();
        // This shared_ptr points at the target but shares ownership of the owner's record, so a
        // part keeps the whole alive. Without a record as owner it owns nothing, and the target
        // must live on by itself.
        return Record{std::shared_ptr<void>(record ? record->object : nullptr, target), &ClassInfo::Of(*v)};
    }
    static T* From(const Value& v, const Resolver* resolver) {
        if (v.As<std::shared_ptr<Container>>())  // what would be made of it has no owner
            ThrowWrongKind(ClassInfo::Of<std::remove_const_t<T>>().name.c_str(), v);
        // The shared_ptr is dropped here, so somebody else has to hold the object already: the
        // record in `v`, or whoever keeps the named asset.
        return Convert<std::shared_ptr<T>>::From(v, resolver).get();
    }
    static bool Fits(const Value& v) { return Convert<std::shared_ptr<T>>::Fits(v); }
};

/// Whoever walks along records looks at each of them, so a script can't leave a place in a list or map empty; but for
/// records that say `static constexpr bool mayBeMissing = true;`.
template <class T>
inline constexpr bool isNeededItem = std::is_pointer_v<T>;
// Only the presence of mayBeMissing counts, not its value. Pointers to assets may be empty without
// it.
template <class T>
inline constexpr bool isNeededItem<std::shared_ptr<T>> = !std::is_base_of_v<Asset, T> && !requires { T::mayBeMissing; };

template <class T>
T ItemFrom(const Value& v, const Resolver* resolver) {
    // No resolver means that the value does not come from a file, so this stops scripts while a
    // file may still leave a place empty.
    if (isNeededItem<T> && v.IsNone() && !resolver) throw WrongKind("a list or map of records has no empty places");
    return Convert<T>::From(v, resolver);
}

/// Where a list or map lies that is seen by reference: in an object, or in another list or map. That one may move or drop
/// it at any time, so it is looked for at each use.
template <class Items>
class Place {
public:
    // Captures the address, so `items` has to stay where it is for as long as the owner lives. For
    // lists inside other lists, use the other constructor.
    Place(Items& items, Value owner) : owner(std::move(owner)), find([&items] { return &items; }) {}
    Place(std::function<Items*()> find, Value owner) : owner(std::move(owner)), find(std::move(find)) {}

    Items& operator*() const {
        // Checked before `find` runs, because `find` may follow an address inside the owner.
        CheckOwner(owner);
        if (Items* items = find()) return *items;
        throw MissingReference("what held this list has dropped it");
    }
    // Goes through operator*, so each use of the arrow checks the owner and looks the list up
    // again. A reference taken from it should not outlive the statement.
    Items* operator->() const { return &**this; }

    Value owner;

private:
    std::function<Items*()> find;
};

// A conversion opts in by naming a View; vectors, arrays and ordered maps do so.
template <class T>
concept SeenByReference = requires { typename Convert<T>::View; };
template <SeenByReference T>
Value ViewOf(Place<T> place) {
    // Cast to the base pointer first, since As<std::shared_ptr<Container>> is what readers of the
    // value ask for.
    return std::shared_ptr<Container>(std::make_shared<typename Convert<T>::View>(std::move(place)));
}

/// What a list or map at `outer` holds; `find` finds it there again.
template <class T, class Outer>
Value ItemTo(const T& item, const Place<Outer>& outer, auto find) {
    // A nested list keeps no address, only the way to it: outer list first, then the item. For row
    // 2 of a list of lists, each use fetches the outer list and then row 2; once the outer one has
    // shrunk to two rows, `find` gives null and Place throws. Records held by value are passed
    // without an owner and so are copied; other items keep the outer owner.
    if constexpr (SeenByReference<T>) return ViewOf(Place<T>([outer, find] { return find(*outer); }, outer.owner));
    else if constexpr (requires { Convert<T>::isHeldByValue; }) return Convert<T>::To(item, Value());
    else return Convert<T>::To(item, outer.owner);
}

/// A std::vector, or a std::array, whose length is fixed.
template <class Items>
class ListView final : public Container {
    using T = typename Items::value_type;
    // Told by whether the container has clear(): std::vector does, std::array does not.
    static constexpr bool isFixed = !requires(Items& items) { items.clear(); };

public:
    explicit ListView(Place<Items> items) : items(std::move(items)) {}
    size_t Count() const override { return items->size(); }
    Value At(size_t position) const override {
        return ItemTo<T>((*items)[PositionOf(int64_t(position), items->size())], items,
                         [position](auto& list) { return position < list.size() ? &list[position] : nullptr; });
    }
    // Without a resolver the new item is held to the rules for scripts: no names or paths, and no
    // empty place where records are needed.
    void Set(const Value& key, const Value& value) override {
        (*items)[PositionOf(key, items->size())] = ItemFrom<T>(value, nullptr);
    }
    void Add(const Value& value) override {
        // Chosen at compile time, because push_back does not exist for std::array and the other
        // branch would not compile.
        if constexpr (isFixed) ThrowFixed();
        else items->push_back(ItemFrom<T>(value, nullptr));
    }
    bool Remove(const Value& item) override {
        if constexpr (isFixed) ThrowFixed();
        else
            for (size_t i = 0; i < items->size(); ++i) {
                // Compared as values, so T needs no comparison of its own.
                if (!(Convert<T>::To((*items)[i], items.owner) == item)) continue;
                // Erasing shifts the later items down, so the loop ends here: the first match
                // goes, and further equal ones stay.
                items->erase(items->begin() + i);
                return true;
            }
        return false;
    }
    void Clear() override {
        if constexpr (isFixed) ThrowFixed();
        else items->clear();
    }

private:
    [[noreturn]] static void ThrowFixed() { throw Error("the length of this list is fixed"); }
    Place<Items> items;
};

template <class T>
struct Convert<std::vector<T>> {
    using View = ListView<std::vector<T>>;

    /// Temporary lists arrive as rvalues and are moved into a list of their own.
    static Value To(const std::vector<T>& v, const Value& owner) {
        // With an owner the script works on the real list, so the const is cast away and writes
        // land in the field. Without one the items are copied into a list that owns them.
        if (!owner.IsNone()) return ViewOf(Place(const_cast<std::vector<T>&>(v), owner));
        auto list = std::make_shared<ListData>();
        for (const auto& item : v) list->items.push_back(Convert<T>::To(item, owner));
        return std::shared_ptr<Container>(list);
    }
    static std::vector<T> From(const Value& v, const Resolver* resolver) {
        std::vector<T> result;
        if (v.IsNone()) return result;
        if (auto* script = v.As<std::shared_ptr<ScriptValue>>(); script && !(*script)->IsFunction()) {
            // Script tables count from 1, containers from 0.
            for (size_t i = 1; i <= (*script)->Length(); ++i)
                result.push_back(ItemFrom<T>((*script)->Get(int64_t(i)), resolver));
            return result;
        }
        auto* list = v.As<std::shared_ptr<Container>>();
        if (!list || (*list)->IsMap()) ThrowWrongKind("list", v);
        // Any container will do, a view of another list included. The result is built aside, so a
        // list can be assigned from a view of itself.
        for (size_t i = 0; i < (*list)->Count(); ++i) result.push_back(ItemFrom<T>((*list)->At(i), resolver));
        return result;
    }
    static bool Fits(const Value& v) {
        // A table fits by being no function; its items are first looked at when From reads them.
        if (auto* script = v.As<std::shared_ptr<ScriptValue>>()) return !(*script)->IsFunction();
        auto* list = v.As<std::shared_ptr<Container>>();
        return list && !(*list)->IsMap();
    }
    static void Copy(std::vector<T>& to, const std::vector<T>& from, const CopyMap& copies) {
        // std::vector<bool> packs its items, so there is no bool& to hand to the item's Copy.
        if constexpr (std::same_as<T, bool>) {
            to = from;
        } else {
            to.clear();
            // Emptied first, so each item is copied onto a fresh default and not onto what `to`
            // held before.
            to.resize(from.size());
            for (size_t i = 0; i < from.size(); ++i) Convert<T>::Copy(to[i], from[i], copies);
        }
    }
};

template <class T, size_t count>
struct Convert<std::array<T, count>> : PlainCopy<std::array<T, count>> {
    using View = ListView<std::array<T, count>>;

    static Value To(const std::array<T, count>& v, const Value& owner) {
        if (!owner.IsNone()) return ViewOf(Place(const_cast<std::array<T, count>&>(v), owner));
        // Goes through a temporary vector; the owner is none here, so the result is an independent
        // list.
        return Convert<std::vector<T>>::To({v.begin(), v.end()}, owner);
    }
    /// What the list lacks stays as a new one has it.
    static std::array<T, count> From(const Value& v, const Resolver* resolver) {
        std::vector<T> list = Convert<std::vector<T>>::From(v, resolver);
        std::array<T, count> result{};
        // A shorter list leaves defaults at the end and a longer one is cut: for three ints, [1,
        // 2] gives 1, 2, 0 and [1, 2, 3, 4] gives 1, 2, 3.
        std::copy_n(list.begin(), std::min(list.size(), count), result.begin());
        return result;
    }
    static bool Fits(const Value& v) { return Convert<std::vector<T>>::Fits(v); }
};

template <class K, class T>
class MapView final : public Container {
public:
    explicit MapView(Place<OrderedMap<K, T>> items) : items(std::move(items)) {}
    bool IsMap() const override { return true; }
    size_t Count() const override { return items->Count(); }
    Value At(size_t position) const override { return ValueOf(EntryAt(position)); }
    // Keys are passed without an owner, so a script cannot change a key in place behind the map's
    // back.
    Value KeyAt(size_t position) const override { return Convert<K>::To(EntryAt(position).first, Value()); }
    Value Find(const Value& key) const override {
        // A key that cannot become a K throws here, whereas one that is just absent gives none.
        K wanted = Convert<K>::From(key, nullptr);
        auto* found = items->Find(wanted);
        return found ? ValueOf({wanted, *found}) : Value();
    }
    void Set(const Value& key, const Value& value) override {
        items->Set(Convert<K>::From(key, nullptr), ItemFrom<T>(value, nullptr));
    }
    void Add(const Value&) override { throw Error("a map wants a key for each value"); }
    bool Remove(const Value& key) override { return items->Remove(Convert<K>::From(key, nullptr)); }
    void Clear() override { items->Clear(); }
    // Walks the map once, without a search by position for each key and value.
    std::vector<std::pair<Value, Value>> Entries() const override {
        std::vector<std::pair<Value, Value>> entries;
        for (auto& entry : *items) entries.emplace_back(Convert<K>::To(entry.first, Value()), ValueOf(entry));
        return entries;
    }

private:
    Value ValueOf(std::pair<const K&, const T&> entry) const {
        // Remembers the key and not the position, so a nested list is still found after other
        // entries come or go. The key is captured by copy, as the entry it came from may be
        // removed.
        return ItemTo<T>(entry.second, items, [key = entry.first](auto& map) { return map.Find(key); });
    }
    std::pair<const K, T>& EntryAt(size_t position) const {
        return *std::next(items->begin(), PositionOf(int64_t(position), items->Count()));
    }
    Place<OrderedMap<K, T>> items;
};

template <class K, class T>
struct Convert<OrderedMap<K, T>> : PlainCopy<OrderedMap<K, T>> {
    using View = MapView<K, T>;

    static Value To(const OrderedMap<K, T>& v, const Value& owner) {
        auto& items = const_cast<OrderedMap<K, T>&>(v);
        if (!owner.IsNone()) return ViewOf(Place(items, owner));
        // The record that serves as owner holds the copy, so the copy lives as long as the view
        // does, and changes made through the view stay in it.
        auto copy = std::make_shared<OrderedMap<K, T>>(v);  // a temporary: the view keeps its own
        return ViewOf(Place(*copy, Record{copy, &ClassInfo::Of<OrderedMap<K, T>>()}));
    }
    static OrderedMap<K, T> From(const Value& v, const Resolver* resolver) {
        OrderedMap<K, T> result;
        if (v.IsNone()) return result;
        auto* map = v.As<std::shared_ptr<Container>>();
        if (!map || !(*map)->IsMap()) ThrowWrongKind("map", v);
        // Keys go through the resolver too, so a file can use as a key whatever it could use as a
        // value.
        for (size_t i = 0; i < (*map)->Count(); ++i)
            result.Set(Convert<K>::From((*map)->KeyAt(i), resolver), ItemFrom<T>((*map)->At(i), resolver));
        return result;
    }
    static bool Fits(const Value& v) {
        auto* map = v.As<std::shared_ptr<Container>>();
        return map && (*map)->IsMap();
    }
};

/// A script function as a callback; two to one function are equal. A template binds an operation of a component by
/// `{ "object": path, "type": component, "call": operation }`.
template <class... Args>
class ScriptCallback final : public Callback<Args...> {
public:
    explicit ScriptCallback(std::shared_ptr<ScriptValue> function) : function(std::move(function)) {}
    // Arguments have no owner, so records and lists held by value reach the function as copies;
    // what it does to them does not come back to the caller.
    void Call(Args... args) override { function->Call({Convert<std::decay_t<Args>>::To(args, Value())...}); }
    bool IsGone() const override { return function->IsGone(); }
    // Compares the functions and not the callbacks, because removal wraps the function in a new
    // ScriptCallback that has to match the stored one.
    bool Equals(const Callback<Args...>& other) const override {
        auto* same = dynamic_cast<const ScriptCallback*>(&other);
        return same && same->function->Equals(*function);
    }
    std::shared_ptr<ScriptValue> function;
};
template <class... Args>
class NamedCallback final : public Callback<Args...> {
public:
    NamedCallback(Ref<Object> target, std::string operation) : target(target), operation(std::move(operation)) {}
    void Call(Args... args) override {
        std::vector<Value> arguments{Convert<std::decay_t<Args>>::To(args, Value())...};
        // If nothing takes the arguments, an operation without any is tried: a callback with a
        // number can be bound to one that takes nothing. If that is missing too, CallByName
        // throws.
        if (!target->Class().FindOperation(operation, arguments)) arguments.clear();  // may leave out what it ignores
        CallByName(*target, operation, arguments);
    }
    // Call follows the target without a test, so this has to be asked first.
    bool IsGone() const override { return !target; }
    bool Equals(const Callback<Args...>& other) const override {
        auto* same = dynamic_cast<const NamedCallback*>(&other);
        return same && same->target == target && same->operation == operation;
    }
    Ref<Object> target;
    std::string operation;
};

/// Finds the component that `{ "object", "type", "call" }` names.
Object* BindingTarget(const Container& binding, const Resolver& resolver);

/// A delegate that lives in an object: scripts add and remove their functions, and may raise it.
template <class... Args>
class DelegateView final : public Container {
public:
    // Keeps a bare pointer to the delegate, which is valid only while the owner exists; hence the
    // methods reach it through Callbacks(), which checks the owner first.
    DelegateView(Delegate<Args...>& callbacks, Value owner) : callbacks(&callbacks), owner(std::move(owner)) {}
    size_t Count() const override { return Callbacks().Count(); }
    Value At(size_t) const override { throw Error("callbacks cannot be read one by one"); }
    void Set(const Value&, const Value&) override { throw Error("callbacks are added and removed, not set by place"); }
    void Add(const Value& function) override { Callbacks().Add(Convert<Delegate<Args...>>::From(function, nullptr)); }
    bool Remove(const Value& function) override {
        size_t before = Callbacks().Count();
        // Builds a new delegate around the function and relies on Equals to match it; the count
        // before and after tells whether anything went.
        Callbacks().Remove(Convert<Delegate<Args...>>::From(function, nullptr));
        return Callbacks().Count() != before;
    }
    void Clear() override { Callbacks().Clear(); }
    void Call(std::span<const Value> arguments) override { CallWith(arguments, std::index_sequence_for<Args...>()); }

    Delegate<Args...>& Callbacks() const {
        CheckOwner(owner);
        return *callbacks;
    }

private:
    template <size_t... i>
    void CallWith(std::span<const Value> arguments, std::index_sequence<i...>) {
        // Missing arguments are read from none, which needs defaults. If an argument type has no
        // default constructor, the body is empty and raising the delegate does nothing.
        if constexpr ((std::default_initializable<std::decay_t<Args>> && ...)) {
            // The converted values are held in a tuple because the callbacks may take references.
            // With two parameters and one argument given, the second is read from none, which is 0
            // for a number; extra arguments are ignored.
            std::tuple<std::decay_t<Args>...> held{
                Convert<std::decay_t<Args>>::From(i < arguments.size() ? arguments[i] : Value(), nullptr)...};
            Callbacks()(std::get<i>(held)...);
        }
    }
    Delegate<Args...>* callbacks;
    Value owner;
};

template <class... Args>
struct Convert<Delegate<Args...>> {
    static Value To(const Delegate<Args...>& v, const Value& owner) {
        // With an owner, scripts get a view and can add to the real delegate. Without one they get
        // a copy, or none if nothing is set.
        if (!owner.IsNone())
            return std::shared_ptr<Container>(
                std::make_shared<DelegateView<Args...>>(const_cast<Delegate<Args...>&>(v), owner));
        return v.IsSet() ? Value(Record{std::make_shared<Delegate<Args...>>(v), &ClassInfo::Of<Delegate<Args...>>()})
                         : Value();
    }
    static Delegate<Args...> From(const Value& v, const Resolver* resolver) {
        if (v.IsNone()) return {};
        if (auto* script = v.As<std::shared_ptr<ScriptValue>>(); script && (*script)->IsFunction())
            return Delegate<Args...>(std::make_shared<ScriptCallback<Args...>>(*script));
        if (auto* record = v.As<Record>(); record && record->type == &ClassInfo::Of<Delegate<Args...>>())
            return *static_cast<Delegate<Args...>*>(record->object.get());
        auto* binding = v.As<std::shared_ptr<Container>>();
        // Has to come before the resolver test, since scripts pass such a view without a resolver.
        // What comes back is a copy of the callbacks it has now.
        if (binding)
            if (auto* view = dynamic_cast<DelegateView<Args...>*>(binding->get())) return view->Callbacks();
        // Bindings by path and name need a resolver, so a script cannot pass a map or a plain list
        // here.
        if (!binding || !resolver) ThrowWrongKind("function", v);
        if ((*binding)->IsMap())
            return Delegate<Args...>(std::make_shared<NamedCallback<Args...>>(
                BindingTarget(**binding, *resolver), Convert<std::string>::From((*binding)->Find("call"), resolver)));
        Delegate<Args...> all;
        // Each item is read by the same rules, so a list of two bindings becomes one delegate that
        // calls both.
        for (size_t i = 0; i < (*binding)->Count(); ++i) all.Add(From((*binding)->At(i), resolver));
        return all;
    }
    static bool Fits(const Value& v) {
        if (auto* script = v.As<std::shared_ptr<ScriptValue>>()) return (*script)->IsFunction();
        if (auto* list = v.As<std::shared_ptr<Container>>())
            return dynamic_cast<DelegateView<Args...>*>(list->get()) != nullptr;
        auto* record = v.As<Record>();
        return record && record->type == &ClassInfo::Of<Delegate<Args...>>();
    }
    /// Bindings made by a template follow the copy; others are shared.
    static void Copy(Delegate<Args...>& to, const Delegate<Args...>& from, const CopyMap& copies) {
        // Emptied first, so the callbacks are not added on top of those the target already has.
        to = {};
        from.ForEach([&](const typename Delegate<Args...>::Entry& entry) {
            // A binding whose target is gone is shared like the others, which keeps a null target
            // away from CopyOf.
            auto* named = dynamic_cast<NamedCallback<Args...>*>(entry.get());
            to.Add(named && named->target
                       ? std::make_shared<NamedCallback<Args...>>(copies.CopyOf(named->target.Get()), named->operation)
                       : entry);
        });
    }
};

/// Reads a value into a field that already holds one.
template <class T>
void ReadInto(T& to, const Value& v, const Resolver* resolver) {
    // Types with an Into, which are records and shared pointers to them, may change what is there;
    // all others are replaced.
    if constexpr (requires { Convert<T>::Into(to, v, resolver); }) Convert<T>::Into(to, v, resolver);
    else to = Convert<T>::From(v, resolver);
}

/// A record held by value: described fields, filled and copied one by one; scripts see it in place.
template <class T>
    requires(std::is_class_v<T> && !std::derived_from<T, Object> && std::default_initializable<T>)
struct Convert<T> {
    static constexpr bool isHeldByValue = true;  ///< a list hands out copies: it may move its items at any time

    static Value To(const T& v, const Value& owner) {
        const ClassInfo& type = ClassInfo::Of<T>();
        // Part of a record: the pointer aims at the part but shares ownership of the whole, and
        // host and isPart are passed on, so a part of a part still knows the object it lies in.
        if (auto* record = owner.As<Record>())
            return Record{std::shared_ptr<void>(record->object, const_cast<T*>(&v)), &type, record->host,
                          record->isPart};
        // Part of an engine object: the pointer owns nothing, as records do not keep such objects
        // alive. The host goes along so that the part can be found gone.
        if (auto* host = owner.As<Ref<Object>>())
            return Record{std::shared_ptr<void>(std::shared_ptr<void>(), const_cast<T*>(&v)), &type, *host, true};
        // Nobody owns it, as with a temporary result, so the record gets a copy.
        return Record{std::make_shared<T>(v), &type};
    }
    static void Into(T& to, const Value& v, const Resolver* resolver) {
        auto* map = v.As<std::shared_ptr<Container>>();
        // A map changes only the fields it names. None goes through From instead and resets the
        // record to its defaults.
        if (map && (*map)->IsMap()) FillFields(ClassInfo::Of<T>(), &to, **map, resolver);
        else to = From(v, resolver);
    }
    static T From(const Value& v, const Resolver* resolver) {
        T result{};
        if (v.IsNone()) return result;
        const ClassInfo& type = ClassInfo::Of<T>();
        // A record of a derived class is accepted, and its base part is copied.
        if (auto* record = v.As<Record>(); record && record->type->DerivesFrom(type)) {
            // Tested before the pointer is followed, because it may lead into an object that no
            // longer exists.
            if (record->IsGone()) throw MissingReference("what this " + type.name + " was a part of is gone");
            return *static_cast<T*>(record->object.get());
        }
        auto* map = v.As<std::shared_ptr<Container>>();
        if (!map || !(*map)->IsMap()) ThrowWrongKind(type.name.c_str(), v);
        FillFields(type, &result, **map, resolver);
        return result;
    }
    static bool Fits(const Value& v) {
        auto* record = v.As<Record>();
        return record && record->type->DerivesFrom(ClassInfo::Of<T>());
    }
    static void Copy(T& to, const T& from, const CopyMap& copies) {
        // The assignment carries over members that have no description. CopyFields then goes over
        // the template fields again, so that references inside follow the copy and nested records
        // become separate ones.
        to = from;
        CopyFields(ClassInfo::Of<T>(), &to, &from, copies);
    }
};

}  // namespace engine
