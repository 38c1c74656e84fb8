/*
 * Keeps the players in memory and mirrors them to JSON files. The constructor loads the whole
 * folder, so Find looks only into the map; Create adds a player and stores it, and Store is to be
 * called after later changes. Players are shared pointers: whoever holds one changes the same
 * object that Find returns.
 */
#include "server/Accounts.h"

#include <openssl/evp.h>

#include <algorithm>
#include <cstdio>
#include <nlohmann/json.hpp>
#include <random>

#include "engine/platform/Digest.h"
#include "engine/platform/Files.h"

using engine::Files;

// A field that an older file lacks keeps the value of a new account.
#define STORED NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT
// A field that isn't listed here isn't saved: a new one needs its name in the struct and in this
// table.
STORED(PaintChoice, module, entry, colour)
STORED(OwnedCar, id, type, paint, unlockedPaint, equipment, partSets)
STORED(CarsRecord, owned, inUse)
STORED(OwnedRider, skin, level, experience, favorability, stories)
STORED(RidersRecord, inUse, skin, owned, skins, photos)
STORED(OwnedItem, item, count, level, experience, created, ends, isFitted)
STORED(ItemsRecord, owned, lastNumber, isWelcomed)
STORED(SignInRecord, day, taken, date)
STORED(StageRecord, stars, tries, isOpen, isWon)
STORED(CampaignRecord, stages, boxes)
STORED(GuidesRecord, mode, step, isFinished, menuStep)
STORED(PastRace, map, place, car, time, created, isBest)
STORED(HistoryRecord, last, best, races, score)
STORED(ShelfRecord, bought, goods, refreshed, refreshes)
STORED(BoxRecord, opened, since, without)
STORED(ShopsRecord, dealer, pier, bank)
STORED(Player, account, salt, passwordHash, number, name, level, experience, money, tickets, cars, riders, items,
       signIn, campaign, guides, history, shops)
#undef STORED

namespace {

// Part of what a stored hash means: with another count the existing passwords would no longer
// match.
constexpr int hashRounds = 20'000;

std::string Hash(const std::string& password, const std::string& salt) {
    unsigned char hash[32];
    // The salt goes in as its hex text, not as the bytes behind it, and the result is 64 hex
    // digits.
    PKCS5_PBKDF2_HMAC(password.data(), int(password.size()), reinterpret_cast<const unsigned char*>(salt.data()),
                      int(salt.size()), hashRounds, EVP_sha256(), sizeof hash, hash);
    return engine::ToHex({reinterpret_cast<char*>(hash), sizeof hash});
}

/// A digest and its ending.
bool IsAccountFile(const std::string& name) { return name.size() == 64 + 5 && name.ends_with(".json"); }

}  // namespace

Accounts::Accounts(std::string given) : folder(std::move(given)) {
    if (folder.empty()) return;
    Files::MakeFolder(folder);
    Files::DeleteUnfinished(folder);
    // New numbers go on after the highest one that loads; with none, the first is 1001.
    for (const std::string& name : Files::List(folder))
        if (IsAccountFile(name))
            if (auto player = Load(folder + "/" + name)) lastNumber = std::max(lastNumber, player->number);
}

void Accounts::DeleteAll(const std::string& folder) {
    for (const std::string& name : Files::List(folder))
        if (IsAccountFile(name)) Files::Delete(folder + "/" + name);
}

std::string Accounts::FileOf(const std::string& account) const {
    // The digest makes a file name out of any account name, whatever characters it has. Its 64
    // digits are what IsAccountFile expects before the ending.
    return folder + "/" + engine::ToHex(engine::Sha256(account)) + ".json";
}

std::shared_ptr<Player> Accounts::Load(const std::string& file) {
    auto text = Files::Read(file);
    if (!text) return nullptr;
    try {
        auto player = std::make_shared<Player>(nlohmann::json::parse(*text).get<Player>());
        // Number 0 is what a file without that field would leave. A file under another account's
        // name would not be the one that Store writes.
        if (player->number == 0 || FileOf(player->account) != file)
            throw std::runtime_error("it is of another account");
        players[player->account] = player;
        stored[player->account] = std::move(*text);
        return player;
    } catch (const std::exception& error) {
        // The longer name no longer passes IsAccountFile, so the next start skips the file and
        // DeleteAll leaves it.
        Files::Move(file, file + ".damaged");
        std::fprintf(stderr, "An account's file can't be read and was kept as %s.damaged: %s\n", file.c_str(),
                     error.what());
        return nullptr;
    }
}

std::shared_ptr<Player> Accounts::Find(const std::string& account) {
    auto known = players.find(account);
    return known == players.end() ? nullptr : known->second;
}

std::shared_ptr<Player> Accounts::Create(const std::string& account, const std::string& password) {
    if (account.empty() || Find(account)) return nullptr;
    auto player = std::make_shared<Player>();
    player->account = account;
    player->salt = RandomText();
    player->passwordHash = Hash(password, player->salt);
    player->number = ++lastNumber;
    players[account] = player;
    Store(*player);
    return player;
}

bool Accounts::IsPassword(const Player& player, const std::string& password) {
    return Hash(password, player.salt) == player.passwordHash;
}

void Accounts::Store(const Player& player) {
    if (folder.empty()) return;
    // Text that isn't valid UTF-8 is replaced instead of throwing.
    std::string text = nlohmann::json(player).dump(2, ' ', false, nlohmann::json::error_handler_t::replace);
    if (stored[player.account] == text) return;
    // Remembered only after a successful write, so that a failed one is tried again at the next
    // Store.
    if (Files::WritePrivate(FileOf(player.account), text)) stored[player.account] = std::move(text);
    else std::fprintf(stderr, "The account %s can't be written\n", player.account.c_str());
}

std::string Accounts::RandomText() {
    std::random_device random;
    std::string bytes;
    // Sixteen bytes, so 32 hex digits.
    for (int i = 0; i < 16; ++i) bytes += char(random());
    return engine::ToHex(bytes);
}
