// Reads the fields of an authored map. Whatever is missing, of the wrong kind or misspelled is told with its line.
#pragma once

#include <functional>
#include <set>
#include <string>

#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/classes/Convert.h"

namespace track {

using engine::Container;
using engine::Value;

[[noreturn]] inline void Fail(int line, const std::string& text) {
    throw engine::Error("line " + engine::ToText(line) + ": " + text);
}

inline const engine::MapData* MapIn(const Value& value) {
    auto* container = value.As<std::shared_ptr<Container>>();
    return container ? dynamic_cast<const engine::MapData*>(container->get()) : nullptr;
}
inline const engine::ListData* ListIn(const Value& value) {
    auto* container = value.As<std::shared_ptr<Container>>();
    return container ? dynamic_cast<const engine::ListData*>(container->get()) : nullptr;
}

class Fields {
public:
    /// `what` stands in messages: "a branch", "the road".
    Fields(Value value, std::string what, int lineAbove)
        : held(std::move(value)), map(MapIn(held)), what(std::move(what)), line(lineAbove) {
        if (!map) track::Fail(line, this->what + " wants a map, got " + held.KindName());
        line = map->line;
    }
    int Line() const { return line; }
    [[noreturn]] void Fail(const std::string& text) const { track::Fail(line, what + ": " + text); }

    bool Has(const std::string& key) { return !Find(key).IsNone(); }
    Value Find(const std::string& key) {
        read.insert(key);
        return map->Find(key);
    }
    template <class T>
    T Get(const std::string& key, T otherwise) {
        return Has(key) ? Get<T>(key) : otherwise;
    }
    template <class T>
    T Get(const std::string& key) {
        Value value = Find(key);
        if (value.IsNone()) Fail("\"" + key + "\" is missing");
        try {
            return engine::Convert<T>::From(value, nullptr);
        } catch (const std::exception& e) {
            Fail("\"" + key + "\": " + e.what());
        }
    }
    /// The map below a key; nothing when it is missing.
    void In(const std::string& key, const std::string& itsName, const std::function<void(Fields&)>& call) {
        Value value = Find(key);
        if (value.IsNone()) return;
        Fields fields(value, itsName, line);
        call(fields);
        fields.Done();
    }
    /// Each map of a list; nothing when the key is missing.
    void ForEach(const std::string& key, const std::string& itemName, const std::function<void(Fields&)>& call) {
        Value value = Find(key);
        if (value.IsNone()) return;
        const engine::ListData* list = ListIn(value);
        if (!list) Fail("\"" + key + "\" wants a list");
        for (const Value& item : list->items) {
            Fields fields(item, itemName, line);
            call(fields);
            fields.Done();
        }
    }
    /// After the last field was read: whatever is left over was misspelled.
    void Done() const {
        for (auto& [key, value] : map->items)
            if (!read.count(key)) Fail("there is no \"" + key + "\"");
    }

private:
    Value held;
    const engine::MapData* map;
    std::string what;
    int line;
    std::set<std::string> read;
};

}  // namespace track
