/*
 * Runs the panel with which developers and testers change and watch a running level. The stage
 * makes it on the first toggle, and init then connects its controls to cheats by their names in
 * the scene. Many cheats and labels concern targetedTeamId, which the two team buttons set through
 * target. Labels are fed in two ways: health and wave goal by following the data, the rest afresh
 * in each frame while the panel is visible.
 */
#include "stages/level/cheats/Cheats.h"
#include "content/map/Map.h"
#include "content/monster/waves/Monsters.h"
#include "content/tarrow/Tarrow.h"
#include "engine/core/Text.h"
#include "engine/render/Window.h"
#include "engine/scene/Scene.h"
#include "engine/ui/ItemList.h"
#include "engine/ui/Slider.h"
#include "engine/ui/TextField.h"
#include "engine/ui/Toggle.h"
#include "game/GameMode.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "gui/panels/SmallControls.h"
#include "stages/level/LevelCanvas.h"
#include "stages/level/LevelStage.h"
#include "systems/audio/Audio.h"
#include "systems/build-customization/BuildCustomization.h"
#include "systems/input/InputSystem.h"
#include "systems/platform/Platform.h"
#include "systems/style/Style.h"

REGISTER(Cheats, c) {}

// ---- opening and closing ----

void LevelStage::toggleCheats() {
    if (!Cheats::areAllowed()) return;
    auto panel = canvas->child<Cheats>();
    if (!panel) {
        // The panel is made once and only hidden afterwards, so its connections and the targeted
        // team last. It hides itself when built, and the toggle below then shows it.
        panel = canvas->add(makeScene<Cheats>("stages/level/cheats/Cheats"));
        panel->init();
    }
    panel->toggle();
}

bool Cheats::areAllowed() {
    return GameWorld->devMode || BuildCustomization->hasFeature("enable_cheats") ||
           // testers can't enable cheats by command line on a handheld device
           (GameWorld->qaOptions && Platform->runningOnHandheldDevice());
}

void Cheats::toggle() {
    // The rest of opening and closing follows from visibilityChanged, so the close button, which
    // only hides the panel, gets it too.
    setVisible(!isVisible());
    Audio->sound("gui_cheats");
}

// While the panel is open, players can still move their Tarrows, and the pointer is shown.
void Cheats::showVisibility() {
    // Set before the early return, because closing has to switch it off again.
    InputSystem->singleFocus = isVisible();
    if (!isVisible()) return;
    GameWorld->setShowMouse(true);
    bool isLocked = GameWorld->devState.find("lockedSeed");
    auto lock = descendant<Toggle>("LockSeedButton");
    // Set silently, as this only shows the present state and is no press by the user.
    lock->setOnSilently(isLocked);
    lock->setText(isLocked ? "Unlock Seed" : "Lock Seed");
    write("SeedLabel", "ID: " + std::to_string(Level->levelSeed));
}
// Covers a panel that leaves the tree while still open, which would otherwise keep the input in
// this mode.
void Cheats::onLeave() { InputSystem->singleFocus = false; }

void Cheats::onBuilt() {
    // Hidden before the signal is connected, so this first change doesn't reach showVisibility.
    hide();
    visibilityChanged.connect(this, &Cheats::showVisibility);
    makeSmall(*this); // the panel has many controls
}

void Cheats::init() {
    press("CloseButton", [this] { hide(); });
    press("team_1", [this] { target("team1"); });
    press("team_2", [this] { target("team2"); });
    connectStock(), connectWaves(), connectHealth(), connectUpgrades();
    connectFinds(), connectMonsters(), connectOverride();
    connectMine(), connectViews(), connectWorlds(), connectSaves(), connectWindow();
    for (std::string team : {"team1", "team2"}) {
        // Both teams are followed whichever is targeted, and the handlers drop news of the other
        // one. That way a change of target needs no new connections. The team is passed on as the
        // handler's first argument.
        Data->follow(this, team + ".kolv.health", &Cheats::showHealth, team);
        Data->follow(this, team + ".monsters.wavepresent", &Cheats::showWaveGoal, team);
    }
    // Marks the button of the team that is targeted from the start.
    target(targetedTeamId);
    Style->init(this);
}

void Cheats::target(const std::string& teamId) {
    targetedTeamId = teamId;
    descendant<Button>("team_1")->looksPressed = teamId == "team1";
    descendant<Button>("team_2")->looksPressed = teamId == "team2";
    updateGadgetListDisabled();
}

// ---- controls by name ----

void Cheats::press(std::string_view button, std::function<void()> cheat) {
    // The result of the search is used unchecked, here and in the helpers below, so each name must
    // exist in the scene with the right type of control.
    descendant<Button>(button)->pressed.connect(this, std::move(cheat));
}
void Cheats::onToggle(std::string_view button, std::function<void(bool)> cheat) {
    descendant<Toggle>(button)->changed.connect(this, std::move(cheat));
}
void Cheats::onSlide(std::string_view slider, std::function<void(double)> cheat) {
    descendant<Slider>(slider)->changed.connect(this, std::move(cheat));
}
void Cheats::write(std::string_view label, const std::string& text) {
    descendant<Label>(label)->setText(text);
}

void Cheats::fillList(std::string_view list, const Ids& items, std::function<void(size_t item)> chosen) {
    auto box = descendant<ItemList>(list);
    // chosen gets an index rather than the text. Items are added in the order of the list, so in a
    // box that was empty the index fits items as well.
    for (auto& item : items) box->addItem(item);
    box->chosen.connect(this, std::move(chosen));
}

// ---- the chosen team ----

void Cheats::eachDirector(bool ofAllTeams, const std::function<void(Monsters&)>& cheat) const {
    // Directors of another type than Monsters are passed over, so the cheat may run for no team at
    // all.
    for (auto& [team, director] : Level->monstersByTeamId)
        if (auto monsters = as<Monsters>(director.get()); monsters && (ofAllTeams || team == targetedTeamId))
            cheat(*monsters);
}
// Null if there is no mode or it isn't a GameMode, so callers check it. The same goes for map.
GameMode* Cheats::mode() { return as<GameMode>(Level->mode.get()); }
Map* Cheats::map() { return as<Map>(Level->map.get()); }

// ---- what the labels show ----

void Cheats::showHealth(std::string team, double health) {
    if (team == targetedTeamId) write("KolvHealthLabel", formatted("%.0f", health));
}
void Cheats::showWaveGoal(std::string team, bool isWavePresent) {
    // Written only when a wave appears, so the label keeps the goal after the wave has gone. A run
    // weight of 40 and a modifier of 1.5 show 60.0.
    if (team == targetedTeamId && isWavePresent && mode())
        write("LastWaveGoal", formatted("%.1f", mode()->getRunWeight(team) *
                                                    Data->real(team, ".monsters.wavestrengthmodifier")));
}

void Cheats::frame(double) {
    if (!isVisible()) return;
    // A team without such an entry in the data shows 0.
    write("WaveCountDown", formatted("%.0fs", Data->ofOr(ofTeam("monsters.wavecooldown"), 0).real()));
    write("WaveIndex", std::to_string(Data->ofOr(ofTeam("monsters.cycle"), 0).whole()));
    write("CycleLengthLabel", formatted("%.0fs", GameWorld->getTimeBetweenWaves(targetedTeamId)));
    write("FPSLabel", std::to_string(Program::current->room<Window>().framesPerSecond()));
    write("RunTimeLabel", formatted("%.0f", GameWorld->runTime));
    if (mode()) write("RunWeightLabel", formatted("%.0f", mode()->getRunWeight(targetedTeamId)));
    // Progress is a fraction: 0.253 is shown as 25.3%.
    if (map()) write("WaveIntervalLabel", formatted("%.1f%%", 100 * map()->getProgress()));
    showWaves();
    showFirstTarrow();
}

void Cheats::showWaves() {
    auto directors = tree().group("monster-manager");
    // These figures come from the first director in the group, whichever team is targeted.
    auto first = directors.empty() ? nullptr : as<Monsters>(directors[0]);
    if (!first) return;
    write("WaveDamageLabel", formatted("%.0fs", first->waveDamageCounter));
    write("BattleIntensityLabel", formatted("%.1f", first->battleIntensity));
    // A weight of -1 isn't shown, and the label then keeps its last value.
    if (first->currentWave && first->currentWave->getWeight() != -1)
        write("LastWaveLabel", formatted("%.1f", first->currentWave->getWeight()));
}

void Cheats::showFirstTarrow() {
    // The first of all Tarrows, not of the targeted team. Without one, or without a map, the
    // labels stay as they are.
    Tarrow* first = Tarrows->all.first();
    if (!first || !map()) return;
    // Depth, layer and biome are all read from this one cell, so they agree with each other.
    Vec2i cell = map()->getTileCoord(first->position());
    write("SpeedLabel", formatted("%.0f", first->move.length()));
    write("DepthLabel", formatted("%d:%d", cell.x, cell.y));
    write("LayerLabel", std::to_string(map()->getLayerOfCoord(cell)));
    write("BiomeLabel", map()->getBiomeOfCoord(cell));
}
