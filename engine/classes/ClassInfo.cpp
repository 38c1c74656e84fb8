/*
 * Keeps the run-time registry of class descriptions and looks things up in it by class name, C++
 * type and member name. Add fills indexes that hold plain pointers, so a description has to
 * outlive the lookups. Member lookups walk from the class up through `base`, so what a derived
 * class declares hides the same name in its bases. CallByName joins the two: it takes the target's
 * class, picks a fitting operation and calls it.
 */
#include "engine/classes/ClassInfo.h"

#include <typeindex>
#include <unordered_map>

namespace engine {

namespace {
struct Registry {
    std::vector<const ClassInfo*> all;
    std::unordered_map<std::string, const ClassInfo*, KeyHash<std::string>, std::equal_to<>> byName;
    std::unordered_map<std::type_index, const ClassInfo*> byType;
};
// Built at the first call, so a registration that runs while other files are still initialising
// their statics finds it ready.
Registry& Classes() {
    static Registry registry;
    return registry;
}
}  // namespace

const ClassInfo* ClassInfo::Find(std::string_view name) {
    auto& byName = Classes().byName;
    auto found = byName.find(name);
    return found == byName.end() ? nullptr : found->second;
}

const std::vector<const ClassInfo*>& ClassInfo::All() { return Classes().all; }

const ClassInfo* ClassInfo::FindDynamic(const std::type_info& type) {
    auto found = Classes().byType.find(type);
    return found == Classes().byType.end() ? nullptr : found->second;
}

void ClassInfo::Add(ClassInfo& info, const std::type_info* type) {
    // The name goes in first: if it is taken, the throw leaves the other two indexes untouched.
    if (!Classes().byName.emplace(info.name, &info).second) throw Error("two classes are named " + info.name);
    Classes().all.push_back(&info);
    if (type) Classes().byType.emplace(*type, &info);
}

const FieldInfo* ClassInfo::FindField(std::string_view fieldName) const {
    for (const ClassInfo* type = this; type; type = type->base)
        for (auto& field : type->fields)
            if (field->name == fieldName) return field.get();
    return nullptr;
}

const OperationInfo* ClassInfo::FindOperation(std::string_view operationName, std::span<const Value> arguments) const {
    // Missing arguments count as none, so the fitting candidate with the fewest parameters is the best one.
    size_t given = arguments.size();
    while (given > 0 && arguments[given - 1].IsNone()) --given;
    // A fit in the class itself ends the search, even if a base has an operation with fewer
    // parameters.
    for (const ClassInfo* type = this; type; type = type->base) {
        const OperationInfo* best = nullptr;
        for (auto& operation : type->operations) {
            if (operation->name != operationName || operation->ArgumentCount() < given) continue;
            // On equal counts the earlier declared one stays. With one argument given and fitting
            // candidates of three and two parameters, the one with two wins.
            if (best && best->ArgumentCount() <= operation->ArgumentCount()) continue;
            bool fits = true;
            for (size_t i = 0; i < given && fits; ++i) fits = operation->Accepts(i, arguments[i]);
            if (fits) best = operation.get();
        }
        if (best) return best;
    }
    return nullptr;
}

bool ClassInfo::HasOperation(std::string_view operationName) const {
    for (const ClassInfo* type = this; type; type = type->base)
        for (auto& operation : type->operations)
            if (operation->name == operationName) return true;
    return false;
}

Value CallByName(Object& target, std::string_view operation, std::span<const Value> arguments) {
    const OperationInfo* found = target.Class().FindOperation(operation, arguments);
    if (!found)
        throw Error(target.Class().name + " has no operation " + std::string(operation) + " for these arguments");
    return found->Call(&target, arguments);
}

}  // namespace engine
