/*
 * Keeps the current state of keys, mouse and pads and answers questions about named actions from
 * it. Simulated events wait in a queue until events() runs, real ones come from Devices::poll(),
 * and both go through arrive(), which updates the state, notes which actions begin and then tells
 * the listeners. Held actions are worked out from the state on request, while presses are noted in
 * pressedOn and last until the next events(). Without a window there are no Devices, and simulated
 * input still works the same way.
 */
#include "engine/input/Input.h"
#include "engine/input/Devices.h"
#include <algorithm>

using Kind = InputEvent::Kind;
// Stops a stray number in an event from growing allPads without bound; padAt() refuses what lies
// beyond.
constexpr int MOST_PADS = 64;

Input::Input() {
    resetActions();
    if (Program::current->settings.window) devices = std::make_unique<Devices>(*this);
}
Input::~Input() = default;

// ---- events ----

void Input::push(InputEvent event) {
    // Either field may be left out: a lone key also serves as its place, and a lone place gets its
    // key from the current layout.
    if (event.physical == Key::None) event.physical = event.key;
    if (event.key == Key::None) event.key = inLayout(event.physical);
    waiting.push_back(std::move(event));
}

void Input::events() {
    // A press counts as just made from one call of events() to the next, so this must come before
    // new events arrive.
    for (auto& [name, action] : actions) action.pressedOn.clear();
    // The queue is emptied before the loop, so a listener may push events while it runs; those
    // wait for the next call instead of disturbing this one.
    for (auto& event : std::exchange(waiting, {})) arrive(event);
    if (devices) devices->poll();
    lastEvents = Program::current->microseconds();
}

void Input::arrive(InputEvent& event) {
    // Must be read before remember() overwrites the axis. begins() compares both values to notice
    // when the dead zone is crossed.
    if (event.kind == Kind::PadAxis) event.before = axis(event.pad, PadAxis(event.axis));
    remember(event);
    for (auto& [name, action] : actions)
        if (begins(event, action)) action.pressedOn.push_back(event.device());
    // State and actions are up to date by now, so a listener that asks isHeld() or justPressed()
    // gets answers that include this event. `unhandled` is reached only if nothing before it
    // marked the event as handled.
    arrived(event);
    if (controls) controls(event);
    if (!event.handled) unhandled(event);
}

void Input::remember(InputEvent& event) {
    Pad* pad = event.isPad() ? padAt(event.pad) : nullptr;
    // Releasing an older key changes nothing here: after A down, B down, A up, `newest` is still
    // B. Releasing B then sets it to None.
    if (event.kind == Kind::Key && (event.pressed || event.physical == newest))
        newest = event.pressed ? event.physical : Key::None;
    // Stored by place, because the key at that place can differ between press and release if the
    // layout changes. The release then still removes the right entry.
    if (event.kind == Kind::Key && event.pressed)
        heldKeys[event.physical] = event.key;
    else if (event.kind == Kind::Key)
        heldKeys.erase(event.physical);
    else if (event.kind == Kind::MouseButton && size_t(event.button) < heldMouse.size())
        heldMouse[size_t(event.button)] = event.pressed;
    else if (event.kind == Kind::PadButton && pad && size_t(event.button) < pad->held.size())
        pad->held[size_t(event.button)] = event.pressed;
    else if (event.kind == Kind::PadAxis && pad && size_t(event.axis) < std::size(pad->axes))
        pad->axes[event.axis] = event.value;
    else if (event.kind == Kind::MouseMotion) {
        double passed = double(Program::current->microseconds() - lastEvents) / 1e6;
        // Needs the old pointerAt, which is replaced at the end of this function. A move of 10
        // units, 0.02 seconds after the last events(), gives a speed of 500; if no time has passed
        // the speed is zero rather than a division by 0.
        event.motion = event.position - pointerAt;
        event.speed = passed > 0 ? event.motion / passed : Vec2();
    }
    if (event.isMouse()) pointerAt = event.position;
}

// ---- actions ----

const Input::Action* Input::find(std::string_view name) const {
    // Logs an unknown name, unlike bind(), clearBindings() and setDeadZone(), which look the
    // action up themselves and ignore it.
    auto found = actions.find(name);
    if (found != actions.end()) return &found->second;
    Program::current->log.error("there is no action '" + std::string(name) + "'");
    return nullptr;
}

std::vector<std::string> Input::actionNames() const {
    std::vector<std::string> names;
    for (auto& [name, action] : actions) names.push_back(name);
    return names;
}
const std::vector<Binding>& Input::bindings(std::string_view action) const {
    // Static, so that the returned reference stays valid for an unknown action.
    static const std::vector<Binding> none;
    auto found = find(action);
    return found ? found->bindings : none;
}
void Input::bind(std::string_view action, Binding binding) {
    if (auto found = actions.find(action); found != actions.end()) found->second.bindings.push_back(binding);
}
void Input::clearBindings(std::string_view action) {
    if (auto found = actions.find(action); found != actions.end()) found->second.bindings.clear();
}
double Input::deadZone(std::string_view action) const {
    auto found = find(action);
    return found ? found->deadZone : 0;
}
void Input::setDeadZone(std::string_view action, double zone) {
    if (auto found = actions.find(action); found != actions.end()) found->second.deadZone = zone;
}

bool Binding::fits(const InputEvent& event) const {
    using Told = InputEvent::Kind;
    switch (kind) {
    case Kind::Physical: return event.kind == Told::Key && int(event.physical) == code;
    case Kind::Key: return event.kind == Told::Key && int(event.key) == code;
    case Kind::PadButton: return event.kind == Told::PadButton && event.button == code;
    // An axis at 0 fits both directions, so the return to rest is heard whichever way it was
    // tilted. With the sign -1, a value of -0.7 fits and 0.7 doesn't.
    case Kind::PadAxis: return event.kind == Told::PadAxis && event.axis == code && event.value * sign >= 0;
    case Kind::MouseButton: return event.kind == Told::MouseButton && event.button == code;
    }
    return false;
}
bool Input::hears(const Binding& binding, const InputEvent& event) const {
    // A negative heardPad means that every pad is heard. Keyboard and mouse are heard in either
    // case.
    return binding.fits(event) && (heardPad < 0 || !event.isPad() || event.pad == heardPad);
}

bool Input::belongs(const InputEvent& event, std::string_view action) const {
    auto found = find(action);
    // Releases and repeats belong to an action too; begins() is the stricter test.
    return found && std::ranges::any_of(found->bindings, [&](auto& b) { return hears(b, event); });
}
bool Input::begins(const InputEvent& event, const Action& action) const {
    return std::ranges::any_of(action.bindings, [&](auto& binding) {
        if (!hears(binding, event)) return false;
        if (event.kind != Kind::PadAxis) return event.pressed && !event.repeat;
        // True only for the event that crosses the dead zone. With a zone of 0.2, going from 0.1
        // to 0.5 begins the action, and going on from 0.5 to 0.6 doesn't.
        return event.value * binding.sign > action.deadZone && event.before * binding.sign <= action.deadZone;
    });
}
bool Input::begins(const InputEvent& event, std::string_view action) const {
    auto found = find(action);
    return found && begins(event, *found);
}
bool Input::justPressed(std::string_view action, int device) const {
    auto found = find(action);
    if (!found) return false;
    return device == ANY_DEVICE ? !found->pressedOn.empty()
                                : std::ranges::find(found->pressedOn, device) != found->pressedOn.end();
}
bool Input::isHeld(std::string_view action, int device) const {
    auto found = find(action);
    return found && std::ranges::any_of(found->bindings, [&](auto& binding) {
               // Keys and buttons have the strength 0 or 1, so the dead zone matters mainly for
               // axes: at 0.2, an axis at 0.15 isn't held.
               return strengthOf(binding, device) > found->deadZone;
           });
}
double Input::strength(std::string_view action, int device) const {
    // The dead zone isn't applied here, so small values of an axis come through. Starting from 0
    // means that an axis tilted the other way counts as 0, not as negative.
    double most = 0;
    if (auto found = find(action))
        for (auto& binding : found->bindings) most = std::max(most, strengthOf(binding, device));
    return most;
}

double Input::strengthOf(const Binding& binding, int device) const {
    if (!binding.isPad()) {
        // Device numbers above 0 are pads, where device 1 is pad 0. Keyboard and mouse have no
        // strength for those.
        if (device > 0) return 0;
        if (binding.kind == Binding::Kind::Physical) return isKeyHeld(Key(binding.code));
        if (binding.kind == Binding::Kind::MouseButton)
            return size_t(binding.code) < heldMouse.size() && heldMouse[size_t(binding.code)];
        // Compares with the key noted when it was pressed, as heldKeys is sorted by place and not
        // by letter.
        return std::ranges::any_of(heldKeys, [&](auto& held) { return held.second == Key(binding.code); });
    }
    double most = 0;
    for (int pad = 0; pad < int(allPads.size()); ++pad) {
        // heardPad also limits a question about one device: asking for a pad that isn't heard
        // gives 0.
        if ((device != ANY_DEVICE && pad + 1 != device) || (heardPad >= 0 && pad != heardPad)) continue;
        if (binding.kind == Binding::Kind::PadAxis)
            most = std::max(most, axis(pad, PadAxis(binding.code)) * binding.sign);
        else if (size_t(binding.code) < allPads[size_t(pad)].held.size())
            most = std::max(most, double(allPads[size_t(pad)].held[size_t(binding.code)]));
    }
    return most;
}

// ---- simulated input ----

void Input::pushAction(std::string_view action, int device, bool pressed) {
    for (auto& binding : bindings(action)) {
        // The first binding of the right sort is used and the rest are ignored, since one event is
        // enough to trigger the action. Device 2 needs a pad binding and sends its event as pad 1.
        if (binding.isPad() != (device > 0)) continue;
        InputEvent event{.pressed = pressed, .position = pointerAt, .pad = device - 1};
        switch (binding.kind) {
        case Binding::Kind::Physical: event.physical = Key(binding.code); break;
        case Binding::Kind::Key: event.key = Key(binding.code); break;
        case Binding::Kind::PadButton: event.kind = Kind::PadButton; break;
        case Binding::Kind::MouseButton: event.kind = Kind::MouseButton; break;
        case Binding::Kind::PadAxis:
            event.kind = Kind::PadAxis;
            event.axis = binding.code;
            // A press tilts the axis fully in the binding's direction, to 1 or -1, and a release
            // brings it back to 0.
            event.value = pressed ? binding.sign : 0;
            break;
        }
        event.button = binding.code;
        return push(event);
    }
    Program::current->log.error("nothing on device " + std::to_string(device) + " triggers '" +
                                std::string(action) + "'");
}
void Input::moveStick(Vec2 direction, int device, PadAxis horizontal) {
    push({.kind = Kind::PadAxis, .pad = device - 1, .axis = horizontal, .value = direction.x});
    // Relies on the vertical axis of a stick having the number after its horizontal one, as in
    // SDL's order.
    push({.kind = Kind::PadAxis, .pad = device - 1, .axis = horizontal + 1, .value = direction.y});
}
void Input::movePointer(Vec2 position) { push({.kind = Kind::MouseMotion, .position = position}); }

// ---- pads ----

const Input::Pad* Input::padAt(int number) const {
    // Reading never adds a pad. A negative number becomes a huge size_t and gives nullptr.
    return size_t(number) < allPads.size() ? &allPads[size_t(number)] : nullptr;
}
Input::Pad* Input::padAt(int number) {
    if (number < 0 || number >= MOST_PADS) return nullptr;
    // Growing may move the pads in memory, so a pointer from an earlier padAt() must not be kept
    // across this call.
    if (size_t(number) >= allPads.size()) allPads.resize(size_t(number) + 1);
    return &allPads[size_t(number)];
}
void Input::connectPad(int number, std::string name) {
    Pad* pad = padAt(number);
    if (!pad) return;
    pad->name = std::move(name);
    // Set before padChanged is called, so that its listeners already find the pad in pads() and
    // padName().
    pad->connected = true;
    padChanged(number, true);
}
void Input::disconnectPad(int number) {
    Pad* pad = padAt(number);
    if (!pad || !pad->connected) return;
    pad->connected = false;
    // What the pad still holds goes through the queue and isn't cleared here, so that listeners
    // hear of it like any other input. Until the next events() the old state remains readable.
    for (int button = 0; button < int(pad->held.size()); ++button)
        if (pad->held[size_t(button)]) push({.kind = Kind::PadButton, .button = button, .pad = number});
    for (int axis = 0; axis < int(std::size(pad->axes)); ++axis)
        if (pad->axes[axis] != 0) push({.kind = Kind::PadAxis, .pad = number, .axis = axis});
    padChanged(number, false);
}
std::vector<int> Input::pads() const {
    std::vector<int> numbers;
    for (int i = 0; i < int(allPads.size()); ++i)
        if (allPads[size_t(i)].connected) numbers.push_back(i);
    return numbers;
}
std::string Input::padName(int number) const {
    auto pad = padAt(number);
    return pad && pad->connected ? pad->name : "";
}
double Input::axis(int number, PadAxis axis) const {
    auto pad = padAt(number);
    // An unknown pad or axis counts as being at rest.
    return pad && size_t(axis) < std::size(pad->axes) ? pad->axes[axis] : 0;
}

// ---- keyboard, rumble, pointer, clipboard ----

Key Input::inLayout(Key physical) const { return devices ? devices->inLayout(physical) : physical; }
void Input::rumble(int pad, double weak, double strong, double seconds) {
    if (devices) devices->rumble(pad, weak, strong, seconds);
}
void Input::setPointerShown(bool shown) {
    // Kept even without a window, so the setting can still be read back.
    pointerShown = shown;
    if (devices) devices->showPointer(shown);
}
void Input::setPointerPicture(Vec2i size, std::span<const uint8_t> pixels, Vec2 hotSpot) {
    if (devices) devices->setPointerPicture(size, pixels, hotSpot);
}
// Without a window, text that was copied can still be pasted within the program.
std::string Input::clipboard() const { return devices ? devices->clipboard() : ownClipboard; }
void Input::setClipboard(const std::string& text) {
    if (devices)
        devices->setClipboard(text);
    else
        ownClipboard = text;
}
