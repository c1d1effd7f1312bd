/*
 * Checks how input finds its way to controls: through popups, nested views and scrolled lists, by
 * pointer, keys and gamepad. Most tests build a few controls by hand, push raw events, let the
 * game take a step or more and then look at focus, presses or text. Events that no control uses
 * end in the unhandled signal, which several tests count. The focus belongs to a surface, so a
 * popup or a view has one of its own beside that of the main interface.
 */
#include "engine/render/Camera.h"
#include "engine/render/Layer.h"
#include "engine/render/View.h"
#include "engine/render/Window.h"
#include "engine/scene/Scene.h"
#include "engine/ui/GridBox.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Popup.h"
#include "engine/ui/ScrollBox.h"
#include "engine/ui/Slider.h"
#include "engine/ui/TextField.h"
#include "engine/ui/Toggle.h"
#include "tests/Game.h"

namespace {
// The button covers exactly this area in its parent's coordinates, so tests can work out where to
// click. The parent owns it, and the returned pointer is just for use.
Button* buttonAt(Node* parent, Rect area) {
    auto button = parent->add(make<Button>());
    button->setLook("normal", ControlLook(Value()));
    button->setSize(area.size);
    button->setPosition(area.position);
    return button;
}
// The handler shares ownership of the counter, so the reference stays good while the button's
// connection exists. It must not be read after the button is freed.
int& countPresses(Button* button) {
    auto count = std::make_shared<int>(0);
    button->pressed.connect(button, [count] { ++*count; });
    return *count;
}
InputEvent mouse(Vec2 at, bool pressed, int button = MOUSE_LEFT) {
    return {.kind = InputEvent::Kind::MouseButton, .pressed = pressed, .button = button, .position = at};
}
void click(Vec2 at) {
    input().push(mouse(at, true));
    input().push(mouse(at, false));
}
} // namespace

TEST_CASE("one key press is used once: by the popup, else by the focused button, else by the game") {
    Game game;
    auto button = buttonAt(game.root(), {0, 0, 100, 50});
    auto popup = game.root()->add(make<Popup>());
    auto inside = popup->add(make<Button>());
    int &below = countPresses(button), &above = countPresses(inside), left = 0, closed = 0;
    popup->closed.connect(popup, [&] { ++closed; });
    // Adding pressed counts key presses and leaves out the releases that also arrive here.
    input().unhandled.connect(game.root(), [&](InputEvent& event) { left += event.pressed; });
    // the key that opens the popup must not press the popup's first button as well
    button->pressed.connect(popup, [&] {
        popup->open();
        inside->grabFocus();
    });

    game.tap("ui_accept");
    game.steps(2);
    CHECK(left == 1); // no control had the focus, so the game gets the key

    button->grabFocus();
    input().push({.pressed = true, .key = Key::Enter});
    // Both events arrive before the next step. The first press opens the popup and gives its
    // button the focus, so the repeat meets a focused button and still must not press it.
    input().push({.pressed = true, .repeat = true, .key = Key::Enter});
    game.steps(1);
    CHECK(below == 1);
    CHECK(above == 0);
    CHECK(left == 1 + 1); // no control uses the repeated key, so the game gets it

    // A new press, not a repeat, goes to the popup's button. The one below keeps its count of 1,
    // although it still has the focus on its own surface.
    input().push({.pressed = true, .key = Key::Enter});
    game.steps(1);
    CHECK(below == 1);
    CHECK(above == 1);
    CHECK(button->hasFocus()); // popup and button are on different surfaces, each with its own focus
    CHECK(inside->hasFocus());

    input().push({.pressed = true, .key = Key('x')});
    game.steps(1);
    CHECK(left == 3);

    click({1500, 900}); // a click beside the popup closes it
    game.steps(1);
    CHECK(closed == 1);
    CHECK(!popup->isOpen());
    // Freeing an open popup also reports that it closed, so the count rises from 1 to 2.
    popup->open();
    popup->free();
    game.steps(1);
    CHECK(closed == 2);
}

TEST_CASE("the pointer's place is given in units of the interface, whatever the window's size") {
    Game game;
    game.root()->add(make<Control>());
    game.room<Window>().setSize({960, 540});
    // The window is half as wide and high as the interface, so its centre at 480, 270 is the point
    // 960, 540 for controls.
    CHECK(input().fromWindow.toOuter({480, 270}) == Vec2(960, 540));
}

TEST_CASE("a resting control gets neither keys nor clicks, but keeps the focus") {
    Game game;
    auto button = buttonAt(game.root(), {0, 0, 100, 50});
    int& presses = countPresses(button);
    button->grabFocus();
    // In the first round key and click are both lost. In the second both count, which makes 2, and
    // the key arrives although nobody gave the button the focus again.
    for (bool rests : {true, false}) {
        button->setResting(rests);
        input().push({.pressed = true, .key = Key::Enter});
        click({50, 25});
        game.steps(1);
        CHECK(presses == (rests ? 0 : 2));
    }
}

TEST_CASE("a click into a small view reaches its button, a click beside the view reaches nothing") {
    Game game;
    auto shown = game.root()->add(make<Picture>());
    shown->setZoom(0);
    shown->setSize({480, 270});
    shown->setPosition({100, 100});
    auto view = shown->add(make<View>());
    // The view's content of 960 by 540 is shown at half its size. The click at 120, 115 is 20, 15
    // from the picture's corner, so 40, 30 in the view and 20, 10 on the button, which starts at
    // 20, 20.
    view->setSize({480, 270}, {960, 540});
    auto button = buttonAt(view->add(make<Layer>()), {20, 20, 100, 50});
    int& presses = countPresses(button);
    Vec2 heard;
    button->received.connect(button, [&](InputEvent& event) { heard = event.position; });

    int used = 0;
    // The view gets its events from here: what the main interface leaves unused is pushed into it.
    // used counts those it took, two for a click.
    input().unhandled.connect(game.root(), [&](InputEvent& event) { used += pushInto(*view, event); });
    click({120, 115});
    game.steps(1);
    CHECK(presses == 1);
    CHECK(heard == Vec2(20, 10));
    CHECK(used == 2);
    click({20 + 10, 20 + 10}); // on the button by the view's coordinates, but outside the view
    game.steps(1);
    CHECK(presses == 1);
    CHECK(used == 2);
}

TEST_CASE("the pointer finds controls in the world, in whichever view shows them") {
    Game game;
    auto first = game.root()->add(make<View>()), second = game.root()->add(make<View>());
    for (View* view : {first, second}) view->setSize({400, 400});
    // Both views show the same world, so one button can be clicked through either. In the second
    // view the camera enlarges it four times around the point 100, 0, which lies at the centre,
    // 200, 200. The button at 100, 10 thus covers 200 to 240 across and 240 to 280 down.
    second->showWorldOf(first);
    auto camera = second->add(make<Camera>());
    camera->setPosition({100, 0});
    camera->setZoom({4, 4});
    auto place = first->add(make<Node2D>());
    place->setPosition({100, 10});
    auto sign = buttonAt(place, {0, 0, 10, 10});
    int& presses = countPresses(sign);
    sign->setViewBits(1 << 2);
    // Answers whether the release was used. The press is needed before it, but its own answer is
    // dropped.
    auto clickIn = [](View* view, Vec2 at) {
        Surface::of(view).push(mouse(at, true));
        return Surface::of(view).push(mouse(at, false));
    };
    // A view shows the button if the two have a bit in common. The button has bit 2 alone, so it
    // can't be hit while the second view has bits 0 and 1.
    second->viewBits = 1 | 1 << 1;
    CHECK(!clickIn(second, {210, 250}));
    second->viewBits = 1 | 1 << 2;
    CHECK(clickIn(second, {210, 250}));
    CHECK(clickIn(first, {105, 15}));
    CHECK(presses == 2);
}

TEST_CASE("the focus moves to neighbours, and each view has its own") {
    Game game;
    auto grid = game.root()->add(make<GridBox>());
    // The numbers run row by row: 0 to 2 on top, 3 to 5 in the middle, 6 to 8 below. The wide
    // button 4 makes its whole column wider, and up and down must still keep to that column.
    grid->setColumns(3);
    std::vector<Button*> buttons;
    for (int i = 0; i < 9; ++i) {
        auto button = grid->add(make<Button>());
        button->setText(std::to_string(i));
        button->setMinSize({i == 4 ? 200.0 : 50.0, 40});
        buttons.push_back(button);
    }
    game.steps(1);
    auto go = [&](const char* action) {
        game.tap(action, 1);
        game.steps(2);
        for (int i = 0; i < 9; ++i)
            if (buttons[size_t(i)]->hasFocus()) return i;
        return -1;
    };
    // A direction needs a control to start from, so without a focus nothing happens.
    CHECK(go("ui_right") == -1);
    buttons[0]->grabFocus();
    CHECK(go("ui_right") == 1);
    CHECK(go("ui_down") == 4);
    CHECK(go("ui_down") == 7);
    CHECK(go("ui_down") == 7); // no control lies further down
    buttons[4]->hide();
    // A hidden control can't take the focus, and trying to give it leaves the focus where it was.
    buttons[4]->grabFocus();
    CHECK(buttons[7]->hasFocus());
    buttons[4]->show();
    CHECK(go("ui_up") == 4);
    CHECK(go("ui_up") == 1);
    // A neighbour set by hand goes before the one found by position. A button that names itself
    // holds the focus in that direction.
    buttons[1]->focusRight = buttons[1];
    CHECK(go("ui_right") == 1);
    buttons[1]->focusRight = buttons[8];
    CHECK(go("ui_right") == 8);

    std::string told;
    buttons[8]->lostFocus.connect(grid, [&] { told += "old "; });
    buttons[0]->gotFocus.connect(grid, [&] { told += "new "; });
    Surface::of(grid).focusChanged.connect(grid,
                                           [&](Control* now) { told += now == buttons[0] ? "all" : "none"; });
    buttons[0]->grabFocus();
    // The order is fixed: the old control is told first, then the new one, then the surface. All
    // of it happens within grabFocus(), without a step.
    CHECK(told == "old new all");

    auto view = game.root()->add(make<View>());
    auto other = buttonAt(view->add(make<Layer>()), {0, 0, 50, 50});
    other->grabFocus();
    CHECK(other->hasFocus());
    CHECK(buttons[0]->hasFocus());
    told.clear();
    // Hiding the parent takes the focus from the button inside. The surface reports that no
    // control has it now, and the view's own focus isn't touched.
    grid->hide();
    game.steps(1);
    CHECK(told == "none");
    CHECK(other->hasFocus());
}

TEST_CASE("a control reports a value set by code only if it is new and wasn't set silently") {
    Game game;
    auto slider = game.root()->add(make<Slider>());
    slider->highest = 10;
    slider->step = 2;
    std::vector<double> told;
    slider->changed.connect(slider, [&](double value) { told.push_back(value); });
    // With steps of 2, 4.9 becomes 4 and is reported. Setting 4 again, or 8 after the silent 8,
    // changes nothing and stays unreported. The key then leads from 8 to 10, the highest value.
    slider->setValue(4.9);
    slider->setValue(4);
    slider->setValueSilently(8);
    slider->setValue(8);
    slider->grabFocus();
    game.tap("ui_right");
    game.steps(2);
    game.tap("ui_right"); // changes nothing, as the slider is at its end
    game.steps(2);
    CHECK(told == std::vector<double>{4, 10});

    std::string heard;
    std::vector<Toggle*> toggles;
    auto tabs = game.root()->add(make<GridBox>());
    for (auto name : {"a", "b"}) {
        auto toggle = tabs->add(make<Toggle>());
        // Toggles with the same word here form a group in which turning one on turns the other
        // off. The one that goes off reports first, hence "a-" before "b+".
        toggle->exclusive = "tabs";
        toggle->changed.connect(toggle,
                                [&heard, name](bool on) { heard += name + std::string(on ? "+" : "-"); });
        toggles.push_back(toggle);
    }
    toggles[0]->press();
    toggles[0]->press(); // the toggle stays on
    toggles[1]->setOn(true);
    toggles[1]->setOnSilently(false);
    CHECK(heard == "a+a-b+");
}

TEST_CASE("a text field takes what is typed, and typed keys do nothing else") {
    Game game;
    auto field = game.root()->add(make<TextField>());
    auto below = buttonAt(game.root(), {0, 200, 100, 50});
    field->longest = 6;
    field->grabFocus();
    game.steps(1);
    int left = 0;
    input().unhandled.connect(game.root(), [&](InputEvent&) { ++left; });
    auto press = [&](Key key, const char* text = "") {
        input().push({.pressed = true, .key = key});
        if (*text) input().push({.kind = InputEvent::Kind::Text, .text = text});
        input().push({.pressed = false, .key = key});
        game.steps(1);
    };
    // The three letters make "süd". Left puts the caret before the "d", and Backspace removes the
    // "ü" as one character, though it has two bytes. Of the seven digits only four fit into the
    // limit of 6, which gives "s1234d" with the caret after the 4.
    for (auto letter : {"s", "ü", "d"}) press(Key('s'), letter); // in menus "s" moves the focus down
    press(Key::Left);
    press(Key::Backspace);
    press(Key('x'), "1234567");
    CHECK(field->text() == "s1234d");
    CHECK(field->caret() == 5);
    CHECK(field->hasFocus());
    // The count includes releases, so the field must use up both halves of a key stroke.
    CHECK(left == 0);
    press(Key::Down);
    CHECK(below->hasFocus());
}

TEST_CASE("whoever clicks into an empty text field can type there") {
    Game game;
    auto field = game.root()->add(make<TextField>());
    field->setLook("font", Value("gui/fontsettings/NormalFontSettings"));
    field->hint = "192.168.0.2";
    field->setSize({300, 50});
    game.steps(1);
    // The click lands far to the right of the hint. The hint isn't content, so the caret must be
    // at 0.
    click({250, 25});
    game.steps(1);
    REQUIRE(field->caret() == 0);
    input().push({.kind = InputEvent::Kind::Text, .text = "1"});
    game.steps(1);
    CHECK(field->text() == "1");
}

TEST_CASE("a key that leads to a text field writes nothing there, however long it is held") {
    Game game;
    auto opener = buttonAt(game.root(), {0, 0, 100, 50});
    auto field = game.root()->add(make<TextField>());
    // The focus moves after the button's handler is done, while the key is still held down. Its
    // text and its repeats then arrive at the field, which must leave them out.
    opener->pressed.connect(field, [field] { field->later([field] { field->grabFocus(); }); });
    opener->grabFocus();
    auto press = [&](char letter, int repeats) {
        for (int i = 0; i <= repeats; ++i) {
            input().push({.pressed = true, .repeat = i > 0, .key = Key(letter)});
            input().push({.kind = InputEvent::Kind::Text, .text = std::string(1, letter)});
            game.steps(2);
        }
        input().push({.pressed = false, .key = Key(letter)});
        game.steps(1);
    };
    press(' ', 3);
    REQUIRE(field->hasFocus());
    CHECK(field->text() == "");
    // Once the key is released the field takes text again: "a" with one repeat writes two letters,
    // and the space that was kept out before is now written too.
    press('a', 1);
    press(' ', 0);
    CHECK(field->text() == "aa ");
}

TEST_CASE("letters that move the focus pass text fields, arrow keys lead into and out of them") {
    Game game;
    auto above = buttonAt(game.root(), {0, 0, 100, 50}), below = buttonAt(game.root(), {0, 200, 100, 50}),
         beside = buttonAt(game.root(), {200, 100, 100, 50});
    auto field = game.root()->add(make<TextField>());
    field->setLook("normal", ControlLook(Value()));
    field->setSize({100, 50});
    field->setPosition({0, 100});
    field->setText("ab");
    game.steps(1);
    above->grabFocus();
    auto press = [&](Key key) {
        for (bool pressed : {true, false}) input().push({.pressed = pressed, .key = key});
        game.steps(1);
    };
    // The letter passes the field between the two buttons, since a focus there would turn the next
    // letter into text. The arrow key stops at the field on its way back.
    press(Key('s'));
    CHECK(below->hasFocus());
    press(Key::Up);
    CHECK(field->hasFocus());
    // Left takes the caret back by one and Right returns it to the end. From there the next Right
    // finds no more text and leaves the field.
    press(Key::Left), press(Key::Right);
    CHECK(field->hasFocus()); // they move the caret until it is at the end
    press(Key::Right);
    CHECK(beside->hasFocus());
}

TEST_CASE("at an edge the focus stays, but up and down lead to the next line of a menu") {
    Game game;
    auto menu = game.root()->add(make<Control>());
    menu->setSize({800, 400});
    auto left = buttonAt(menu, {0, 0, 100, 50}), right = buttonAt(menu, {600, 100, 100, 50}),
         other = buttonAt(game.root(), {900, 130, 100, 50});
    game.steps(1);
    auto go = [&](Control* from, const char* way) {
        from->grabFocus();
        game.tap(way, 1);
        game.steps(2);
        return Surface::of(from).focused();
    };
    // The lower button lies 500 units further right, yet down reaches it because both belong to
    // the same menu.
    CHECK(go(left, "ui_down") == right);
    CHECK(go(right, "ui_up") == left);
    CHECK(go(other, "ui_up") == other); // another menu
    // Sideways the menu doesn't matter, but the heights must overlap: 130 to 180 and 100 to 150
    // have 20 units in common. After the move to 400 they share none, and the focus stays.
    CHECK(go(other, "ui_left") == right);
    CHECK(go(right, "ui_right") == other);
    other->setPosition({650, 400});
    game.steps(1);
    CHECK(go(other, "ui_left") == other);
}

TEST_CASE("a list scrolls by wheel and focus, and what is out of sight is not hit") {
    Game game;
    auto list = game.root()->add(make<ScrollBox>());
    list->setSize({200, 100});
    auto column = list->add(make<GridBox>());
    std::vector<Button*> rows;
    for (int i = 0; i < 10; ++i) {
        rows.push_back(column->add(make<Button>()));
        rows.back()->setLook("normal", ControlLook(Value()));
        rows.back()->setMinSize({100, 50});
    }
    column->setLook("separation", Value(0));
    game.steps(1);
    // Ten rows of 50 without a gap are 500 high. The list shows 100 of them, so 400 is the
    // furthest it can scroll.
    CHECK(list->furthest() == Vec2(0, 400));
    CHECK(rows[9]->shownArea().position == Vec2(0, 450));
    int& presses = countPresses(rows[9]);
    // The last row lies at this point by its position, but the list ends at 100, so the click must
    // not reach it.
    click({50, 460});
    game.steps(1);
    CHECK(presses == 0);

    // The focus scrolls the list at once, without a step. The last row then starts at 450 - 400 =
    // 50, and a click at 60 hits it.
    rows[9]->grabFocus();
    CHECK(list->scroll() == Vec2(0, 400));
    click({50, 60});
    input().push(mouse({50, 60}, true, WHEEL_UP));
    game.steps(1);
    CHECK(presses == 1);
    CHECK(list->scroll().y < 400);
    list->setScroll({0, 9999});
    CHECK(list->scroll() == Vec2(0, 400));
}

TEST_CASE("holding a stick or a pad's cross moves the focus on from control to control") {
    for (bool stick : {true, false}) {
        Game game;
        std::vector<Button*> buttons;
        for (int i = 0; i < 9; ++i) buttons.push_back(buttonAt(game.root(), {0, i * 60.0, 100, 50}));
        buttons[0]->grabFocus();
        input().connectPad(0, "");
        auto hold = [&](bool down) {
            // A stick keeps its position until it is moved again, and the cross counts as held
            // until its release is pushed. Neither sends repeats here, so the repeated moves must
            // come from the input itself.
            if (stick) return input().moveStick({0, down ? 1.0 : 0.0});
            input().push({.kind = InputEvent::Kind::PadButton, .pressed = down, .button = PAD_DOWN});
        };
        hold(true);
        game.seconds(0.3);
        // The first move comes promptly and is followed by a pause, so after 0.3 seconds the focus
        // has moved once. Further moves come faster: 0.4 seconds later it has moved three more
        // times.
        CHECK(buttons[1]->hasFocus());
        game.seconds(0.4);
        CHECK(buttons[4]->hasFocus());
        hold(false);
        game.seconds(0.5);
        CHECK(buttons[4]->hasFocus());
    }
}
