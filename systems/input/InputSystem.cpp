#include "systems/input/InputSystem.h"
#include "engine/core/Text.h"
#include "engine/input/Input.h"
#include "engine/render/Window.h"
#include "engine/ui/Surface.h"
#include "engine/ui/TextField.h"
#include "game/GameWorld.h"
#include "game/Tarrows.h"
#include "stages/manager/Stage.h"
#include "stages/manager/StageManager.h"
#include "systems/audio/Audio.h"
#include "systems/camera/CameraBase.h"
#include "systems/camera/ViewportContainer.h"
#include "systems/camera/WorldViewport.h"
#include "systems/input/MouseCursorLookController.h"
#include "systems/logger/Logger.h"
#include "systems/options/Options.h"

REGISTER(InputSystemService, c) {}

void InputSystemService::onBuilt() {
    rootProcessor = add(make<InputProcessor>());
    rootProcessor->setName("RootProcessor");
    cursorLook = add(make<MouseCursorLookController>());
    join("pauseL");
    input().unhandled.connect(this, &InputSystemService::handleEvent);
    input().padChanged.connect(this, &InputSystemService::padChanged);
    auto& window = Program::current->room<Window>();
    window.focusLost.connect(this, &InputSystemService::focusChanged, false);
    window.focusRegained.connect(this, &InputSystemService::focusChanged, true);
}

// ---- the chain ----

bool InputSystemService::is_valid_successor(const InputProcessor* processor, int deviceId) {
    return processor->isInTree() &&
           (deviceId == ANY_DEVICE || processor->deviceId == ANY_DEVICE || processor->deviceId == deviceId);
}

// Always along the earliest branch that the device may use.
InputProcessor* InputSystemService::getLastChild(int deviceId) const {
    InputProcessor *current = rootProcessor, *last = rootProcessor;
    while (current) {
        auto next = std::ranges::find_if(current->successors,
                                         [=](auto each) { return is_valid_successor(each, deviceId); });
        current = next == current->successors.end() ? nullptr : *next;
        if (current && !current->desintegrating) last = current;
    }
    return last;
}

void InputSystemService::addProcessor(InputProcessor* processor) {
    processorsToAdd.emplace_back(processor);
    if (processor->globalInput) tellLeaves(&InputProcessor::clearInput);
}
void InputSystemService::removeProcessor(InputProcessor* processor) {
    processorsToRemove.emplace_back(processor);
}

void InputSystemService::clearProcessors() {
    if (doInputLogging) Logger->info("clearing all input processors");
    auto removeBelow = [this](auto& self, const InputProcessor* from) -> void {
        for (auto successor : from->successors) {
            removeProcessor(successor);
            self(self, successor);
        }
    };
    removeBelow(removeBelow, rootProcessor);
}

// All changes of the chain happen here, so that it stands still while an event goes through it.
void InputSystemService::frame(double) {
    if (isChanging()) {
        endedDevices.clear();
        toldLeaves.clear();
        stopWaiting();
        startWaiting();
        tellNewLeaves();
    }
    auto releases = std::exchange(lateReleases, {});
    for (auto& event : releases) handleEvent(event); // those that change the chain again delay the rest
}

void InputSystemService::stopWaiting() {
    auto removing = std::exchange(processorsToRemove, {});
    for (auto& processor : removing) {
        if (!processor) continue;
        bool waits = std::erase_if(processorsToAdd, [&](auto& each) { return each.get() == processor; });
        if (!waits && !processor->predecessor) continue; // has ended with another one
        if (waits)
            end(processor); // was over before it began; who opened it waits for the end all the same
        else if (processor->canStop())
            stop(processor);
        else
            refuse(processor);
    }
}

void InputSystemService::stop(InputProcessor* processor) {
    InputProcessor* above = processor->predecessor;
    above->eraseSuccessor(processor);
    if (processor->stopSuccessors)
        for (auto successor : std::exchange(processor->successors, {})) stopWithPredecessor(successor, above);
    end(processor);
}

// What goes on hangs directly below `above` from here on, however deep it was.
void InputSystemService::stopWithPredecessor(InputProcessor* processor, InputProcessor* above) {
    auto below = std::exchange(processor->successors, {});
    if (processor->stopWithPredecessor) {
        if (doInputLogging) Logger->info("transitive stop input: " + processor->name());
        end(processor);
    } else
        above->addSuccessor(processor);
    for (auto successor : below) stopWithPredecessor(successor, above);
}

void InputSystemService::end(InputProcessor* processor) {
    processor->desintegrating = true;
    endedDevices.push_back(processor->deviceId);
    processor->onStop();
    processor->handleStop();
    processor->leaveChain();
    processor->freeNow();
}

// It goes on as if nobody had asked.
void InputSystemService::refuse(InputProcessor* processor) {
    processor->desintegrating = false;
    endedDevices.push_back(processor->deviceId);
    Stage* stage = processor->ancestor<Stage>();
    if (!stage) stage = StageManager->currentStage;
    if (!stage) return;
    auto isIt = [=](auto& input) { return input.get() == processor; };
    if (std::ranges::none_of(stage->inputs, isIt)) stage->inputs.emplace_back(processor);
}

void InputSystemService::startWaiting() {
    for (size_t i = 0; i < processorsToAdd.size(); ++i) // one that starts may open the next
        if (InputProcessor* processor = processorsToAdd[i]) start(processor);
    processorsToAdd.clear();
}

void InputSystemService::start(InputProcessor* processor) {
    InputProcessor* last = getLastChild(processor->deviceId);
    last->notLeaf();
    last->addSuccessor(processor);
    processor->deleted.connect(this, [processor] { processor->leaveChain(); });
    toldLeaves.push_back(processor);
    processor->onStart();
    processor->handleStart();
    processor->becameLeaf();
}

void InputSystemService::tellNewLeaves() {
    for (int device : endedDevices) {
        InputProcessor* leaf = getLastChild(device);
        if (std::ranges::find(toldLeaves, leaf) != toldLeaves.end()) continue;
        toldLeaves.push_back(leaf);
        leaf->becameLeaf();
    }
}

// ---- events ----

// A key that was let go has to reach those who saw it pressed, or a Tarrow runs on for ever. What is pressed
// while the chain changes or nobody looks at the game is not meant for it.
static bool isRelease(const InputEvent& event) {
    using Kind = InputEvent::Kind;
    if (event.kind == Kind::PadAxis) return std::abs(event.value) < Options->gamepadStickDeadZone;
    return (event.kind == Kind::Key || event.kind == Kind::MouseButton || event.kind == Kind::PadButton) &&
           !event.pressed;
}

void InputSystemService::handleEvent(InputEvent& event) {
    if (isChanging()) {
        if (isRelease(event)) lateReleases.push_back(event);
    } else if (!game_not_in_focus || isRelease(event))
        route(event);
}

void InputSystemService::route(InputEvent& event) {
    if (!offerToGlobals(event) && !offerToView(event)) offerToChain(event);
    event.handled = !singleFocus;
}

void InputSystemService::collectGlobals(const InputProcessor* from, int depth, std::vector<Global>& found) {
    for (auto successor : from->successors) {
        if (!is_valid_successor(successor, ANY_DEVICE)) continue;
        if (successor->globalInput) found.push_back({successor, depth});
        collectGlobals(successor, depth + 1, found);
    }
}

// The newest popup comes before those that it covers.
bool InputSystemService::offerToGlobals(const InputEvent& event) {
    auto found = std::exchange(globals, {});
    found.clear();
    collectGlobals(rootProcessor, 1, found);
    std::ranges::sort(found, std::greater(), &Global::depth);
    bool handled = std::ranges::any_of(found, [&](auto& global) { return global.processor->handle(event); });
    globals = std::move(found);
    return handled;
}

// Its player's view has buttons, too, and what lies in the world may be clicked. One that took the press
// keeps it: the Tarrow must not dig as well.
bool InputSystemService::offerToView(const InputEvent& event) {
    auto view = viewportByDeviceId.begin();
    if (Tarrows->isSplitScreen)
        view = std::ranges::find(viewportByDeviceId, getDeviceIndex(event),
                                 &std::pair<int, Weak<WorldViewport>>::first);
    if (view == viewportByDeviceId.end() || !view->second) return false;
    Weak<WorldViewport> world = view->second;
    bool used = pushInto(*world, event);
    auto container = world ? world->get_viewport_container() : nullptr;
    return (container && pushInto(*container->getUISubViewport(), event)) || used;
}

void InputSystemService::offerToChain(InputEvent& event) {
    int device = getDeviceIndex(event);
    for (auto processor = getLastChild(device); processor; processor = processor->predecessor)
        if ((processor->deviceId == ANY_DEVICE || processor->deviceId == device) && processor->handle(event))
            return;
}

void InputSystemService::registerViewport(int deviceId, WorldViewport* viewport) {
    for (auto& [device, known] : viewportByDeviceId)
        if (device == deviceId) return void(known = viewport);
    viewportByDeviceId.emplace_back(deviceId, viewport);
}
void InputSystemService::unregisterViewport(int deviceId) {
    std::erase_if(viewportByDeviceId, [=](auto& entry) { return entry.first == deviceId; });
}

// ---- notices ----

void InputSystemService::tellLeaves(void (InputProcessor::*notice)()) {
    for (size_t i = 0; i < viewportByDeviceId.size(); ++i)
        (getLastChild(viewportByDeviceId[i].first)->*notice)();
}
void InputSystemService::pauseChanged() {
    if (GameWorld->paused) tellLeaves(&InputProcessor::onPaused);
}
void InputSystemService::focusChanged(bool inFocus) {
    if (std::exchange(game_not_in_focus, !inFocus) == inFocus && !inFocus)
        tellLeaves(&InputProcessor::onUserTabbedOut);
}
void InputSystemService::padChanged(int, bool connected) {
    if (!connected && Options->singleplayerUseGamepad) Options->setUseGamepad(false);
}

// ---- cameras ----

void InputSystemService::shake(double strength, double duration, double period,
                               std::optional<Vec2> position) {
    if (Options->shakeIntensity <= 0) return;
    tree().each<CameraBase>("cameras",
                            [=](auto& camera) { camera.shake(strength, duration, period, position); });
}
void InputSystemService::teamShake(std::string_view teamId, double strength, double duration, double period) {
    if (Options->shakeIntensity <= 0) return;
    tree().each<CameraBase>("cameras", [=](auto& camera) {
        if (camera.getRelatedTeam() == teamId) camera.shake(strength, duration, period);
    });
}
void InputSystemService::shakeTarget(Node* target, double strength, double duration, double period) {
    tree().each<CameraBase>("cameras", [=](auto& camera) {
        if (!target || as<Node>(camera.target) != target) return false;
        camera.shake(strength, duration, period);
        return true;
    });
}
CameraBase* InputSystemService::getCamera(std::string_view playerId) const {
    for (Node* node : tree().group("cameras"))
        if (auto camera = as<CameraBase>(node); camera && camera->isCurrent())
            if (playerId.empty() || camera->playerId == playerId) return camera;
    return nullptr;
}

// ---- menus ----

void InputSystemService::grabFocus(Control* control) {
    Audio->ignoreNextHover();
    if (control) control->grabFocus();
}
void InputSystemService::grabFocusIfNone(Control* control) {
    if (control && !Surface::of(control).focused()) grabFocus(control);
}
void InputSystemService::updateLinEdit(TextField* edit, std::string_view newText) {
    std::string clean = cleanString(newText);
    int caret = edit->caret() - int(lengthOf(edit->text())) + int(lengthOf(clean));
    edit->setText(clean);
    edit->setCaret(clamp(caret, 0, int(lengthOf(clean))));
}
void InputSystemService::changeCursor(const std::string& look) { cursorLook->setCursor(look); }
void InputSystemService::useSystemCursor(bool use) { cursorLook->useSystemCursor(use); }

Vec2 InputSystemService::getInputDirection() const {
    double zone = Options->gamepadStickDeadZone;
    auto strength = [=](auto action) { return std::max(0.0, input().strength(action) - zone); };
    Vec2 direction(strength("ui_right") - strength("ui_left"), strength("ui_down") - strength("ui_up"));
    if (zone > 0 && zone < 1) direction = direction / (1 - zone);
    return direction.limitLength();
}

std::string InputSystemService::cleanString(std::string_view text) {
    auto letters = characters(text);
    std::erase_if(letters, [](char32_t each) { return each != ' ' && !isLetter(each); });
    return textOf(letters);
}
