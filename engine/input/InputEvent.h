// An input event, and the names of keys, buttons and axes.
#pragma once
#include "engine/math/Vec2.h"
#include <cstdint>
#include <string>

// A key, either by its place, named after the US keyboard, or by its letter in the player's layout.
// Letters, digits and signs have their character as number: Key('q'), Key('7').
constexpr int32_t UNPRINTED = 1 << 30;
enum class Key : int32_t {
    None = 0,
    Backspace = 8,
    Tab = 9,
    Enter = 13,
    Escape = 27,
    Space = ' ',
    Delete = 127,
    CapsLock = UNPRINTED + 57,
    F1, // F1 to F12
    Insert = UNPRINTED + 73,
    Home,
    PageUp,
    End = UNPRINTED + 77,
    PageDown,
    Right,
    Left,
    Down,
    Up,
    KeypadEnter = UNPRINTED + 88,
    Keypad1, // Keypad1 to Keypad9
    Keypad0 = UNPRINTED + 98,
    Control = UNPRINTED + 224,
    Shift,
    Alt,
    System,
};

// Settings files contain these numbers, so they may not change.
enum MouseButton : int {
    MOUSE_LEFT = 1,
    MOUSE_RIGHT,
    MOUSE_MIDDLE,
    WHEEL_UP, // each notch sends a press and a release
    WHEEL_DOWN,
    WHEEL_LEFT,
    WHEEL_RIGHT,
    MOUSE_BACK,
    MOUSE_FORWARD
};
enum PadButton : int {
    PAD_A, // A, B, X, Y: the bottom, right, left and top button, whatever is printed on them
    PAD_B,
    PAD_X,
    PAD_Y,
    PAD_BACK,
    PAD_GUIDE,
    PAD_START,
    PAD_LEFT_STICK,
    PAD_RIGHT_STICK,
    PAD_LEFT_SHOULDER,
    PAD_RIGHT_SHOULDER,
    PAD_UP,
    PAD_DOWN,
    PAD_LEFT,
    PAD_RIGHT
};
enum PadAxis : int { AXIS_LEFT_X, AXIS_LEFT_Y, AXIS_RIGHT_X, AXIS_RIGHT_Y, AXIS_LT, AXIS_RT };

constexpr int ANY_DEVICE = -1;

struct InputEvent {
    enum class Kind : uint8_t { Key, Text, MouseButton, MouseMotion, PadButton, PadAxis };
    Kind kind = Kind::Key;
    bool handled = false; // set it when you use the event: no other handler gets it then

    bool pressed = false; // key or button: true if it went down
    bool repeat = false;  // repeated by a key that is held down
    Key key = Key::None;  // the letter of the key in the player's layout
    Key physical = Key::None;
    // Keys that are also held; command: Control or the system key.
    bool shift = false, alt = false, command = false;
    std::string text; // the typed text, with accents already combined

    int button = 0; // a MouseButton or PadButton
    // The pointer's place, its motion since the last mouse event, and its speed a second. A control gets them
    // in its own space, the game in that of the main view.
    Vec2 position;
    Vec2 motion;
    Vec2 speed;

    int pad = 0;       // the pad's number, from 0
    int axis = 0;      // a PadAxis
    double value = 0;  // -1 to 1, triggers from 0
    double before = 0; // the value before this event

    bool isPad() const { return kind == Kind::PadButton || kind == Kind::PadAxis; }
    bool isMouse() const { return kind == Kind::MouseButton || kind == Kind::MouseMotion; }
    // The game's number for the device: 0 is keyboard and mouse, pad n is n + 1.
    int device() const { return isPad() ? pad + 1 : 0; }
};
