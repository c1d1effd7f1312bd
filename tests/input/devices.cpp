// Real events through SDL, also from a virtual gamepad.
#include "engine/ui/TextField.h"
#include "tests/Game.h"
#include "tests/Pad.h"

using Kind = InputEvent::Kind;

namespace {
// A program with a real window, whose events come through SDL's queue. The events that no control
// uses are collected for the tests.
struct Desk {
    Program program{{.files = Files::besideProgram("kolv-tests"), .window = true, .seed = 1}};
    // Refers into the program and therefore has to be declared after it.
    Input& devices = program.room<Input>();
    std::vector<InputEvent> events;

    Desk() {
        // The first frame runs before the signal is connected, so events from the start of the
        // window aren't collected.
        program.frame(STEP);
        devices.unhandled.connect(program.root(), [this](InputEvent& event) { events.push_back(event); });
    }
    // Runs one frame with the given events and returns what came out of them. SDL copies each
    // event into its queue, and an empty list just lets a frame pass.
    std::vector<InputEvent> take(std::initializer_list<SDL_Event> sent) {
        events.clear();
        for (SDL_Event event : sent) SDL_PushEvent(&event);
        program.frame(STEP);
        return events;
    }
};
} // namespace

TEST_CASE("a key event tells its place and its letter, and mouse moves come as one event a frame") {
    Desk desk;
    SDL_Event key{.key = {.type = SDL_KEYDOWN, .state = SDL_PRESSED}};
    // As on a German keyboard, where the key in the place of Y gives a z.
    key.key.keysym = {.scancode = SDL_SCANCODE_Y, .sym = SDLK_z, .mod = KMOD_RCTRL};
    SDL_Event left{.key = key.key};
    left.key.keysym = {.scancode = SDL_SCANCODE_LEFT, .sym = SDLK_LEFT};
    left.key.repeat = 1;
    auto events = desk.take({key, left});
    REQUIRE(events.size() == 2);
    CHECK(events[0].physical == Key('y'));
    CHECK(events[0].key == Key('z'));
    CHECK(events[0].command);
    CHECK(events[1].physical == Key::Left);
    CHECK(events[1].repeat);
    // A repeated key event comes from a key that was already down, so it is no new press.
    CHECK(!desk.devices.justPressed("ui_left"));
    CHECK(desk.devices.keyName(Key('z')) == "Z");
    CHECK(desk.devices.inLayout(Key('q')) == Key('q'));

    // Doubles the window's coordinates, so the last mouse position (30, 40) becomes (60, 80).
    desk.devices.fromWindow = Transform({}, 0, {2, 2});
    SDL_Event near{.motion = {.type = SDL_MOUSEMOTION, .x = 3, .y = 4}};
    SDL_Event far{.motion = {.type = SDL_MOUSEMOTION, .x = 30, .y = 40}};
    SDL_Event click{.button = {.type = SDL_MOUSEBUTTONDOWN, .button = SDL_BUTTON_RIGHT, .x = 30, .y = 40}};
    SDL_Event wheel{.wheel = {.type = SDL_MOUSEWHEEL, .y = -1}};
    events = desk.take({near, far, click, wheel});
    // Five events come out of four, less one: the two moves become one, the click stays, and the
    // wheel gives a press and a release.
    REQUIRE(events.size() == 4);
    CHECK(events[0].position == Vec2(60, 80));
    CHECK(events[0].motion == Vec2(60, 80));
    // The way from (0, 0) to (60, 80) is 100 long, and 100 in a frame of 1/60 second makes 6000 a
    // second.
    CHECK(events[0].speed.length() == doctest::Approx(6000).epsilon(0.001));
    CHECK(events[1].button == MOUSE_RIGHT);
    CHECK(events[2].button == WHEEL_DOWN);
    CHECK(events[2].pressed);
    // SDL's wheel event here has no position of its own, so the last one of the mouse is used.
    CHECK(events[3].position == Vec2(60, 80));
    CHECK(!events[3].pressed);
}

TEST_CASE("a pad that is plugged in again is the same device, and holds no button any more") {
    Desk desk;
    std::vector<std::pair<int, bool>> changes;
    desk.devices.padChanged.connect(desk.program.root(),
                                    [&](int pad, bool there) { changes.emplace_back(pad, there); });
    Pad made;
    // The frame after plugging in lets the input take notice of the pad.
    auto plugIn = [&] {
        REQUIRE(made.plugIn());
        desk.take({});
    };
    plugIn();
    CHECK(desk.devices.pads() == std::vector{0});
    CHECK(desk.devices.padName(0) == "Test Pad");
    desk.devices.rumble(0, 0, 1, 0.2);
    CHECK(made.strong == 0xffff);
    CHECK(made.weak == 0);

    auto pad = SDL_JoystickFromInstanceID(SDL_JoystickGetDeviceInstanceID(made.index));
    // Button and axis are left as they are when the pad is pulled out, so the input itself has to
    // let go of them.
    SDL_JoystickSetVirtualButton(pad, SDL_CONTROLLER_BUTTON_DPAD_UP, SDL_PRESSED);
    SDL_JoystickSetVirtualAxis(pad, SDL_CONTROLLER_AXIS_RIGHTY, -32768);
    desk.take({});
    CHECK(desk.devices.isHeld("ui_up", 1));
    // The lowest value of the axis must become exactly -1, although the positive side ends at
    // 32767.
    CHECK(desk.devices.axis(0, AXIS_RIGHT_Y) == -1);

    SDL_JoystickDetachVirtual(made.index);
    desk.take({});
    desk.take({});
    CHECK(desk.devices.pads().empty());
    CHECK(!desk.devices.isHeld("ui_up"));
    CHECK(desk.devices.axis(0, AXIS_RIGHT_Y) == 0);

    plugIn();
    // The pad gets its old number 0 back, so a player who was bound to it can go on.
    CHECK(desk.devices.pads() == std::vector{0});
    CHECK(changes == std::vector<std::pair<int, bool>>{{0, true}, {0, false}, {0, true}});
}

TEST_CASE("a press on a pad or keyboard opens the on-screen keyboard for the chosen text field") {
    Desk desk;
    desk.devices.connectPad(0, "pad");
    auto field = desk.program.root()->add(make<TextField>());
    field->grabFocus();
    // Closes the keyboard first, so that the answer depends on this press alone, and releases the
    // action so that it isn't held in the next try.
    auto opensBy = [&](std::string_view action, int device) {
        SDL_StopTextInput(); // closes the on-screen keyboard
        desk.devices.press(action, device);
        desk.program.frame(STEP);
        desk.devices.release(action, device);
        return bool(SDL_IsTextInputActive());
    };
    // Moving with the pad mustn't open the keyboard, even with the field chosen; only accepting
    // does.
    CHECK(!opensBy("ui_down", 1));
    CHECK(opensBy("ui_accept", 1));
    CHECK(opensBy("ui_accept", 0));
    SDL_Event letter{.text = {.type = SDL_TEXTINPUT, .text = "k"}};
    desk.take({letter});
    CHECK(field->text() == "k");
}
