/*
 * Runs the callbacks of each list entry whose kind matches an incoming event, with ReceivedEvents
 * deriving its bit mask from that same list, so an entry added later can widen the mask at the
 * next call.
 */
#include "engine/ui/EventTrigger.h"

#include "engine/classes/Describe.h"

namespace engine {

void EventTrigger::Describe(ClassDescription<EventTrigger>& about) {
    about.ForScripts();
    about.Field("entries", &EventTrigger::entries);
    about.Operation("AddListener", &EventTrigger::AddListener);
}

void EventTrigger::Entry::Describe(ClassDescription<Entry>& about) {
    about.Field("kind", &Entry::kind);
    about.Field("callback", &Entry::callback);
}

const EventTrigger::Entry* EventTrigger::FindEntry(PointerEventKind kind) const {
    for (const Entry& entry : entries)
        if (entry.kind == kind) return &entry;
    return nullptr;
}

void EventTrigger::AddListener(PointerEventKind kind, Delegate<PointerData&> callback) {
    for (Entry& entry : entries)
        if (entry.kind == kind) return entry.callback.Add(callback);
    entries.push_back({kind, std::move(callback)});
}

uint32_t EventTrigger::ReceivedEvents() const {
    uint32_t kinds = 0;
    for (const Entry& entry : entries) kinds |= EventBit(entry.kind);
    return kinds;
}

void EventTrigger::Run(PointerEventKind kind, PointerData& data) {
    // An entry appended by a callback is missing from this copy, so it waits for a later Run.
    auto current = entries;  // a callback may change the list
    for (const Entry& entry : current)
        if (entry.kind == kind) entry.callback(data);
}

}  // namespace engine
