// A code typed with the panel of digits: by its buttons, with keys, with a pad, from the clipboard.
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "engine/ui/Interface.h"
#include "engine/ui/TextField.h"
#include "game/stage/Stage.h"
#include "gui/panels/numpad_panel/NumpadPanel.h"
#include "systems/input/PopupInput.h"
#include "tests/options/Desk.h"

namespace {
// Sets up a field for a code with its panel of digits inside a popup, and sends it events as a
// device would. Focus on the field opens the panel, digits go from buttons or keys into the field,
// and joined counts how often the code was accepted. Steps must run after an event before its
// outcome can be read. The last test uses a bare TextField instead, whose panel is looked up in
// ui().
struct Booth : Desk {
    Control* trial;
    TextField* code;
    NumpadPanel* pad;
    Weak<PopupInput> below; // input of the popup on which the panel stands
    int joined = 0;
    Booth() {
        auto stage = root()->add(make<Stage>());
        trial = makeScene<Control>("gui/panels/numpad_panel/NumpadTrial");
        stage->add(trial);
        // Held weakly, so a test can see by it whether the popup below has been closed too.
        below = PopupInput::makeFor(trial);
        below->integrate(stage);
        code = trial->child<TextField>("Code"), pad = trial->child<NumpadPanel>("Pad");
        pad->accepted.connect(pad, [this] { ++joined; });
        steps(3);
        // The focus opens the panel, which then needs some steps of its own before it can be
        // measured.
        code->grabFocus();
        steps(3);
        REQUIRE(pad->isOpen());
        // the panel must not cover the code
        CHECK(pad->shownArea().position.y == code->shownArea().position.y + 70);
        CHECK(pad->size().x < 400);
    }
    void key(Key key, bool command = false) {
        for (bool pressed : {true, false})
            input().push({.pressed = pressed, .key = key, .physical = key, .command = command});
        steps(3);
    }
};
} // namespace

TEST_CASE("a code can be typed by buttons, keys, clipboard or pad, and the panel closes once it is sent") {
    for (auto way : {"buttons", "keys", "clipboard", "gamepad"}) {
        CAPTURE(way);
        Booth booth;
        // Made a string, as == on two const char* would compare addresses.
        std::string by = way;
        if (by == "buttons")
            for (char digit : std::string("123456"))
                booth.pad->descendant<Button>(std::string("BtnDigit") + digit)->press();
        if (by == "keys")
            for (char digit : std::string("123956")) {
                booth.key(Key(digit));
                // The wrong 9 is taken back: 1239 becomes 123, then 1234, and 5 and 6 complete the
                // code.
                if (digit == '9') booth.key(Key::Backspace), booth.key(Key('4'));
            }
        if (by == "clipboard") {
            // The space and the hyphen are dropped on pasting, which leaves the six digits.
            input().setClipboard("12 34-56");
            booth.key(Key('v'), true);
        }
        // The focus starts on 1. From 3 the way leads down to 6 and twice left to 4.
        if (by == "gamepad") // presses 1 to 6, row by row
            for (auto action :
                 {"ui_accept", "ui_right", "ui_accept", "ui_right", "ui_accept", "ui_down", "ui_left",
                  "ui_left", "ui_accept", "ui_right", "ui_accept", "ui_right", "ui_accept"}) {
                booth.tap(action, 1);
                booth.steps(3);
            }
        CHECK(booth.code->text() == "123456");
        booth.key(Key::Enter);
        CHECK(booth.joined == 1);
        CHECK_FALSE(booth.pad->isOpen());
        // Sending moves the focus to Join; giving up, in the next test, moves it to Back.
        CHECK(booth.trial->child<Button>("Join")->hasFocus());
    }
}

TEST_CASE("Escape and deleting in an empty code close the panel of digits, but not the popup below") {
    for (auto last : {Key::Backspace, Key::Escape}) {
        Booth booth;
        booth.key(Key('7'));
        // This first Backspace only takes the 7 away. Another one finds the code empty and closes
        // the panel.
        booth.key(Key::Backspace);
        CHECK(booth.pad->isOpen());
        booth.key(last);
        CHECK_FALSE(booth.pad->isOpen());
        CHECK(booth.below);
        CHECK(booth.joined == 0);
        CHECK(booth.trial->child<Button>("Back")->hasFocus());
    }
}

TEST_CASE("a pad or a mouse alone can write an address, with letters on the screen") {
    for (bool byPad : {true, false}) {
        CAPTURE(byPad);
        Desk desk;
        auto field = desk.root()->add(make<TextField>());
        // With Address the panel offers letters and a full stop besides the digits.
        field->takes = TextField::Takes::Address;
        field->setSize({400, 50});
        field->setPosition({200, 900}); // near the lower edge
        std::string sent;
        field->confirmed.connect(field, [&](std::string text) { sent = text; });
        desk.steps(2);
        auto click = [&](Control* control) {
            for (bool pressed : {true, false})
                input().push({.kind = InputEvent::Kind::MouseButton,
                              .pressed = pressed,
                              .button = MOUSE_LEFT,
                              .position = control->shownArea().centre()});
            desk.steps(3);
        };
        byPad ? field->grabFocus() : click(field);
        byPad ? desk.tap("ui_accept", 1) : click(field);
        desk.steps(3);
        // The test doesn't make this panel itself, so it is searched for among everything in ui();
        // null means that there is none.
        auto open = [] {
            auto found = std::ranges::find_if(ui().all(), [](auto each) { return as<NumpadPanel>(each); });
            return found == ui().all().end() ? nullptr : as<NumpadPanel>(*found);
        };
        NumpadPanel* panel = open();
        REQUIRE(panel);
        REQUIRE(panel->isOpen());
        // With the field at 900 the panel has to lie wholly above it.
        CHECK(panel->shownArea().end().y < field->shownArea().position.y);
        for (auto letter : {"a", ".", "7"})
            for (auto& key : panel->descendant("Grid")->children())
                if (auto button = as<Button>(key.get()); button->text() == letter)
                    byPad ? button->press() : click(button);
        if (byPad) desk.tap("ui_right", 1), desk.steps(2), desk.tap("ui_accept", 1); // from "7" to "8"
        desk.steps(2);
        auto ok = panel->descendant<Button>("Button_accept");
        byPad ? ok->press() : click(ok);
        desk.seconds(0.3);
        // Only the way by pad adds an 8, by moving from the 7 to its neighbour.
        CHECK(sent == (byPad ? "a.78" : "a.7"));
        CHECK(field->hasFocus());
        // Asks ui() again instead of using the old pointer, as the panel may be gone by now.
        CHECK_FALSE(open());
    }
}
