// Small helpers that any room may use.
#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/scene/Routine.h"

/// Waits that many routines have in common: `co_await CorotineHelper::ObjWaitFor1Sec`.
struct CorotineHelper {
    static constexpr engine::EndOfFrame ObjWaitForEndOfFrame{};
    static inline const engine::Seconds ObjWaitForHalfSec{0.5f}, ObjWaitFor1Sec{1}, ObjWaitFor2Sec{2};
};

struct ListHelper {
    template <class T>
    static std::vector<T> Repeated(const T& value, int count) {
        return std::vector<T>(count > 0 ? count : 0, value);
    }
    template <class T>
    static std::vector<T> RepeatedDefault(int count) {
        return Repeated(T(), count);
    }
};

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

/// A bundle and when it came into use.
struct BundleLife {
    float fCreateTime = 0;  ///< s
    std::string BundleName;
};
