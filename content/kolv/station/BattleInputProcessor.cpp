#include "content/kolv/station/BattleInputProcessor.h"
#include "content/kolv/Kolv.h"
#include "content/kolv/station/KolvStation.h"
#include "content/kolv/station/StationMenus.h"
#include "content/tarrow/Tarrow.h"
#include "content/weapons/PrimaryWeapon.h"
#include "engine/input/Input.h"
#include "game/CameraBase.h"
#include "game/GameWorld.h"
#include "systems/Utils.h"
#include "systems/input/InputSystem.h"
#include "systems/network/Network.h"
#include "systems/options/Options.h"

REGISTER(BattleInputProcessor, c) {}

namespace {
constexpr ConnectionStates PLAYING{LOADOUT_STAGE_SYNC, LEVEL_STAGE_SYNC};
constexpr int TO_THE_LEFT = -1;
void everywhere(const Call& call) { Network->rpcForStates(call, PLAYING, HERE_TOO); }
} // namespace

Kolv* BattleInputProcessor::kolv() const { return station ? station->kolv() : nullptr; }
std::string BattleInputProcessor::action(std::string_view name) const {
    return kolv() ? kolv()->techId + std::string(name) : "";
}

void BattleInputProcessor::handleStart() {
    if (popup) popup->moveIn(true);
    if (!kolv()) return;
    station->seatEnds.connect(this, &BattleInputProcessor::leaveSeat);
    fights = true;
    everywhere(remote(kolv(), &Kolv::startWeapons, station->getIndex()));
}
// Stops the weapons while this player still has the seat. If the seat is empty already, the host stops them.
void BattleInputProcessor::handleStop() {
    if (popup) popup->moveOut(TO_THE_LEFT);
    popup = nullptr;
    if (std::exchange(fights, false) && kolv() && station->getTarrowInStation())
        everywhere(remote(kolv(), &Kolv::stopWeapons, station->getIndex()));
}
void BattleInputProcessor::leaveSeat() {
    handleStop();
    desintegrate();
}

void BattleInputProcessor::becameLeaf() {
    readHeldInput();
    if (Options->useGamepad(deviceId)) return;
    GameWorld->setShowMouse(Options->useMouseKolvGameplay);
    InputSystem->changeCursor("crosshairs");
}
void BattleInputProcessor::notLeaf() {
    if (!hasSuccessors()) clearInput();
}

// ---- input ----

// Reads the directions that are already held. Triggers are left out, as a held key may have closed a popup.
void BattleInputProcessor::readHeldInput() {
    held.stick = heldStick(AXIS_LEFT_X, AXIS_LEFT_Y);
    held.left = holdsButton("ui_left"), held.right = holdsButton("ui_right");
    held.up = holdsButton("ui_up"), held.down = holdsButton("ui_down");
}

// True if the right mouse button triggers a weapon's special ability. It does so with mouse aiming, if a
// weapon has such an ability; otherwise that button leaves the seat.
bool BattleInputProcessor::pullsSecondTrigger(const InputEvent& event) const {
    return event.kind == InputEvent::Kind::MouseButton && Options->useMouseKolvGameplay &&
           input().belongs(event, action("_special")) &&
           std::ranges::any_of(station->getControlledWeapons(),
                               [](auto weapon) { return !weapon->getSpecialName().empty(); });
}

bool BattleInputProcessor::buttonEvent(const InputEvent& event) {
    if (!kolv()) return false;
    auto follow = [&](const std::string& name, auto& state) {
        if (!input().hasAction(name)) return; // not every kind of Kolv has a special weapon key
        if (pressed(event, name)) state = true;
        if (released(event, name)) state = false;
    };
    follow("ui_left", held.left), follow("ui_right", held.right);
    follow("ui_up", held.up), follow("ui_down", held.down);
    follow(action("_fire"), held.fire), follow(action("_special"), held.special);
    if (justPressed(event, "ui_cancel") && !pullsSecondTrigger(event)) desintegrate();
    if (justPressed(event, "cheats") || justPressed(event, "escape")) return false;
    if (justPressed(event, "kolv_ability1")) everywhere(remote(kolv(), &Kolv::executeBattle1));
    if (justPressed(event, "kolv_ability2")) everywhere(remote(kolv(), &Kolv::executeBattle2));
    return true;
}

// Buttons fire fully. An analogue trigger may fire at half strength.
bool BattleInputProcessor::stickMove(const InputEvent& event) {
    if (!kolv()) return false;
    double value = Utils::convertGamepadAxisInput(event.value);
    if (event.axis == AXIS_LEFT_X) held.stick.x = float(value);
    if (event.axis == AXIS_LEFT_Y) held.stick.y = float(value);
    auto follow = [&](const std::string& name, double& state) {
        if (input().hasAction(name) && (pressed(event, name) || released(event, name)))
            state = std::fabs(value);
    };
    follow(action("_fire"), held.fire), follow(action("_special"), held.special);
    return true;
}

bool BattleInputProcessor::mouseMove(const InputEvent&) {
    Tarrow* tarrow = station ? station->getTarrowInStation() : nullptr;
    if (auto camera = tarrow ? InputSystem->getCamera(tarrow->playerId) : nullptr)
        held.mouse = camera->pointerInWorld();
    return false;
}

void BattleInputProcessor::physicsStep(double) {
    // In a pause the weapons get no input; keys that are still held take effect afterwards.
    if (desintegrating || !station || GameWorld->paused) return;
    Vec2 move(clamp(held.right - held.left + held.stick.x, -1, 1),
              clamp(held.down - held.up + held.stick.y, -1, 1));
    for (auto weapon : station->getControlledWeapons())
        weapon->inputs(move, held.fire, held.special, held.mouse);
}
