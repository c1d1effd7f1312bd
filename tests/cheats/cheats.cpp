// The panel with cheats: what each does to a run, and that other machines can't use it.
#include "stages/level/cheats/Cheats.h"
#include "content/gamemode/relichunt/Relichunt.h"
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/monster/Monster.h"
#include "content/monster/waves/Monsters.h"
#include "content/tarrow/Tarrow.h"
#include "content/view/Viewports.h"
#include "content/view/WorldViewport.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Toggle.h"
#include "game/RunStage.h"
#include "game/Tarrows.h"
#include "stages/level/cheats/ShapesView.h"
#include "systems/input/InputSystem.h"
#include "tests/hunt/Hunt.h"

namespace {
// Null until the panel has been opened for the first time. press() needs it open on the selected
// machine.
Cheats* panel() { return Level->stage->descendant<Cheats>("Cheats"); }
void press(const char* button) { panel()->descendant<Button>(button)->press(); }
double iron() { return Data->real("team1.inventory.iron"); }

struct Open : Night {
    Open() {
        start();
        seconds(3);
        // Has to be set before the key is tapped, or no panel appears.
        GameWorld->devMode = true;
        tap("cheats");
        steps(3);
        REQUIRE(panel());
    }
};
} // namespace

TEST_CASE("a key opens and closes the cheat panel, but only where cheats are allowed") {
    Night night;
    night.start();
    night.seconds(3);
    night.tap("cheats");
    night.steps(3);
    CHECK_FALSE(panel());
    GameWorld->devMode = true;
    // The first tap makes the panel. The second only hides it, so it must still be found in the
    // tree, and the third shows it again. The input focus follows each time.
    for (bool open : {true, false, true}) {
        night.tap("cheats");
        night.steps(3);
        REQUIRE(panel());
        CHECK(panel()->isVisible() == open);
        CHECK(InputSystem->singleFocus == open);
    }
}

TEST_CASE("the cheat panel gives stock, upgrades and health") {
    Open run;
    press("AddIronButton");
    CHECK(iron() == 30);
    press("ButtonHud"); // buys upgrades, and gives their price back
    CHECK(iron() == 30);
    for (auto id : {"team1.kolvwavemeter", "team1.kolvhealthmeter"})
        CHECK(holds(GameWorld->boughtUpgrades, id));
    // Enough stock to make a price show: had the drill upgrades kept theirs, less than 100 would
    // be left.
    Data->apply("team1.inventory.iron", 100);
    press("ButtonDrill");
    CHECK(holds(GameWorld->boughtUpgrades, "player1.drill4"));
    CHECK(iron() == 100);
    press("50HealthButton");
    CHECK(Data->real("team1.kolv.health") == Data->real("team1.kolv.maxhealth") / 2);
    // The lock goes first, so the button for full health must leave the health at half.
    press("LockHealthButton"), press("100HealthButton");
    CHECK(Data->real("team1.kolv.health") == Data->real("team1.kolv.maxhealth") / 2);
}

TEST_CASE("the cheat panel clears the mine, and removes drops") {
    Open run;
    press("Clear20TilesButton");
    run.seconds(6);
    // Looks at one column, from the top row to the twelfth, in which no tile may be left.
    for (int y = 0; y < 12; ++y) CHECK_FALSE(Level->map->getTile({1, y}));
    press("VegetateButton");
    press("SpawnIronButton");
    run.steps(5);
    CHECK(Level->drops->getAllDrops().size() >= 5);
    press("ClearDrops");
    run.steps(5);
    CHECK(Level->drops->getAllDrops().empty());
}

TEST_CASE("in butter mode rock does not stop a Tarrow") {
    Open run;
    Map* map = Level->map;
    // Opens the cell in which the Tarrow is about to be put, so that it doesn't start inside rock.
    map->freeTiles({{0, 0}});
    Tarrow* tarrow = Tarrows->first();
    tarrow->teleport(map->getTilePos({0, 0}));
    auto mode = panel()->descendant<Toggle>("ButterMode");
    mode->setOn(true);
    run.press("ui_down");
    run.seconds(4);
    // Ten rows of rock in four seconds, with the mode on.
    CHECK(map->getTileCoord(tarrow->position()).y >= 10);
    mode->setOn(false);
    run.steps(2);
    // Switching the mode off must also remove the nodes it had put into the tree.
    CHECK(tree().group("debug_butter_mode_node").empty());
}

TEST_CASE("the cheat panel starts the next wave, single monsters and the finale") {
    Open run;
    GameWorld->runStarted = true;
    press("NextWaveButton");
    run.seconds(0.5);
    CHECK(Data->flag("team1.monsters.wavepresent"));
    // The wave is cleared away before the count is taken, so that the one walker can be told by a
    // difference of exactly one.
    press("KillWaveButton");
    run.seconds(2);
    size_t before = tree().group("team1-monster").size();
    // The buttons in this list are found by their text.
    for (auto& item : panel()->descendant("MonsterList")->children())
        if (auto button = as<Button>(item.get()); button->text() == "walker left") button->press();
    run.steps(3);
    CHECK(tree().group("team1-monster").size() == before + 1);
    press("StartFinaleButton");
    run.seconds(3.5);
    CHECK(Monsters::of("team1")->finale);
}

TEST_CASE("the cheat panel's drill boost restores the old strength when it ends, and adds no properties") {
    Open run;
    // Keeps the value itself, to compare it after the boost has overwritten the property with
    // 1000.
    Value strength = Data->of("player1.tarrow1.drillstrength");
    // A boost that stored the old strength in a property of its own would raise this count.
    size_t count = Data->all().size();
    auto boost = panel()->descendant<Toggle>("ButtonTempDigging");
    boost->setOn(true);
    CHECK(Data->real("player1.tarrow1.drillstrength") == 1000);
    boost->setOn(false);
    CHECK(Data->of("player1.tarrow1.drillstrength") == strength);
    CHECK(Data->all().size() == count);
}

TEST_CASE("a control run from the cheat panel sets the wave, the iron and the weight") {
    Open run;
    // The wave is read from the slider when the button is pressed, so the slider is set first.
    // Wave 4 gives 27 iron and a weight of 101.
    panel()->descendant<Slider>("ControlWaveIndexSlider")->setValue(4);
    press("ControlOverrideButton");
    auto mode = as<Relichunt>(Level->mode);
    CHECK(iron() == 27);
    CHECK(Data->real("team1.monsters.cycle") == 4);
    CHECK(mode->getRunWeight("team1") == 101);
    press("WeightOverrideResetButton");
    // -1 means that no override is set.
    CHECK(mode->runWeightOverride == -1);
}

TEST_CASE("the cheat panel changes no property on a client") {
    Hunt hunt;
    hunt[1];
    GameWorld->devMode = true;
    Level->stage->toggleCheats();
    hunt.seconds(0.2);
    hunt[0];
    // The host's properties are the measure for both machines, taken before the client presses
    // anything.
    Dict before = Data->serialize();
    hunt[1];
    REQUIRE(panel());
    for (auto button : {"AddIronButton", "StartFinaleButton", "0HealthButton", "SkipWaveButton",
                        "ButtonCam1x", "ControlOverrideButton", "ButtonTempDigging"})
        press(button);
    // Leaves time for anything the client might have sent to reach the host.
    hunt.steps(20);
    // The client is checked too, as a change to its own copy alone would already set it apart from
    // the host.
    for (size_t i : {0, 1}) {
        hunt[i];
        for (auto key : {"team1.inventory.iron", "team1.inventory.relic", "team1.kolv.health",
                         "team1.monsters.cycle", "player1.tarrow1.drillstrength"})
            CHECK_MESSAGE(Data->of(key) == before.get(key), key);
    }
}

TEST_CASE("the cheat panel can change the world while flyers are in the air") {
    Open night;
    for (auto side : {"left", "right"}) Monsters::of("team1")->networkSpawnMonster("flyer", side);
    // The flyers are under way when the world changes, and then have 20 seconds to go on in the
    // new one. Both must still be there afterwards.
    night.seconds(2);
    panel()->setWorld(3);
    night.seconds(20);
    CHECK(tree().group("monster").size() == 2);
}

TEST_CASE("the cheat panel shows all collision shapes until its button is pressed again") {
    Open run;
    // The same button is pressed in both rounds: the first has to add the view of the shapes, the
    // second to remove it.
    for (bool shown : {true, false}) {
        press("collision_shapes");
        run.steps(3);
        CHECK(bool(Level->viewports->originalViewport->child<ShapesView>()) == shown);
    }
}
