/*
 * Reads numbers, colours, curves and enumeration constants out of a Value, and fills or copies the
 * described fields of an object. The readers accept several spellings of one thing and throw when
 * none matches. FillFields catches such errors field by field and logs them, so one bad entry does
 * not stop the rest. CopyFields takes the other road, from object to object, and passes the copy
 * map on so that references can be redirected.
 */
#include "engine/classes/Convert.h"

namespace engine {

void ThrowWrongKind(const char* wanted, const Value& given) {
    throw WrongKind(std::string("wanted ") + wanted + ", got " + given.KindName());
}

// Objects and records are the owners that can be found gone; an owner of another kind, or none,
// passes.
void CheckOwner(const Value& owner) {
    if (auto* object = owner.As<Ref<Object>>(); object && !*object)
        throw MissingReference("the owner of a list is gone");
    if (auto* record = owner.As<Record>(); record && record->IsGone())
        throw MissingReference("the owner of a list is gone");
}

void WriteListBack(const Value& to, const Value& changed) {
    auto* from = changed.As<std::shared_ptr<Container>>();
    if (!from || (*from)->IsMap()) return;
    if (auto* table = to.As<std::shared_ptr<ScriptValue>>(); table && !(*table)->IsFunction()) {
        size_t before = (*table)->Length(), now = (*from)->Count();
        for (size_t i = 0; i < now; ++i) (*table)->Set(int64_t(i + 1), (*from)->At(i));
        // Clears what lies past the new end, from the top down so that no gap opens: with 5 items
        // before and 3 now, keys 5 and 4 are set to none.
        for (size_t i = before; i > now; --i) (*table)->Set(int64_t(i), Value());
    }
    // The target is emptied before the items are read, so `changed` has to be a container of its
    // own.
    if (auto* list = to.As<std::shared_ptr<Container>>(); list && !(*list)->IsMap()) {
        (*list)->Clear();
        for (size_t i = 0; i < (*from)->Count(); ++i) (*list)->Add((*from)->At(i));
    }
}

double NumberOf(const Value& value) {
    if (value.IsNone()) return 0;
    if (auto* i = value.As<int64_t>()) return double(*i);
    if (auto* d = value.As<double>()) return *d;
    ThrowWrongKind("number", value);
}

int64_t WholeNumberOf(const Value& value) {
    if (auto* i = value.As<int64_t>()) return *i;
    double number = NumberOf(value);
    if (std::isnan(number)) return 0;
    // Just inside the range of int64_t, which ends near 9.223e18; converting a double from beyond
    // that range is undefined. Fractions are cut towards zero: 2.9 gives 2 and -2.9 gives -2.
    constexpr double limit = 9.2e18;
    return int64_t(std::clamp(number, -limit, limit));
}

int EnumerationOf(const ClassInfo& type, const Value& value) {
    auto* name = value.As<std::string>();
    // A number is taken as it is, without a check that a constant has it.
    if (!name) return int(WholeNumberOf(value));
    for (auto& [constant, number] : type.constants)
        if (constant == *name) return number;
    throw Error(type.name + " has no value " + *name);
}

std::vector<float> FloatsOf(const Value& value, size_t count) {
    auto* list = value.As<std::shared_ptr<Container>>();
    if (!list || (*list)->IsMap() || (*list)->Count() != count)
        throw Error("wanted a list of " + ToText(uint64_t(count)) + " numbers, got " + value.KindName());
    std::vector<float> numbers;
    for (size_t i = 0; i < count; ++i) numbers.push_back(float(NumberOf((*list)->At(i))));
    return numbers;
}

Color ColorOf(const Value& value) {
    if (value.IsNone()) return {};
    if (auto* color = value.As<Color>()) return *color;
    if (auto* text = value.As<std::string>()) {
        uint32_t digits = 0;
        size_t count = 0;
        // starts_with gives 0 or 1, which is just how many characters to skip.
        for (char c : std::string_view(*text).substr(text->starts_with('#'))) {
            // Setting bit 32 turns 'A' to 'F' into lower case, so one range test covers both
            // spellings.
            int digit = c >= '0' && c <= '9' ? c - '0' : (c | 32) >= 'a' && (c | 32) <= 'f' ? (c | 32) - 'a' + 10 : -1;
            if (digit < 0) throw Error("no colour: " + *text);
            digits = digits << 4 | uint32_t(digit), ++count;
        }
        // Six digits lack the alpha, so a full one is appended: ff8000 becomes ff8000ff.
        if (count == 6) digits = digits << 8 | 0xFF;
        else if (count != 8) throw Error("no colour: " + *text);
        return Color32(uint8_t(digits >> 24), uint8_t(digits >> 16), uint8_t(digits >> 8), uint8_t(digits));
    }
    auto* list = value.As<std::shared_ptr<Container>>();
    // Three numbers get alpha 1 below. Any other length is checked against four, so FloatsOf
    // throws for it.
    auto n = FloatsOf(value, list && (*list)->Count() == 3 ? 3 : 4);
    return {n[0], n[1], n[2], n.size() > 3 ? n[3] : 1};
}

Curve CurveOf(const Value& value) {
    if (value.IsNone()) return {};
    if (auto* record = value.As<Record>(); record && record->type == &ClassInfo::Of<Curve>())
        return *static_cast<const Curve*>(record->object.get());
    auto* list = value.As<std::shared_ptr<Container>>();
    if (!list) return Curve::Constant(float(NumberOf(value)));
    std::vector<CurveKey> keys;
    bool hasSlopes = false;
    for (size_t i = 0; i < (*list)->Count(); ++i) {
        Value key = (*list)->At(i);
        auto* numbers = key.As<std::shared_ptr<Container>>();
        hasSlopes = numbers && (*numbers)->Count() == 4;
        auto n = FloatsOf(key, hasSlopes ? 4 : 2);
        // A key of time and value gets two slopes of 0 here, so both forms build the same
        // CurveKey.
        n.resize(4);
        keys.push_back({n[0], n[1], n[2], n[3]});
    }
    if (!hasSlopes) return Curve::Lines(std::move(keys));
    Curve curve;
    for (const CurveKey& key : keys) curve.AddKey(key);
    return curve;
}

void FillFields(const ClassInfo& type, void* object, const Container& from, const Resolver* resolver) {
    for (size_t i = 0; i < from.Count(); ++i) {
        std::string name = Convert<std::string>::From(from.KeyAt(i), nullptr);
        const FieldInfo* field = type.FindField(name);
        // Caught inside the loop, so the entries after a bad one are still read.
        try {
            if (!field || field->isStatic || field->isReadOnly) throw Error("there is no such field");
            field->Set(object, from.At(i), resolver);
        } catch (const std::exception& e) {  // the field keeps its default
            auto* map = dynamic_cast<const MapData*>(&from);
            std::string place = map && map->line ? " (line " + ToText(map->line) + ")" : "";
            Log::Error(type.name + "." + name + place + ": " + e.what());
        }
    }
}

void CopyFields(const ClassInfo& type, void* to, const void* from, const CopyMap& copies) {
    // Bases go first, and they get the same two pointers, so a base has to lie at the start of the
    // object.
    if (type.base) CopyFields(*type.base, to, from, copies);
    for (auto& field : type.fields)
        if (field->isForTemplates) field->Copy(to, from, copies);
}

Object* BindingTarget(const Container& binding, const Resolver& resolver) {
    auto text = [&](const char* key) { return Convert<std::string>::From(binding.Find(key), nullptr); };
    const ClassInfo* type = ClassInfo::Find(text("type"));
    if (!type) throw Error("a binding names the unknown class " + text("type"));
    std::string path = text("object");
    // An empty path is looked up as ".".
    return resolver.FindObject(path.empty() ? "." : path, *type);
}

}  // namespace engine
