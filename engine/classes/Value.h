// A value on its way between the program and what does not know its types: templates, scripts, calls by name.
#pragma once

#include <initializer_list>
#include <memory>
#include <span>
#include <string>
#include <variant>
#include <vector>

#include "engine/base/Math.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Ref.h"

namespace engine {

class ClassInfo;
class Container;
class ScriptValue;

/// A plain object that scripts may hold. Without an owner (`object` made from a bare pointer) the target must live as
/// long as the program does, as table rows do.
struct Record {
    std::shared_ptr<void> object;
    const ClassInfo* type = nullptr;
    Ref<Object> host;     ///< the scene object or component that this record is a part of
    bool isPart = false;  ///< valid only while `host` lives

    bool IsGone() const { return !object || (isPart && !host); }
    bool operator==(const Record& b) const { return object == b.object; }
};

struct Value {
    using Data =
        std::variant<std::monostate, bool, int64_t, double, std::string, Vector2, Vector3, Vector4, Quaternion, Color,
                     Rect, Ref<Object>, Record, std::shared_ptr<Container>, std::shared_ptr<ScriptValue>>;
    Data data;

    Value() = default;
    template <class T>
        requires std::constructible_from<Data, T>
    Value(T&& value) : data(std::forward<T>(value)) {}
    Value(const char* text) : data(std::string(text)) {}
    Value(int value) : data(int64_t(value)) {}
    Value(float value) : data(double(value)) {}

    bool IsNone() const { return data.index() == 0; }
    template <class T>
    const T* As() const {
        return std::get_if<T>(&data);
    }
    const char* KindName() const;  ///< "number", "text", "list" and so on, for messages
};

/// A list or dictionary crossing by reference: changes reach the original.
class Container {
public:
    virtual ~Container() = default;
    virtual bool IsMap() const { return false; }
    virtual size_t Count() const = 0;
    virtual Value At(size_t position) const = 0;  ///< in order; of a map the value
    virtual Value KeyAt(size_t position) const { return int64_t(position); }
    virtual Value Find(const Value& key) const;  ///< of a map none when missing; a list has all its places
    virtual void Set(const Value& key, const Value& value) = 0;
    virtual void Add(const Value& value) = 0;
    virtual bool Remove(const Value& keyOrItem) = 0;  ///< of a list the first equal item
    virtual void Clear() = 0;
    /// Keys and values as they stand now; of a list the positions.
    virtual std::vector<std::pair<Value, Value>> Entries() const;
    /// Raises the event that this is the list of callbacks of; others cannot be called.
    virtual void Call(std::span<const Value> arguments);
};

/// Throws when a list of `count` items has no such place.
size_t PositionOf(const Value& key, size_t count);

/// For what a list or map holds at its end. Lists in lists end one after the other: a script's chain of them may be longer
/// than the stack.
void EndInTurn(Value& item);

/// What a file, or a script's plain table, holds.
struct ListData final : Container {
    std::vector<Value> items;
    int line = 0;  ///< where it begins in its file, 0 when it has none

    ~ListData() override {
        for (Value& item : items) EndInTurn(item);
    }
    size_t Count() const override { return items.size(); }
    Value At(size_t position) const override { return items.at(position); }
    void Set(const Value& key, const Value& value) override;
    void Add(const Value& value) override { items.push_back(value); }
    bool Remove(const Value& item) override;
    void Clear() override { items.clear(); }
};

struct MapData final : Container {
    OrderedMap<std::string, Value> items;
    int line = 0;  ///< where it begins in its file, 0 when it has none

    ~MapData() override {
        for (auto& [key, item] : items) EndInTurn(item);
    }
    bool IsMap() const override { return true; }
    size_t Count() const override { return items.Count(); }
    Value At(size_t position) const override { return std::next(items.begin(), position)->second; }
    Value KeyAt(size_t position) const override { return std::next(items.begin(), position)->first; }
    Value Find(const Value& key) const override;
    void Set(const Value& key, const Value& value) override;
    void Add(const Value& value) override;
    bool Remove(const Value& key) override;
    void Clear() override { items.Clear(); }

    /// None when missing.
    const Value& operator[](std::string_view key) const;
};

bool operator==(const Value& a, const Value& b);

/// A function or table that lives in the script state; the script runtime derives from it.
class ScriptValue {
public:
    virtual ~ScriptValue() = default;
    virtual bool IsFunction() const = 0;
    /// All results; script errors are thrown with their traceback. A released function does nothing.
    virtual std::vector<Value> CallForAll(std::span<const Value> arguments) = 0;
    Value Call(std::span<const Value> arguments) {  ///< the first result
        auto results = CallForAll(arguments);
        return results.empty() ? Value() : std::move(results.front());
    }
    Value Call(std::initializer_list<Value> arguments) { return Call(std::span(arguments.begin(), arguments.size())); }
    virtual bool Equals(const ScriptValue& other) const = 0;  ///< the same function or table
    virtual const void* Identity() const = 0;                 ///< equal ones share it: for hashing; null when gone
    virtual bool IsGone() const = 0;                          ///< released, or its state was closed
    virtual void Release() = 0;                               ///< others to the same function stay alive

    // tables only
    virtual size_t Length() const = 0;
    virtual Value Get(const Value& key) const = 0;
    virtual void Set(const Value& key, const Value& value) = 0;
};

/// Turns what a file can only name into the thing itself.
class Resolver {
public:
    virtual ~Resolver() = default;
    /// The scene object at a path below the template's root; "." is the object that carries the field.
    virtual Object* FindObject(const std::string& path, const ClassInfo& type) const = 0;
    /// "asset" of the same bundle, or "bundle:asset".
    virtual std::shared_ptr<void> FindAsset(const std::string& name, const ClassInfo& type) const = 0;
};

/// While a tree is copied: which copy stands for which original.
class CopyMap {
public:
    virtual ~CopyMap() = default;
    virtual Object* CopyOf(Object* original) const = 0;  ///< `original` itself when it was not copied
};

}  // namespace engine
