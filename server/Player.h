#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <string>
#include <vector>

/// A car that the player owns.
struct OwnedCar {
    std::string id;                           ///< "c1"
    uint32_t type = 0;                        ///< row of the car table
    std::array<uint32_t, 7> paint{};          ///< by slot
    std::map<uint32_t, uint32_t> properties;  ///< Enum_CarProperty, 1 to 78 in thousandths, and the type
};

/// A stage of the campaign.
struct Stage {
    uint32_t id = 0, chapter = 0;
    uint32_t stars = 0, tries = 0;
    bool isOpen = false;
};

/// Everything that the servers know of the one who plays.
struct Player {
    /// Owns every car that the content's tables allow to use; one without a tuning row when there is no content.
    explicit Player(const std::string& contentFolder);

    OwnedCar* FindCar(const std::string& id);

    // accounts of this run: whoever comes with a new name gets one
    std::map<std::string, std::string> accounts;  ///< password digest by name
    std::string account;                          ///< logged in
    uint64_t key = 0;                             ///< must come back at the gate, with the token
    std::string token;

    std::string pdbid = "1001", name = "车手";
    bool hasCharacter = true;
    uint32_t rider = 1, skin = 101;
    uint32_t guideMode = 0, guideStep = 0, guideFinished = 1, guideMain = 0;
    std::vector<OwnedCar> cars;
    std::string carInUse = "c1";
    std::vector<Stage> stages;  ///< in the order in which they open
    uint32_t signInDay = 1, signInFlag = 0;
};
