// Files from the web. Certificates are always checked; "file://" followed by a path reads that file.
#pragma once

#include <chrono>
#include <memory>
#include <string>

#include "engine/scene/Routine.h"

namespace engine {

/// That what arrives is what its server sent: https, or nothing that leaves this machine.
bool IsTrustworthy(const std::string& address);

/// Reads a stream piece by piece. Nothing more arrives than its reader takes: about 1 MiB is held at most.
/// Routines that wait for it go on when there is something to read, or when it has ended.
class DownloadStream final : public WaitObject {
public:
    /// Never null; what is wrong with the address shows as an error.
    static std::shared_ptr<DownloadStream> Open(const std::string& address);
    ~DownloadStream() override;

    bool KeepWaiting() override { return !HasStarted() || (!HasEnded() && Buffered() == 0); }
    bool HasStarted() const;  ///< the answer's head is there, or it has failed
    bool HasEnded() const;    ///< nothing more will come; some may be left to read
    int64_t Length() const;   ///< as announced by the server, -1 when it says nothing
    size_t Buffered() const;
    std::string Read(size_t atMost);   ///< empty when nothing is there yet
    const std::string& Error() const;  ///< empty while all is well; answers of 400 and above are errors

    // for the frame loop
    static void Advance();
    static void Stop();

private:
    struct Transfer;
    explicit DownloadStream(std::unique_ptr<Transfer> transfer);
    std::unique_ptr<Transfer> transfer;
    friend struct Transfer;
};

/// Fetches a whole text, or gives up after a while. Routines can wait for it.
class Download final : public WaitObject {
public:
    static std::shared_ptr<Download> Start(const std::string& address);

    bool KeepWaiting() override { return !IsDone(); }
    bool IsDone();
    const std::string& Text() const { return text; }
    const std::string& Error() const { return error; }  ///< empty when all went well

private:
    static constexpr size_t longestText = 64 << 20;
    static constexpr auto patience = std::chrono::seconds(30);
    std::chrono::steady_clock::time_point start = std::chrono::steady_clock::now();
    std::shared_ptr<DownloadStream> stream;
    std::string text, error;
};

}  // namespace engine
