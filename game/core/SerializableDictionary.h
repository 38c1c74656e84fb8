#pragma once

#include <algorithm>
#include <vector>

#include "engine/base/OrderedMap.h"

/// A dictionary that templates fill as two lists, of keys and of values.
template <class K, class V>
class SerializableDictionary : public engine::OrderedMap<K, V> {
public:
    std::vector<K> _keys;
    std::vector<V> _values;

    /// Takes the pairs over, up to the end of the shorter list.
    void OnAfterDeserialize() {
        this->Clear();
        for (size_t i = 0; i < std::min(_keys.size(), _values.size()); ++i) this->Add(_keys[i], _values[i]);
    }
};
