#include "engine/platform/Download.h"

#include <curl/curl.h>

#include <algorithm>
#include <fstream>
#include <vector>

namespace engine {

namespace {
constexpr size_t mostBuffered = 1 << 20;
CURLM* transfers = nullptr;

CURLM* Transfers() {
    static const bool isReady = curl_global_init(CURL_GLOBAL_DEFAULT) == CURLE_OK;
    if (!transfers && isReady) transfers = curl_multi_init();
    return transfers;
}
}  // namespace

bool IsTrustworthy(const std::string& address) {
    if (address.starts_with("https://") || address.starts_with("file://")) return true;
    if (!address.starts_with("http://")) return false;
    std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> parts(curl_url(), &curl_url_cleanup);
    char* host = nullptr;
    if (!parts || curl_url_set(parts.get(), CURLUPART_URL, address.c_str(), 0) != CURLUE_OK ||
        curl_url_get(parts.get(), CURLUPART_HOST, &host, 0) != CURLUE_OK)
        return false;
    std::string name = host;
    curl_free(host);
    return name == "localhost" || name == "127.0.0.1" || name == "[::1]";
}

struct DownloadStream::Transfer {
    CURL* handle = nullptr;
    std::ifstream file;
    std::string buffer, error;
    char detail[CURL_ERROR_SIZE] = "";
    int64_t length = -1;
    bool hasStarted = false, hasEnded = false, isPaused = false;
    static inline std::vector<Transfer*> running;

    ~Transfer() { Release(); }
    void Release() {
        if (!handle) return;
        std::erase(running, this);
        curl_multi_remove_handle(transfers, handle);
        curl_easy_cleanup(std::exchange(handle, nullptr));
    }
    void End(std::string problem) {
        error = std::move(problem);
        hasStarted = hasEnded = true;
    }

    void OpenFile(const std::string& path) {
        file.open(path, std::ios::binary | std::ios::ate);
        if (!file || file.tellg() < 0) return End("cannot open " + path);
        length = file.tellg();
        file.seekg(0);
        hasStarted = true;
        FillFromFile();
    }
    void FillFromFile() {
        size_t before = buffer.size();
        buffer.resize(mostBuffered);
        file.read(buffer.data() + before, std::streamsize(mostBuffered - before));
        buffer.resize(before + size_t(file.gcount()));
        if (!file) hasEnded = true;
    }

    void OpenAddress(const std::string& address) {
        if (!Transfers()) return End("there is no network library");
        handle = curl_easy_init();
        auto set = [this](auto option, auto value) { curl_easy_setopt(handle, option, value); };
        set(CURLOPT_URL, address.c_str());
        set(CURLOPT_PROTOCOLS_STR, "http,https");
        set(CURLOPT_REDIR_PROTOCOLS_STR, "https");
        set(CURLOPT_FOLLOWLOCATION, 1L);
        set(CURLOPT_MAXREDIRS, 5L);
        set(CURLOPT_FAILONERROR, 1L);
        set(CURLOPT_ACCEPT_ENCODING, "identity");  // so that the announced length is that of what arrives
        set(CURLOPT_CONNECTTIMEOUT, 15L);
        set(CURLOPT_LOW_SPEED_LIMIT, 1L);
        set(CURLOPT_LOW_SPEED_TIME, 30L);
        set(CURLOPT_NOSIGNAL, 1L);
        set(CURLOPT_ERRORBUFFER, detail);
        set(CURLOPT_PRIVATE, this);
        set(CURLOPT_WRITEDATA, this);
        set(CURLOPT_WRITEFUNCTION, &Transfer::OnData);
        set(CURLOPT_HEADERDATA, this);
        set(CURLOPT_HEADERFUNCTION, &Transfer::OnHead);
        running.push_back(this);
        curl_multi_add_handle(transfers, handle);
    }
    static size_t OnData(char* bytes, size_t size, size_t count, void* self) {
        auto& transfer = *static_cast<Transfer*>(self);
        if (transfer.buffer.size() >= mostBuffered) {
            transfer.isPaused = true;
            return CURL_WRITEFUNC_PAUSE;
        }
        transfer.buffer.append(bytes, size * count);
        return size * count;
    }
    static size_t OnHead(char* line, size_t size, size_t count, void* self) {
        auto& transfer = *static_cast<Transfer*>(self);
        long status = 0;
        curl_easy_getinfo(transfer.handle, CURLINFO_RESPONSE_CODE, &status);
        bool isLastLine = size * count <= 2 && (*line == '\r' || *line == '\n');
        if (isLastLine && status >= 200 && status < 300) {
            curl_off_t announced = -1;
            curl_easy_getinfo(transfer.handle, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &announced);
            transfer.length = announced;
            transfer.hasStarted = true;
        }
        return size * count;
    }
    void GoOn() {
        if (file.is_open() && !hasEnded) FillFromFile();
        if (!handle || !isPaused || buffer.size() >= mostBuffered) return;
        isPaused = false;
        curl_easy_pause(handle, CURLPAUSE_CONT);
    }
};

DownloadStream::DownloadStream(std::unique_ptr<Transfer> transfer) : transfer(std::move(transfer)) {}
DownloadStream::~DownloadStream() = default;

std::shared_ptr<DownloadStream> DownloadStream::Open(const std::string& address) {
    auto transfer = std::make_unique<Transfer>();
    constexpr std::string_view fileMark = "file://";
    if (address.starts_with(fileMark)) transfer->OpenFile(address.substr(fileMark.size()));
    else transfer->OpenAddress(address);
    return std::shared_ptr<DownloadStream>(new DownloadStream(std::move(transfer)));
}

bool DownloadStream::HasStarted() const { return transfer->hasStarted; }
bool DownloadStream::HasEnded() const { return transfer->hasEnded; }
int64_t DownloadStream::Length() const { return transfer->length; }
size_t DownloadStream::Buffered() const { return transfer->buffer.size(); }
const std::string& DownloadStream::Error() const { return transfer->error; }

std::string DownloadStream::Read(size_t atMost) {
    std::string& buffer = transfer->buffer;
    std::string piece = buffer.substr(0, atMost);
    buffer.erase(0, piece.size());
    transfer->GoOn();
    return piece;
}

void DownloadStream::Advance() {
    if (Transfer::running.empty()) return;
    int left = 0;
    curl_multi_perform(transfers, &left);
    while (CURLMsg* message = curl_multi_info_read(transfers, &left)) {
        if (message->msg != CURLMSG_DONE) continue;
        Transfer* ended = nullptr;
        curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &ended);
        CURLcode result = message->data.result;
        ended->End(result == CURLE_OK ? "" : *ended->detail ? ended->detail : curl_easy_strerror(result));
        ended->Release();
    }
}

void DownloadStream::Stop() {
    for (Transfer* transfer : std::vector(Transfer::running)) {
        transfer->End("the program ends");
        transfer->Release();
    }
    if (transfers) curl_multi_cleanup(std::exchange(transfers, nullptr));
}

std::shared_ptr<Download> Download::Start(const std::string& address) {
    auto download = std::make_shared<Download>();
    download->stream = DownloadStream::Open(address);
    return download;
}

bool Download::IsDone() {
    if (!stream) return true;
    text += stream->Read(longestText);
    if (text.size() > longestText) error = "the text is too long";
    else if (std::chrono::steady_clock::now() - start > patience) error = "the server is too slow";
    else if (!stream->HasEnded() || stream->Buffered()) return false;
    else error = stream->Error();
    if (!error.empty()) text.clear();
    stream = nullptr;
    return true;
}

}  // namespace engine
