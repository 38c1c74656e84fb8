/*
 * Seals each value with AES-256-GCM and keeps the results as hex in a JSON file, while the key
 * lies in a separate folder. Set makes a key when there is none, seals the text and rewrites the
 * whole file; Get reads file and key and unseals one entry. The store keeps nothing in memory
 * between calls, so each call works on what the disk holds.
 */
#include "engine/platform/ProtectedStore.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/rand.h>
#include <sys/stat.h>

#include <memory>

#include "engine/assets/Json.h"
#include "engine/base/Log.h"
#include "engine/platform/Digest.h"
#include "engine/platform/Files.h"

namespace engine {

namespace {
constexpr size_t keySize = 32, nonceSize = 12, tagSize = 16;

std::string FileName() { return Files::DataFolder() + "/secrets.json"; }

using Context = std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)>;
unsigned char* Bytes(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }
const unsigned char* Bytes(std::string_view text) { return reinterpret_cast<const unsigned char*>(text.data()); }

struct Key {
    // Unlike memset, this isn't dropped by the compiler for memory that is about to be freed.
    ~Key() { OPENSSL_cleanse(bytes.data(), bytes.size()); }
    std::string bytes;  ///< empty when there is none
};
Key ReadKey() {
    std::string key = Files::Read(Files::KeyFolder() + "/secrets.key").value_or("");
    // The cipher reads exactly 32 bytes from the pointer it gets, so a key of another length
    // counts as none.
    return {key.size() == keySize ? key : ""};
}
Key ReadOrMakeKey() {
    Key key = ReadKey();
    if (!key.bytes.empty()) return key;
    key.bytes.resize(keySize);
    Files::MakeFolder(Files::KeyFolder());
    chmod(Files::KeyFolder().c_str(), 0700);
    // A key that couldn't be stored is dropped: what it sealed could not be opened again later.
    if (RAND_bytes(Bytes(key.bytes), keySize) != 1 ||
        !Files::WritePrivate(Files::KeyFolder() + "/secrets.key", key.bytes))
        key.bytes.clear();
    return key;
}

/// Nonce, tag, then the text. The name belongs to what is sealed: values cannot be exchanged for each other.
std::string Seal(const Key& key, std::string_view name, std::string_view text) {
    // The cipher adds no padding, so 5 bytes of text give 12 + 16 + 5 = 33: nonce at 0, tag at 12,
    // text at 28.
    std::string sealed(nonceSize + tagSize + text.size(), '\0');
    Context context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    unsigned char* at = Bytes(sealed);
    int size = 0;
    bool isSealed =
        RAND_bytes(at, nonceSize) == 1 &&
        EVP_EncryptInit_ex(context.get(), EVP_aes_256_gcm(), nullptr, Bytes(std::string_view(key.bytes)), at) == 1 &&
        EVP_EncryptUpdate(context.get(), nullptr, &size, Bytes(name), int(name.size())) == 1 &&
        EVP_EncryptUpdate(context.get(), at + nonceSize + tagSize, &size, Bytes(text), int(text.size())) == 1 &&
        EVP_EncryptFinal_ex(context.get(), at + nonceSize + tagSize + size, &size) == 1 &&
        EVP_CIPHER_CTX_ctrl(context.get(), EVP_CTRL_GCM_GET_TAG, tagSize, at + nonceSize) == 1;
    return isSealed ? sealed : "";
}

std::optional<std::string> Unseal(const Key& key, std::string_view name, std::string sealed) {
    // Anything below 28 bytes has no room for nonce and tag, and the subtraction below would wrap
    // around. Exactly 28 is an empty text.
    if (sealed.size() < nonceSize + tagSize) return std::nullopt;
    std::string text(sealed.size() - nonceSize - tagSize, '\0');
    Context context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    unsigned char* at = Bytes(sealed);
    int size = 0;
    bool isGenuine =
        EVP_DecryptInit_ex(context.get(), EVP_aes_256_gcm(), nullptr, Bytes(std::string_view(key.bytes)), at) == 1 &&
        EVP_DecryptUpdate(context.get(), nullptr, &size, Bytes(name), int(name.size())) == 1 &&
        EVP_DecryptUpdate(context.get(), Bytes(text), &size, at + nonceSize + tagSize, int(text.size())) == 1 &&
        EVP_CIPHER_CTX_ctrl(context.get(), EVP_CTRL_GCM_SET_TAG, tagSize, at + nonceSize) == 1 &&
        EVP_DecryptFinal_ex(context.get(), Bytes(text) + size, &size) == 1;
    if (!isGenuine) return std::nullopt;
    return text;
}

/// Never null; empty when there is no file or it is damaged.
std::shared_ptr<MapData> ReadSecrets() {
    auto text = Files::Read(FileName());
    if (!text) return std::make_shared<MapData>();
    try {
        Value read = ParseJson(*text);
        if (auto* container = read.As<std::shared_ptr<Container>>())
            if (auto map = std::dynamic_pointer_cast<MapData>(*container)) return map;
    } catch (const std::exception&) {
    }
    // Reached when the JSON can't be parsed and also when it holds something other than a map.
    Log::Warning("the protected store is damaged; what it held is lost");
    return std::make_shared<MapData>();
}
bool WriteSecrets(const MapData& secrets) {
    std::string text = "{";
    for (auto& [name, sealed] : secrets.items)
        text += (text.size() > 1 ? "," : "") + WriteJson(name) + ":" + WriteJson(sealed);
    return Files::WritePrivate(FileName(), text + "}");
}
}  // namespace

std::optional<std::string> ProtectedStore::Get(const std::string& name) {
    auto secrets = ReadSecrets();
    auto* sealed = (*secrets)[name].As<std::string>();
    auto bytes = sealed ? FromHex(*sealed) : std::nullopt;
    Key key = ReadKey();
    // A missing entry, broken hex and a missing key all look the same to the caller, as does a
    // failed check in Unseal.
    if (!bytes || key.bytes.empty()) return std::nullopt;
    return Unseal(key, name, *bytes);
}

bool ProtectedStore::Set(const std::string& name, const std::string& text) {
    // Key and sealing come before the file is touched, so a failure in either leaves the old
    // entries as they were.
    Key key = ReadOrMakeKey();
    if (key.bytes.empty()) return false;
    std::string sealed = Seal(key, name, text);
    if (sealed.empty()) return false;
    auto secrets = ReadSecrets();
    secrets->items.Set(name, ToHex(sealed));
    return WriteSecrets(*secrets);
}

bool ProtectedStore::Remove(const std::string& name) {
    auto secrets = ReadSecrets();
    // Also false when there was no such name; the file is then not written.
    return secrets->items.Remove(name) && WriteSecrets(*secrets);
}

}  // namespace engine
