// One thing that a player did with a device, and the names of what devices have.
#pragma once
#include "engine/math/Vec2.h"
#include <cstdint>
#include <string>

// One numbering for both meanings of a key: the place that was pressed, named as on a US keyboard, and
// what the present layout has there. Letters, digits and signs are their own numbers: Key('q'), Key('7').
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
    F1, // to F12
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
    Keypad1, // to 9
    Keypad0 = UNPRINTED + 98,
    Control = UNPRINTED + 224,
    Shift,
    Alt,
    System,
};

// Settings files hold these numbers.
enum MouseButton : int {
    MOUSE_LEFT = 1,
    MOUSE_RIGHT,
    MOUSE_MIDDLE,
    WHEEL_UP, // each notch is a press and a release
    WHEEL_DOWN,
    WHEEL_LEFT,
    WHEEL_RIGHT,
    MOUSE_BACK,
    MOUSE_FORWARD
};
enum PadButton : int {
    PAD_A, // bottom, right, left and top, whatever is printed on them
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
    bool handled = false; // whoever uses an event says so, and nobody behind gets it

    bool pressed = false; // a key or button: down or up
    bool repeat = false;  // a key that is held down speaks again and again
    Key key = Key::None;  // in the present layout
    Key physical = Key::None;
    bool shift = false, alt = false, command = false; // held as well; command: Control or the system key
    std::string text;                                 // what was typed, dead keys and all

    int button = 0; // a MouseButton or PadButton
    Vec2 position;  // of the pointer, in the main view
    Vec2 motion;    // since the last such event
    Vec2 speed;     // pixels a second

    int pad = 0;       // its own number, from 0
    int axis = 0;      // a PadAxis
    double value = 0;  // -1 to 1, triggers from 0
    double before = 0; // until this event

    bool isPad() const { return kind == Kind::PadButton || kind == Kind::PadAxis; }
    bool isMouse() const { return kind == Kind::MouseButton || kind == Kind::MouseMotion; }
    // The game counts devices: 0 is keyboard and mouse, n + 1 pad n.
    int device() const { return isPad() ? pad + 1 : 0; }
};
