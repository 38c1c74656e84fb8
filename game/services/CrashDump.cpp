#include "game/services/CrashDump.h"

#include <cxxabi.h>
#include <malloc.h>

#include <chrono>
#include <cstdlib>

#include "engine/base/Text.h"
#include "engine/platform/Files.h"
#include "engine/platform/Mail.h"
#include "engine/platform/Uncaught.h"
#include "engine/scene/Time.h"
#include "game/core/DateTime.h"
#include "game/core/GameConfig.h"
#include "game/core/SceneHost.h"
#include "game/services/HardwareInfo.h"

namespace {

std::string Folder() { return Files::DataFolder() + "/CrashDump"; }
std::string Report() { return Folder() + "/log.html"; }
std::string UnsentReport() { return Folder() + "/unsent.html"; }  ///< of runs whose mail did not go out
std::string TextLog() { return Folder() + "/log.txt"; }

const char* const kinds[] = {"Error", "Assert", "Warning", "Log", "Exception"};
constexpr size_t mostLines = 1000, firstLines = 10;  ///< the first ones describe the device, and stay

std::string Setting(const char* name) {
    const char* value = std::getenv(name);
    return value ? value : "";
}

/// Messages hold names and texts of strangers.
std::string Escaped(std::string text) {
    text = ReplaceAll(ReplaceAll(std::move(text), "&", "&amp;"), "<", "&lt;");
    return ReplaceAll(std::move(text), ">", "&gt;");
}

using Mailing = std::shared_future<std::string>;

bool IsUnderWay(const Mailing& mail) {
    return mail.valid() && mail.wait_for(std::chrono::seconds(0)) != std::future_status::ready;
}

Routine Follow(Mailing mail, std::function<void()> onSent) {
    while (IsUnderWay(mail)) co_await NextFrame();
    if (!mail.get().empty()) co_return Log::Error("send dump files failed!" + mail.get());
    Log::Warning("send dump files success!");
    if (onSent) onSent();
}

std::string MemoryLine() {
    auto inMB = [](double bytes) { return Fixed(bytes / (1 << 20), 2); };
    struct mallinfo2 heap = mallinfo2();
    std::string size = inMB(double(heap.arena + heap.hblkhd));  // there is one heap
    return "<p>[Mono堆分配量:" + size + "(M)] [总分配量:" + size + "(M)] [可使用量:" + inMB(double(heap.fordblks)) +
           "(M)</P>\n";
}

}  // namespace

CrashDump::~CrashDump() { Log::RemoveListener(listener); }

Routine CrashDump::CheckNeedSendDumpBeforeGameStart() {
    Log::RemoveListener(listener);
    listener = Log::AddListener(
        [this](const std::string& text, const std::string& stack, LogKind kind) { LogCallback(text, stack, kind); });
    OnUncaught([](const std::exception& thrown) {
        instance()->LogCallback(thrown.what(), "nobody caught it", LogKind::Exception);
    });
    if (Files::Exists(Report()) || Files::Exists(UnsentReport())) {
        if (Setting("REPORT_SERVER").empty()) {
            Log::Info("an earlier run has left a report of what went wrong: " + Report());
        } else {
            SendDumpDatas();
            co_await NextFrame();
            Log::Warning("try to clean dump folder!");
            CleanFolder();
        }
    }
    hasCreateLogFile = false;
    Log::Info("create dump folder : " + Folder());
    Files::MakeFolder(Folder());
    LogCallback(HardwareInfo::instance()->GetHardwearInfo(), "", LogKind::Info);
}

/// Reports that could not be sent are offered again at the next start.
void CrashDump::SendDumpDatas() {
    constexpr size_t most = 4 << 20;
    std::string report = Files::Read(UnsentReport()).value_or("") + Files::Read(Report()).value_or("");
    if (report.size() > most) report.erase(0, report.size() - most);
    Files::Write(UnsentReport(), report);
    ReportException("CrashDump_Android", report, Files::List(Folder()), [] { Files::Delete(UnsentReport()); });
}

void CrashDump::CleanFolder() {
    for (const std::string& name : Files::List(Folder()))
        if (Folder() + "/" + name != UnsentReport()) Files::Delete(Folder() + "/" + name);
}

void CrashDump::LogCallback(const std::string& condition, const std::string& stackTrace, LogKind type) {
    static thread_local bool isInside = false;  // a file that can't be written is logged, too
    if (std::exchange(isInside, true)) return;
    KeepLine(condition, stackTrace, type);
    isInside = false;
}

void CrashDump::KeepLine(const std::string& condition, const std::string& stackTrace, LogKind type) {
    std::lock_guard guard(lock);
    if (GameConfig::Instance() && GameConfig::Instance()->SaveLogToFile) SaveLogToFile(condition, stackTrace, type);
    std::string key = kinds[int(type)] + condition + "\n" + stackTrace;
    if (LogItem* known = logs.Find(key)) return void(++known->count);
    logs.Add(key, {Time::RealTime(), condition, stackTrace, type});
    if (logs.Count() > mostLines) logs.Remove(std::next(logs.begin(), firstLines)->first);
    if (type == LogKind::Exception) SaveLog();
}

void CrashDump::SaveLog() const {
    const std::string rule = "<p>====================================</p>\n";
    std::string text =
        "\xEF\xBB\xBF"
        "CrashDump\n" +
        rule + "<p>" + DateTime::Now().Format("yyyy-MM-dd HH:mm:ss") + "</p>" + rule;
    int number = 0;
    for (auto& [key, item] : logs) {
        text += "<p>[" + ToText(number++) + "] [" + ToText(item.count) + "]\t" + ToText(float(item.timeStamp)) +
                "(s)</P>\n";
        auto line = [&](const char* colour, const char* kind) {
            text += std::string("<p style=;color:") + colour + ";font-size:16px;'>" + kind + " : " +
                    Escaped(item.condition) + "</p>\n";
        };
        switch (item.type) {
            case LogKind::Error: line("red", "ERR"); break;
            case LogKind::Warning: line("yellow", "WRN"); break;
            case LogKind::Info: line("black", "LOG"); break;
            case LogKind::Exception:
                line("blue", "EXP");
                text += "<p>" + Escaped(item.stackTrace) + "</P>\n" + MemoryLine();
                break;
            case LogKind::Assert: break;
        }
    }
    Files::Write(Report(), text);
}

void CrashDump::SaveLogToFile(const std::string& condition, const std::string& stackTrace, LogKind type) {
    if (!hasCreateLogFile) {
        if (!Files::Exists(Folder())) return;
        hasCreateLogFile = Files::Write(TextLog(), "");
    }
    std::string line = Fixed(Time::RealTime(), 3) + "\t - " + kinds[int(type)] + " : " + condition + "\n";
    if (type == LogKind::Exception && !stackTrace.empty()) line += "TraceStack : \n" + stackTrace + "\n";
    Files::Append(TextLog(), line);
}

void CrashDump::ReportException(const std::string& caption, const std::string& mailBody,
                                const std::vector<std::string>& files, std::function<void()> onSent) {
    CrashDump& self = *instance();
    if (IsUnderWay(self.mail) || (mailBody.empty() && files.empty())) return;
    MailServer server{Setting("REPORT_SERVER"), Setting("REPORT_MAILBOX"), Setting("REPORT_PASSWORD")};
    if (server.address.empty()) return;
    Log::Warning("try to send dump files!");
    Mail mail{.from = server.user, .to = {server.user}, .subject = caption, .html = mailBody, .isUrgent = true};
    constexpr int timeLimit = 10;  // s
    self.mail = std::async(std::launch::async, [=] { return mail.Send(server, timeLimit); });
    SceneHost::Instance()->StartRoutine(Follow(self.mail, std::move(onSent)));
}
