#include "game/core/Logger.h"

#include <filesystem>
#include <fstream>

#include "engine/classes/Describe.h"

void LogInfo::Describe(ClassDescription<LogInfo>& about) {
    about.ForScripts();
    about.State("type", &LogInfo::type);
    about.State("strLog", &LogInfo::strLog);
}

void Logger::Describe(ClassDescription<Logger>& about) {
    about.ForScripts();
    for (const char* name : {"Instance", "instance"}) about.StaticProperty(name, &Logger::Instance);
    about.StaticOperation("Logs", &Logger::Logs);
    about.Operation("Log", &Logger::Log);
    about.Operation("LogWarning", &Logger::LogWarning);
    about.Operation("LogError", &Logger::LogError);
    about.StaticOperation("GetLogTextColor", &Logger::GetLogTextColor);
    about.State("logInfos", &Logger::logInfos);
    about.StaticProperty("MAX_LOG_NUM", [] { return MAX_LOG_NUM; });
}

void Logger::Logs(const std::string& str, LogType type) {
    switch (type) {
        case LogType::Default: return Instance()->Log(str);
        case LogType::Warning: return Instance()->LogWarning(str);
        case LogType::Error: return Instance()->LogError(str);
    }
}

void Logger::Log(const std::string& str) {
    engine::Log::Info(str);
    Keep(str, LogType::Default, "default");
}
void Logger::LogWarning(const std::string& str) {
    engine::Log::Warning(str);
    Keep(str, LogType::Warning, "warnning");
}
void Logger::LogError(const std::string& str) {
    engine::Log::Error(str);
    Keep(str, LogType::Error, "error");
}

Color Logger::GetLogTextColor(LogType type) {
    if (type == LogType::Warning) return {1, 0.92f, 0.016f};
    return type == LogType::Error ? Color{1, 0, 0} : Color{1, 1, 1};
}

void Logger::Keep(const std::string& str, LogType type, const char* word) {
    if (logInfos.size() >= MAX_LOG_NUM) logInfos.erase(logInfos.begin());
    logInfos.push_back({type, str});
    if (!fullPath.empty() && std::filesystem::exists(fullPath))
        std::ofstream(fullPath, std::ios::app) << word << ' ' << str << '\n';
}
