// Keys that a player holds while other input processors come and go.
#include "game/Services.h"
#include "game/stage/Stage.h"
#include "systems/input/InputSystem.h"
#include "tests/Game.h"

namespace {
struct Steering : InputProcessor {
    NODE(Steering, InputProcessor)
public:
    int presses = 0, releases = 0;
    bool buttonEvent(const InputEvent& event) override { return ++(event.pressed ? presses : releases); }
};
REGISTER(Steering, c) {}

// An input processor that is ended twice, like that of a seat whose player gets up and is thrown out at once.
struct Leaving : InputProcessor {
    NODE(Leaving, InputProcessor)
public:
    void handleStop() override { desintegrate(); }
};
REGISTER(Leaving, c) {}
} // namespace

TEST_CASE("a direction counts if it is pressed after a popup has closed, but not while it closes") {
    Game game;
    makeServices(game);
    auto stage = game.root()->add(make<Stage>());
    auto steering = make<Steering>();
    steering->integrate(stage);
    game.steps(1);
    auto popup = make<Leaving>();
    popup->integrate(stage);
    game.steps(1);
    popup->desintegrate();
    game.tap("ui_left"); // while the popup is just ending
    game.steps(1);
    CHECK(steering->presses == 0);
    game.press("ui_left");
    game.steps(2);
    CHECK(steering->presses == 1);
    game.release("ui_left");
    game.steps(2);
    CHECK(steering->releases == 2);
}
