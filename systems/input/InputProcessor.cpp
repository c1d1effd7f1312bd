/*
 * Base of the objects that receive input as links of a chain. `integrate` and `desintegrate` only
 * register a processor with its stage and ask `InputSystem` to add or remove it; the chain itself
 * changes later. `handle` sorts events by kind, keeps `Options` informed whether a gamepad is in
 * use, and passes them to the overridable `buttonEvent`, `mouseMove` and `stickMove`. The last
 * section keeps the links: `predecessor` and `successors` must always mirror each other.
 */
#include "systems/input/InputProcessor.h"
#include "engine/input/Input.h"
#include "game/GameWorld.h"
#include "game/stage/StageManager.h"
#include "systems/Utils.h"
#include "systems/input/InputSystem.h"
#include "systems/logger/Logger.h"
#include "systems/options/Options.h"

REGISTER(InputProcessor, c) {}

// ---- start and end ----

void InputProcessor::integrate(Node* parent) {
    // The order of the chain comes from the links, not from the scene tree, so nesting processors
    // in the tree is refused.
    if (as<InputProcessor>(parent)) {
        Logger->error("Cannot add InputProcessors as children of other InputProcessors in the scene tree. "
                      "Add them to the stage instead and let the InputSystem propagate the events correctly.",
                      "InputProcessor.integrate",
                      Dict{{"processor", name()}, {"parentNode", parent->name()}});
        return;
    }
    Stage* stage = as<Stage>(parent);
    // A parent that isn't a stage still ties the processor to the current stage, if there is one.
    if (!stage) stage = StageManager->currentStage;
    setName(classInfo().name);
    if (stage && stage->stageEnding) {
        Logger->warn("Stage is ending, preventing input processor " + name() + " from integrating.");
        // Leaves before anything is registered: the processor is then neither in the tree nor in
        // the chain, so its `onStart` isn't called from here.
        return;
    }
    if (stage) stage->inputs.emplace_back(this);
    parent->add(this);
    InputSystem->addProcessor(this);
}

void InputProcessor::desintegrate() {
    if (this == InputSystem->root()) return;
    // Takes effect at once, while the removal waits in a queue: `handle` rejects events from now
    // on. `InputSystemService::refuse` clears the flag if the processor may not stop, and lists it
    // in a stage again.
    desintegrating = true;
    if (Stage* stage = StageManager->currentStage)
        std::erase_if(stage->inputs, [this](auto& input) { return input.get() == this; });
    InputSystem->removeProcessor(this);
}

void InputProcessor::becameLeaf() {
    // With a gamepad in use, the mouse and its cursor are left as they are.
    if (Options->useGamepad(deviceId)) return;
    GameWorld->setShowMouse(Options->useMouseMenus);
    InputSystem->changeCursor("default");
}

// ---- events ----

bool InputProcessor::handle(const InputEvent& event) {
    if (desintegrating) return false;
    using Kind = InputEvent::Kind;
    switch (event.kind) {
    case Kind::Key:
    case Kind::MouseButton: Options->setUseGamepad(false); return buttonEvent(event);
    case Kind::MouseMotion: return mouseMove(event);
    case Kind::PadButton: Options->setUseGamepad(true, event.pad); return buttonEvent(event);
    case Kind::PadAxis: {
        // Triggers are axes but act as buttons, so they skip the stick logic below.
        if (event.axis == AXIS_LT || event.axis == AXIS_RT) return buttonEvent(event);
        // A single player uses one pad at a time: ignores all others, whose sticks may drift.
        int last = Options->lastGamepadDeviceId;
        // Returns true, so the movement of another pad counts as handled.
        if (Options->isAutoSwitchingGamepads() && last != -1 && event.pad != last) return true;
        // Only a real tilt switches to the gamepad, but smaller values are passed on too:
        // `stickMove` must learn that the stick has returned to the centre.
        if (std::abs(event.value) >= Options->gamepadStickDeadZone) Options->setUseGamepad(true, event.pad);
        return stickMove(event);
    }
    case Kind::Text: return false;
    }
    return false;
}

bool InputProcessor::buttonEvent(const InputEvent& event) {
    for (auto action : {"ui_focus_prev", "ui_focus_next", "ui_left", "ui_up", "ui_right", "ui_down",
                        "ui_accept", "ui_cancel", "ui_select"})
        if (input().belongs(event, action)) return true;
    return false;
}
bool InputProcessor::stickMove(const InputEvent&) { return Options->useGamepad(deviceId); }

static bool isDown(const InputEvent& event) {
    if (event.kind != InputEvent::Kind::PadAxis) return event.pressed;
    bool isTrigger = event.axis == AXIS_LT || event.axis == AXIS_RT;
    // An axis has no pressed state, so its dead zone decides. With a dead zone of 0.2, a stick
    // value of 0.1 is not down, and `released` is true for it.
    return event.value >= (isTrigger ? Options->gamepadTriggerDeadZone : Options->gamepadStickDeadZone);
}
bool InputProcessor::pressed(const InputEvent& event, std::string_view action) {
    return isDown(event) && input().belongs(event, action);
}
bool InputProcessor::released(const InputEvent& event, std::string_view action) {
    return !isDown(event) && input().belongs(event, action);
}
bool InputProcessor::justPressed(const InputEvent& event, std::string_view action) {
    // Leaves out the repeats that a held key sends.
    return !event.repeat && pressed(event, action);
}

int InputProcessor::pad() const {
    if (!Options->useGamepad(deviceId)) return -1;
    // Device numbers above 0 are one higher than their pad: device 2 has pad 1. Other devices take
    // the pad used last, or pad 0 if there was none yet.
    return deviceId > 0 ? deviceId - 1 : std::max(Options->lastGamepadDeviceId, 0);
}
Vec2 InputProcessor::heldStick(PadAxis horizontal, PadAxis vertical) const {
    if (pad() < 0) return {};
    return Vec2(Utils::convertGamepadAxisInput(input().axis(pad(), horizontal)),
                Utils::convertGamepadAxisInput(input().axis(pad(), vertical)));
}
// False while the left stick is moved, as the stick also triggers the actions for directions.
bool InputProcessor::holdsButton(std::string_view action) const {
    // Adding 1 reverses the step in `pad`. Without a gamepad, `pad` is -1 and the stick counts as
    // centred, so device 0 is asked.
    return heldStick(AXIS_LEFT_X, AXIS_LEFT_Y) == Vec2() && input().isHeld(action, pad() + 1);
}

// ---- the chain ----

std::vector<InputProcessor*> InputProcessor::getSuccessors() const { return successors; }
void InputProcessor::addSuccessor(InputProcessor* processor) {
    // Doesn't remove the processor from a former predecessor's list; the caller must have done so,
    // or it would be in two lists.
    processor->predecessor = this;
    successors.push_back(processor);
}
void InputProcessor::eraseSuccessor(InputProcessor* processor) { std::erase(successors, processor); }

void InputProcessor::leaveChain() {
    InputProcessor* above = predecessor;
    // Makes a second call harmless, as when a processor that has already left is then deleted.
    if (!above) return;
    above->eraseSuccessor(this);
    // Closes the gap: if A leads to B and B to C, C follows A once B leaves. The adopted ones go
    // behind the successors that A already has, and `getLastChild` prefers the earlier ones.
    for (auto successor : std::exchange(successors, {})) above->addSuccessor(successor);
    predecessor = nullptr;
}
