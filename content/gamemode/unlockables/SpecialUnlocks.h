// What a won run opens by itself, on each peer for its own player: medals pop up one by one on the panel at
// its end.
#pragma once
#include "engine/ui/LineBox.h"

class SpecialUnlocks : public RowBox {
    NODE(SpecialUnlocks, RowBox)
public:
    void onEnter() override;

private:
    static constexpr double medalScale = 1.8;
    void award(const std::string& panel, bool isNew) { // in the order in which they pop up
        if (isNew) medals.push_back(panel);
    }
    void award(const std::string& panel, const std::vector<std::string>& icons);
    void unlockLands();
    void unlockModes();
    std::vector<std::string> newPets();
    std::vector<std::string> newSkins();
    std::vector<std::string> newGadgets();
    bool unlockModifier();
    void showLand(const std::string& world);
    void popUp();

    std::vector<std::string> medals;
};
