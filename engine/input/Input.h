// The input of a program: events of keyboard, mouse and pads, what is held now, and the actions bound to it.
//
// Events arrive at the beginning of each frame. The controls of the main window get each event first. If they
// don't use it, the signal `unhandled` passes it to the game, which knows which player has which device.
//   if (input().belongs(event, "tarrow1_pickup") && event.pressed) ...
//   if (input().justPressed("screenshot")) ...
#pragma once
#include "engine/core/Signal.h"
#include "engine/input/InputEvent.h"
#include "engine/math/Transform.h"
#include "engine/scene/Program.h"
#include <bitset>
#include <map>
#include <span>

class Devices;

// A key, button or direction of a stick that triggers an action.
struct Binding {
    enum class Kind : uint8_t { Physical, Key, PadButton, PadAxis, MouseButton };
    Kind kind = Kind::Physical;
    int code = 0; // a Key, PadButton, PadAxis or MouseButton
    int sign = 0; // direction of the axis: 1 or -1

    bool operator==(const Binding&) const = default;
    bool isKey() const { return kind == Kind::Physical || kind == Kind::Key; }
    bool isPad() const { return kind == Kind::PadButton || kind == Kind::PadAxis; }
    // An axis event fits if its value has this sign, or is 0: otherwise the action would miss the release.
    bool fits(const InputEvent& event) const;
};

class Input : public Room {
public:
    Input();
    ~Input() override;

    // ---- events ----
    Signal<const InputEvent&> arrived;         // each event, before a control gets it
    std::function<void(InputEvent&)> controls; // passes an event to the controls; set by engine/ui
    Signal<InputEvent&> unhandled;             // events that no control has used
    void push(InputEvent event);               // handled with the next frame, like an event of a device

    // ---- actions: each has a name, a dead zone and a list of bindings ----
    bool hasAction(std::string_view action) const { return actions.find(action) != actions.end(); }
    std::vector<std::string> actionNames() const;
    const std::vector<Binding>& bindings(std::string_view action) const;
    void bind(std::string_view action, Binding binding); // adds a binding at the end of the action's list
    void clearBindings(std::string_view action);
    void resetActions(); // back to what systems/input/actions.yaml says
    double deadZone(std::string_view action) const;
    void setDeadZone(std::string_view action, double zone);
    void hearPad(int pad) { heardPad = pad; } // bindings of pads only react to this pad; -1: to any

    bool belongs(const InputEvent& event, std::string_view action) const;
    // Does the event start the action? Repeats of a held key and further movement of a stick don't count.
    bool begins(const InputEvent& event, std::string_view action) const;
    bool justPressed(std::string_view action, int device = ANY_DEVICE) const; // true during one frame
    bool isHeld(std::string_view action, int device = ANY_DEVICE) const;
    double strength(std::string_view action, int device = ANY_DEVICE) const; // 0 to 1, no dead zone

    // ---- keyboard ----
    bool isKeyHeld(Key physical) const { return heldKeys.contains(physical); }
    Key newestKey() const { return newest; } // the place of the key pressed last; None once it is released
    Key inLayout(Key physical) const;        // the letter at this place in the player's keyboard layout
    std::string keyName(Key key) const;      // the name to show to players: "Q", "Left Shift"

    // ---- pads, numbered from 0 ----
    std::vector<int> pads() const;      // numbers of the connected pads
    std::string padName(int pad) const; // the name that the device reports
    Signal<int, bool> padChanged;       // the pad's number; true if connected
    double axis(int pad, PadAxis axis) const;
    void rumble(int pad, double weak, double strong, double seconds); // both motors 0 to 1

    // ---- pointer ----
    Vec2 pointer() const { return pointerAt; } // position in the main view
    bool isPointerShown() const { return pointerShown; }
    void setPointerShown(bool shown);
    // Four bytes for each pixel: red, green, blue, opacity. Without a picture the system's arrow is shown.
    void setPointerPicture(Vec2i size = {}, std::span<const uint8_t> pixels = {}, Vec2 hotSpot = {});
    Transform fromWindow; // leads from window coordinates to the main view; set by engine/ui

    // ---- clipboard ----
    std::string clipboard() const;
    void setClipboard(const std::string& text);

    // ---- simulated input for tests and recordings, by the action that it triggers on a device ----
    void press(std::string_view action, int device = 0) { pushAction(action, device, true); }
    void release(std::string_view action, int device = 0) { pushAction(action, device, false); }
    void moveStick(Vec2 direction, int device = 1, PadAxis horizontal = AXIS_LEFT_X);
    void movePointer(Vec2 position);
    void connectPad(int pad, std::string name);
    void disconnectPad(int pad); // also releases its buttons and sticks

    void events() override;

private:
    friend class Devices;
    struct Action {
        double deadZone = 0;
        std::vector<Binding> bindings{};
        std::vector<int> pressedOn{}; // devices on which the action began in this frame
    };
    struct Pad {
        std::string name;
        bool connected = false;
        std::bitset<32> held{};
        double axes[6] = {};
    };

    const Action* find(std::string_view action) const;
    void pushAction(std::string_view action, int device, bool pressed);
    void arrive(InputEvent& event);
    void remember(InputEvent& event);
    bool hears(const Binding& binding, const InputEvent& event) const;
    bool begins(const InputEvent& event, const Action& action) const;
    Pad* padAt(int number);
    const Pad* padAt(int number) const;
    double strengthOf(const Binding& binding, int device) const;

    std::map<std::string, Action, std::less<>> actions;
    std::vector<InputEvent> waiting;
    std::map<Key, Key> heldKeys; // place of the key, and its letter in the layout
    Key newest = Key::None;
    std::bitset<16> heldMouse;
    std::vector<Pad> allPads;
    Vec2 pointerAt;
    bool pointerShown = true;
    int heardPad = -1;
    int64_t lastEvents = 0;   // microseconds; when events were last handled
    std::string ownClipboard; // the clipboard of a program without a window
    std::unique_ptr<Devices> devices;
};

inline Input& input() { return Program::current->room<Input>(); }
