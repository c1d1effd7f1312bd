// The rewards of a won run that players don't choose. Each peer unlocks those of its own player. They are
// saved at the moment of victory, so a player who closes the game before the panel appears loses nothing.
#pragma once
#include "systems/data/Upgrade.h"

struct Rewards {
    static constexpr std::string_view LAND_PANEL = "NewWorldUnlockedPanel";
    struct Medal {
        std::string panel;
        Ids icons; // names of icons, or the id of a land
    };
    std::vector<Medal> medals; // in the order in which they appear
    void reckon();             // works out what the win unlocks, and unlocks it
    void keepSkins();          // unlocks only the skins that were earned during the run

private:
    void award(std::string_view panel, bool isNew, const Ids& icons = {});
    void award(std::string_view panel, const Ids& icons) { award(panel, !icons.empty(), icons); }
    void unlockModes();
    void unlockLands();
    bool unlockModifier();
    bool bringsChoice = false; // the choice of a reward has been noted in the progress
};
