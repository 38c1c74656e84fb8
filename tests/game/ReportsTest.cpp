// What leaves the machine after something went wrong: mails to those who look after the game, and the publisher's reports.
#include <arpa/inet.h>
#include <openssl/ssl.h>
#include <openssl/x509v3.h>
#include <unistd.h>

#include <thread>

#include "engine/base/Text.h"
#include "engine/platform/DeviceReadings.h"
#include "engine/platform/Files.h"
#include "game/services/CrashDump.h"
#include "game/services/HardwareInfo.h"
#include "game/services/Vex_CrashEntry.h"
#include "tests/game/GameViews.h"

namespace {

/// Takes one mail after the other over TLS, with a certificate of its own.
class MailSink {
public:
    explicit MailSink(const std::string& certificateFile) {
        EVP_PKEY* key = EVP_RSA_gen(2048);
        X509* certificate = X509_new();
        X509_set_version(certificate, 2);
        ASN1_INTEGER_set(X509_get_serialNumber(certificate), 1);
        X509_gmtime_adj(X509_getm_notBefore(certificate), -3600);
        X509_gmtime_adj(X509_getm_notAfter(certificate), 3600);
        X509_set_pubkey(certificate, key);
        X509_NAME* name = X509_get_subject_name(certificate);
        X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const uint8_t*>("sink"), -1, -1, 0);
        X509_set_issuer_name(certificate, name);
        X509_EXTENSION* address = X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, "IP:127.0.0.1");
        X509_add_ext(certificate, address, -1);
        X509_sign(certificate, key, EVP_sha256());
        FILE* file = std::fopen(certificateFile.c_str(), "w");
        PEM_write_X509(file, certificate);
        std::fclose(file);
        context = SSL_CTX_new(TLS_server_method());
        SSL_CTX_use_certificate(context, certificate);
        SSL_CTX_use_PrivateKey(context, key);
        X509_EXTENSION_free(address), X509_free(certificate), EVP_PKEY_free(key);

        listener = socket(AF_INET, SOCK_STREAM, 0);
        sockaddr_in place{};
        place.sin_family = AF_INET;
        place.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof place;
        bind(listener, reinterpret_cast<sockaddr*>(&place), size);
        listen(listener, 4);
        getsockname(listener, reinterpret_cast<sockaddr*>(&place), &size);
        port = ntohs(place.sin_port);
        thread = std::thread([this] {
            for (int client; (client = accept(listener, nullptr, nullptr)) >= 0; close(client)) Serve(client);
        });
    }
    ~MailSink() {
        shutdown(listener, SHUT_RDWR);
        thread.join();
        close(listener);
        SSL_CTX_free(context);
    }
    std::string Address() const { return "smtps://127.0.0.1:" + std::to_string(port); }

    std::vector<std::string> mails;  ///< read while nobody sends

private:
    void Serve(int client) {
        SSL* stream = SSL_new(context);
        SSL_set_fd(stream, client);
        auto say = [&](const std::string& line) { SSL_write(stream, (line + "\r\n").data(), int(line.size()) + 2); };
        if (SSL_accept(stream) == 1) {
            say("220 hello");
            std::string heard;
            bool isInMail = false;
            char bytes[4096];
            for (int count; (count = SSL_read(stream, bytes, sizeof bytes)) > 0;) {
                heard.append(bytes, size_t(count));
                if (isInMail && heard.find("\r\n.\r\n") == std::string::npos) continue;
                if (isInMail) mails.push_back(heard);
                isInMail = !isInMail && heard.starts_with("DATA");
                if (heard.starts_with("EHLO")) say("250 AUTH PLAIN");
                else if (heard == "AUTH PLAIN\r\n") say("334 ");
                else say(isInMail ? "354 go on" : heard.find(' ') == std::string::npos ? "235 welcome" : "250 fine");
                heard.clear();
            }
        }
        SSL_free(stream);
    }
    SSL_CTX* context;
    int listener, port = 0;
    std::thread thread;
};

/// The text of a mail's body.
std::string BodyOf(const std::string& mail) {
    std::string coded = ReplaceAll(mail.substr(mail.find("\r\n\r\n") + 4), "\r\n", "");
    coded.resize(coded.rfind('.'));
    std::string text(coded.size(), '\0');
    text.resize(
        size_t(std::max(0, EVP_DecodeBlock(reinterpret_cast<uint8_t*>(text.data()),
                                           reinterpret_cast<const uint8_t*>(coded.data()), int(coded.size())))));
    return text;
}

struct Reports : GameViews {
    Reports() { SceneObject::Create("GameMain")->AddComponent<GameConfig>().CollectCrashDump = false; }
    ~Reports() override {
        for (const char* name : {"REPORT_SERVER", "REPORT_MAILBOX", "REPORT_PASSWORD", "CURL_CA_BUNDLE"})
            unsetenv(name);
        CrashDump::Destory();
    }
    /// The next start of the game, until a mail has gone or failed.
    static void StartAgain() {
        CrashDump::Destory();
        bool isSending = false;
        int listener = Log::AddListener([&](const std::string& text, const std::string&, LogKind) {
            isSending = text.starts_with("try to send") || (isSending && !text.starts_with("send dump files"));
        });
        GameManager::Instance()->StartRoutine(CrashDump::Instance()->CheckNeedSendDumpBeforeGameStart());
        Run(0.1f);
        while (isSending) Engine::RunFrame(), usleep(1000);
        Log::RemoveListener(listener);
    }
};

TEST_F(Reports, OneMailTellsOfTheRunBefore) {
    std::string folder = Files::DataFolder() + "/CrashDump/", authority = Files::DataFolder() + "/authority.pem";
    StartAgain();
    for (int i = 0; i < 50; ++i) Log::Error("the <tyre> burst");
    EXPECT_FALSE(Files::Exists(folder + "log.html")) << "errors alone are no crash";
    Guarded("the test", [] { throw Error("out of fuel"); });
    ASSERT_TRUE(Files::Exists(folder + "log.html"));

    StartAgain();  // nobody wants reports: it stays here
    EXPECT_TRUE(Files::Exists(folder + "log.html"));

    MailSink sink(authority);
    setenv("REPORT_SERVER", sink.Address().c_str(), 1);
    setenv("REPORT_MAILBOX", "game@example", 1);
    setenv("REPORT_PASSWORD", "secret", 1);
    StartAgain();
    EXPECT_TRUE(sink.mails.empty()) << "a certificate that nobody vouches for";
    EXPECT_FALSE(Files::Exists(folder + "log.html"));

    setenv("CURL_CA_BUNDLE", authority.c_str(), 1);
    StartAgain();
    ASSERT_EQ(sink.mails.size(), 1u) << "what could not be sent is offered again";
    std::string body = BodyOf(sink.mails[0]);
    EXPECT_NE(body.find("[50]"), std::string::npos) << body;
    EXPECT_NE(body.find("the &lt;tyre&gt; burst"), std::string::npos);
    EXPECT_NE(body.find("out of fuel"), std::string::npos);
    EXPECT_EQ(Files::List(folder), std::vector<std::string>{});
    StartAgain();
    EXPECT_EQ(sink.mails.size(), 1u);
}

TEST_F(Reports, ThePublisherHearsOfEachErrorTenTimes) {
    struct Recorder final : ForeignClass {
        Value Call(const std::string& method, const std::vector<Value>& arguments) override {
            if (method == Vex_CrashEntry_Android::crashSendMethod)
                reports.push_back(*arguments.at(3).As<std::string>() + "|" + *arguments.at(4).As<std::string>());
            return {};
        }
        std::vector<std::string> reports;
    };
    auto recorder = std::make_shared<Recorder>();
    ForeignClass::find = [&](const std::string&) { return recorder; };
    Vex_CrashEntry::GetInstance().InitCrashEntry();
    Vex_CrashEntry::GetInstance().EnableExceptionHandler();
    for (int i = 0; i < 11; ++i) Log::Error("the same");
    EXPECT_EQ(recorder->reports, std::vector<std::string>(10, "GameLogError|the same"));
    recorder->reports.clear();
    Log::Error(
        "Unhandled Exception: System.NullReferenceException: Object reference not set at Foo.Bar () [0x00000] in "
        "<filename unknown>:0");
    EXPECT_EQ(recorder->reports, std::vector<std::string>{"NullReferenceException|Object reference not set"});
    recorder->reports.clear();
    Log::Error(std::string(1 << 20, 'x') + ": ");  // long lines of strangers
    EXPECT_EQ(recorder->reports.size(), 1u);
    recorder->reports.clear();
    GameConfig::Instance()->Owner().DestroyAtOnce();
    Log::Error("at the very end");
    EXPECT_EQ(recorder->reports.size(), 1u);
    ForeignClass::find = nullptr;
}

TEST_F(Reports, ADeviceIsDescribedInThirtyLinesAndGraded) {
    struct Device : DeviceReadings {
        const DeviceFacts& Facts() override { return facts; }
        DeviceFacts facts;
    };
    auto device = std::make_shared<Device>();
    DeviceReadings::Replace(device);
    HardwareInfo::Destory();
    HardwareInfo::instance()->InitInfoTxt();
    EXPECT_EQ(Split(Trim(HardwareInfo::instance()->GetHardwearInfo()), '\n').size(), 30u);
    const std::tuple<int, int, bool> cases[] = {{1024, 512, true}, {1023, 512, false}, {1024, 511, false}};
    for (auto [memory, graphicsMemory, isHigh] : cases) {
        device->facts.memoryMB = memory, device->facts.graphicsMemoryMB = graphicsMemory;
        HardwareInfo::instance()->CheckConfigHighLevel();
        EXPECT_EQ(HardwareInfo::IsHighConfig(), isHigh) << memory << " " << graphicsMemory;
    }
    DeviceReadings::Replace(nullptr);
}

}  // namespace
