// The keys of a popup: which ones close it, which it keeps from the controls below, and where the focus goes
// afterwards.
#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/render/View.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "engine/ui/ColourRect.h"
#include "engine/ui/ScrollBox.h"
#include "engine/ui/Surface.h"
#include "game/Services.h"
#include "game/stage/Stage.h"
#include "gui/popup/PopupContainer.h"
#include "systems/input/ControllerScrollInputProcessor.h"
#include "systems/input/InputSystem.h"
#include "systems/input/MoveCameraInput.h"
#include "systems/input/SelectionPopupInputProcessor.h"
#include "tests/Game.h"

namespace {
// Stands below the popups and writes down each key press that they let through. It answers true to
// releases as well, but doesn't record them.
struct Below : InputProcessor {
    NODE(Below, InputProcessor)
public:
    std::vector<Key> heard;
    bool buttonEvent(const InputEvent& event) override {
        if (event.pressed) heard.push_back(event.physical);
        return true;
    }
};
REGISTER(Below, c) {}

// A game with a stage and a Below on it. Below joins the stage in the constructor, so popups
// opened later lie above it and get the keys first.
struct Desk : Game {
    Stage* stage;
    Below* below;
    Desk() {
        makeServices(*this);
        stage = root()->add(make<Stage>());
        (below = make<Below>())->integrate(stage);
        steps(2);
    }
    // Opens the keys of a popup, with or without a control that belongs to them. The fields are
    // set before integrate(), which puts the processor to work. Closing frees the processor, so
    // tests that close it hold the result in a Weak.
    template <class Keys = PopupInput> Keys* open(Node* popup = nullptr) {
        auto keys = make<Keys>();
        keys->blockAllKeys = true, keys->popup = popup;
        keys->integrate(stage);
        steps(2);
        return keys;
    }
    // Sends a press without a release. With repeat set, it stands for the further presses that a
    // held key produces.
    void key(Key key, bool repeat = false) {
        input().push({.pressed = true, .repeat = repeat, .key = key});
        steps(2);
    }
};
} // namespace

TEST_CASE("a popup keeps all keys but the cheats to itself, and a held key closes only one popup") {
    Desk desk;
    // The order matters: the second one lies on top and must get the keys before the first.
    Weak<PopupInput> first = desk.open(), second = desk.open();
    int confirmed = 0;
    second->confirmed.connect(second, [&] { ++confirmed; });
    // Of these three keys, F1 alone may reach Below, while Space has to confirm the upper popup
    // once.
    desk.key(Key('w')), desk.key(Key::Space), desk.key(Key::F1);
    CHECK(desk.below->heard == std::vector<Key>{Key::F1});
    CHECK(confirmed == 1);
    // The first press closes the upper popup. The repeat then meets the lower one, which must
    // survive it, or one long press would close a whole pile.
    desk.key(Key::Backspace), desk.key(Key::Backspace, true);
    CHECK(!second);
    REQUIRE(first);
    // Escape may no longer close this popup, but is still kept from Below, as long as all keys are
    // blocked.
    first->canClose = false;
    desk.key(Key::Escape);
    CHECK(first);
    // Now the popup neither uses Escape nor blocks it, so the key has to arrive in Below.
    first->blockAllKeys = false;
    desk.key(Key::Escape);
    CHECK(desk.below->heard.back() == Key::Escape);
}

TEST_CASE("a popup's cancel button closes it, and gives the focus back to the popup below") {
    Desk desk;
    auto panel = desk.root()->add(make<Control>());
    auto choice = panel->add(make<Button>());
    choice->setSize({100, 40});
    auto keys = desk.open(panel);
    // Names the control that gets the focus when this popup is the topmost again.
    keys->focusControlOnLeaf = choice;

    auto over = desk.root()->add(make<Control>());
    auto cancel = over->add(make<Button>());
    // Nothing here connects this button to the popup: the popup's own input has to find it and
    // react to its press.
    cancel->setName("CancelButton");
    cancel->setSize({100, 40});
    cancel->grabFocus();
    Weak<PopupInput> above = desk.open(over);
    int stopped = 0;
    above->stopping.connect(over, [&] { ++stopped; });
    cancel->press();
    desk.steps(2);
    CHECK(!above);
    // The popup must announce its end exactly once, although the button and the closing both play
    // a part in it.
    CHECK(stopped == 1);
    CHECK(choice->hasFocus());
}

TEST_CASE("a container holds one popup") {
    Game game;
    auto box = make<PopupContainer>();
    auto place = box->add(make<Control>()), popup = make<Control>();
    // The inner control bears the container's name and is the place where a popup is put; the last
    // check looks for it as the parent.
    place->setName("PopupContainer"), popup->setName("HelpPopup");
    game.root()->add(box);
    CHECK(!box->hasPopup());
    // Setting the same popup twice must neither free it nor move it elsewhere.
    box->setPopup(popup), box->setPopup(popup);
    CHECK(box->getPopup() == popup);
    CHECK(popup->parent() == place);
}

TEST_CASE("the right stick and the page keys scroll a long text, and stop when they are let go") {
    Desk desk;
    auto popup = desk.root()->add(make<Control>());
    auto window = popup->add(make<ScrollBox>());
    window->add(make<ColourRect>())->setMinSize({100, 5000});
    window->setSize({100, 100});
    desk.open<ControllerScrollInputProcessor>(popup)->scrollTarget = window;
    // Tells how far the text scrolls within the given time; a negative result means upwards.
    auto moved = [&](double time) {
        double before = window->scroll().y;
        desk.seconds(time);
        return window->scroll().y - before;
    };
    desk.room<Input>().moveStick({0, 1}, 1, AXIS_RIGHT_X);
    desk.steps(2);
    // A full push moves 500 in half a second, which is 1000 a second.
    CHECK(moved(0.5) == doctest::Approx(500).epsilon(0.01));
    desk.room<Input>().moveStick({0, -0.5}, 1, AXIS_RIGHT_X);
    desk.steps(2);
    // The speed grows with the square of the push, and its direction is kept: 0.5 * 0.5 * 1000 =
    // 250 a second, so -125 in half a second.
    CHECK(moved(0.5) == doctest::Approx(-125).epsilon(0.01));
    desk.room<Input>().moveStick({0, 0.1}, 1, AXIS_RIGHT_X); // a real stick never rests at exactly 0
    desk.steps(2);
    // By the same rule a push of 0.1 would still creep by 5 in this time. It has to count as no
    // push at all, hence the exact 0.
    CHECK(moved(0.5) == 0);
    desk.press("ui_page_down");
    // Long enough for a text of 5000 in a window of 100 to reach its end, where it must stop
    // instead of running past.
    desk.seconds(6);
    CHECK(window->scroll().y == window->furthest().y);
    desk.release("ui_page_down");
    desk.steps(2);
    // Back to the top first: at the end of the text nothing could move anyway, and a key that
    // still worked would go unnoticed.
    window->setScroll({});
    CHECK(moved(0.5) == 0);
}

namespace {
// An option that a test can switch to refused through its field.
struct Offer : Control, SelectableOption {
    NODE(Offer, Control)
public:
    bool free = true;
    bool canBeSelected() const override { return free; }
};
REGISTER(Offer, c) {}
struct Offers : Control, OptionPopup {
    NODE(Offers, Control)
public:
    // Looks at the direct children only, and gives null when the focus is on something that is no
    // Offer, such as the plain button in the test below.
    SelectableOption* getFocussedOption() const override {
        for (auto& child : children())
            if (auto offer = as<Offer>(child.get()); offer && offer->hasFocus()) return offer;
        return nullptr;
    }
};
REGISTER(Offers, c) {}
} // namespace

TEST_CASE("choosing an option closes its popup, unless the option is refused") {
    Desk desk;
    auto popup = desk.root()->add(make<Offers>());
    auto offer = popup->add(make<Offer>());
    auto button = popup->add(make<Button>());
    for (Control* each : {(Control*)offer, (Control*)button})
        each->setSize({100, 40}), each->focusable = true;
    int presses = 0, chosen = 0;
    button->pressed.connect(button, [&] { ++presses; });
    Weak<SelectionPopupInputProcessor> keys = desk.open<SelectionPopupInputProcessor>(popup);
    // Adds 1 only if the option passed on is this very offer; another one would leave the count at
    // 0.
    keys->optionSelected.connect(popup, [&](auto option) { chosen += option == offer; });

    button->grabFocus();
    // The focus is on a plain button, so there is no option to choose: the key must press the
    // button and leave the popup open.
    desk.key(Key::Space);
    CHECK(presses == 1);
    offer->grabFocus();
    // A refused option must neither be reported nor close the popup, which REQUIRE checks before
    // the popup is used again.
    offer->free = false;
    desk.key(Key::Space);
    REQUIRE(keys);
    CHECK(chosen == 0);

    Weak<PopupInput> above = desk.open(); // takes the focus from the popup below, and gives it back
    // Tries to move the focus while the upper popup is open. Afterwards it must be back on the
    // offer, which had it when that popup opened, and not on this button.
    button->grabFocus();
    above->close();
    desk.steps(2);
    CHECK(offer->hasFocus());
    offer->free = true;
    desk.key(Key::Space);
    CHECK(chosen == 1);
    CHECK(!keys);
    // Still 1: the key that chose the offer must not have pressed the button as well.
    CHECK(presses == 1);
}

TEST_CASE("a tool's camera is dragged, a still press is a click, and the wheel zooms to the pointer") {
    struct Tool : MoveCameraInput {
        int clicks = 0;
        // Counts the click and reports it as handled, since the raised count is never 0.
        bool rightClick(const InputEvent&) override { return ++clicks; }
    };
    Desk desk;
    auto camera = desk.root()->add(make<Camera>());
    camera->setPosition({100, 100});
    Tool tool;
    tool.camera = camera;
    // One whole drag on the screen: press at (300, 300), a single motion, release at the new
    // place.
    auto drag = [&](Vec2 way) {
        Vec2 from(300, 300);
        tool.handle({.kind = InputEvent::Kind::MouseButton,
                     .pressed = true,
                     .button = MOUSE_RIGHT,
                     .position = from});
        tool.handle({.kind = InputEvent::Kind::MouseMotion, .position = from + way, .motion = way});
        tool.handle({.kind = InputEvent::Kind::MouseButton, .button = MOUSE_RIGHT, .position = from + way});
    };
    // A hand is never quite still, so 3 pixels between press and release must still count as a
    // click.
    drag({3, 0});
    CHECK(tool.clicks == 1);
    camera->setZoom({2, 2}), camera->setPosition({100, 100});
    // At a zoom of 2, 10 pixels on the screen are 5 in the world. The camera moves against the
    // drag, from x = 100 to 95, and the click count stays at 1.
    drag({10, 0});
    CHECK(tool.clicks == 1);
    CHECK(camera->position() == Vec2(95, 100));

    desk.room<Input>().movePointer({300, 200});
    desk.steps(2);
    // The point of the world under the pointer. One notch of the wheel takes the zoom from 2 to
    // 2.2, and the camera must shift so that this point stays under the pointer.
    Vec2 under = View::main().toWorld({300, 200});
    tool.handle({.kind = InputEvent::Kind::MouseButton, .pressed = true, .button = WHEEL_UP});
    CHECK(camera->zoom().x == doctest::Approx(2.2));
    CHECK(View::main().toWorld({300, 200}).distanceTo(under) < 0.01);
}

TEST_CASE("when two popups open in one frame, the upper one can be used first, then the lower one") {
    Desk desk;
    Button* buttons[2];
    Weak<PopupInput> keys[2];
    // No step runs inside this loop, so both popups open in the same frame, and each button has
    // grabbed the focus before either popup blocks anything.
    for (int i : {0, 1}) {
        auto popup = desk.stage->add(make<Control>());
        buttons[i] = popup->add(make<Button>());
        InputSystem->grabFocus(buttons[i]);
        (keys[i] = PopupInput::makeFor(popup))->integrate(desk.stage);
    }
    desk.steps(2);
    CHECK(Surface::of(desk.stage).focused() == buttons[1]);
    // The lower popup's button must be out of reach, or the focus could wander to it from the
    // upper one.
    CHECK(!buttons[0]->focusable);
    // Hidden first, so that its button can't hold on to the focus when the lower popup takes over.
    keys[1]->popup->as2D()->hide();
    keys[1]->close();
    desk.steps(2);
    CHECK(Surface::of(desk.stage).focused() == buttons[0]);
}

TEST_CASE("controls below two popups stay blocked when the lower popup closes first") {
    Desk desk;
    auto outside = desk.stage->add(make<Button>());
    Weak<PopupInput> keys[2];
    // The popups belong to different devices, and the steps inside the loop let the first take
    // effect before the second opens.
    for (int device : {0, 1}) {
        auto popup = desk.stage->add(make<Control>());
        popup->add(make<Button>());
        (keys[device] = PopupInput::makeFor(popup, device))->integrate(desk.stage);
        desk.steps(2);
    }
    // The lower popup is the one that found the outer button free. If it simply restored that
    // state now, the button could be reached beneath the upper popup, so the button may become
    // free only after both have closed.
    keys[0]->close();
    desk.steps(2);
    CHECK_FALSE(outside->focusable);
    keys[1]->close();
    desk.steps(2);
    CHECK(outside->focusable);
}
