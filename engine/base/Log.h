// The program's log. Lines go to the terminal or, once there is one, to a file, and to listeners (crash reports, on-screen
// log). What the player can do something about is also on the terminal when there is a file.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

namespace engine {

/// What the engine throws when a call cannot go on. It ends that call and not the program.
struct Error : std::exception {
    explicit Error(std::string text) : text(std::move(text)) {}
    const char* what() const noexcept override { return text.c_str(); }
    std::string text;
};
/// An empty handle was used, or a list read past its end.
struct MissingReference : Error {
    using Error::Error;
};

enum class LogKind { Error = 0, Assert = 1, Warning = 2, Info = 3, Exception = 4 };

/// Called on the main thread only; worker threads hand their lines over through a queue of their own.
class Log {
public:
    static void Info(const std::string& text) { Write(text, LogKind::Info); }
    static void Warning(const std::string& text) { Write(text, LogKind::Warning); }
    static void Error(const std::string& text) { Write(text, LogKind::Error); }
    static void TellPlayer(const std::string& text);
    /// Logs the exception being handled, once, as "Type: message" with where it came from.
    static void CurrentException(const std::string& where);
    static void Write(const std::string& text, LogKind kind, const std::string& stack = {});

    using Listener = std::function<void(const std::string& text, const std::string& stack, LogKind kind)>;
    static int AddListener(Listener listener);  ///< gives a number for RemoveListener
    static void RemoveListener(int number);
    /// Lines go there from now on; the file of the run before is kept beside it. Empty: to the terminal again.
    static void ToFile(const std::string& path);
    static void SetEnabled(bool enabled);  ///< off: nothing is printed, listeners still hear everything

    /// How many bytes somebody may still write; the rest is left out. Null: without end.
    static void SetAllowance(int64_t* bytes);
    static bool Spend(size_t bytes);  ///< for other logs: false when the allowance is used up
};

/// Runs `call`; what it throws is logged and ends here. True when it came back by itself.
template <class Call>
bool Guarded(const char* where, Call&& call) {
    try {
        call();
        return true;
    } catch (...) {
        Log::CurrentException(where);
        return false;
    }
}

}  // namespace engine
