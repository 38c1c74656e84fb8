/*
 * Listens to the log and to uncaught exceptions, turns an error into a name, a reason and a stack
 * trace, and passes these to a foreign class. A logged message goes through _OnLogCallbackHandler,
 * which drops what lies below LogError, and then through Read, which takes the text apart; an
 * uncaught exception skips both. The two paths meet in _reportException, which cleans the trace,
 * asks the restriction whether the same report has gone out too often, and hands it on.
 * InitCrashEntry has to run before anything can be sent, and EnableExceptionHandler before
 * anything is heard.
 */
#include "game/services/Vex_CrashEntry.h"

#include <climits>
#include <typeinfo>

#include "engine/Engine.h"
#include "engine/base/Text.h"
#include "engine/platform/DeviceReadings.h"
#include "engine/platform/Digest.h"
#include "engine/platform/Uncaught.h"
#include "game/core/GameConfig.h"

namespace {

const std::string& ProductName() { return Engine::Settings().title; }

// Indexed by int(level), so the order has to be that of Vex_LogSeverity: LogError is 5 and finds
// "LogError" here.
constexpr const char* severities[] = {"Log",       "LogDebug", "LogInfo",     "LogWarning",
                                      "LogAssert", "LogError", "LogException"};

// Info becomes LogDebug, not LogInfo. Only Error and Exception reach the threshold in
// _OnLogCallbackHandler, so asserts and warnings are not reported.
Vex_LogSeverity SeverityOf(LogKind kind) {
    switch (kind) {
        case LogKind::Error: return Vex_LogSeverity::LogError;
        case LogKind::Assert: return Vex_LogSeverity::LogAssert;
        case LogKind::Warning: return Vex_LogSeverity::LogWarning;
        case LogKind::Info: return Vex_LogSeverity::LogDebug;
        case LogKind::Exception: return Vex_LogSeverity::LogException;
    }
    return Vex_LogSeverity::LogDebug;
}

/// "Name: text", where the name is the first run without a blank, up to its last ":". An empty name means another form.
std::pair<std::string, std::string> NameAndText(const std::string& message) {
    // For "System.IO.IOException: disk full" the run is "System.IO.IOException:", so the name ends
    // before that colon and the text is "disk full". Without a blank, run is npos and the whole
    // message is searched.
    size_t run = message.find_first_of(" \t\r\n\v\f");
    size_t colon = message.substr(0, run).rfind(':');
    if (colon == std::string::npos || colon == 0) return {};
    return {message.substr(0, colon), Trim(message.substr(colon + 1))};
}

}  // namespace

// --- how often ------------------------------------------------------------------------------------------------------

std::string Vex_CrashRestriction::CrashInfo_MD5(const Vex_CrashInfo& info) {
    return AsciiMd5(info.CrashName + info.CrashReason + info.CrashStackTrace);
}

bool Vex_CrashRestriction::checkCrashIsSend(const Vex_CrashInfo& info) {
    std::string digest = CrashInfo_MD5(info);
    // The digest is made before the lock is taken, so the lock covers only the map and its count.
    std::lock_guard guard(lock);
    int& count = seen[digest];
    // Stops at INT_MAX, because one step more would overflow a signed int.
    if (count < INT_MAX) ++count;
    return count <= CrashSendMax;
}

// --- the publisher's side -------------------------------------------------------------------------------------------

void Vex_CrashEntry_Android::Call(const std::string& method, const std::vector<Value>& arguments) {
    // Looked up on first use, and again on each later call while none has been found.
    if (!Vex_GameEntry) Vex_GameEntry = ForeignClass::Find(GAME_AGENT_CLASS);
    try {
        if (Vex_GameEntry) Vex_GameEntry->Call(method, arguments);
    } catch (const std::exception&) {  // a report that fails is not worth another one
    }
}

void Vex_CrashEntry_Android::Vex_Crash_SendException(const std::string& version, const Vex_CrashInfo& info) {
    Call("Vexholm_Log", {"vex_crash_send", " name = " + info.CrashName + " - reason = " + info.CrashReason +
                                               " - stackTrace = " + info.CrashStackTrace + "  "});
    Call(crashSendMethod, {ProductName(), DeviceReadings::Current().Facts().processor, version, info.CrashName,
                           info.CrashReason, info.CrashStackTrace});
}

void Vex_CrashEntry_Android::Vex_Crash_LogRecord(Vex_LogSeverity level, const std::string& message) {
    // Only the three lowest levels are echoed to the game's own log; the foreign log gets the
    // record at every level.
    if (level <= Vex_LogSeverity::LogInfo) Vex_CrashEntry::DebugLog(severities[int(level)], message);
    Call("Vexholm_Log", {"vex_crash", message});
}

// --- what is reported -----------------------------------------------------------------------------------------------

Vex_CrashEntry& Vex_CrashEntry::GetInstance() {
    // Never deleted, because the listeners set in EnableExceptionHandler keep a pointer to it.
    static auto* instance = new Vex_CrashEntry;
    return *instance;
}

void Vex_CrashEntry::DebugLog(const std::string& tag, const std::string& text) {
    // _OnLogCallbackHandler ignores lines with this prefix. If the two stopped matching, it would
    // answer its own debug lines with new ones without end.
    if (mDebugMode && !text.empty()) Log::Info("[Vex_CrashEntry] <Debug> - " + tag + " : " + text);
}

void Vex_CrashEntry::InitCrashEntry() {
    if (_Interface) return;
    _Interface = std::make_unique<Vex_CrashEntry_Android>();
    _Interface->Vex_Crash_InitCrashEntry();
}

// The flag keeps a second listener out, which would report and count each error twice. GameConfig
// must exist by now, since its version is read without a check.
void Vex_CrashEntry::EnableExceptionHandler() {
    if (_isInitialized) return DebugLog("", "Vex_CrashEntry 已经初始化了");
    _isInitialized = true;
    Log::AddListener([this](const std::string& text, const std::string& stack, LogKind kind) {
        _OnLogCallbackHandler(text, stack, kind);
    });
    OnUncaught([this](const std::exception& thrown) { _OnUncaughtExceptionHandler(thrown); });
    DebugLog("", "version " + GameConfig::Instance()->VersionName);
}

void Vex_CrashEntry::_OnLogCallbackHandler(const std::string& condition, const std::string& stackTrace, LogKind type) {
    if (condition.starts_with("[Vex_CrashEntry] ")) return;
    Vex_LogSeverity level = SeverityOf(type);
    if (level < Vex_LogSeverity::LogError)
        return DebugLog("", std::string("Not report exception for level ") + severities[int(level)]);
    _reportException(Read(level, condition, stackTrace));
}

/// Exceptions that derive from the plain one have been logged by those who know them.
void Vex_CrashEntry::_OnUncaughtExceptionHandler(const std::exception& thrown) {
    // typeid compares the exact type, so a class derived from either one does not match, as it
    // would in a catch clause.
    if (typeid(thrown) == typeid(std::exception) || typeid(thrown) == typeid(Error))
        _reportException({"Error", thrown.what(), ""});
}

// If no name can be read, the product's title and the severity stand in for it, as in
// "<title>LogError". If no reason can be read, the whole message is the reason.
Vex_CrashInfo Vex_CrashEntry::Read(Vex_LogSeverity level, const std::string& message, std::string stackTrace) {
    std::string name, reason;
    const std::string unhandled = "Unhandled Exception:";
    if (level == Vex_LogSeverity::LogException && message.find("Exception") != std::string::npos) {
        std::tie(name, reason) = NameAndText(message);
    } else if (level == Vex_LogSeverity::LogError && message.starts_with(unhandled)) {
        std::string detail;
        std::tie(name, detail) = NameAndText(Trim(message.substr(unhandled.size())));
        // "System.NullReferenceException" becomes "NullReferenceException"; the comparison with
        // "LuaScriptException" below relies on this.
        if (size_t dot = name.rfind('.'); dot != std::string::npos && dot > 0) name.erase(0, dot + 1);
        reason = detail;
        // Gives 0 for a text that is absent and also for one at the very start, so a match below
        // counts only with something in front of it.
        auto found = [&](const char* text) {
            size_t at = detail.find(text);
            return at == std::string::npos ? 0 : at;
        };
        // From "boom at A.B () [0x00000] in <filename unknown>:0 at C.D ()" the reason is "boom",
        // and the frames "A.B ()" and "C.D ()" go on lines of their own. Blanks left at the line
        // ends are trimmed later by CleanStackTrace.
        if (size_t at = found(" at ")) {
            reason = detail.substr(0, at);
            std::string frames = ReplaceAll(detail.substr(at + 4), " at ", "\n");
            frames = ReplaceAll(ReplaceAll(std::move(frames), "in <filename unknown>:0", ""), "[0x00000]", "");
            stackTrace += "\n" + Trim(frames);
        }
        const std::string traceback = "stack traceback:";
        // Runs after the split at " at " and overrides its reason. Each " [" starts a new line, so
        // the Lua frames end up one below the other.
        if (size_t at = found(traceback.c_str()); at && name == "LuaScriptException" && found(".lua")) {
            reason = detail.substr(0, at);
            stackTrace += "\n" + Trim(ReplaceAll(detail.substr(at + traceback.size()), " [", " \n["));
        }
    }
    if (name.empty()) name = ProductName() + severities[int(level)];
    return {name, reason.empty() ? message : reason, stackTrace};
}

std::string Vex_CrashEntry::CleanStackTrace(const std::string& stackTrace) {
    std::string cleaned;
    for (const std::string& piece : Split(stackTrace, '\n')) {
        std::string line = Trim(piece);
        if (line.empty() || line.starts_with("System.Collections.Generic.") || line.starts_with("ShimEnumerator") ||
            line.starts_with("Vex_CrashEntry") || line.find("..ctor") != std::string::npos)
            continue;
        std::string lower = ToLower(line);
        // "Foo:Bar() (at C:/work/Assets/Foo.cs:12)" becomes "Foo.Bar() (at /Assets/Foo.cs:12)":
        // the part of the path that depends on the machine goes, and the colon before the line
        // number stays. The search ignores case, the output keeps it.
        size_t place = lower.find("(at"), file = lower.find("/assets/");
        bool isPlaced = place != std::string::npos && place > 0 && file != std::string::npos && file > 0;
        cleaned += isPlaced ? ReplaceAll(line.substr(0, place), ":", ".") + "(at " + line.substr(file)
                            : ReplaceAll(line, ":", ".");
        cleaned += "\n";
    }
    return cleaned;
}

void Vex_CrashEntry::_reportException(Vex_CrashInfo info) {
    if (info.CrashName.empty() || !_Interface) return;
    // Cleaned before the digest is made, so errors whose traces differ only in dropped lines or in
    // the path before "/Assets/" count as the same report.
    info.CrashStackTrace = info.CrashStackTrace.empty() ? "Empty" : CleanStackTrace(info.CrashStackTrace);
    Ref<GameConfig> config = GameConfig::Instance();  // gone while the game ends
    if (_CrashRestriction.checkCrashIsSend(info))
        _Interface->Vex_Crash_SendException(config ? config->VersionName : "", info);
    else DebugLog("", " 同一异常信息，超过10次.暂停上报。");
}
