#include "systems/input/InputSystem.h"
#include "engine/core/Text.h"
#include "engine/input/Input.h"
#include "engine/render/View.h"
#include "engine/render/Window.h"
#include "engine/ui/Interface.h"
#include "engine/ui/TextField.h"
#include "game/CameraBase.h"
#include "game/GameWorld.h"
#include "game/Tarrows.h"
#include "gui/panels/numpad_panel/NumpadPanel.h"
#include "systems/audio/Audio.h"
#include "systems/input/MouseCursorLookController.h"
#include "systems/options/Options.h"

REGISTER(InputSystemService, c) {}

void InputSystemService::onBuilt() {
    rootProcessor = add(make<InputProcessor>());
    rootProcessor->setName("RootProcessor");
    cursorLook = add(make<MouseCursorLookController>());
    join("pauseL");
    // Controls use up all clicks in a menu, so the pointer would stay hidden there after a pad was used.
    input().arrived.connect(this, [](const InputEvent& event) {
        if (event.kind == InputEvent::Kind::MouseButton) Options->setUseGamepad(false);
    });
    input().unhandled.connect(this, &InputSystemService::handleEvent);
    input().padChanged.connect(this, &InputSystemService::padChanged);
    ui().showKeys = NumpadPanel::openFor;
    auto& window = Program::current->room<Window>();
    window.focusLost.connect(this, &InputSystemService::focusChanged, false);
    window.focusRegained.connect(this, &InputSystemService::focusChanged, true);
}

// True if a key or button is released. Releases must always arrive, or a Tarrow would keep running.
static bool isRelease(const InputEvent& event) {
    using Kind = InputEvent::Kind;
    if (event.kind == Kind::PadAxis) return std::abs(event.value) < Options->gamepadStickDeadZone;
    return (event.kind == Kind::Key || event.kind == Kind::MouseButton || event.kind == Kind::PadButton) &&
           !event.pressed;
}

// All changes of the chain happen here, so that it never changes while an event passes through it.
void InputSystemService::frame(double) {
    if (isChanging() || !endedDevices.empty()) {
        toldLeaves.clear();
        stopWaiting();
        startWaiting();
        tellNewLeaves();
        readHeldInput();
    }
    // If one of these events changes the chain again, the rest wait for the next frame.
    for (auto& late : std::exchange(lateEvents, {}))
        if (isRelease(late.event) || (late.meantFor && late.meantFor == newestFor(late.event)))
            handleEvent(late.event);
}

// ---- events ----

// The processor that an event is meant for. nullptr while the newest one is ending.
InputProcessor* InputSystemService::newestFor(const InputEvent& event) const {
    int device = getDeviceIndex(event);
    InputProcessor* newest = getLastChild(device);
    bool isCovered = std::ranges::any_of(
        newest->successors, [device](auto successor) { return isValidSuccessor(successor, device); });
    return isCovered ? nullptr : newest;
}

// While the chain of a device changes, its events wait. A press then only counts if the same processor is
// still the newest afterwards: it must never reach a popup that the player hadn't seen yet. Other players at
// this machine aren't delayed.
void InputSystemService::handleEvent(InputEvent& event) {
    auto concernsIt = [device = getDeviceIndex(event)](auto& processor) {
        return !processor || processor->deviceId == ANY_DEVICE || processor->deviceId == device;
    };
    if (std::ranges::any_of(processorsToAdd, concernsIt) ||
        std::ranges::any_of(processorsToRemove, concernsIt)) {
        lateEvents.push_back({event, newestFor(event)});
    } else if (!gameNotInFocus || isRelease(event))
        route(event);
}

void InputSystemService::route(InputEvent& event) {
    if (!offerToGlobals(event) && !offerToView(event)) offerToChain(event);
    event.handled = !singleFocus;
}

void InputSystemService::collectGlobals(const InputProcessor* from, int depth, std::vector<Global>& found) {
    for (auto successor : from->successors) {
        if (!isValidSuccessor(successor, ANY_DEVICE)) continue;
        if (successor->globalInput) found.push_back({successor, depth});
        collectGlobals(successor, depth + 1, found);
    }
}

// Offers an event to the global processors, the newest first.
bool InputSystemService::offerToGlobals(const InputEvent& event) {
    auto found = std::exchange(globals, {});
    found.clear();
    collectGlobals(rootProcessor, 1, found);
    std::ranges::sort(found, std::greater(), &Global::depth);
    bool handled = std::ranges::any_of(found, [&](auto& global) { return global.processor->handle(event); });
    globals = std::move(found);
    return handled;
}

// Offers an event to the buttons in the player's view and in the world. If one uses a press, the Tarrow must
// not get it, or it would dig as well.
bool InputSystemService::offerToView(const InputEvent& event) {
    auto view = viewportByDeviceId.begin();
    if (Tarrows->isSplitScreen)
        view = std::ranges::find(viewportByDeviceId, getDeviceIndex(event), &PlayerView::deviceId);
    if (view == viewportByDeviceId.end() || !view->world) return false;
    Weak<View> interface = view->interface; // weak, as the press may delete the view
    bool used = pushInto(*view->world, event);
    return (interface && pushInto(*interface, event)) || used;
}

void InputSystemService::offerToChain(InputEvent& event) {
    int device = getDeviceIndex(event);
    for (auto processor = getLastChild(device); processor; processor = processor->predecessor)
        if ((processor->deviceId == ANY_DEVICE || processor->deviceId == device) && processor->handle(event))
            return;
}

void InputSystemService::registerViewport(int deviceId, View* world, View* interface) {
    PlayerView view{deviceId, world, interface};
    auto known = std::ranges::find(viewportByDeviceId, deviceId, &PlayerView::deviceId);
    if (known == viewportByDeviceId.end())
        viewportByDeviceId.push_back(view);
    else
        *known = view;
}
void InputSystemService::unregisterViewport(int deviceId) {
    std::erase_if(viewportByDeviceId, [=](auto& view) { return view.deviceId == deviceId; });
}

// ---- telling the newest processors ----

void InputSystemService::tellLeaves(void (InputProcessor::*notice)()) {
    for (size_t i = 0; i < viewportByDeviceId.size(); ++i)
        (getLastChild(viewportByDeviceId[i].deviceId)->*notice)();
}
void InputSystemService::pauseChanged() {
    GameWorld->paused ? tellLeaves(&InputProcessor::onPaused) : readHeldInput();
}
// Lets the newest processors see what is held now. They forgot it in a pause, or while a popup had the keys
// of all players.
void InputSystemService::readHeldInput() {
    std::vector<Global> open;
    collectGlobals(rootProcessor, 1, open);
    if (open.empty() && !GameWorld->paused) tellLeaves(&InputProcessor::readHeldInput);
}
void InputSystemService::focusChanged(bool inFocus) {
    if (std::exchange(gameNotInFocus, !inFocus) == inFocus && !inFocus)
        tellLeaves(&InputProcessor::onUserTabbedOut);
}
void InputSystemService::padChanged(int, bool connected) {
    // Changes the setting later: other handlers still ask whether the player used this pad.
    if (!connected && Options->singleplayerUseGamepad) later([] { Options->setUseGamepad(false); });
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
