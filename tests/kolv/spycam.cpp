// A player looks through the periscope when something else happens.
#include "content/kolv/spycam/SpyCam.h"
#include "content/hud/Hud.h"
#include "content/kolv/Kolv.h"
#include "content/tarrow/Tarrow.h"
#include "content/view/PlayerCanvas.h"
#include "content/view/TarrowCamera.h"
#include "content/view/ViewportContainer.h"
#include "content/view/Viewports.h"
#include "tests/modes/Arena.h"

namespace {
// Fixture that ends with the player at the periscope. The team's spycam flag is set before the
// seat is looked up, the first Tarrow is teleported right onto the seat, and the REQUIRE stops the
// test if the seat refuses it. The 2.5 seconds after useHit leave time for the way to the
// periscope.
struct Spying : Arena {
    Spying()
        : Arena({.mode = "versus",
                 .config = {{Const::MODE_CONFIG_VERSUS_WINCONDITION, Value(std::string("deathmatch"))}},
                 .teams = 2,
                 .seats = 1}) {
        Data->apply("team1.versus.spycam", true);
        seat = Level->getKolv("team1")->child<SpyCam>("SpyCam");
        spy = Tarrows->first();
        spy->teleport(seat->globalPosition());
        seconds(1);
        REQUIRE(seat->useHit(spy));
        seconds(2.5);
    }
    SpyCam* seat;
    Tarrow* spy;
};
} // namespace

TEST_CASE("the game goes on when a player vanishes on the way back from the periscope") {
    // Each round starts a fresh game and removes the player one step later, from 57 to 63 steps
    // after the cancel key, so that the removal falls on different moments of the return.
    for (int frames = 57; frames < 64; ++frames) {
        Spying game;
        game[0].tap("ui_cancel");
        game.steps(frames);
        Tarrows->unregisterTarrow(game.spy);
        game.spy->free();
        game.seconds(1);
        CHECK(!game.seat->getTarrowInStation());
    }
}

TEST_CASE("a player at the periscope returns at once when the run ends, and the HUD stays hidden") {
    Spying game;
    auto view = Level->viewports->getViewportContainer(game.spy);
    // Reads the camera's target anew on each call, so the same lambda serves before and after the
    // run ends.
    auto shown = [&] { return as<TarrowCamera>(view->getCam())->target.get(); };
    REQUIRE(shown() != game.spy);
    game.apply("team2.kolv.health", 0);
    game.seconds(0.3);
    CHECK(shown() == game.spy);
    game.seconds(3);
    CHECK(!view->getPlayerUICanvas()->getHud()->isIn);
}
