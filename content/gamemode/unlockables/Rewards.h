// What a won run opens by itself, on each peer for its own player. It is saved at the moment of victory: a player who
// closes the game before the panel shows it loses nothing.
#pragma once
#include "systems/data/Upgrade.h"

struct Rewards {
    static constexpr std::string_view LAND = "NewWorldUnlockedPanel";
    struct Medal {
        std::string panel;
        Ids icons; // or the land
    };
    std::vector<Medal> medals; // in the order in which they pop up
    void reckon();             // finds out what the win opens, and unlocks it

private:
    void award(std::string_view panel, bool isNew, const Ids& icons = {});
    void award(std::string_view panel, const Ids& icons) { award(panel, !icons.empty(), icons); }
    void unlockModes();
    void unlockLands();
    bool unlockModifier();
};
