/*
 * Finds the scenes that are tools by making each one briefly, then runs them one after another in
 * fresh games.
 */
#include "engine/scene/Scene.h"
#include "game/stage/StageManager.h"
#include "tests/tools/Bench.h"
#include "tool/shared/Tool.h"

TEST_CASE("every tool opens alone and runs without an error") {
    std::vector<std::string> tools;
    {
        Game game;
        makeServices(game);
        for (auto& scene : scenesIn("tool"))
            if (Node* made = makeScene(scene)) {
                if (as<Tool>(made)) tools.push_back(scene);
                // The node was never put into a tree, so it must be freed by hand.
                made->free();
            }
    }
    // Without this, an empty list would let the loop below pass without opening anything.
    CHECK(tools.size() > 4);
    for (auto& scene : tools) {
        CAPTURE(scene);
        Game game;
        makeServices(game);
        REQUIRE(showAlone(scene));
        game.seconds(10);
    }
}

TEST_CASE("a stage that is opened alone becomes the current stage, as in the game") {
    Game game;
    makeServices(game);
    REQUIRE(showAlone("stages/title/TitleStage"));
    game.seconds(3);
    CHECK(StageManager->isInTitle());
}
