// The player's own keys and buttons, and the names of pads.
#include "engine/input/Input.h"
#include "game/Tarrows.h"
#include "systems/network/Network.h"
#include "systems/options/KeyBindingsPanel.h"
#include "systems/options/TarrowInputSettings.h"
#include "tests/options/Desk.h"
#include "tests/title/Player.h"

namespace {
// Writes the player's bindings file and loads it through Options, or lets Options save and reads
// the text back. Both ways work on the bindings held by input(), so load resets the actions first,
// and what is bound afterwards comes from the defaults or the file. Further tests try the names of
// pads, the pad on which a player is heard, and the panel that asks for a new key.
struct Bindings : Desk {
    std::string text() { return folder().readText("keybindings_4.cfg").value_or(""); }
    // Unlike the load of Desk, which it hides, this one doesn't set warnings back to 0.
    void load(std::string_view text) {
        input().resetActions();
        CHECK(!folder().writeText("keybindings_4.cfg", text));
        Options->loadKeyBindings();
    }
    size_t count(std::string_view action) { return input().bindings(action).size(); }
};
} // namespace

TEST_CASE("bindings stay the same however often they are saved and loaded") {
    Bindings desk;
    input().clearBindings("ui_left"); // the left stick stays bound, as menus always need it
    input().clearBindings("kolv1_fire");
    input().bind("kolv1_fire", {Binding::Kind::Key, int('z')});
    Options->saveKeybindings();
    std::string first = desk.text();
    auto select = input().bindings("ui_select");
    input().clearBindings("ui_accept");
    // A binding that was doubled or lost in each round would add up over ten and change the text.
    for (int i = 0; i < 10; ++i) {
        input().resetActions();
        Options->loadKeyBindings();
        Options->saveKeybindings();
    }
    CHECK(desk.text() == first);
    CHECK(input().bindings("ui_left") == std::vector<Binding>{{Binding::Kind::PadAxis, AXIS_LEFT_X, -1}});
    CHECK(input().bindings("kolv1_fire") == std::vector<Binding>{{Binding::Kind::Key, int('z')}});
    CHECK(input().bindings("ui_accept") == select);
    CHECK(desk.warnings == 0);

    Options->remapInputEvent("kolv1_fire", "kolv1_shoot");
    // 122 is the code of 'z', so the binding has moved to the new name in the file.
    CHECK(desk.text().find("kolv1_shoot=[\"keyboard:122\"]") != std::string::npos);
    Options->remapInputEvent("kolv1_shoot", "kolv1_fire");
    // Only the named action gets its defaults back; kolv1_fire keeps its single 'z'.
    Options->setInputEventFromDefault({"ui_left"});
    CHECK(desk.count("ui_left") == 4);
    CHECK(desk.count("kolv1_fire") == 1);
}

TEST_CASE("unknown keys in the file bind nothing, and a damaged file changes nothing") {
    Bindings desk;
    size_t drops = desk.count("tarrow1_drop");
    desk.load(
        "[tarrow1]\n\ntarrow1_pickup=[\"wheel:1\", null, \"gamepad:3\", \"gamepadaxis:2:0.4\", \"mouse:x\"]\n"
        "tarrow9_fly=[\"mouse:1\"]\n");
    // Two of the five entries can be used: button 3 is PAD_Y, and of the 0.4 on axis 2 only the
    // direction 1 is left. The action that the file doesn't name keeps its defaults.
    CHECK(input().bindings("tarrow1_pickup") ==
          std::vector<Binding>{{Binding::Kind::PadButton, PAD_Y}, {Binding::Kind::PadAxis, AXIS_RIGHT_X, 1}});
    CHECK(desk.count("tarrow1_drop") == drops);
    CHECK(!input().hasAction("tarrow9_fly"));

    // The text in the last line is never closed, so the file as a whole is refused; even the valid
    // empty list before it doesn't unbind tarrow1_pickup.
    desk.load("[tarrow1]\ntarrow1_pickup=[]\ntarrow1_drop=[\"mouse:1\n");
    CHECK(desk.count("tarrow1_pickup") > 0);
    CHECK(desk.count("tarrow1_drop") == drops);
}

TEST_CASE("the buttons of a pad have the names that are printed on it") {
    Desk desk;
    struct Pad {
        const char *name, *family, *lowest, *button, *trigger, *icon;
    };
    // The word Nintendo alone doesn't make a pad one of that family: the last one counts as xbox,
    // as does a pad without a name. Button 7 has a name of its own only for xbox here; the others
    // show its number.
    for (Pad pad :
         {Pad{"", "xbox", "A", "LS", "RT", "gui/icons/xbox/gamepad_button_down"},
          {"DUALSHOCK 4", "playstation", "Cross", "7", "R2", "gui/icons/playstation/gamepad_button_down"},
          {"Nintendo Switch Pro", "nintendo", "B", "7", "ZR", "gui/icons/nintendo/gamepad_button_down"},
          {"Nintendo Pad", "xbox", "A", "LS", "RT", "gui/icons/xbox/gamepad_button_down"}}) {
        input().connectPad(0, pad.name);
        CHECK(Options->getGamepadName() == pad.family);
        // the name that is printed on the pad's lowest button
        CHECK(Options->getGamepadTranslations("0") == pad.lowest);
        CHECK(Options->getGamepadTranslations("7") == pad.button);
        CHECK(Options->getGamepadTranslations("axis5") == pad.trigger);
        CHECK(OptionsService::GamepadButtonAxisToIcon("0", pad.family) == pad.icon);
    }
    Options->forcedGamepadType = "nintendo";
    // The forced type wins over the pad connected last, which counts as xbox and would give "RT".
    CHECK(Options->getGamepadTranslations("axis5") == "ZR");
    CHECK(OptionsService::getMouseTranslations(WHEEL_UP).empty());
    CHECK(OptionsService::GamepadButtonAxisToIcon("5", "xbox").empty());
}

TEST_CASE("a lone player is heard on one pad, and several players on all pads") {
    Desk desk;
    Options->tryAutoSwitchGamepad = true;
    auto presses = [](int pad) {
        InputEvent event{.kind = InputEvent::Kind::PadButton, .pressed = true, .button = PAD_A, .pad = pad};
        return input().belongs(event, "ui_select");
    };
    Options->setUseGamepad(true, 0);
    CHECK(presses(1));
    Options->setUseGamepad(true, 1);
    CHECK(presses(1));
    CHECK(!presses(0));
    Options->setUseGamepad(false);
    Options->setUseGamepad(true, 0); // the other pad's battery is empty
    CHECK(presses(0));
    // Both are set before the pad is chosen again, and choosing pad 0 must then leave pad 1 heard.
    Network->multiplayerMode = OFFLINE_SPLITSCREEN, Options->enableSplitScreen = true;
    Options->setUseGamepad(true, 0);
    CHECK(presses(1));
}

TEST_CASE("a device without a player has default input settings") {
    Desk desk;
    CHECK(Options->getInputSettingsForDevice(3)->aim1Snap == 8);
    CHECK(desk.warnings == 1);
}

TEST_CASE("the back key closes the question about a new key, not the list of keys") {
    TemporaryFolder folder;
    Player player(folder);
    player.toTitle();
    auto press = [&](Button* button) {
        REQUIRE(button);
        button->press();
        player.steps(3);
    };
    press(player.find("OptionsButton"));
    press(player.find("KeybindingsButton"));
    auto list = player.find<KeyBindingsPanel>("KeyBindingsPanel");
    REQUIRE(list);
    auto rows = list->descendant("List")->children();
    // Children of the list that aren't rows give null in the cast and are passed over.
    auto row = std::ranges::find_if(rows, [](auto& each) {
        auto line = as<KeyBinding>(each.get());
        return line && line->actionName == "kolv1_fire";
    });
    press((*row)->child<Button>(KeyBinding::controls[0]));
    // The press is taken as the new key, but the question stays open until it is confirmed or
    // cancelled.
    for (bool down : {true, false}) {
        input().push({.pressed = down, .key = Key('k'), .physical = Key('k')});
        player.steps(3);
    }
    auto question = list->descendant<Control>("CaptureOverlay");
    REQUIRE(question->isVisible());
    player.tap("ui_cancel");
    player.seconds(1);
    REQUIRE(player.find<KeyBindingsPanel>("KeyBindingsPanel"));
    CHECK_FALSE(question->isVisible());
}
