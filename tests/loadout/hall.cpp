// The hall before a run: what it contains, and how more of it opens.
#include "content/kolv/Kolv.h"
#include "content/map/Map.h"
#include "content/map/decorations/BorderDecorations.h"
#include "content/view/EventLabel.h"
#include "content/view/PlayerCanvas.h"
#include "content/view/ViewportContainer.h"
#include "content/view/Viewports.h"
#include "engine/input/Input.h"
#include "systems/network/PlayerNews.h"
#include "systems/options/Options.h"
#include "tests/loadout/Visit.h"

// Enters the hall once for each test and checks what a player finds there: the open cell to stand
// in, plants, the pointer and the news. The visit does the setup, so the checks can read the map,
// the input and the player's canvas directly.
TEST_CASE("a player who comes back stands in the open hall, below a Kolv") {
    Visit visit;
    REQUIRE(visit.tarrow());
    REQUIRE(Level->getKolv("team1"));
    CHECK(Level->map->isTileEmpty(Level->map->getTileCoord(visit.tarrow()->position())));
    CHECK(Level->map->isTileEmpty({0, -1}));
}

TEST_CASE("the hall is overgrown before anybody looks") {
    Visit visit;
    // Counts without running a further frame, so the plants must have grown during the setup of
    // the visit.
    int plants = 0, shown = 0;
    for (auto& square : Level->map->decorations()->children())
        for (auto& plant : square->children()) ++plants, shown += plant->as2D()->isVisible();
    CHECK(plants > 10);
    CHECK(shown > plants / 2);
}

TEST_CASE("the hall shows no pointer to players who want none in menus") {
    Visit visit;
    for (bool wanted : {true, false}) {
        Options->useMouseMenus = wanted;
        // The key press tells the game that the menus are used without a mouse, and the option
        // then decides about the pointer.
        visit.tap("ui_left");
        visit.steps(3);
        CHECK(input().isPointerShown() == wanted);
    }
}

TEST_CASE("players in the hall read news of each other") {
    Visit visit;
    PlayerNews->told("Player 2 is back");
    // The label is looked up in the canvas of this player's view, as each view has its own.
    auto canvas = Level->viewports->getViewportContainer(visit.tarrow())->getPlayerUICanvas();
    auto news = canvas->descendant<EventLabel>("EventLabel");
    REQUIRE(news);
    CHECK(news->text() == "Player 2 is back");
    CHECK(news->isVisibleInTree());
}
