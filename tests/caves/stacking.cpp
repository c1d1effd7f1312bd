/*
 * Runs the stacking game by itself, first left alone and then with two towers of iron built
 * through the drops service, and reads the height from the label in its goal area.
 */
#include "content/map/drops/Drops.h"
#include "content/shared/Carryable.h"
#include "content/stacking/StackingGame.h"
#include "engine/physics/Area.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Label.h"
#include "game/Level.h"
#include "game/Services.h"
#include "tests/Game.h"

TEST_CASE("the stacking game drops iron while the place below is empty, and shows a tower's height") {
    Game game;
    makeServices(game);
    auto stacking = game.root()->add(makeScene<StackingGame>("content/stacking/StackingGame"));
    game.seconds(10);
    CHECK(Level->drops->drops.size() == 1); // the piece of iron below the spout
    auto goal = stacking->child<Area>("GoalArea");
    auto board = goal->child<Label>("Label");
    CHECK(board->text().empty());
    // lets pieces go one after the other, each a little above the last
    auto build = [&](int count, double x) {
        for (int i = 0; i < count; ++i) {
            Level->drops->networkSpawn({.type = "iron", .position = goal->toGlobal({x, -7 - 11.1 * i})})
                ->setRotation(0);
            // Lets each piece settle before the next is laid on it.
            game.seconds(1);
        }
    };
    build(3, -40);
    CHECK(board->text() == "height: 27");
    // The second tower stands 100 units to the side, and the board has to show the taller of the
    // two.
    build(8, 60);
    CHECK(board->text() == "height: 83");
}
