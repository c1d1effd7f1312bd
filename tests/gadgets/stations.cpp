// The stations in the two rooms below a Kolv, and the shaft between the rooms.
#include "content/gadgets/CellarGadget.h"
#include "content/kolv/Kolv.h"
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/map/tile/Tile.h"
#include "content/shared/Carryable.h"
#include "content/shared/Usable.h"
#include "engine/physics/MovedBody.h"
#include "engine/physics/Shape.h"
#include "engine/scene/Scene.h"
#include "game/Tarrows.h"
#include "systems/data/Data.h"
#include "tests/level/Night.h"

namespace {
// A bare station that accepts each kind of use, so the tests see how the Kolv places it and which
// station a player reaches. side is negative to the left of the Kolv and positive to the right.
class Trough : public CellarGadget, public UsedByTarrows {
    NODE(Trough, CellarGadget)
public:
    bool canFocusUse(Tarrow*) override { return true; }
    bool useHit(Tarrow*) override { return true; }
    bool useHold(Tarrow*) override { return true; }
    bool isLit() const { return child<Usable>()->focussed; }
    double side() const { return globalPosition().x - Level->getKolv("team1")->globalPosition().x; }
};
REGISTER(Trough, c) {}

struct Cellar : Night {
    Cellar() {
        // Has to be set before start, since the level is built from this data.
        spoil = [](LevelStartData& data) { // opens the shaft
            data.tileData->setHardnessv({0, -1}, HARDNESS_SOFT);
            data.tileData->setResourcev({0, -1}, TILE_EMPTY);
        };
        start();
        seconds(3);
        for (int y = 0; y < 4; ++y)
            if (Tile* tile = Level->map->getTile({0, y}))
                tile->hit({0, 1}, tile->health + 1, "team1"), steps(2);
    }
    // The Kolv chooses the place within the cellar: the first trough goes to the left and the
    // second to the right. The two steps let it settle before a test asks for its side.
    Trough* build() {
        auto trough = makeScene<Trough>("tests/gadgets/Trough");
        Level->getKolv("team1")->addGadget(trough, "team1", "cellar");
        steps(2);
        return trough;
    }
};
} // namespace

TEST_CASE("a player in the shaft reaches the station on the nearer side, never both") {
    Cellar cellar;
    Trough *left = cellar.build(), *right = cellar.build();
    CHECK((left->side() < 0 && right->side() > 0));
    Tarrow* tarrow = Tarrows->first();
    for (double y : {42, 54, 66})
        for (int lean : {0, 3, 4, 0, -3, -4, 4, -4, 0}) {
            CAPTURE(lean);
            tarrow->teleport(Vec2(lean, y));
            cellar.steps(4);
            CHECK(left->isLit() == (lean < 0));
            CHECK(right->isLit() == (lean > 0));
        }
}

TEST_CASE("what stations hand out falls into the mine") {
    Cellar cellar;
    std::vector<Carryable*> drops;
    // Both stations are built before the first drop appears, because the list is evaluated before
    // the loop begins.
    for (Trough* each : {cellar.build(), cellar.build()})
        for (auto type : {"iron", "water", "sand"}) {
            drops.push_back(Level->drops->networkSpawn(
                {.type = type, .position = each->child<Node2D>("Output")->globalPosition()}));
            cellar.seconds(0.5);
        }
    cellar.seconds(2);
    for (auto drop : drops) {
        CAPTURE(drop->type);
        CHECK(drop->globalPosition().y > 84);
    }
}

TEST_CASE("a box slides down the shaft along either wall without a stop") {
    Cellar cellar;
    for (double side : {-1, 1}) {
        auto box = make<MovedBody>();
        box->add(make<Shape>())->setSize({12, 12});
        // The box is in no layer itself and collides with what is in layer 1.
        box->setLayers(0);
        box->setMask(layerBit(1));
        box->setPosition({side * 2, -4});
        tree().root()->add(box);
        cellar.steps(1);
        for (int step = 0; step < 90 && box->position().y < 120; ++step) {
            double before = box->position().y;
            // Set anew for each step, because sliding along a wall can change the velocity. The
            // sideways part keeps pressing the box against the wall while it falls.
            box->setVelocity({side * 90, 90});
            box->moveAndSlide(STEP);
            cellar.steps(1);
            CAPTURE(before);
            CHECK(box->position().y > before + 0.5);
        }
        // The loop also ends after 90 steps, so this tells a box that got through from one that
        // was merely slow.
        CHECK(box->position().y >= 120);
    }
}

TEST_CASE("a gadget moves aside for the second seat, and comes back when the seat goes") {
    Cellar cellar;
    Trough* trough = cellar.build();
    double output = trough->child<Node2D>("Output")->globalPosition().x;
    CHECK(trough->side() < 0);
    for (bool seat : {true, false}) {
        Data->apply("team1.kolv.secondarystation", seat);
        cellar.steps(2);
        CHECK((trough->side() > 0) == seat);
        // The gadget changes sides but its output must not, so what it hands out still falls at
        // the same place.
        CHECK(trough->child<Node2D>("Output")->globalPosition().x == output);
    }
}
