// Options of players and switches of developers that work while a level runs.
#include "content/hud/Hud.h"
#include "content/shared/LightLineOfSight.h"
#include "content/tarrow/Tarrow.h"
#include "content/tutorials/AllTutorialsPopup.h"
#include "content/tutorials/Film.h"
#include "content/tutorials/Tutorial.h"
#include "content/view/PlayerCanvas.h"
#include "content/view/ViewportContainer.h"
#include "content/view/Viewports.h"
#include "content/view/WorldViewport.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "engine/ui/ScrollBox.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Surface.h"
#include "engine/ui/Toggle.h"
#include "game/Tarrows.h"
#include "game/loadout/Loadout.h"
#include "game/loadout/LoadoutTarrow.h"
#include "systems/audio/Audio.h"
#include "systems/data/Content.h"
#include "systems/options/OptionsPanel.h"
#include "systems/options/TarrowInputSettings.h"
#include "tests/level/Night.h"

namespace {
// Changes options and developer switches while a level runs and checks their effect on that same
// level. Pair sets up the runs with two local players: its start fills spoil with two Tarrows for
// the devices 0 and 1, then calls Night::start, which applies it to the start data. Options and
// GameWorld are shared by the whole game, so tests set what they need there first, and those about
// hints clear the learned ones again at the end.
struct Pair : Night { // two players at one machine, with the devices 0 and 1
    LevelStage* start(const std::string& secondTarrow, int teams) {
        // The lambda holds secondTarrow and teams by reference, so it has to run before this
        // method returns, as it does inside Night::start.
        spoil = [&](LevelStartData& data) {
            data.loadout->tarrows.clear();
            for (int device : {0, 1}) {
                auto tarrow = Loadout::createDefaultTarrow();
                tarrow->deviceId = device, tarrow->peerId = 1;
                tarrow->playerId = "player" + std::to_string(device + 1);
                tarrow->tarrowId = device == 0 ? "tarrow1" : secondTarrow;
                tarrow->teamId = device == 0 || teams == 1 ? "team1" : "team2";
                data.loadout->tarrows.push_back(tarrow);
            }
            data.loadout->saveTarrowsToTemplates();
        };
        Network->multiplayerMode = OFFLINE_SPLITSCREEN;
        Lobby->simpleAdd(0), Lobby->simpleAdd(1);
        // teams is also the number of entrances, as each Kolv needs a shaft of its own.
        LevelStage* stage = Night::start(teams, teams);
        seconds(3);
        return stage;
    }
    Tarrow* player(size_t i) { return Tarrows->local.getAll()[i]; }
};
} // namespace

TEST_CASE("a stick that is nearly upright digs a straight shaft, unless the player wants it otherwise") {
    Night night;
    night.start();
    night.seconds(3);
    input().connectPad(0, "Pad");
    Options->gamepadStickDeadZone = 0.05; // a large dead zone would hide the slight tilt
    Tarrow* tarrow = Tarrows->first();
    for (int snap : {24, 0}) {
        auto settings = TarrowInputSettings::standard("tarrow1", false);
        settings.movementSnap = snap;
        Options->setInputSettings("tarrow1", false, settings);
        Options->tellInputMethod();
        // 10 degrees off straight down gives a sideways part of sin 10 = 0.17 and a downward part
        // of cos 10 = 0.98. With a snap of 24 the sideways part has to vanish, with 0 it has to
        // stay.
        night.room<Input>().moveStick(Vec2(0, 1).rotated(10 * DEGREE));
        night.steps(3);
        CHECK(tarrow->moveDirectionInput.y > 0.9);
        CHECK((std::abs(tarrow->moveDirectionInput.x) < 0.001) == (snap == 24));
        night.room<Input>().moveStick({});
        night.steps(3);
    }
}

TEST_CASE("options that are changed in the pause menu work at once, and are undone unless applied") {
    Night night;
    LevelStage* stage = night.start();
    night.seconds(3);
    ViewportContainer* view = Level->viewports->getViewportContainer(Tarrows->first());
    Vec2i sharp = view->viewport->size();
    // The cancelled round comes first, since the applied one leaves the options changed and would
    // give the other no untouched values to return to.
    for (bool applied : {false, true}) {
        stage->openPauseMenu(Tarrows->first());
        night.seconds(0.5);
        stage->descendant<Button>("ButtonOptions")->press();
        night.steps(3);
        auto panel = stage->descendant<OptionsPanel>("OptionsPanel");
        REQUIRE(panel);
        panel->descendant<Slider>("SoundVolumeSlider")->setValue(0.5);
        panel->descendant<Slider>("RenderscaleSlider")->setValue(0.5);
        panel->descendant<Toggle>("ButtonVignette")->press();
        // Neither button has been pressed yet, so this is the preview: a slider at 0.5 means -12
        // dB, and 0 dB is what Cancel has to bring back.
        CHECK(Audio->getBusVolume("UI") == doctest::Approx(-12));
        CHECK(Options->disableVignette);
        panel->descendant<Button>(applied ? "ButtonApply" : "CancelButton")->press();
        night.steps(3);
        CHECK(stage->pauseMenuOpen);
        CHECK(stage->descendant<Button>("ButtonOptions")->hasFocus());
        CHECK(Options->disableVignette == applied);
        CHECK(Audio->getBusVolume("UI") == doctest::Approx(applied ? -12 : 0));
        CHECK(view->viewport->size() == (applied ? sharp / 2 : sharp));
        night.tap("ui_cancel");
        night.seconds(1);
    }
}

TEST_CASE("the second player's aiming options open on the page of that player's Tarrow") {
    Pair pair;
    LevelStage* stage = pair.start("tarrow3", 1);
    Options->resetInputSettings();
    // The second player opens the menu. The page has to follow that player's tarrow3, not the
    // first player's tarrow1.
    stage->openPauseMenu(pair.player(1));
    for (auto button : {"ButtonOptions", "OpenGamepadTarrowInputSettingsButton"}) {
        pair.seconds(0.5);
        stage->descendant<Button>(button)->press();
    }
    pair.steps(3);
    CHECK(stage->descendant<Control>("Tarrow3Category")->isVisible());
    CHECK_FALSE(stage->descendant<Control>("Tarrow1Category")->isVisible());
}

TEST_CASE("developers can hide lamps, HUD and ambience, which returns at the player's volume") {
    Night night;
    LevelStage* stage = night.start();
    night.seconds(3);
    Options->musicVolume = 0.5, Options->ambienceVolume = 0.5;
    auto lamp = tree().first<LightLineOfSight>("LightLineOfSight");
    auto hud = Level->viewports->getViewportContainer(Tarrows->first())->getPlayerUICanvas()->getHud();
    // in every build F5 switches the lamps, but only developers can hide the HUD
    for (bool on : {true, false}) {
        // Both keys are tapped in both rounds: the lamp goes on and then off, while the HUD has to
        // ignore its key.
        night.tap("f5"), night.tap("hide_hud");
        night.steps(2);
        CHECK(lamp->isLightActive() == on);
        CHECK(hud->opacity() == 1);
    }
    GameWorld->devMode = true;
    for (bool on : {false, true}) {
        night.tap("f5"), night.tap("hide_hud");
        night.steps(2);
        CHECK(lamp->isLightActive() == !on); // the loop above has left the lamps off
        CHECK(hud->opacity() == on);
        stage->descendant<Toggle>("MuteAmbienceButton")->press();
        // The second press has to return to -12 dB, the player's volume of 0.5, and not to full
        // volume.
        CHECK(Audio->getBusVolume("Ambience") == doctest::Approx(on ? -12 : -80));
    }
}

TEST_CASE("hints about sand and the seat show only in the view of the team that needs them") {
    Pair pair;
    GameWorld->resetTutorials();
    REQUIRE(pair.start("tarrow1", 2));
    auto shows = [&](size_t player, std::string_view hint) {
        auto canvas = Level->viewports->getViewportContainer(pair.player(player))->getPlayerUICanvas();
        auto found = canvas->descendant<Tutorial>(hint);
        return found && found->isIn;
    };
    for (auto team : {"team1", "team2"}) Data->apply(std::string(team) + ".monsters.wavecooldown", 1000);
    // Damages team2's Kolv alone, so the repair hint belongs in the second player's view and not
    // in the first's.
    Data->apply("team2.kolv.health", 399);
    pair.seconds(4);
    CHECK(shows(1, "RepairTutorial1"));
    CHECK_FALSE(shows(0, "RepairTutorial1"));
    // This confirms the repair hint, which then makes room for the call to the seat, as hints show
    // one at a time.
    Data->apply("inventory.floatingsand", 1); // the player can reach sand now
    pair.seconds(2);
    Data->apply("team2.monsters.wavepresent", true);
    pair.seconds(3);
    CHECK(shows(1, "StationTutorial"));
    CHECK_FALSE(shows(0, "StationTutorial"));
    GameWorld->resetTutorials();
}

TEST_CASE("a player can open and scroll the list of learned hints with a pad alone") {
    Night night;
    // Marks the hints as learned before the level starts, so that none comes up between the taps
    // below.
    for (auto& [id, scene] : content::TUTORIAL_SCENES)
        GameWorld->tutorialStages[std::string(id)] = Const::TUTORIAL_CONFIRMED;
    Network->multiplayerMode = OFFLINE_SPLITSCREEN;
    Lobby->simpleAdd(1);
    LevelStage* stage = night.start();
    night.seconds(3);
    for (auto id : {"artillery_intro", "tesla_intro"}) Level->addTutorial(stage, id, "team1");
    auto focus = [&] {
        auto control = Surface::of(stage).focused();
        return control ? control->name() : "";
    };
    auto tap = [&](const char* action) { night.tap(action, 1), night.seconds(0.3); };
    tap("escape");
    // Walks down to the button, wherever it stands in the menu. If 20 taps don't reach it, the
    // list doesn't open and the REQUIRE below fails.
    for (int patience = 20; patience > 0 && focus() != "ButtonTutorials"; --patience) tap("ui_down");
    tap("ui_accept");
    auto list = stage->descendant<AllTutorialsPopup>("AllTutorialsPopup");
    REQUIRE(list);
    auto window = list->descendant<ScrollBox>("ScrollContainer");
    // Without content that is much taller than the window, the scroll check below would pass at 0.
    CHECK(window->furthest().y > 300);
    night.room<Input>().moveStick({0, 1}, 1, AXIS_RIGHT_X);
    night.seconds(4);
    CHECK(window->scroll().y == window->furthest().y);
    for (auto film : {"VideoPlayer1", "VideoPlayer2", "VideoPlayer3"})
        CHECK(list->descendant<Film>(film)->isPlaying());
    night.room<Input>().moveStick({}, 1, AXIS_RIGHT_X);
    tap("ui_cancel");
    CHECK(focus() == "ButtonTutorials");
    GameWorld->resetTutorials();
}

TEST_CASE("a player may open the menu while another one, whose pad is dead, has an offer open") {
    Night night;
    input().connectPad(0, "pad");
    LevelStage* stage = night.startForTwo();
    stage->queueChoice("gadget", "team1", Tarrows->getLocalTarrowByDeviceId(1)->playerId);
    night.seconds(2);
    // Device 0 is the keyboard, so pad 0 belongs to device 1, the player with the offer.
    input().disconnectPad(0);
    night.seconds(1);
    // The lost pad may have opened the menu already, and then another escape would close it.
    if (tree().group("pauseMenu").empty()) night.tap("escape"), night.seconds(1);
    CHECK(tree().group("pauseMenu").size() == 1);
    night.tap("escape"), night.seconds(1); // and back into the game, where the offer still waits
    CHECK(tree().group("pauseMenu").empty());
    input().connectPad(0, "pad");
    night.seconds(1);
    // The offer must outlast the menu and the dead pad: with the pad back, one press has to buy
    // something.
    size_t before = GameWorld->boughtUpgrades.size();
    night.tap("ui_select", 1), night.seconds(2);
    CHECK(GameWorld->boughtUpgrades.size() > before);
}
