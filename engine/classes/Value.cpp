/*
 * Gives dynamic values their comparison, key handling and container behaviour. Whole and
 * fractional numbers are treated as one kind when compared or used as keys. Lists turn a key into
 * a checked position, while maps turn it into text, so a bad place in a list throws where an
 * absent map key reads as nothing. Nested containers are released through a queue per thread
 * instead of by recursion.
 */
#include "engine/classes/Value.h"

#include <cmath>

#include "engine/base/Text.h"

namespace engine {

const char* Value::KindName() const {
    // Indexed by the variant's alternative, so the order must follow Data. The assertion catches a
    // differing count, not a changed order.
    static const char* const names[] = {"nothing", "true or false", "number", "number",      "text",
                                        "vector",  "vector",        "vector", "rotation",    "colour",
                                        "rect",    "object",        "record", "list or map", "script value"};
    static_assert(std::size(names) == std::variant_size_v<Data>);
    return names[data.index()];
}

namespace {
std::optional<double> Number(const Value& v) {
    if (auto* i = v.As<int64_t>()) return double(*i);
    if (auto* d = v.As<double>()) return *d;
    return std::nullopt;
}
std::string KeyText(const Value& key) {
    if (auto* text = key.As<std::string>()) return *text;
    // Whole numbers pass through double too, so the keys 2 and 2.0 give the same text.
    if (auto number = Number(key)) return ToText(*number);
    throw Error(std::string("a key is wanted, not ") + key.KindName());
}
}  // namespace

bool operator==(const Value& a, const Value& b) {
    auto numberA = Number(a), numberB = Number(b);
    if (numberA && numberB) {
        auto *intA = a.As<int64_t>(), *intB = b.As<int64_t>();
        // Two whole numbers are compared exactly, because large ones such as 2^53 and 2^53 + 1
        // would become equal as doubles. Mixed pairs compare as doubles, so 1 equals 1.0.
        return intA && intB ? *intA == *intB : *numberA == *numberB;
    }
    if (a.data.index() != b.data.index()) return false;
    if (auto* script = a.As<std::shared_ptr<ScriptValue>>())
        return (*script)->Equals(**b.As<std::shared_ptr<ScriptValue>>());
    // Containers are compared by pointer here: two lists with equal items are not equal.
    return a.data == b.data;
}

std::vector<std::pair<Value, Value>> Container::Entries() const {
    std::vector<std::pair<Value, Value>> entries;
    for (size_t i = 0; i < Count(); ++i) entries.emplace_back(KeyAt(i), At(i));
    return entries;
}
void Container::Call(std::span<const Value>) { throw Error("a list cannot be called"); }

size_t PositionOf(const Value& key, size_t count) {
    auto number = Number(key);
    // With a count of 3, the keys 0 to 2 and 2.0 pass, 1.5 and NaN throw here, and -1, 3 or a text
    // throw below.
    if (number && *number != std::floor(*number)) throw Error("a place in a list is a whole number");
    if (!number || *number < 0 || *number >= double(count))
        throw MissingReference("no such place in a list of " + ToText(uint64_t(count)));
    return size_t(*number);
}

Value Container::Find(const Value& key) const { return At(PositionOf(key, Count())); }

void EndInTurn(Value& item) {
    static thread_local std::vector<std::shared_ptr<Container>>* waiting = nullptr;
    auto* inner = std::get_if<std::shared_ptr<Container>>(&item.data);
    if (!inner) return;
    // A container is already ending on this thread, so this one only joins its queue. Deep nesting
    // thus doesn't use up the stack.
    if (waiting) return waiting->push_back(std::move(*inner));
    std::vector<std::shared_ptr<Container>> ending;
    waiting = &ending;
    ending.push_back(std::move(*inner));
    while (!ending.empty()) {
        // Taken off the queue before it is destroyed, since its end may push more containers onto
        // the same vector.
        auto next = std::move(ending.back());
        ending.pop_back();
    }  // it ends here, and what it held comes to wait
    waiting = nullptr;
}

// Replaces an existing item only; a key equal to the size throws instead of appending.
void ListData::Set(const Value& key, const Value& value) { items[PositionOf(key, items.size())] = value; }

// Removes the first equal item, looked up by value and not by position; a map's Remove takes the
// key.
bool ListData::Remove(const Value& item) {
    auto found = std::find(items.begin(), items.end(), item);
    if (found == items.end()) return false;
    items.erase(found);
    return true;
}

const Value& MapData::operator[](std::string_view key) const {
    static const Value none;
    const Value* found = items.Find(key);
    return found ? *found : none;
}
Value MapData::Find(const Value& key) const { return (*this)[KeyText(key)]; }
void MapData::Set(const Value& key, const Value& value) { items.Set(KeyText(key), value); }
void MapData::Add(const Value&) { throw Error("a map wants a key for each value"); }
bool MapData::Remove(const Value& key) { return items.Remove(KeyText(key)); }

}  // namespace engine
