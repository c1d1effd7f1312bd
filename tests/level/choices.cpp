// What players have chosen in the options, and what developers switch, while a level runs.
#include "content/hud/Hud.h"
#include "content/kolv/tutorials/RepairTutorial.h"
#include "content/shared/LightLineOfSight.h"
#include "content/tarrow/Tarrow.h"
#include "content/view/PlayerCanvas.h"
#include "content/view/ViewportContainer.h"
#include "content/view/Viewports.h"
#include "content/view/WorldViewport.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Toggle.h"
#include "game/Tarrows.h"
#include "systems/audio/Audio.h"
#include "systems/options/OptionsPanel.h"
#include "systems/options/TarrowInputSettings.h"
#include "tests/level/Night.h"

TEST_CASE("a stick that is nearly upright digs a straight shaft, unless the player wants it otherwise") {
    Night night;
    night.start();
    night.seconds(3);
    input().connectPad(0, "Pad");
    Options->gamepadStickDeadZone = 0.05; // a wider one hides so little
    Tarrow* tarrow = Tarrows->first();
    for (int snap : {24, 0}) {
        auto settings = TarrowInputSettings::standard("tarrow1", false);
        settings.movement_snap = snap;
        Options->setInputSettings("tarrow1", false, settings);
        Options->tellInputMethod();
        night.room<Input>().moveStick(Vec2(0, 1).rotated(10 * DEGREE));
        night.steps(3);
        CHECK(tarrow->moveDirectionInput.y > 0.9);
        CHECK((std::abs(tarrow->moveDirectionInput.x) < 0.001) == (snap == 24));
        night.room<Input>().moveStick({});
        night.steps(3);
    }
}

TEST_CASE("options of a run: opened from the pause menu they sound, and give back what was only tried") {
    Night night;
    LevelStage* stage = night.start();
    night.seconds(3);
    ViewportContainer* view = Level->viewports->getViewportContainer(Tarrows->first());
    Vec2i sharp = view->viewport->size();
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
        CHECK(Audio->get_bus_volume("UI") == doctest::Approx(-12));
        CHECK(Options->disableVignette);
        applied ? panel->descendant<Button>("ButtonApply")->press() : night.tap("ui_cancel");
        night.steps(3);
        CHECK(stage->pauseMenuOpen);
        CHECK(stage->descendant<Button>("ButtonOptions")->hasFocus());
        CHECK(Options->disableVignette == applied);
        CHECK(Audio->get_bus_volume("UI") == doctest::Approx(applied ? -12 : 0));
        CHECK(view->viewport->size() == (applied ? sharp / 2 : sharp));
        night.tap("ui_cancel");
        night.seconds(1);
    }
}

TEST_CASE("developers switch lamps and all that lies over the world, and players keep their volumes") {
    Night night;
    GameWorld->devMode = true;
    LevelStage* stage = night.start();
    night.seconds(3);
    Options->musicVolume = 0.5, Options->ambienceVolume = 0.5;
    auto lamp = tree().first<LightLineOfSight>("LightLineOfSight");
    auto hud = Level->viewports->getViewportContainer(Tarrows->first())->getPlayerUICanvas()->getHud();
    for (bool on : {false, true}) {
        night.tap("f5"), night.tap("hide_hud");
        night.steps(2);
        CHECK(lamp->isLightActive() == !on); // above ground it was off
        CHECK(hud->opacity() == on);
        stage->descendant<Toggle>("MuteAmbienceButton")->press();
        CHECK(Audio->get_bus_volume("Ambience") == doctest::Approx(on ? -12 : -80));
    }
}

TEST_CASE("who lacks sand is told of the own Kolv alone") {
    Night night;
    night.start();
    night.seconds(3);
    Tarrow* tarrow = Tarrows->first();
    Data->apply("team1.kolv.health", 399), Data->apply("team2.kolv.health", 700);
    for (auto team : {"team1", "team2"}) {
        tarrow->teamId = team;
        auto hint = makeScene<RepairTutorial>("content/kolv/tutorials/RepairTutorial1");
        hint->tarrow = tarrow;
        night.root()->add(hint);
        CHECK(hint->process_trigger(0) == (std::string(team) == "team1"));
    }
    tarrow->teamId = "team1";
}
