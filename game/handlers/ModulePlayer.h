#pragma once

/// Changes of the player's own data, and past matches.
class ModulePlayer {
public:
    static void RegisterFuncs(bool /*bRegist*/) {}
};
