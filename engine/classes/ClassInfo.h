// What the program knows of a class at run time. Each class describes itself once (see Describe.h); templates and
// scenes, calls by name, copying and scripts all read that description.
#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "engine/classes/Value.h"

namespace engine {

class FieldInfo {
public:
    virtual ~FieldInfo() = default;
    /// `owner` keeps what is handed out valid; static members have neither object nor owner.
    virtual Value Get(void* object, const Value& owner) const = 0;
    virtual void Set(void* object, const Value& value, const Resolver* resolver) const = 0;
    virtual void Copy(void* to, const void* from, const CopyMap& copies) const = 0;

    std::string name;
    bool isForScripts = false;
    bool isForTemplates = false;  ///< a real field: set by templates and copied with the object
    bool isReadOnly = false;
    bool isStatic = false;
    bool isNeeded = false;  ///< scripts may replace what it holds, but not take it away
};

class OperationInfo {
public:
    virtual ~OperationInfo() = default;
    /// `owner` keeps results that refer into the object valid; an engine object needs none.
    virtual Value Call(void* object, std::span<const Value> arguments, const Value& owner = Value()) const = 0;
    virtual size_t ArgumentCount() const = 0;
    virtual bool Accepts(size_t position, const Value& argument) const = 0;

    std::string name;
    bool isForScripts = false;
    bool isStatic = false;
};

/// Which callbacks a component class has of its own: only those are ever called.
enum ComponentCallback : uint32_t {
    hasFrame = 1,
    hasLateFrame = 2,
    hasFixedStep = 4,
    hasGui = 8,
    hasStart = 16,
    hasQuit = 32,
    hasTriggers = 64,
    hasContacts = 128,
};

class ClassInfo {
public:
    template <class T>
    static ClassInfo& Of() {
        static ClassInfo info;
        return info;
    }
    static const ClassInfo* Find(std::string_view name);  ///< null when no class of that name is registered
    static const std::vector<const ClassInfo*>& All();    ///< in order of registration
    /// The class that a plain object really is, as far as it is registered; that of `T` otherwise.
    template <class T>
    static const ClassInfo& Of(T& object) {
        const ClassInfo& declared = Of<std::remove_const_t<T>>();
        if constexpr (std::is_polymorphic_v<T>) {
            const ClassInfo* actual = FindDynamic(typeid(object));
            if (actual && actual->DerivesFrom(declared) && dynamic_cast<const void*>(&object) == &object)
                return *actual;
        }
        return declared;
    }

    bool DerivesFrom(const ClassInfo& other) const {
        for (const ClassInfo* type = this; type; type = type->base)
            if (type == &other) return true;
        return false;
    }
    /// Own members first, then those of the bases; null when missing.
    const FieldInfo* FindField(std::string_view fieldName) const;
    /// The operation of that name that fits the arguments best; null when none does.
    const OperationInfo* FindOperation(std::string_view operationName, std::span<const Value> arguments) const;
    bool HasOperation(std::string_view operationName) const;

    std::string name;  ///< empty until the class is registered
    const ClassInfo* base = nullptr;
    std::vector<std::unique_ptr<FieldInfo>> fields;          ///< own ones, bases excluded
    std::vector<std::unique_ptr<OperationInfo>> operations;  ///< own ones, bases excluded
    std::vector<std::unique_ptr<OperationInfo>> constructors;
    std::vector<std::pair<std::string, int>> constants;  ///< of an enumeration
    bool isForScripts = false;

    Object* (*makeObject)() = nullptr;                ///< components and other engine objects
    std::shared_ptr<void> (*makeRecord)() = nullptr;  ///< plain objects
    uint32_t callbacks = 0;
    int order = 0;  ///< components of lower order get their per-frame callbacks first

    // for the registration
    static void Add(ClassInfo& info, const std::type_info* type = nullptr);
    static void SetDynamicClass(Object& object, const ClassInfo& info) { object.classInfo = &info; }

private:
    static const ClassInfo* FindDynamic(const std::type_info& type);
};

/// Calls an operation by name on an object or record, as delayed calls, animation events and bound buttons do.
/// Throws when there is no such operation.
Value CallByName(Object& target, std::string_view operation, std::span<const Value> arguments = {});

template <class T>
template <class U>
Ref<U> Ref<T>::As() const {
    T* target = Get();
    return target && target->Class().DerivesFrom(ClassInfo::Of<U>()) ? static_cast<U*>(static_cast<Object*>(target))
                                                                     : nullptr;
}

}  // namespace engine
