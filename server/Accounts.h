// The accounts and what their players have reached: one file for each account.
#pragma once

#include <map>
#include <memory>
#include <string>

#include "server/Player.h"

class Accounts {
public:
    /// Without a folder nothing outlives the program.
    explicit Accounts(std::string folder);
    static void DeleteAll(const std::string& folder);  ///< nothing else that lies there

    std::shared_ptr<Player> Find(const std::string& account);  ///< null when nobody has that name
    /// Null when the name is taken. `password` is what the client sends for it, a digest.
    std::shared_ptr<Player> Create(const std::string& account, const std::string& password);
    static bool IsPassword(const Player& player, const std::string& password);
    void Store(const Player& player);  ///< writes only what has changed

    static std::string RandomText();  ///< that nobody guesses

private:
    std::string FileOf(const std::string& account) const;
    std::shared_ptr<Player> Load(const std::string& file);

    std::string folder;
    std::map<std::string, std::shared_ptr<Player>> players;  ///< by account
    std::map<std::string, std::string> stored;               ///< what each account's file says
    uint32_t lastNumber = 1000;
};
