// Keys, mouse and pads of a program: what is done with them, and what is held just now.
//
// Events arrive one by one at the beginning of each frame. The controls of the main window get each first;
// what they leave comes out of `unhandled`, for the game's own order of who plays with what.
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

// One thing that triggers an action.
struct Binding {
    enum class Kind : uint8_t { Physical, Key, PadButton, PadAxis, MouseButton };
    Kind kind = Kind::Physical;
    int code = 0; // a Key (its place, or in the present layout), PadButton, PadAxis or MouseButton
    int sign = 0; // which way of the axis: 1 or -1

    bool operator==(const Binding&) const = default;
    bool isKey() const { return kind == Kind::Physical || kind == Kind::Key; }
    bool isPad() const { return kind == Kind::PadButton || kind == Kind::PadAxis; }
    // An axis fits by its sign, however small the value, and at rest both ways: a release is seen.
    bool fits(const InputEvent& event) const;
};

class Input : public Room {
public:
    Input();
    ~Input() override;

    // ---- events ----
    std::function<void(InputEvent&)> controls; // of the main window: engine/ui takes them here
    Signal<InputEvent&> unhandled;             // what they leave
    void push(InputEvent event);               // as if a device had sent it: arrives with the next frame

    // ---- actions: a name, a dead zone, and in order what triggers it ----
    bool hasAction(std::string_view action) const { return actions.find(action) != actions.end(); }
    std::vector<std::string> actionNames() const;
    const std::vector<Binding>& bindings(std::string_view action) const;
    void bind(std::string_view action, Binding binding); // behind those it has
    void clearBindings(std::string_view action);
    void resetActions(); // to what systems/input/actions.yaml says
    double deadZone(std::string_view action) const;
    void setDeadZone(std::string_view action, double zone);
    void hearPad(int pad) { heardPad = pad; } // pad bindings take this one alone; -1: any

    bool belongs(const InputEvent& event, std::string_view action) const;
    // Does the action begin with it? A key that repeats or a stick that goes on does not begin anew.
    bool begins(const InputEvent& event, std::string_view action) const;
    bool justPressed(std::string_view action, int device = ANY_DEVICE) const; // for one whole frame
    bool isHeld(std::string_view action, int device = ANY_DEVICE) const;
    double strength(std::string_view action, int device = ANY_DEVICE) const; // 0 to 1, no dead zone

    // ---- keyboard ----
    bool isKeyHeld(Key physical) const { return heldKeys.contains(physical); }
    Key inLayout(Key physical) const;   // what the present layout has in that place
    std::string keyName(Key key) const; // of one in the layout, as people call it: "Q", "Left Shift"

    // ---- pads, by their own numbers ----
    std::vector<int> pads() const;      // that are connected
    std::string padName(int pad) const; // as it reports itself
    Signal<int, bool> padChanged;       // its number; connected or gone
    double axis(int pad, PadAxis axis) const;
    void rumble(int pad, double weak, double strong, double seconds); // both motors 0 to 1

    // ---- pointer ----
    Vec2 pointer() const { return pointerAt; } // in the main view
    bool isPointerShown() const { return pointerShown; }
    void setPointerShown(bool shown);
    // Four bytes a pixel: red, green, blue, opacity. Without a picture it is the system's arrow.
    void setPointerPicture(Vec2i size = {}, std::span<const uint8_t> pixels = {}, Vec2 hotSpot = {});
    Transform fromWindow; // from the window's points to the main view's: the window keeps it right

    // ---- clipboard ----
    std::string clipboard() const;
    void setClipboard(const std::string& text);

    // ---- by hand, for tests and played files: what triggers the action on that device is sent ----
    void press(std::string_view action, int device = 0) { pushAction(action, device, true); }
    void release(std::string_view action, int device = 0) { pushAction(action, device, false); }
    void moveStick(Vec2 direction, int device = 1, PadAxis horizontal = AXIS_LEFT_X);
    void movePointer(Vec2 position);
    void connectPad(int pad, std::string name);
    void disconnectPad(int pad); // what is held on it is released

    void events() override;

private:
    friend class Devices;
    struct Action {
        double deadZone = 0;
        std::vector<Binding> bindings{};
        std::vector<int> pressedOn{}; // devices, in this frame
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
    std::map<Key, Key> heldKeys; // by place, with what the layout has there
    std::bitset<16> heldMouse;
    std::vector<Pad> allPads;
    Vec2 pointerAt;
    bool pointerShown = true;
    int heardPad = -1;
    int64_t lastEvents = 0;   // when a frame took them last
    std::string ownClipboard; // of a program without a window
    std::unique_ptr<Devices> devices;
};

inline Input& input() { return Program::current->room<Input>(); }
