/*
 * Sends made-up key, pad and stick events into the input and checks which actions they belong to
 * and what is held afterwards. Each event goes to the window's controls first, and only what they
 * leave reaches the unhandled signal, where listen() writes down its actions. The game must take a
 * step between an event and the checks on it. Device 0 is the keyboard and pad n is device n + 1,
 * and a question without a device covers them all.
 */
#include "tests/Game.h"

using Kind = InputEvent::Kind;
using Lines = std::vector<std::string>;

namespace {
// Writes down which of some actions each event belongs to.
void listen(Game& game, Lines& lines, std::vector<std::string> actions) {
    // The list of actions is copied into the handler, since the parameter is gone when the first
    // event comes. The lines belong to the test and are only referred to.
    game.room<Input>().unhandled.connect(game.root(), [&game, &lines, actions](InputEvent& event) {
        // One event can add several lines, in the order of this list. A stick has no clear down or
        // up, so its lines have the bare name.
        for (auto& action : actions)
            if (game.room<Input>().belongs(event, action))
                lines.push_back(action + (event.kind == Kind::PadAxis ? ""
                                          : event.pressed             ? " down"
                                                                      : " up"));
    });
}
} // namespace

TEST_CASE("a key with three actions presses and releases each of them, also within one frame") {
    Game game;
    Lines lines;
    // No event here belongs to "pause", which is in the list to show that other actions stay out.
    listen(game, lines, {"ui_select", "tarrow1_pickup", "tarrow3_jump", "pause"});
    Lines both{"ui_select down", "tarrow1_pickup down", "tarrow3_jump down",
               "ui_select up",   "tarrow1_pickup up",   "tarrow3_jump up"};
    for (int device : {0, 1}) {
        game.press("tarrow1_pickup", device);
        game.steps(2);
        CHECK(input().isHeld("tarrow3_jump"));
        CHECK(input().isHeld("tarrow3_jump", device));
        CHECK(!input().isHeld("tarrow3_jump", 1 - device));
        game.release("tarrow1_pickup", device);
        game.steps(1);
        CHECK(!input().isHeld("tarrow3_jump"));
        // Takes the lines and leaves the list empty, so that the next comparison sees only its own
        // events.
        CHECK(std::exchange(lines, {}) == both);

        // Press and release arrive in the same frame. The action is no longer held afterwards, but
        // still counts as just pressed for that one frame, or the game would miss a quick tap.
        game.tap("tarrow1_pickup", device);
        game.steps(1);
        CHECK(std::exchange(lines, {}) == both);
        CHECK(input().justPressed("ui_select", device));
        CHECK(!input().justPressed("ui_select", 1 - device));
        CHECK(!input().isHeld("ui_select"));
        game.steps(1);
        CHECK(!input().justPressed("ui_select"));
    }
}

TEST_CASE("each direction of a stick is told when the stick is pushed, and when it comes back") {
    Game game;
    Lines lines;
    listen(game, lines, {"ui_left", "ui_right"});
    struct Case {
        double value;
        Lines events;
        bool pressed, held;
        double right, left;
    };
    // The cases follow one another on the same stick. At 0.1 it still leans to the right, but too
    // little to be held. At 0 it is on neither side, so both directions are told that it came
    // back, and at -1 only the left one hears of it.
    for (auto& [value, events, pressed, held, right, left] :
         std::initializer_list<Case>{{1, {"ui_right"}, true, true, 1, 0},
                                     {0.1, {"ui_right"}, false, false, 0.1, 0},
                                     {0, {"ui_left", "ui_right"}, false, false, 0, 0},
                                     {-1, {"ui_left"}, false, false, 0, 1}}) {
        input().push({.kind = Kind::PadAxis, .pad = 2, .axis = AXIS_LEFT_X, .value = value});
        game.steps(1);
        CHECK(std::exchange(lines, {}) == events);
        CHECK(input().justPressed("ui_right", 3) == pressed);
        CHECK(input().isHeld("ui_right", 3) == held);
        CHECK(input().strength("ui_right") == right);
        CHECK(input().strength("ui_left") == left);
    }
    // The stick belongs to device 3, so device 1 has no strength although the question without a
    // device gives 1.
    CHECK(input().strength("ui_left", 1) == 0);
}

TEST_CASE("the window's controls get an event first, and the game gets only what they don't use") {
    Game game;
    Lines lines;
    input().controls = [&](InputEvent& event) {
        lines.push_back("controls");
        // The events below only name a key, so this also needs the physical key to be filled in
        // from it.
        event.handled = event.physical == Key::Enter;
    };
    input().unhandled.connect(game.root(), [&](InputEvent&) { lines.push_back("game"); });
    input().push({.pressed = true, .key = Key::Enter});
    input().push({.pressed = true, .key = Key::Space});
    game.steps(1);
    // Enter stops at the controls, and Space passes through them to the game.
    CHECK(lines == Lines{"controls", "controls", "game"});
}

TEST_CASE("an action can be bound to other keys or to a single pad, and reset to its default") {
    Game game;
    // A copy, because the bindings themselves are about to be cleared.
    const auto usual = input().bindings("pause");
    input().clearBindings("pause");
    input().bind("pause", {Binding::Kind::Key, 'x'});
    input().bind("pause", {Binding::Kind::PadButton, PAD_Y});
    input().bind("no such action", {Binding::Kind::PadButton, PAD_Y}); // an action from an old settings file
    CHECK(input().bindings("pause").size() == 2);
    // The letter and the place of the key differ here: the binding goes by the letter x, while
    // isKeyHeld() asks for the place b.
    input().push({.pressed = true, .key = Key('x'), .physical = Key('b')});
    game.steps(1);
    CHECK(input().isHeld("pause"));
    CHECK(input().isKeyHeld(Key('b')));

    input().push({.pressed = false, .key = Key('x'), .physical = Key('b')});
    // From now on only pad 1 is heard, which is device 2. The press on device 1 comes from pad 0
    // and has no effect.
    input().hearPad(1);
    game.press("pause", 1);
    game.steps(1);
    CHECK(!input().isHeld("pause"));
    game.press("pause", 2);
    game.steps(1);
    CHECK(input().justPressed("pause", 2));

    input().resetActions();
    CHECK(input().bindings("pause") == usual);
    CHECK(!input().isHeld("no such action"));
    // The unknown name is used twice above, but a single error is expected, and taking it leaves
    // none behind.
    CHECK(game.takeErrors() == Lines{"there is no action 'no such action'"});
}
