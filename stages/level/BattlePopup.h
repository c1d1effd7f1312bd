// While a Tarrow fights at a station of the Kolv, this tells its player which key does what. It takes no
// input.
#pragma once
#include "content/kolv/station/StationMenus.h"
#include "gui/popup/SlidingPanel.h"
#include "systems/data/Data.h"
#include "systems/options/Options.h"

class GridBox;

class BattlePopup : public SlidingPanel, public BattleHints, public GamepadListener {
    NODE(BattlePopup, SlidingPanel)
public:
    std::string primaryWeaponId, teamId; // "laser"
    int deviceId = 0;

    // Before it enters the tree.
    void init(const std::string& kolvId, const std::string& teamId, int deviceId);
    void moveIn(bool delay = false) override;
    void moveOut(int dir = 0) override; // down; -1 and 1: to the left and right. Then it is freed
    void showExitHints();               // the wave is over

    void onBuilt() override;
    void onReady() override;
    void onInputMethodChanged() override;

private:
    Vec2 shownPlace() const override; // beside the player's HUD
    double hudWidth() const;
    void followWave(bool isPresent);
    void showMoveHints();
    std::string abilities(const std::string& number) const;
    void showActions();
    void placeHints();
    static void placeSeparators(const GridBox& hints);
    void showHint(std::string_view container, std::string_view label, const std::string& text);
};
