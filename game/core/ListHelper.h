#pragma once

#include <vector>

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
