// What went wrong in a run, kept as "CrashDump/log.html" in the player's folder and mailed at the next start. Where it
// goes is up to the deployment: REPORT_SERVER, REPORT_MAILBOX and REPORT_PASSWORD of the environment. Without them
// nothing leaves the machine.
#pragma once

#include <functional>
#include <future>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "game/core/Game.h"
#include "game/core/Singleton.h"

class CrashDump final : public Singleton<CrashDump> {
public:
    static const std::shared_ptr<CrashDump>& Instance() { return instance(); }
    ~CrashDump();

    Routine CheckNeedSendDumpBeforeGameStart();
    void LogCallback(const std::string& condition, const std::string& stackTrace, LogKind type);
    /// Sends a mail in the background, one at a time. `files` are only named in the decision whether there is something
    /// to send.
    static void ReportException(const std::string& caption, const std::string& mailBody,
                                const std::vector<std::string>& files = {}, std::function<void()> onSent = {});

private:
    /// A message, whatever the number of times that it came.
    struct LogItem {
        double timeStamp = 0;  ///< s since the start
        std::string condition, stackTrace;
        LogKind type = LogKind::Info;
        int count = 1;
    };
    void KeepLine(const std::string& condition, const std::string& stackTrace, LogKind type);
    void SendDumpDatas();
    void CleanFolder();
    void SaveLog() const;
    void SaveLogToFile(const std::string& condition, const std::string& stackTrace, LogKind type);

    std::mutex lock;                        ///< of `logs`: an exception that ends the program may come from any thread
    OrderedMap<std::string, LogItem> logs;  ///< by kind and texts, in the order of their first time
    bool hasCreateLogFile = false;
    int listener = 0;
    std::shared_future<std::string> mail;  ///< the last one; gives what went wrong
};
