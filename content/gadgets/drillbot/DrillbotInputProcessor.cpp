/*
 * Turns button and stick events into orders for one robot: a direction, a jump or drilling down.
 * Keys and stick are remembered separately, and steer() merges them into the robot's
 * moveDirectionInput after each change. The select button is timed instead: its press starts a
 * clock that frame() advances, and its length decides between jumping and drilling.
 */
#include "content/gadgets/drillbot/DrillbotInputProcessor.h"
#include "content/gadgets/drillbot/Drillbot.h"
#include "engine/input/Input.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/RunStage.h"
#include "systems/Utils.h"

REGISTER(DrillbotInputProcessor, c) {}

static constexpr double HOLD_SECONDS = 0.3;

void DrillbotInputProcessor::becameLeaf() {
    clearInput();
    readHeldInput();
    GameWorld->setShowMouse(false);
}
// Ends with steer() so that the robot gets a zero direction too. Otherwise it would keep the last
// one after the input has gone elsewhere.
void DrillbotInputProcessor::clearInput() {
    left = right = up = down = false;
    stick = {};
    held.reset();
    steer();
}
void DrillbotInputProcessor::readHeldInput() {
    stick = heldStick(AXIS_LEFT_X, AXIS_LEFT_Y);
    left = holdsButton("ui_left"), right = holdsButton("ui_right");
    up = holdsButton("ui_up"), down = holdsButton("ui_down");
    steer();
}
// Keys win over the stick. Left and right together cancel out, and if no vertical key is held
// either, the stick counts again.
void DrillbotInputProcessor::steer() const {
    if (!drillbot) return;
    Vec2 keys(right - left, down - up);
    drillbot->moveDirectionInput = (keys == Vec2() ? stick : keys).limitLength();
}

void DrillbotInputProcessor::frame(double dt) {
    if (!drillbot) return desintegrate();
    if (GameWorld->paused || desintegrating) return;
    // A pause doesn't lengthen the press, as the return above comes first.
    if (held) *held += dt;
    drillbot->setDrillDown(held && *held > HOLD_SECONDS);
}

bool DrillbotInputProcessor::buttonEvent(const InputEvent& event) {
    RunStage* stage = Level->stage;
    if (!drillbot || !stage) return false;
    for (auto [action, key] :
         {std::pair("ui_left", &left), {"ui_right", &right}, {"ui_up", &up}, {"ui_down", &down}})
        if (input().belongs(event, action)) *key = pressed(event, action);
    if (justPressed(event, "ui_select"))
        held = 0;
    else if (released(event, "ui_select") && held) {
        // The exact opposite of the test in frame(), so that one press can't both drill and jump.
        if (*held <= HOLD_SECONDS && !GameWorld->paused) drillbot->jump();
        held.reset();
    } else if (justPressed(event, "cheats"))
        stage->toggleCheats();
    else if (justPressed(event, "escape"))
        return stage->openPauseMenu(nullptr), true;
    else if (justPressed(event, "pause"))
        return GameWorld->paused ? stage->unpause(true) : stage->pause(true), true;
    steer();
    return drillbot->moveDirectionInput != Vec2();
}

bool DrillbotInputProcessor::stickMove(const InputEvent& event) {
    float* part = event.axis == AXIS_LEFT_X ? &stick.x : event.axis == AXIS_LEFT_Y ? &stick.y : nullptr;
    if (!part) return false;
    *part = float(Utils::convertGamepadAxisInput(event.value));
    steer();
    return true;
}
