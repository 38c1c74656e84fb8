// For whom and when something is sold, as the shop tables say it.
#pragma once

#include <string>

struct LevelRange {
    void ReadLevels(const std::string& text);  ///< "-1": for everybody
    bool IsTooLow(int level) const { return _levelLimit && level < _minLevel; }
    bool IsTooHigh(int level) const { return _levelLimit && level > _maxLevel; }

    bool _levelLimit = false;
    int _minLevel = 0, _maxLevel = 0;
};

struct SalePeriod {
    void ReadPeriod(const std::string& start, const std::string& stop);  ///< "-1" in either: always
    bool IsOver(int time) const { return _timeLimit && (time < _startTime || time > _stopTime); }

    bool _timeLimit = false;
    int _startTime = 0, _stopTime = 0;  ///< s since 1970, both included
};
