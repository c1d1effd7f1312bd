// What a won run opens by itself, on each peer for its own player. It is written in the moment of the win, so that
// nobody loses it who closes the game before the panel shows it.
#pragma once
#include "systems/data/Upgrade.h"

struct Rewards {
    static constexpr std::string_view LAND = "NewWorldUnlockedPanel";
    struct Medal {
        std::string panel;
        Ids icons; // or the land
    };
    std::vector<Medal> medals; // in the order in which they pop up
    void reckon();             // again for what is earned a moment later

private:
    void award(std::string_view panel, bool isNew, const Ids& icons = {});
    void award(std::string_view panel, const Ids& icons) { award(panel, !icons.empty(), icons); }
    void unlockModes();
    void unlockLands();
    bool unlockModifier();
};
