// The pictures of keys in hints: the right device and player, also after a change.
#include "content/tutorials/VideoTutorial.h"
#include "engine/ui/LineBox.h"
#include "gui/buttons/Action.h"
#include "systems/options/TarrowInputSettings.h"
#include "tests/views/Screen.h"

namespace {
// Puts a hint into the player's canvas. It gets a row of its own because a hint may place a clone
// beside itself. kolvId is set before the action, so that the action is looked up for the right
// Kolv. Two steps let picture and layout settle.
Action* put(Screen& screen, int player, const std::string& action, const std::string& kolv = "") {
    auto row = make<RowBox>();
    auto glyph = row->add(make<Action>());
    glyph->kolvId = kolv;
    glyph->setAction(action);
    screen.view(player)->getPlayerUICanvas()->add(row);
    screen.steps(2);
    return glyph;
}
// Adds a kind of Tarrow whose actions have other keys.
void bring(const std::string& id, Dict keys) {
    Upgrade kind;
    kind.more = std::move(keys);
    Data->gadgets.set(id, std::make_shared<Upgrade>(kind));
}
// Gives the picture's path after "icons/", which has 6 characters, and the label if there is one:
// the picture blank_key with the label R gives "blank_key:R". The hint must have a picture, as the
// pointer is followed unchecked.
std::string shown(const Action* glyph) {
    std::string path = glyph->picture()->path(), name = path.substr(path.find("icons/") + 6);
    return glyph->labelText.empty() ? name : name + ":" + glyph->labelText;
}
} // namespace

TEST_CASE("a hint shows the key of the present device, and a key beside each mouse button") {
    Screen screen;
    screen.tarrow(1)->deviceId = ANY_DEVICE; // a single player may use any device
    screen.view(1)->getPlayerUICanvas()->parent()->setMark("deviceType", "adaptive");
    input().connectPad(0, "Sony DualShock");
    Action *select = put(screen, 1, "ui_select"), *gadget = put(screen, 1, "tarrow_gadget1");
    CHECK(shown(select) == "mouse_lmb");
    // The next line follows this pointer, so the test has to end here if there is no clone.
    REQUIRE(select->clone);
    CHECK(shown(select->clone) == "key_leer");
    CHECK(shown(gadget) == "blank_key:R");
    CHECK(gadget->size().x > 40);

    screen.tap("ui_select", 1);
    screen.steps(2);
    CHECK(shown(select) == "playstation/gamepad_button_down");
    CHECK(!select->clone);
    // The clone must have left the row as well, or it would still take up room beside the pad's
    // button.
    CHECK(select->parent()->children().size() == 1);
    CHECK(shown(gadget) == "playstation/gamepad_lb");

    screen.tap("ui_select");
    screen.steps(2);
    CHECK(shown(select) == "mouse_lmb");
    select->hide();
    CHECK(!select->clone->isVisible());
    input().clearBindings("tarrow_gadget1");
    Options->useMouseMenus = false;
    // Saving has to refresh the hints at once, as no step follows. Without the mouse, select shows
    // its key itself. The gadget has lost its binding and shows a key without a letter.
    Options->saveOptions();
    CHECK(shown(select) == "key_leer");
    CHECK(shown(gadget) == "blank_key");
}

TEST_CASE("four keys are for moving, but one stick") {
    Screen screen;
    screen.tarrow(1)->deviceId = ANY_DEVICE;
    screen.view(1)->getPlayerUICanvas()->parent()->setMark("deviceType", "adaptive");
    input().connectPad(0, "");
    auto row = make<RowBox>();
    std::vector<Action*> ways;
    for (auto way : {"ui_up", "ui_left", "ui_down", "ui_right"})
        ways.push_back(row->add(make<Action>())), ways.back()->setAction(way);
    screen.view(1)->getPlayerUICanvas()->add(row);
    // Goes to the pad and back again, so the hints that were emptied for the stick have to return.
    for (int device : {0, 1, 0}) {
        CAPTURE(device);
        screen.tap("ui_select", device);
        screen.steps(2);
        CHECK(shown(ways[3]) == (device ? "gamepad_stick" : "blank_key:D"));
        // With a pad, ui_right carries the stick for all four ways. The others then take no room,
        // so the row is just as wide as this one hint.
        CHECK((row->size().x == ways[3]->size().x) == bool(device));
        CHECK(bool(ways[0]->picture()) == !device);
    }
}

TEST_CASE("each player on one screen sees the keys of their own device") {
    Screen screen(2);
    Options->useMouseMenus = false;
    screen.tarrow(2)->techId = "tarrow3";
    CHECK(shown(put(screen, 1, "ui_cancel")) == "blank_key:Q");
    CHECK(shown(put(screen, 2, "ui_cancel")) == "xbox/gamepad_button_right");
    // this Tarrow has "throw" on that button
    CHECK(shown(put(screen, 2, "drop")) == "xbox/gamepad_button_right");
    CHECK(shown(put(screen, 2, "use")) == "xbox/gamepad_button_left"); // the lower button is for jumping
    CHECK(shown(put(screen, 1, "use")) == "key_leer");

    // An introduction covers all views, but shows the keys of its own player.
    auto lesson = makeScene<VideoTutorial>("content/tarrow/tarrow3/tutorial/Tarrow3Tutorial");
    // Set before the lesson enters the tree, as its keys are checked right after add() with no
    // step between.
    lesson->tarrow = screen.tarrow(2);
    screen.root()->add(lesson);
    CHECK(shown(lesson->descendant<Action>("Key")) == "xbox/gamepad_button_right");
    CHECK(lesson->descendant<Label>("Aim")->text() == "options.input.twinstick");
}

TEST_CASE("a hint for a general action shows the key of the present Tarrow and weapon") {
    Screen screen;
    Options->useMouseKolvGameplay = false;
    // specialneeds names the property that the special action of kolv2 depends on. Until it is
    // true for team1 the hint shows key_leer, and afterwards key_shift.
    bring("kolv2", {{"specialneeds", "sword.stabmanualspeedup"}});
    auto pickup = put(screen, 1, "pickup");
    auto special = put(screen, 1, "kolv_special", "kolv2");
    screen.tarrow(1)->techId = "tarrow3";
    // The hint was made before techId changed, so it has to look up its key again.
    pickup->updateGlyphs();
    CHECK(shown(pickup) == "blank_key:E");
    CHECK(shown(special) == "key_leer");
    Data->apply("team1.sword.stabmanualspeedup", true);
    special->updateGlyphs();
    CHECK(shown(special) == "key_shift");
}
