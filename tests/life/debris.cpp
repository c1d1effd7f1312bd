// Pictures that burst: the pieces cover the whole picture, fly off, and end.
#include "content/effects/debris/ExplodeObject.h"
#include "content/effects/debris/FakeExplosionParticles.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/Services.h"
#include "tests/Game.h"

namespace {
struct Trial : Game {
    Trial() {
        makeServices(*this);
        scene = root()->add(makeScene<Node2D>("content/effects/debris/DebrisTrial"));
        scene->join("world"); // the pieces stand still in a pause
        thing = scene->child<ExplodeObject>("Case");
        steps(2);
    }
    // Null until detonate() has made the container and null again once the pieces have ended, so
    // it is looked up each time.
    Node2D* pieces() { return scene->child<Node2D>("Case_blocks_container"); }
    Node2D* scene;
    // Weak, because the object goes after its burst while the scene stays.
    Weak<ExplodeObject> thing;
};
} // namespace

TEST_CASE("the pieces of a burst picture cover it, fly up, fall and disappear") {
    Trial trial;
    trial.thing->detonate();
    REQUIRE(trial.pieces());
    // Six rows of six: the picture is 48 wide, so a piece is 8 by 8, and the areas add up to 36 *
    // 64 = 2304.
    CHECK(trial.pieces()->children().size() == 36);
    double covered = 0;
    Rect all;
    for (auto& piece : trial.pieces()->children()) {
        Vec2 size = piece->child<Sprite>()->size(), at = piece->as2D()->position() - size / 2;
        covered += size.x * size.y;
        // The sum equals the piece's own area only at the first piece, so that one starts the box
        // and the others are merged into it.
        all = covered == size.x * size.y ? Rect(at, size) : all.merged(Rect(at, size));
    }
    CHECK(covered == 48 * 48);
    CHECK(all == Rect(-24, -24, 48, 48));
    auto height = [&] {
        double sum = 0;
        for (auto& piece : trial.pieces()->children()) sum += piece->as2D()->position().y;
        return sum / 36;
    };
    trial.seconds(0.2);
    // y grows downwards, so the mean is negative while the pieces are above the centre and
    // positive once they have fallen below it.
    CHECK(height() < -20);
    GameWorld->pause(true);
    double held = height();
    trial.seconds(1);
    CHECK(height() == held);
    GameWorld->unpause();
    trial.seconds(2);
    CHECK(height() > 0);
    trial.seconds(4.2);
    CHECK(!trial.pieces());
    CHECK(!trial.thing);
    CHECK(trial.scene->isInTree());
    CHECK(!trial.scene->child("Burst"));
}

TEST_CASE("a picture that can't be cut into its pieces logs one error and stays whole") {
    for (int count : {5, 12}) {
        Trial trial;
        trial.thing->blocksPerSide = count;
        // The object was already readied with the count from its scene, so onReady() has to run
        // again for the new one.
        trial.thing->onReady();
        CHECK(trial.takeErrors().size() == 1);
        trial.thing->detonate();
        trial.steps(2);
        CHECK(!trial.pieces());
        CHECK(trial.thing->isVisible());
    }
}
