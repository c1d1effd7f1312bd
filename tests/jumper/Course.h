// The third Tarrow, the jumper, in a small mine of its own. Tests steer it by keys and sticks, as a player
// does.
//   Course course({".....", ".T...", "11111"});
//   course.hold("ui_right", 1);
#pragma once
#include "content/map/Map.h"
#include "content/tarrow/TarrowInputProcessor.h"
#include "content/tarrow/TarrowTrial.h"
#include "content/tarrow/tarrow3/Tarrow3.h"
#include "engine/render/AnimatedSprite.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Services.h"
#include "game/stage/Stage.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/input/InputSystem.h"
#include "systems/options/Options.h"
#include "tests/Game.h"

using Rows = std::vector<std::string>;
constexpr double CELL = 24;

inline TarrowTrial* digCourse(const Rows& rows) {
    auto trial = make<TarrowTrial>();
    trial->setName("Trial");
    trial->tarrowId = "tarrow3";
    trial->mine = rows;
    return tree().root()->add(trial);
}

struct Course : Game {
    TarrowTrial* trial;
    Tarrow3* jumper;
    TarrowInputProcessor* keys;

    explicit Course(const Rows& rows, int device = 0) {
        makeServices(*this);
        InputSystem->doInputLogging = false;
        InputSystem->registerViewport(device, nullptr);
        trial = digCourse(rows);
        jumper = as<Tarrow3>(trial->join("player1", 1, trial->firstPlace()));
        REQUIRE(jumper);
        jumper->deviceId = device;
        jumper->onInputMethodChanged();
        auto stage = root()->add(make<Stage>());
        keys = TarrowInputProcessor::makeFor(jumper);
        keys->integrate(stage);
        seconds(0.5); // until the jumper has landed
    }
    void set(const std::string& property, const Value& value) { Data->apply("player1." + property, value); }
    void hold(std::string_view action, double time) {
        press(action);
        seconds(time);
        release(action);
        steps(1);
    }
    void aimByPad() { // with the right stick, which the player must have moved once
        Options->singleplayerUseGamepad = true;
        jumper->onInputMethodChanged();
        for (float tilt : {1.0f, 0.0f}) {
            room<Input>().moveStick({tilt, 0}, 1, AXIS_RIGHT_X);
            steps(1);
        }
    }
    void jump(double held = 0.25) { hold("tarrow3_jump", held); }
    Vec2 place() const { return jumper->globalPosition(); }
    Vec2 speed() const { return jumper->velocity(); }
    // Height of the jumper's feet above the start, in cells.
    double height() const { return (trial->firstPlace().y + CELL / 2 - place().y - 8) / CELL; }
    double cellsAside() const { return (place().x - trial->firstPlace().x) / CELL; }
    bool plays(std::string_view sound) const { return jumper->child<Sound>(sound)->shouldPlay; }
    const std::string& look() const { return jumper->tarrowSprite->animation(); }
    // Seconds until `there` returns true; 99 if that takes longer than `patience`.
    double until(const std::function<bool()>& there, double patience = 10) {
        for (double time = 0; time < patience; time += STEP) {
            if (there()) return time;
            steps(1);
        }
        return 99;
    }
};
