/*
 * Exercises the services around the engine core: stored preferences, sealed secrets, downloads,
 * mail, unpacking, digests, XML and device readings. PlatformTest gives the engine a data folder
 * of its own and can restart it there, which shows what survives on disk and not just in memory.
 * Network code talks to Server, a thread on the loopback that hands each connection to a callback,
 * while RunUntil keeps frames running until a download is done. The mail, LZMA, digest and XML
 * tests do without a running engine.
 */
#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <lzma.h>
#include <netinet/in.h>
#include <sys/resource.h>
#include <sys/socket.h>
#include <sys/stat.h>
#include <unistd.h>

#include <csignal>
#include <filesystem>
#include <functional>
#include <thread>

#include "engine/Engine.h"
#include "engine/assets/Xml.h"
#include "engine/base/Text.h"
#include "engine/platform/DeviceReadings.h"
#include "engine/platform/Digest.h"
#include "engine/platform/Download.h"
#include "engine/platform/Files.h"
#include "engine/platform/Lzma.h"
#include "engine/platform/Mail.h"
#include "engine/platform/Preferences.h"
#include "engine/platform/ProtectedStore.h"

using namespace engine;

namespace {

struct PlatformTest : testing::Test {
    void SetUp() override {
        // The process number keeps test programs that run side by side out of each other's
        // folders. Leftovers of an earlier process with the same number are removed before the
        // start.
        folder = std::filesystem::temp_directory_path() / ("platform_test_" + std::to_string(getpid()));
        std::filesystem::remove_all(folder);
        Start();
    }
    void TearDown() override {
        // Stopping may still write into the folder, so the folder is removed afterwards.
        Engine::Stop();
        std::filesystem::remove_all(folder);
    }
    void Start() {
        Engine::Start(
            {.dataFolder = folder, .isHeadless = true, .isConstantStep = true, .hasGraphics = false, .seed = 1});
    }
    // Keeps the folder, so that values read afterwards come from what the first run left on disk.
    void Restart() { Engine::Stop(), Start(); }
    std::filesystem::path folder;
};

void Send(int client, const std::string& text) {
    for (size_t at = 0; at < text.size();) {
        // One call may take just a part of the text, hence the loop. MSG_NOSIGNAL turns a
        // connection closed by the client into an error return, where the signal would end the
        // whole test program.
        ssize_t count = send(client, text.data() + at, text.size() - at, MSG_NOSIGNAL);
        if (count <= 0) return;
        at += size_t(count);
    }
}
// Returns what one read delivers, at most 4096 bytes. A closed connection and an error both give
// an empty string, which callers can take as the end.
std::string Receive(int client) {
    char bytes[4096];
    ssize_t count = read(client, bytes, sizeof bytes);
    return std::string(bytes, size_t(std::max<ssize_t>(0, count)));
}

/// Serves so many connections on the loopback, one after another.
class Server {
public:
    Server(int connections, std::function<void(int client, int number)> serve) {
        listener = socket(AF_INET, SOCK_STREAM, 0);
        // The port stays 0, which lets the system choose a free one; getsockname tells which it
        // was. The socket already listens before the thread starts, so a client may connect as
        // soon as the constructor returns.
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof address;
        bind(listener, reinterpret_cast<sockaddr*>(&address), size);
        listen(listener, 4);
        getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
        port = ntohs(address.sin_port);
        // The thread runs the callback, so whatever that captures by reference has to outlive
        // Stop().
        thread = std::thread([this, connections, serve = std::move(serve)] {
            for (int i = 0; i < connections; ++i) {
                int client = accept(listener, nullptr, nullptr);
                if (client < 0) return;
                serve(client, i);
                close(client);
            }
        });
    }
    ~Server() { Stop(); }
    // May be called again, as the destructor does after an explicit call. Shutting down the
    // listener wakes a waiting accept, which then fails and ends the thread. The socket is closed
    // after the join, so that its number cannot be given to something else while the thread still
    // uses it. A callback that waits for its client delays the join.
    void Stop() {
        if (!thread.joinable()) return;
        shutdown(listener, SHUT_RDWR);
        thread.join();
        close(listener);
    }
    std::string Address(const std::string& path) const { return "http://127.0.0.1:" + std::to_string(port) + path; }
    int port = 0;

private:
    std::thread thread;
    int listener = -1;
};
// The length counts bytes, not characters. Closing the connection fits Server, which serves one
// callback per connection.
std::string Answer(const std::string& status, const std::string& body) {
    return "HTTP/1.1 " + status + "\r\nContent-Length: " + std::to_string(body.size()) +
           "\r\nConnection: close\r\n\r\n" + body;
}
// Gives up after 5000 frames with a millisecond of sleep each, so at least five seconds. The
// condition is asked once more at the end and must bear a further call after it was true.
template <class Done>
void RunUntil(Done done) {
    for (int i = 0; i < 5000 && !done(); ++i) Engine::RunFrame(), usleep(1000);
    EXPECT_TRUE(done());
}

TEST_F(PlatformTest, PreferencesOutliveTheProgramAndAFailingDisk) {
    Preferences::SetInt("cars", 7);
    Preferences::SetFloat("volume", 0.35f);
    Preferences::SetFloat("whole", 2);
    Preferences::SetString("name", "小明 \"x\"\n");
    Preferences::SetInt("gone", 1);
    Preferences::DeleteKey("gone");
    Restart();
    EXPECT_EQ(Preferences::GetInt("cars"), 7);
    EXPECT_EQ(Preferences::GetFloat("volume"), 0.35f);
    // A float without a fraction must come back as 2 and not be taken for another type, which
    // would give the default 9.
    EXPECT_EQ(Preferences::GetFloat("whole", 9), 2);
    EXPECT_EQ(Preferences::GetString("name"), "小明 \"x\"\n");
    // A key that holds a string counts as missing for GetInt, which returns the default.
    EXPECT_EQ(Preferences::GetInt("name", 5), 5);
    EXPECT_FALSE(Preferences::HasKey("gone"));

    Preferences::SetInt("cars", 8);
    rlimit usual{};
    getrlimit(RLIMIT_FSIZE, &usual);
    // Without this, writing beyond the limit would raise a signal that ends the program; ignored,
    // the write just fails.
    signal(SIGXFSZ, SIG_IGN);
    // Lowers the soft limit and keeps the hard one, so that the usual value can be set again.
    rlimit tight{10, usual.rlim_max};  // the disk is full after ten bytes
    setrlimit(RLIMIT_FSIZE, &tight);
    // The result is checked after the limit is lifted, since the limit holds for every file this
    // process writes, a log of the test included.
    bool isSaved = Preferences::Save();
    setrlimit(RLIMIT_FSIZE, &usual);
    EXPECT_FALSE(isSaved);
    // The failed save must leave the former file whole, still with 7.
    EXPECT_NE(Files::Read(folder / "preferences.json")->find("\"cars\": 7"), std::string::npos);
    // The number in the name is that of the writing process. Process 1 is running, so its file has
    // to stay; 99999999 lies above what Linux hands out, so that file belongs to nobody and is
    // removed at the start.
    std::string killed = folder / "preferences.json.99999999.new", busy = folder / "preferences.json.1.new";
    for (const std::string& half : {killed, busy}) Files::Write(half, "{");  // names of processes
    Restart();
    EXPECT_FALSE(Files::Exists(killed));
    EXPECT_TRUE(Files::Exists(busy));
    // The 8 was still in memory after the failed save and reached the disk when the engine
    // stopped.
    EXPECT_EQ(Preferences::GetInt("cars"), 8);

    // Stopped before the file is replaced, because stopping saves the preferences and would
    // overwrite the broken text.
    Engine::Stop();
    Files::Write(folder / "preferences.json", "{ \"cars\": ");
    Start();
    EXPECT_EQ(Preferences::GetInt("cars", 3), 3);
    // The unreadable file is kept under another name while the program goes on with defaults.
    EXPECT_TRUE(Files::Exists(folder / "preferences.json.damaged"));
}

TEST_F(PlatformTest, SecretsAreSealedAndBoundToTheirName) {
    ASSERT_TRUE(ProtectedStore::Set("password", "hunter2"));
    ASSERT_TRUE(ProtectedStore::Set("other", "x"));
    Restart();
    EXPECT_EQ(ProtectedStore::Get("password"), "hunter2");
    EXPECT_FALSE(ProtectedStore::Get("missing"));
    std::string file = folder / "secrets.json", stored = *Files::Read(file);
    EXPECT_EQ(stored.find("hunter2"), std::string::npos);
    struct stat status {};
    ASSERT_EQ(stat((Files::KeyFolder() + "/secrets.key").c_str(), &status), 0);
    // The key file must give no rights to the group or to others.
    EXPECT_EQ(status.st_mode & 077, 0u);

    // The sealed value is unchanged, but it is sealed together with its name and must not open
    // under a different one.
    Files::Write(file, ReplaceAll(stored, "\"password\"", "\"guest\""));  // moved under another name
    EXPECT_FALSE(ProtectedStore::Get("guest"));
    std::string flipped = stored;
    // One changed bit spoils the entry it falls into, while the other entry stays readable.
    flipped[flipped.size() - 3] ^= 1;
    Files::Write(file, flipped);
    EXPECT_FALSE(ProtectedStore::Get("other"));
    EXPECT_TRUE(ProtectedStore::Get("password"));
    Files::Write(file, stored);
    // With the key lost, old secrets cannot be read again, but the store has to accept new ones.
    Files::Write(Files::KeyFolder() + "/secrets.key", "lost");
    EXPECT_FALSE(ProtectedStore::Get("password"));
    EXPECT_TRUE(ProtectedStore::Set("password", "new"));
    EXPECT_EQ(ProtectedStore::Get("password"), "new");
    EXPECT_TRUE(ProtectedStore::Remove("password"));
    EXPECT_FALSE(ProtectedStore::Get("password"));
}

TEST_F(PlatformTest, DownloadsTextsAndBoundedStreams) {
    std::string large;
    // Makes 4,088,890 bytes, well above the 1,200,000 that the stream may hold unread.
    for (int i = 0; i < 700000; ++i) large += std::to_string(i);
    // The last answer promises 99 bytes and closes after three, which has to count as an error and
    // not as a short text.
    std::string answers[] = {Answer("200 OK", "你好"), Answer("404 Not Found", "no"), Answer("200 OK", large),
                             "HTTP/1.1 200 OK\r\nContent-Length: 99\r\nConnection: close\r\n\r\ncut"};
    // The answer depends on the order of the connections, not on the path, so each download must
    // connect before the next begins. The request is read first, because closing a socket with
    // unread input can reset the connection and lose the answer.
    Server server(4, [&](int client, int number) { Receive(client), Send(client, answers[number]); });
    auto text = Download::Start(server.Address("/a"));
    RunUntil([&] { return text->IsDone(); });
    // One comparison for both: the text has to match and the error has to be empty.
    EXPECT_EQ(text->Text() + text->Error(), "你好");
    auto missing = Download::Start(server.Address("/b"));
    RunUntil([&] { return missing->IsDone(); });
    EXPECT_NE(missing->Error().find("404"), std::string::npos) << missing->Error();
    EXPECT_EQ(missing->Text(), "");

    auto stream = DownloadStream::Open(server.Address("/c"));
    RunUntil([&] { return stream->HasStarted(); });
    EXPECT_EQ(stream->Length(), int64_t(large.size()));
    // Gives the stream time to fetch more than it should hold, if it had no bound.
    for (int i = 0; i < 100; ++i) Engine::RunFrame(), usleep(200);
    EXPECT_LT(stream->Buffered(), size_t(1200000));  // the rest waits until somebody reads
    EXPECT_FALSE(stream->HasEnded());
    std::string got;
    RunUntil([&] {
        std::string piece = stream->Read(300000);
        EXPECT_LE(piece.size(), 300000u);
        got += piece;
        // The connection may have ended while bytes still wait in the buffer, so the end is
        // reached when both conditions hold.
        return stream->HasEnded() && !stream->Buffered();
    });
    // Compared inside EXPECT_TRUE, so that a failure does not print megabytes of text.
    EXPECT_TRUE(got == large);

    auto cut = Download::Start(server.Address("/d"));
    RunUntil([&] { return cut->IsDone(); });
    EXPECT_NE(cut->Error(), "");
    EXPECT_EQ(cut->Text(), "");

    // The blank and the literal %20 in the name must reach the file system as they stand.
    Files::Write(folder / "a b%20.txt", large);
    auto file = Download::Start("file:///" + (folder / "a b%20.txt").string());
    RunUntil([&] { return file->IsDone(); });
    EXPECT_TRUE(file->Text() == large);
    for (const char* address : {"file:///none", "ftp://127.0.0.1/x", "nonsense", "http://127.0.0.1:1/"}) {
        auto none = Download::Start(address);
        RunUntil([&] { return none->IsDone(); });
        EXPECT_NE(none->Error(), "") << address;
    }
    auto unfinished = DownloadStream::Open("http://127.0.0.1:1/");
    Restart();  // ends what is under way
    // The handle outlives the engine that served it and has to report an end, or a caller would
    // wait for ever.
    EXPECT_TRUE(unfinished->HasEnded());
}

TEST(MailTest, HeadLinesCannotBeSmuggledInAndPlainServersGetNothing) {
    Mail mail{.from = "a@b", .to = {"c@d"}, .subject = "日志\r\nBcc: evil@e", .html = "<p>你好</p>", .isUrgent = true};
    std::string text = mail.AsText();
    EXPECT_EQ(text.find("evil"), std::string::npos);  // inside the encoded subject at most
    EXPECT_NE(text.find("X-Priority: 1"), std::string::npos);
    EXPECT_NE(text.find("PHA+5L2g5aW9PC9wPg=="), std::string::npos);
    EXPECT_NE(mail.Send({}), "");

    std::string heard;
    Server plain(1, [&](int client, int) {  // offers a login, but no encryption
        Send(client, "220 hello\r\n");
        // Runs until the client closes the connection. The greeting's answer lists logins but no
        // STARTTLS, so the client has to leave before it sends a name, a password or the mail.
        for (std::string line; !(line = Receive(client)).empty(); heard += line)
            Send(client, line.starts_with("EHLO") ? "250-hello\r\n250 AUTH PLAIN LOGIN\r\n" : "250 fine\r\n");
    });
    std::string problem = mail.Send({"smtp://127.0.0.1:" + std::to_string(plain.port), "user", "secret"}, 20);
    // Joins the server's thread, which writes to the text that the next lines read.
    plain.Stop();
    EXPECT_NE(problem, "");
    EXPECT_NE(heard.find("EHLO"), std::string::npos);
    EXPECT_EQ(heard.find("AUTH"), std::string::npos) << heard;
    EXPECT_EQ(heard.find("MAIL"), std::string::npos) << heard;
}

std::string PackLzma(const std::string& text, bool hasSize) {
    lzma_options_lzma options;
    lzma_lzma_preset(&options, 6);
    lzma_stream stream = LZMA_STREAM_INIT;
    EXPECT_EQ(lzma_alone_encoder(&stream, &options), LZMA_OK);
    std::string packed(text.size() + 1000, '\0');
    stream.next_in = reinterpret_cast<const uint8_t*>(text.data()), stream.avail_in = text.size();
    stream.next_out = reinterpret_cast<uint8_t*>(packed.data()), stream.avail_out = packed.size();
    // The whole output has to fit into the buffer in one call; the spare 1000 bytes cover the
    // header and short texts.
    EXPECT_EQ(lzma_code(&stream, LZMA_FINISH), LZMA_STREAM_END);
    packed.resize(packed.size() - stream.avail_out);
    lzma_end(&stream);
    // The size stands in bytes 5 to 12 of the header, lowest byte first: 300000 is 0x0493E0 and
    // becomes E0 93 04 and five zeros. The encoder itself marks the size as unknown there.
    for (int i = 0; hasSize && i < 8; ++i) packed[5 + i] = char(uint64_t(text.size()) >> 8 * i);
    return packed;
}

TEST(LzmaTest, UnpacksWithAndWithoutSizeAndRefusesDamage) {
    std::string text;
    // Widened to 64 bits because i * i goes up to about 9e10. The remainder keeps the letters
    // between a and w.
    for (int i = 0; i < 300000; ++i) text += char('a' + int64_t(i) * i % 23);
    EXPECT_TRUE(UnpackLzma(PackLzma(text, false)) == text);
    std::string packed = PackLzma(text, true);
    EXPECT_TRUE(UnpackLzma(packed) == text);
    EXPECT_EQ(UnpackLzma(PackLzma("", true)), "");
    // The header is valid, but the text is longer than the 1000 bytes the caller allows.
    EXPECT_THROW(UnpackLzma(packed, 1000), Error);
    EXPECT_THROW(UnpackLzma(std::string_view(packed).substr(0, packed.size() / 2)), Error);
    EXPECT_THROW(UnpackLzma("short"), Error);
    EXPECT_THROW(UnpackLzma(std::string(100, '\xFF')), Error);
}

TEST(DigestTest, KnownValues) {
    EXPECT_EQ(ToHex(Md5("abc")), "900150983cd24fb0d6963f7d28e17f72");
    EXPECT_EQ(AsciiMd5("abc"), "900150983CD24FB0D6963F7D28E17F72");
    // Characters outside ASCII count as one question mark each, not one for each of their bytes.
    EXPECT_EQ(AsciiMd5("密码a"), AsciiMd5("??a")) << "accounts were made with these digests";
    EXPECT_EQ(ToHex(Sha256("abc")).substr(0, 16), "ba7816bf8f01cfea");
    // The length is given because the first byte is zero and would otherwise end the string.
    EXPECT_EQ(FromHex("00fFa1"), std::string("\0\xFF\xA1", 3));
    EXPECT_FALSE(FromHex("0g"));
    // Half a byte is refused, just like a character that is no hex digit.
    EXPECT_FALSE(FromHex("0"));
}

TEST(XmlTest, ReadsWritesAndNamesTheLine) {
    XmlNode root =
        ReadXml("<?xml version=\"1.0\"?>\n<list a='1'><!-- c --><item name=\"赛车\">text</item><item/></list>");
    // The comment between the tags is not counted as a child.
    ASSERT_EQ(root.children.size(), 2u);
    EXPECT_EQ(root.Attribute("a"), "1");
    EXPECT_FALSE(root.Attribute("b"));
    EXPECT_EQ(root.Child("item")->Attribute("name"), "赛车");
    EXPECT_EQ(root.children[0].text, "text");
    std::string chinese = WriteXml(root, "GBK");
    // In GBK the name takes two bytes a character. The text is then read back to show that the
    // reader follows the encoding the writer declared.
    EXPECT_NE(chinese.find("\xC8\xFC\xB3\xB5"), std::string::npos);
    EXPECT_EQ(ReadXml(chinese).children[0].Attribute("name"), "赛车");
    EXPECT_EQ(ReadXml(WriteXml(root)).children[0].Attribute("name"), "赛车");
    // The wrong closing tag stands on the third line, and the message has to begin with that line.
    // Empty and plain text fail on the first.
    for (auto [text, line] : {std::pair{"<a>\n<b>\n</a>", "line 3"}, {"", "line 1"}, {"plain", "line 1"}}) {
        try {
            ReadXml(text);
            ADD_FAILURE() << text;
        } catch (const Error& e) {
            EXPECT_TRUE(std::string(e.what()).starts_with(line)) << e.what();
        }
    }
}

TEST_F(PlatformTest, DeviceIsTheSameInEveryRunAndCanBeStated) {
    DeviceReadings::Replace(nullptr);
    DeviceFacts facts = DeviceReadings::Current().Facts();
    EXPECT_GT(facts.memoryMB, 0);
    EXPECT_GT(DeviceReadings::Current().UsedMemory(), 1 << 20);
    EXPECT_EQ(facts.identifier.size(), 32u);
    Restart();
    DeviceReadings::Replace(nullptr);
    // The identifier has to be the same after a restart, so that it can stand for the device.
    EXPECT_EQ(DeviceReadings::Current().Facts().identifier, facts.identifier);
    struct Small : DeviceReadings {
        // 600 << 20 is 629,145,600 bytes, which still fits into an int.
        int64_t AvailableMemory() override { return 600 << 20; }
    };
    DeviceReadings::Replace(std::make_shared<Small>());
    EXPECT_EQ(DeviceReadings::Current().AvailableMemory(), 600 << 20);
    // Takes the made-up readings away again, so that later tests do not see them.
    DeviceReadings::Replace(nullptr);
}

}  // namespace
