/*
 * Sends each line to one output, the file if it is open and otherwise the terminal, and then to
 * the listeners. Write is the common path: it first charges the allowance, then prints, then calls
 * the listeners. All state is in plain globals without a lock, so calls must come from one thread.
 */
#include "engine/base/Log.h"

#include <cxxabi.h>

#include <cstdio>
#include <cstdlib>
#include <memory>
#include <set>
#include <utility>
#include <vector>

namespace engine {

namespace {
struct Entry {
    int number;
    Log::Listener listener;
};
std::vector<Entry> listeners;
int lastNumber = 0;
bool isEnabled = true;
int64_t* allowance = nullptr;
std::FILE* file = nullptr;
int64_t fileRoom = 0;  ///< bytes that the file may still grow; an error in each frame would fill the disk

std::string TypeName(const std::type_info& type) {
    int status = 0;
    std::unique_ptr<char, decltype(&std::free)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, &status),
                                                     &std::free);
    return status == 0 ? name.get() : type.name();
}

// The prefixes are indexed by the values of LogKind, so both must change together. The limit
// counts only for the log file; once it is used up, a last line says so and later ones are
// dropped.
void Print(std::FILE* to, const std::string& text, LogKind kind, const std::string& stack = {}) {
    static const char* const prefix[] = {"error: ", "assert: ", "warning: ", "", "exception: "};
    if (to == file && fileRoom <= 0) return;
    int count =
        std::fprintf(to, "%s%s%s%s\n", prefix[int(kind)], text.c_str(), stack.empty() ? "" : "\n  ", stack.c_str());
    if (to == file && (fileRoom -= count) <= 0) std::fputs("the log has grown too long and ends here\n", file);
}
}  // namespace

void Log::TellPlayer(const std::string& text) {
    static std::set<std::string> told;  // once is enough, though it may come back in each frame
    if (told.insert(text).second && file) Print(stderr, text, LogKind::Warning);
    Warning(text);
}

// A line that the allowance refuses reaches neither the output nor the listeners.
void Log::Write(const std::string& text, LogKind kind, const std::string& stack) {
    if (!Spend(text.size() + stack.size())) return;
    if (isEnabled) Print(file ? file : stderr, text, kind, stack);
    auto current = listeners;  // a listener may add and remove others
    for (auto& entry : current) entry.listener(text, stack, kind);
}

// Call it only inside a catch block: `throw;` with no exception in flight ends the program.
void Log::CurrentException(const std::string& where) {
    try {
        throw;
    } catch (const std::exception& e) {
        Write(TypeName(typeid(e)) + ": " + e.what(), LogKind::Exception, where);
    } catch (...) {
        Write("unknown exception", LogKind::Exception, where);
    }
}

int Log::AddListener(Listener listener) {
    listeners.push_back({++lastNumber, std::move(listener)});
    return lastNumber;
}

void Log::RemoveListener(int number) {
    std::erase_if(listeners, [number](const Entry& e) { return e.number == number; });
}

void Log::SetAllowance(int64_t* bytes) { allowance = bytes; }

// Takes one byte more than the text, so empty lines use it up too: 10 bytes pass with 10 left and
// leave -1.
bool Log::Spend(size_t bytes) {
    if (!allowance) return true;
    if (*allowance < int64_t(bytes)) return false;
    *allowance -= int64_t(bytes) + 1;
    return true;
}

// The old file is closed before the rename, so the same path may be given again. If opening fails,
// `file` is null and lines go to the terminal.
void Log::ToFile(const std::string& path) {
    if (file) std::fclose(std::exchange(file, nullptr));
    if (path.empty()) return;
    std::rename(path.c_str(), (path + ".before").c_str());
    file = std::fopen(path.c_str(), "we");
    fileRoom = 16 << 20;
    if (file) std::setvbuf(file, nullptr, _IOLBF, BUFSIZ);  // what a crash leaves behind is complete
}

void Log::SetEnabled(bool enabled) { isEnabled = enabled; }

}  // namespace engine
