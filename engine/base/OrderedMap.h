// A map with hash look-up that iterates in the order of insertion. References to entries stay valid until the entry
// is removed.
#pragma once

#include <list>
#include <string>
#include <string_view>
#include <unordered_map>

namespace engine {

template <class Key>
struct KeyHash : std::hash<Key> {};
// With `is_transparent` here and `std::equal_to<>` in the index, a string map can be searched by
// `string_view` without building a string.
template <>
struct KeyHash<std::string> {
    using is_transparent = void;
    size_t operator()(std::string_view text) const noexcept { return std::hash<std::string_view>()(text); }
};

// The list holds the entries in order, and the index maps a copy of each key to its place in the
// list. Both have to change together. List nodes don't move, so these places survive adding and
// removing other entries.
template <class Key, class T>
class OrderedMap {
public:
    using value_type = std::pair<const Key, T>;
    using iterator = typename std::list<value_type>::iterator;
    using const_iterator = typename std::list<value_type>::const_iterator;

    OrderedMap() = default;
    // Copying member by member would leave the index pointing into the other map's list, so the
    // copy adds the entries one by one.
    OrderedMap(const OrderedMap& other) { *this = other; }
    // A move takes over the list nodes themselves, so the places in the index still fit.
    OrderedMap(OrderedMap&&) = default;
    OrderedMap& operator=(OrderedMap&&) = default;
    OrderedMap& operator=(const OrderedMap& other) {
        if (this == &other) return *this;
        Clear();
        for (auto& [key, value] : other) Add(key, value);
        return *this;
    }

    /// Null when there is none.
    template <class K>
    T* Find(const K& key) {
        auto found = index.find(key);
        return found == index.end() ? nullptr : &found->second->second;
    }
    template <class K>
    const T* Find(const K& key) const {
        // Shares the look-up above, which changes nothing; the result is const again.
        return const_cast<OrderedMap*>(this)->Find(key);
    }
    template <class K>
    bool Contains(const K& key) const {
        return index.find(key) != index.end();
    }

    /// False when the key is already there; the old value then stays.
    bool Add(const Key& key, T value) {
        if (Contains(key)) return false;
        entries.emplace_back(key, std::move(value));
        index.emplace(key, std::prev(entries.end()));
        return true;
    }
    /// Replaces the value in place, or adds it at the end.
    void Set(const Key& key, T value) {
        if (T* found = Find(key)) *found = std::move(value);
        else Add(key, std::move(value));
    }
    T& operator[](const Key& key) {
        if (T* found = Find(key)) return *found;
        Add(key, T{});
        // The key was missing, so `Add` has just put its entry last.
        return entries.back().second;
    }
    template <class K>
    bool Remove(const K& key) {
        auto found = index.find(key);
        if (found == index.end()) return false;
        // Copied out first, because erasing from the index invalidates `found`.
        auto entry = found->second;
        index.erase(found);
        entries.erase(entry);
        return true;
    }
    void Clear() { index.clear(), entries.clear(); }

    size_t Count() const { return entries.size(); }
    bool IsEmpty() const { return entries.empty(); }
    iterator begin() { return entries.begin(); }
    iterator end() { return entries.end(); }
    const_iterator begin() const { return entries.begin(); }
    const_iterator end() const { return entries.end(); }

private:
    std::list<value_type> entries;
    std::unordered_map<Key, iterator, KeyHash<Key>, std::equal_to<>> index;
};

}  // namespace engine
