#pragma once

#include <string>
#include <vector>

#include "game/core/Game.h"
#include "game/core/Singleton.h"

enum class LogType { Default = 0, Warning = 1, Error = 2 };

struct LogInfo {
    static void Describe(ClassDescription<LogInfo>& about);
    LogType type = LogType::Default;
    std::string strLog;
};

/// The client's log: every line goes to the engine's, the newest stay at hand.
class Logger final : public Singleton<Logger> {
public:
    using LogType = ::LogType;
    using LogInfo = ::LogInfo;
    static constexpr size_t MAX_LOG_NUM = 5;

    static void Describe(ClassDescription<Logger>& about);
    static const std::shared_ptr<Logger>& Instance() { return instance(); }

    static void Logs(const std::string& str, LogType type);
    void Log(const std::string& str);
    void LogWarning(const std::string& str);
    void LogError(const std::string& str);
    static Color GetLogTextColor(LogType type);

    std::string fullPath;  ///< lines are also appended to this file if it exists; nobody creates it

private:
    void Keep(const std::string& str, LogType type, const char* word);
    std::vector<LogInfo> logInfos;  ///< the newest last
};
