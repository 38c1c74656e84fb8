// Hands errors and uncaught exceptions to the publisher's crash reports, each at most ten times in a run.
#pragma once

#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "engine/platform/ForeignClass.h"
#include "game/core/Game.h"

enum class Vex_LogSeverity { Log, LogDebug, LogInfo, LogWarning, LogAssert, LogError, LogException };

/// What is sent about one error.
struct Vex_CrashInfo {
    std::string CrashName, CrashReason, CrashStackTrace;
};

class Vex_CrashRestriction {
public:
    static constexpr int CrashSendMax = 10;
    static std::string CrashInfo_MD5(const Vex_CrashInfo& info);  ///< upper-case digits
    /// Counts it; false from the eleventh time on.
    bool checkCrashIsSend(const Vex_CrashInfo& info);

private:
    std::mutex lock;
    OrderedMap<std::string, int> seen;  ///< reports by digest
};

/// The publisher's side. Without its class on this machine nothing happens.
class Vex_CrashEntry_Android {
public:
    static inline std::string GAME_AGENT_CLASS = "PublisherCrashReports", crashSendMethod = "SendCrash";

    void Vex_Crash_InitCrashEntry() { Call("Vexholm_InitCrashEntry", {}); }
    void Vex_Crash_SendException(const std::string& version, const Vex_CrashInfo& info);
    void Vex_Crash_LogRecord(Vex_LogSeverity level, const std::string& message);

private:
    void Call(const std::string& method, const std::vector<Value>& arguments);
    std::shared_ptr<ForeignClass> Vex_GameEntry;
};

class Vex_CrashEntry {
public:
    static Vex_CrashEntry& GetInstance();
    void InitCrashEntry();
    void EnableExceptionHandler();
    static inline bool mDebugMode = true;
    static void DebugLog(const std::string& tag, const std::string& text);

    /// An error's text as its writers left it, taken apart.
    static Vex_CrashInfo Read(Vex_LogSeverity level, const std::string& message, std::string stackTrace);
    static std::string CleanStackTrace(const std::string& stackTrace);

private:
    void _OnLogCallbackHandler(const std::string& condition, const std::string& stackTrace, LogKind type);
    void _OnUncaughtExceptionHandler(const std::exception& thrown);
    void _reportException(Vex_CrashInfo info);

    bool _isInitialized = false;
    std::unique_ptr<Vex_CrashEntry_Android> _Interface;
    Vex_CrashRestriction _CrashRestriction;
};
