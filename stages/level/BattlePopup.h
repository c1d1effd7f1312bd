// Shows the keys for a weapon of the Kolv while a player uses it. It handles no input.
#pragma once
#include "content/kolv/station/StationMenus.h"
#include "gui/popup/SlidingPanel.h"
#include "systems/data/Data.h"
#include "systems/options/Options.h"

class GridBox;

class BattlePopup : public SlidingPanel, public BattleHints, public GamepadListener {
    NODE(BattlePopup, SlidingPanel)
public:
    std::string primaryWeaponId, teamId; // such as "laser" and "team1"
    int deviceId = 0;

    // Must be called before the popup enters the tree.
    void init(const std::string& kolvId, const std::string& teamId, int deviceId);
    void moveIn(bool delay = false) override;
    void moveOut(int dir = 0) override; // 0: down, -1: left, 1: right; then deletes the popup
    void showExitHints();               // shows how to leave the weapon; called when there is no wave

    void onBuilt() override;
    void onReady() override;
    void onInputMethodChanged() override;

private:
    Vec2 shownPlace() const override; // in the middle, or farther right if the HUD is in its way
    double hudWidth() const;
    void followWave(bool isPresent);
    Weak<Tween> fading;
    void showMoveHints();
    std::string abilities(const std::string& number) const;
    void showActions();
    void placeHints();
    static void placeSeparators(const GridBox& hints);
    void showHint(std::string_view container, std::string_view label, const std::string& text);
};
