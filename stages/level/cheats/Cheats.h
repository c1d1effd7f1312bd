// A panel with cheats for developers: resources, waves, upgrades, mine, cameras. A key opens it if cheats are
// allowed. Clients can't change properties, so there most cheats have no effect.
//
//   Cheats.cpp      the panel, its lists and the chosen team
//   RunCheats.cpp   resources, waves, health, upgrades, monsters
//   MineCheats.cpp  rock and drops
//   ViewCheats.cpp  Tarrows, cameras, worlds, seed, window
//
// Each control of its scene has a name, and one line says what it does:
//   press("AddIronButton", [this] { give("iron", 30); });
#pragma once
#include "engine/scene/Task.h"
#include "engine/ui/PanelBox.h"
#include "systems/data/Data.h"

class FlowBox;
class ManualCamera;
class ManualCameraInputProcessor;
class Map;
class Monsters;
struct GameMode;

class Cheats : public PanelBox {
    NODE(Cheats, PanelBox)
public:
    std::string targetedTeamId = "team1"; // the team that cheats apply to
    static bool areAllowed();
    void init(); // call it once, when the level is complete
    void toggle();

    void buyUpgrade(const std::string& id, const std::string& teamId); // the team gets the iron for it back
    // Drops resources at each Tarrow of the team. -1: the amount set by the slider.
    void spawnResource(const std::string& type, int amount = -1);
    void setWorld(int number);
    void setPalette(int number);

    void onBuilt() override;
    void onLeave() override;
    void frame(double dt) override;

private:
    void showHealth(std::string team, double health);
    void showWaveGoal(std::string team, bool isWavePresent);
    // ---- controls by name ----
    void press(std::string_view button, std::function<void()> cheat);
    void onToggle(std::string_view button, std::function<void(bool)> cheat);
    void onSlide(std::string_view slider, std::function<void(double)> cheat);
    void write(std::string_view label, const std::string& text);
    void fillList(std::string_view list, const Ids& items, std::function<void(size_t item)> chosen);
    void connectStock();
    void connectWaves();
    void connectHealth();
    void connectUpgrades(); // buttons that add upgrades for free
    void connectFinds();
    void connectMonsters(); // a list with each kind of monster, from the left and from the right
    void connectOverride();
    void connectMine();
    void connectViews();
    void connectWorlds();
    void connectSaves();
    void connectWindow();

    // ---- the chosen team ----
    std::string ofTeam(std::string_view key) const { return targetedTeamId + "." + std::string(key); }
    void eachDirector(bool ofAllTeams, const std::function<void(Monsters&)>& cheat) const;
    static GameMode* mode();
    static Map* map();

    void showVisibility();
    void showWaves();
    void showFirstTarrow();
    void target(const std::string& teamId);

    // ---- the run ----
    void give(const std::string& resource, int amount) {
        Data->changeByInt(ofTeam("inventory." + resource), amount);
    }
    void setHealth(double share);
    void addItem(const std::string& id);
    void updateGadgetListDisabled();
    void overrideRun();
    void showOverride();
    Task explodeRelic();
    std::map<std::string, Ids> addedGadgets; // gadgets added by cheats, by team
    int controlWave = 0;

    // ---- the mine ----
    Task clearTiles(std::vector<Vec2i> cells, double pause);
    Task clearAllTiles();
    Task stripMine();
    void removeDrops();
    int spawnAmount = 5;

    // ---- views ----
    void setDigging(bool boosted);
    void setZoom(double goal, double inMine);
    void steerCamera(bool byHand);
    void lockSeed(bool locked);
    void loadSeed();
    void updatePaletteButtons();
    Dict oldVals; // values before the boost, to restore them; empty while it is off
    Weak<ManualCamera> manualCamera;
    Weak<ManualCameraInputProcessor> manualKeys;
    bool disableGui = true; // the next press hides the interface; false: shows it
};
