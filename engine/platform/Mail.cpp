#include "engine/platform/Mail.h"

#include <curl/curl.h>
#include <openssl/evp.h>

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <ctime>

#include "engine/base/Text.h"

namespace engine {

namespace {
std::string Base64(std::string_view bytes) {
    std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');
    text.resize(size_t(EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()),
                                       reinterpret_cast<const unsigned char*>(bytes.data()), int(bytes.size()))));
    return text;
}
/// A line break in a head line would begin another one.
std::string OneLine(std::string text) {
    for (char& c : text)
        if (uint8_t(c) < 32) c = ' ';
    return text;
}
/// In pieces that stay below the longest line, cut between characters.
std::string EncodedWords(const std::string& text) {
    std::string words;
    std::u32string letters = ToUtf32(OneLine(text));
    for (size_t at = 0; at < letters.size(); at += 10)
        words +=
            (at ? "\r\n " : "") + ("=?UTF-8?B?" + Base64(ToUtf8(std::u32string_view(letters).substr(at, 10))) + "?=");
    return words;
}
std::string InLines(const std::string& text) {
    std::string lines;
    for (size_t at = 0; at < text.size(); at += 76) lines += text.substr(at, 76) + "\r\n";
    return lines;
}
struct Upload {
    std::string text;
    size_t at = 0;
    static size_t Read(char* to, size_t size, size_t count, void* self) {
        auto& upload = *static_cast<Upload*>(self);
        size_t piece = std::min(size * count, upload.text.size() - upload.at);
        std::memcpy(to, upload.text.data() + upload.at, piece);
        upload.at += piece;
        return piece;
    }
};
}  // namespace

std::string Mail::AsText() const {
    char date[64];
    std::time_t now = std::time(nullptr);
    std::tm utc{};
    std::strftime(date, sizeof date, "%a, %d %b %Y %H:%M:%S +0000", gmtime_r(&now, &utc));
    return "Date: " + std::string(date) + "\r\nFrom: " + OneLine(from) + "\r\nTo: " + OneLine(Join(to, ", ")) +
           "\r\nSubject: " + EncodedWords(subject) + "\r\n" +
           (isUrgent ? "X-Priority: 1\r\nImportance: high\r\n" : "") +
           "MIME-Version: 1.0\r\nContent-Type: text/html; charset=utf-8\r\nContent-Transfer-Encoding: base64\r\n\r\n" +
           InLines(Base64(html));
}

std::string Mail::Send(const MailServer& server, int timeLimitSeconds) const {
    if (server.address.empty() || to.empty()) return "no mail server or no recipient is set";
    static const bool isReady = curl_global_init(CURL_GLOBAL_DEFAULT) == CURLE_OK;
    CURL* handle = isReady ? curl_easy_init() : nullptr;
    if (!handle) return "there is no network library";
    Upload upload{AsText()};
    curl_slist* recipients = nullptr;
    for (const std::string& address : to) recipients = curl_slist_append(recipients, OneLine(address).c_str());
    char detail[CURL_ERROR_SIZE] = "";
    auto set = [handle](auto option, auto value) { curl_easy_setopt(handle, option, value); };
    set(CURLOPT_URL, server.address.c_str());
    set(CURLOPT_PROTOCOLS_STR, "smtp,smtps");
    set(CURLOPT_USE_SSL, long(CURLUSESSL_ALL));  // never in the clear
    if (!server.user.empty())
        set(CURLOPT_USERNAME, server.user.c_str()), set(CURLOPT_PASSWORD, server.password.c_str());
    if (const char* authorities = std::getenv("CURL_CA_BUNDLE")) set(CURLOPT_CAINFO, authorities);
    set(CURLOPT_MAIL_FROM, OneLine(from).c_str());
    set(CURLOPT_MAIL_RCPT, recipients);
    set(CURLOPT_UPLOAD, 1L);
    set(CURLOPT_READFUNCTION, &Upload::Read);
    set(CURLOPT_READDATA, &upload);
    set(CURLOPT_TIMEOUT, long(timeLimitSeconds));
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_ERRORBUFFER, detail);
    CURLcode result = curl_easy_perform(handle);
    curl_easy_cleanup(handle);
    curl_slist_free_all(recipients);
    return result == CURLE_OK ? "" : *detail ? detail : curl_easy_strerror(result);
}

}  // namespace engine
