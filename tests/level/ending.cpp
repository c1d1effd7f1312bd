// A lost run: Tarrows outside vanish, all cameras go to the Kolv, and the whole mine is revealed.
#include "content/hud/Hud.h"
#include "content/map/Map.h"
#include "content/shared/Overlay.h"
#include "content/tarrow/Tarrow.h"
#include "content/view/PlayerCanvas.h"
#include "content/view/ViewportContainer.h"
#include "content/view/Viewports.h"
#include "content/worlds/ParallaxBG.h"
#include "game/CameraBase.h"
#include "game/Tarrows.h"
#include "tests/level/Night.h"

// Ends runs by setting the health of team1's Kolv to 0 and then checks what players see. The first
// test follows the camera, HUD and overlay home and reveals the mine; the second compares the
// backdrop after two lost runs. The waits matter, since the checks read places after the movement
// is over.
TEST_CASE("after a loss the camera comes home, the HUD goes, and the mine can be seen to its last cell") {
    Night night;
    auto stage = night.start();
    night.seconds(3);
    Tarrow* tarrow = Tarrows->first();
    auto view = Level->viewports->getViewportContainer(tarrow);
    CameraBase* camera = view->getCam();
    auto overlay = view->getPlayerUICanvas()->overlay;
    bool outside = false;
    SUBCASE("from the mine") { tarrow->setPosition({0, 200}); }
    SUBCASE("from outside") { tarrow->setPosition({150, -40}), outside = true; }
    // In the mine, the camera gets six seconds to follow the Tarrow down, so that it has a way to
    // come home.
    night.seconds(outside ? 0 : 6);
    Data->apply("team1.kolv.health", 0);
    night.seconds(0.5);
    CHECK_FALSE(view->getPlayerUICanvas()->getHud()->isIn);
    CHECK(tarrow->isVisible() == !outside);
    CHECK_FALSE(overlay->isVisible());
    night.seconds(12);
    CHECK(std::abs(camera->position().x) < 10);
    CHECK(std::abs(camera->position().y + 75) < 10);
    CHECK(overlay->isVisible());

    Map* map = Level->map;
    auto cells = map->getTileData().getUsedBiomeCells();
    CHECK(cells.size() % 40 != 0);
    stage->revealAllMap();
    night.seconds(1);
    // Asks for each used cell, so a single one left dark fails the test.
    for (Vec2i cell : cells) CHECK(map->getVisibleTileCoords().contains(cell));
}

TEST_CASE("the landscape is in its place after a run that is lost from the mine") {
    auto places = [](bool fromTheMine) { // places of the backdrop's layers, seven seconds after the loss
        Night night;
        night.start();
        night.seconds(3);
        if (fromTheMine) Tarrows->first()->teleport({0, 250}), night.seconds(6);
        Data->apply("team1.kolv.health", 0);
        night.seconds(7);
        // Holds plain numbers, as night and its level end when the lambda returns.
        std::vector<double> all;
        tree().each<ParallaxBG>("ParallaxBG", [&](ParallaxBG& land) {
            for (auto& layer : land.children())
                if (land.enabled) all.push_back(layer->as2D()->position().y);
        });
        return all;
    };
    auto expected = places(false), seen = places(true);
    // Two empty lists would be equal and prove nothing, and the loop needs equal sizes to use one
    // index for both.
    REQUIRE(!expected.empty());
    REQUIRE(seen.size() == expected.size());
    for (size_t i = 0; i < seen.size(); ++i) CHECK(std::abs(seen[i] - expected[i]) < 20);
}
