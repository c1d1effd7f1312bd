/*
 * Turns SDL's event queue into InputEvents for Input::arrive(), and carries rumble, pointer and
 * clipboard requests the other way. poll() converts keys, positions and axis values as it goes,
 * and opens or closes pads as SDL reports them. A pad's index in `pads` is the number Input knows
 * it by, while SDL's events carry an instance id; numberOf() links the two. placeOf() and
 * scancodeOf() are each other's inverse and must be changed together.
 */
#include "engine/input/Devices.h"
#include <SDL.h>
#include <algorithm>

namespace {
// The characters on a US keyboard for the scancodes 4 to 56.
constexpr std::string_view US_LAYOUT = "abcdefghijklmnopqrstuvwxyz1234567890\r\x1b\b\t -=[]\\#;'`,./";
constexpr int FIRST_PRINTED = SDL_SCANCODE_A;
// Code here casts SDL's key codes, pad buttons and axes straight to the engine's numbers. These
// samples stop the build if the numberings drift apart.
static_assert(int(Key::F1) == SDLK_F1 && int(Key::Up) == SDLK_UP && int(Key::Keypad0) == SDLK_KP_0 &&
              int(Key::System) == SDLK_LGUI && PAD_RIGHT == int(SDL_CONTROLLER_BUTTON_DPAD_RIGHT) &&
              AXIS_RT == int(SDL_CONTROLLER_AXIS_TRIGGERRIGHT));

MouseButton mouseButton(int sdl) {
    switch (sdl) {
    case SDL_BUTTON_RIGHT: return MOUSE_RIGHT;
    case SDL_BUTTON_MIDDLE: return MOUSE_MIDDLE;
    case SDL_BUTTON_X1: return MOUSE_BACK;
    case SDL_BUTTON_X2: return MOUSE_FORWARD;
    default: return MOUSE_LEFT;
    }
}
} // namespace

// A scancode below FIRST_PRINTED wraps to a huge size_t and fails the range check. Scancode 4
// gives index 0 and 'a', 30 gives index 26 and '1'; others keep their scancode, marked with
// UNPRINTED. Delete is an exception because SDL's key code for it is a plain character.
Key placeOf(int scancode) {
    size_t printed = size_t(scancode - FIRST_PRINTED);
    if (printed < US_LAYOUT.size()) return Key(US_LAYOUT[printed]);
    return scancode == SDL_SCANCODE_DELETE ? Key::Delete : Key(scancode | UNPRINTED);
}
int scancodeOf(Key place) {
    if (place == Key::Delete) return SDL_SCANCODE_DELETE;
    if (int(place) & UNPRINTED) return int(place) & ~UNPRINTED;
    // Without the limit, the cast to char could turn a foreign letter into one of the table: 353
    // would be cut to 97, which is 'a'.
    size_t printed = int(place) < 128 ? US_LAYOUT.find(char(place)) : std::string_view::npos;
    return printed == std::string_view::npos ? SDL_SCANCODE_UNKNOWN : int(printed) + FIRST_PRINTED;
}

struct Devices::Pad {
    SDL_GameController* controller = nullptr; // nullptr while it is unplugged
    // The model's GUID, followed by the serial number if there is one. It outlasts unplugging so
    // that plugIn() can recognise the pad.
    std::string identity;
};

Devices::Devices(Input& input) : input(input) {
    // Buttons are named by their place, not by their label.
    SDL_SetHint(SDL_HINT_GAMECONTROLLER_USE_BUTTON_LABELS, "0");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO | SDL_INIT_GAMECONTROLLER) != 0)
        Program::current->log.error(std::string("no keyboard, mouse and pads: ") + SDL_GetError());
}
// Controllers and cursor are released before the subsystems they belong to shut down.
Devices::~Devices() {
    for (auto& pad : pads)
        if (pad.controller) SDL_GameControllerClose(pad.controller);
    if (picture) SDL_FreeCursor(static_cast<SDL_Cursor*>(picture));
    SDL_QuitSubSystem(SDL_INIT_VIDEO | SDL_INIT_GAMECONTROLLER);
}

void Devices::poll() {
    // A mouse may send a thousand moves a second: those between two other events are joined into one.
    InputEvent motion{.kind = InputEvent::Kind::MouseMotion};
    bool moved = false;
    // Delivers a waiting movement first, so that a click is heard after the movement that led to
    // it. `moved` is reset in the same step, so no movement is sent twice.
    auto pass = [&](InputEvent event) {
        if (std::exchange(moved, false)) input.arrive(motion);
        input.arrive(event);
    };
    auto place = [&](int x, int y) { return input.fromWindow.toOuter(Vec2(x, y)); };

    for (SDL_Event e; SDL_PollEvent(&e);) switch (e.type) {
        case SDL_KEYDOWN:
        case SDL_KEYUP: {
            auto held = [&](int mask) { return (e.key.keysym.mod & mask) != 0; };
            pass({.pressed = e.type == SDL_KEYDOWN,
                  .repeat = e.key.repeat != 0,
                  .key = Key(e.key.keysym.sym),
                  .physical = placeOf(e.key.keysym.scancode),
                  .shift = held(KMOD_SHIFT),
                  .alt = held(KMOD_ALT),
                  .command = held(KMOD_CTRL | KMOD_GUI)});
            break;
        }
        case SDL_TEXTINPUT: pass({.kind = InputEvent::Kind::Text, .text = e.text.text}); break;
        case SDL_MOUSEMOTION:
            motion.position = place(e.motion.x, e.motion.y);
            moved = true;
            break;
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
            pass({.kind = InputEvent::Kind::MouseButton,
                  .pressed = e.type == SDL_MOUSEBUTTONDOWN,
                  .button = mouseButton(e.button.button),
                  .position = place(e.button.x, e.button.y)});
            break;
        case SDL_MOUSEWHEEL: {
            // A notch has no duration, so it becomes a press and a release: 2 notches give four
            // events, with `pressed` true, false, true, false.
            auto turn = [&](int notches, MouseButton ahead, MouseButton back) {
                for (int i = 0; i < 2 * std::abs(notches); ++i)
                    pass({.kind = InputEvent::Kind::MouseButton,
                          .pressed = i % 2 == 0,
                          .button = notches > 0 ? ahead : back,
                          .position = input.pointer()});
            };
            turn(e.wheel.y, WHEEL_UP, WHEEL_DOWN);
            turn(e.wheel.x, WHEEL_RIGHT, WHEEL_LEFT);
            break;
        }
        case SDL_CONTROLLERBUTTONDOWN:
        case SDL_CONTROLLERBUTTONUP:
            pass({.kind = InputEvent::Kind::PadButton,
                  .pressed = e.type == SDL_CONTROLLERBUTTONDOWN,
                  .button = e.cbutton.button,
                  .pad = numberOf(e.cbutton.which)});
            break;
        case SDL_CONTROLLERAXISMOTION:
            // SDL's range is -32768 to 32767, so without the max() the lowest value would come out
            // just below -1.
            pass({.kind = InputEvent::Kind::PadAxis,
                  .pad = numberOf(e.caxis.which),
                  .axis = e.caxis.axis,
                  .value = std::max(e.caxis.value / 32767.0, -1.0)});
            break;
        // `which` is a device index when a pad is added, but an instance id when one is removed.
        case SDL_CONTROLLERDEVICEADDED: plugIn(e.cdevice.which); break;
        case SDL_CONTROLLERDEVICEREMOVED: unplug(e.cdevice.which); break;
        }
    // A movement at the end of the queue has no later event to send it, and `motion` is lost when
    // this call ends.
    if (moved) input.arrive(motion);
}

// ---- pads ----

int Devices::numberOf(int instance) const {
    for (int i = 0; i < int(pads.size()); ++i)
        if (auto pad = pads[size_t(i)].controller;
            pad && SDL_JoystickInstanceID(SDL_GameControllerGetJoystick(pad)) == instance)
            return i;
    return -1;
}

// A pad that is plugged in again gets its old number, so that its player can continue.
void Devices::plugIn(int index) {
    // A pad that is already open would otherwise take a second number.
    if (numberOf(SDL_JoystickGetDeviceInstanceID(index)) >= 0) return;
    SDL_GameController* controller = SDL_GameControllerOpen(index);
    if (!controller) return Program::current->log.warn(std::string("a pad won't open: ") + SDL_GetError());

    char model[33];
    SDL_JoystickGetGUIDString(SDL_JoystickGetDeviceGUID(index), model, sizeof model);
    const char* serial = SDL_GameControllerGetSerial(controller);
    std::string identity = std::string(model) + (serial ? serial : "");
    // First choice is the free slot this pad had before, then any free slot, then a new one at the
    // end. Reusing another pad's slot replaces its identity, so that pad is no longer recognised
    // there.
    auto slot =
        std::ranges::find_if(pads, [&](auto& pad) { return !pad.controller && pad.identity == identity; });
    if (slot == pads.end()) slot = std::ranges::find(pads, nullptr, &Pad::controller);
    if (slot == pads.end()) slot = pads.insert(slot, Pad());
    *slot = {controller, identity};

    const char* name = SDL_GameControllerName(controller);
    input.connectPad(int(slot - pads.begin()), name ? name : "");
}
void Devices::unplug(int instance) {
    int number = numberOf(instance);
    if (number < 0) return;
    // Only the controller is cleared. The slot stays, so the other pads keep their numbers and
    // this one can return to its own.
    SDL_GameControllerClose(std::exchange(pads[size_t(number)].controller, nullptr));
    input.disconnectPad(number);
}

void Devices::rumble(int pad, double weak, double strong, double seconds) {
    // A negative number becomes a huge size_t and is refused as well.
    if (size_t(pad) >= pads.size() || !pads[size_t(pad)].controller) return;
    auto share = [](double power) { return Uint16(std::clamp(power, 0.0, 1.0) * 0xffff); };
    // SDL's low-frequency motor is the strong one.
    SDL_GameControllerRumble(pads[size_t(pad)].controller, share(strong), share(weak),
                             Uint32(std::clamp(seconds, 0.0, 60.0) * 1000));
}

// ---- keyboard, pointer, clipboard ----

Key Devices::inLayout(Key physical) const {
    // Goes from the place to the scancode and on to what the current layout has there: the place
    // of Y gives z on a German keyboard. A place without a key code is returned unchanged.
    auto key = SDL_GetKeyFromScancode(SDL_Scancode(scancodeOf(physical)));
    return key == SDLK_UNKNOWN ? physical : Key(key);
}
void Devices::showPointer(bool shown) { SDL_ShowCursor(shown ? SDL_ENABLE : SDL_DISABLE); }
void Devices::setPointerPicture(Vec2i size, std::span<const uint8_t> pixels, Vec2 hotSpot) {
    SDL_Cursor* cursor = nullptr;
    // A pixel has four bytes, so 16 by 16 needs 1024. With an empty size or too few bytes,
    // `cursor` stays null and the default pointer is shown.
    if (size.x > 0 && size.y > 0 && pixels.size() >= size_t(size.x) * size_t(size.y) * 4) {
        // The surface borrows the pixels, but the cursor made from it has its own copy, so the
        // caller's data needn't outlive this call.
        SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(
            const_cast<uint8_t*>(pixels.data()), size.x, size.y, 32, size.x * 4, SDL_PIXELFORMAT_RGBA32);
        cursor = SDL_CreateColorCursor(surface, int(hotSpot.x), int(hotSpot.y));
        SDL_FreeSurface(surface);
    }
    // The new cursor is set before the old one is freed, so the one in use isn't pulled away.
    // `picture` stays null for SDL's default cursor, which isn't ours to free.
    SDL_SetCursor(cursor ? cursor : SDL_GetDefaultCursor());
    if (picture) SDL_FreeCursor(static_cast<SDL_Cursor*>(picture));
    picture = cursor;
}
std::string Devices::clipboard() const {
    // SDL allocates this text, so it is copied and then given back with SDL_free().
    char* text = SDL_GetClipboardText();
    std::string copied = text ? text : "";
    SDL_free(text);
    return copied;
}
void Devices::setClipboard(const std::string& text) { SDL_SetClipboardText(text.c_str()); }
