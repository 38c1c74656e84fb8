// Everything that the servers know of one who plays. It is stored whole after each change; server/Accounts.cpp says how
// each record is written.
#pragma once

#include <cstdint>
#include <string>

#include "server/records/Campaign.h"
#include "server/records/Cars.h"
#include "server/records/Guides.h"
#include "server/records/History.h"
#include "server/records/Items.h"
#include "server/records/Riders.h"
#include "server/records/Shops.h"
#include "server/records/SignIn.h"

struct Player {
    std::string account;
    std::string salt, passwordHash;
    uint32_t number = 0;  ///< "pdbid" in messages, as text
    std::string name;     ///< of the character; empty until it was made
    uint32_t level = 1, experience = 0, money = 2000, tickets = 0;

    CarsRecord cars;
    RidersRecord riders;
    ItemsRecord items;
    SignInRecord signIn;
    CampaignRecord campaign;
    GuidesRecord guides;
    HistoryRecord history;
    ShopsRecord shops;

    std::string Id() const { return std::to_string(number); }
    bool HasCharacter() const { return !name.empty(); }
    OwnedCar* FindCar(const std::string& id);
    OwnedCar* CarOfType(uint32_t type);
    const OwnedCar& CarInUse() const;  ///< every player owns at least one
};
