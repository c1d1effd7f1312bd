// The keys of a popup: what closes it, what it keeps from those below, and who has the focus afterwards.
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "game/Services.h"
#include "game/stage/Stage.h"
#include "gui/popup/PopupContainer.h"
#include "systems/input/InputSystem.h"
#include "systems/input/PopupInput.h"
#include "tests/Game.h"

namespace {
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

struct Desk : Game {
    Stage* stage;
    Below* below;
    Desk() {
        makeServices(*this);
        stage = root()->add(make<Stage>());
        (below = make<Below>())->integrate(stage);
        steps(2);
    }
    PopupInput* open(Node* popup = nullptr) {
        auto keys = make<PopupInput>();
        keys->blockAllKeys = true, keys->popup = popup;
        keys->integrate(stage);
        steps(2);
        return keys;
    }
    void key(Key key, bool repeat = false) {
        input().push({.pressed = true, .repeat = repeat, .key = key});
        steps(2);
    }
};
} // namespace

TEST_CASE("a popup keeps the keys to itself, but for the cheats; a held key does not close the next one") {
    Desk desk;
    Weak<PopupInput> first = desk.open(), second = desk.open();
    int confirmed = 0;
    second->confirmed.connect(second, [&] { ++confirmed; });
    desk.key(Key('w')), desk.key(Key::Space), desk.key(Key::F1);
    CHECK(desk.below->heard == std::vector<Key>{Key::F1});
    CHECK(confirmed == 1);
    desk.key(Key::Backspace), desk.key(Key::Backspace, true);
    CHECK(!second);
    REQUIRE(first);
    first->canClose = false;
    desk.key(Key::Escape);
    CHECK(first);
    first->blockAllKeys = false;
    desk.key(Key::Escape);
    CHECK(desk.below->heard.back() == Key::Escape);
}

TEST_CASE("its cancel button closes it, and the popup below has the focus again") {
    Desk desk;
    auto panel = desk.root()->add(make<Control>());
    auto choice = panel->add(make<Button>());
    choice->setSize({100, 40});
    auto keys = desk.open(panel);
    keys->focusControlOnLeaf = choice;

    auto over = desk.root()->add(make<Control>());
    auto cancel = over->add(make<Button>());
    cancel->setName("CancelButton");
    cancel->setSize({100, 40});
    cancel->grabFocus();
    Weak<PopupInput> above = desk.open(over);
    int stopped = 0;
    above->stopping.connect(over, [&] { ++stopped; });
    cancel->press();
    desk.steps(2);
    CHECK(!above);
    CHECK(stopped == 1);
    CHECK(choice->hasFocus());
}

TEST_CASE("a container holds one popup") {
    Game game;
    auto box = make<PopupContainer>();
    auto place = box->add(make<Control>()), popup = make<Control>();
    place->setName("PopupContainer"), popup->setName("HelpPopup");
    game.root()->add(box);
    CHECK(!box->hasPopup());
    box->setPopup(popup), box->setPopup(popup);
    CHECK(box->getPopup() == popup);
    CHECK(popup->parent() == place);
}
