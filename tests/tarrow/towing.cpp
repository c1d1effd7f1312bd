// The loads that the first Tarrow tows, and how they hang on its lines.
#include "content/drop/Drop.h"
#include "content/drop/DropTarget.h"
#include "content/tarrow/carryline/CarryLine.h"
#include "tests/tarrow/Pit.h"

// Checks which drop a Tarrow takes, which load it lets go, and how far a line gives before it
// sounds and snaps. Each test puts drops at known places around the Tarrow, lets it pick up, tow
// or fly, and then asks the loads whether they are still carried. Some tests set the loads down by
// hand, so that the length of a line is known exactly.
TEST_CASE("the nearest drop in reach lights up; a press picks it up, and holding the key takes more ore") {
    Pit pit;
    auto near = spawn("iron", pit.at(9, 0)), far = spawn("sand", pit.at(-20, 0)),
         other = spawn("relic", pit.at(0, -12)), outside = spawn("iron", pit.at(60, 0));
    pit.steps(4);
    CHECK(near->focussed);
    CHECK(!far->focussed);
    pit.tarrow->pickupHold();
    CHECK(near->isCarriedBy(pit.tarrow));
    CHECK(!near->focussed);
    pit.steps(1);
    // Holding takes only ore, so the sand at 20 goes before the relic at 12. The next hold finds
    // nothing, as the iron at 60 is out of reach; the relic needs a press.
    pit.tarrow->pickupHold();
    CHECK(far->isCarriedBy(pit.tarrow)); // chosen though the relic is nearer
    pit.steps(1);
    CHECK(!pit.tarrow->pickupHold());
    pit.tarrow->pickupHoldStopped();
    CHECK(pit.tarrow->pickupHit());
    CHECK(other->isCarriedBy(pit.tarrow));
    CHECK(!outside->isCarried());
    CHECK(pit.plays("CarryLine"));

    pit.tarrow->attachCarryInternal(other); // a late answer of the host changes nothing
    pit.tarrow->dropCarryInternal(outside);
    CHECK(pit.takeErrors().empty());
    CHECK(pit.tarrow->carriedCarryables.size() == 3);
    CHECK(pit.trial->child<CarryLine>());
    while (pit.tarrow->dropHold()) pit.steps(1);
    CHECK(!pit.plays("CarryLine"));
    CHECK(!pit.trial->child<CarryLine>());
}

TEST_CASE("a press of the drop key lets go of the farthest load") {
    Pit pit;
    pit.tarrow->externallyMoved = true;
    auto load = pit.tow(3);
    // Loads 1 and 2 both hang 30 away, so distance alone doesn't settle it: the one below the
    // Tarrow must go. No step runs before the key, so the lines can't move the loads first.
    Vec2 places[] = {{0, 20}, {0, 30}, {0, -30}};
    for (int i = 0; i < 3; ++i) load[size_t(i)]->setPosition(pit.at(places[i].x, places[i].y));
    pit.tarrow->dropHit();
    CHECK(load[0]->isCarried());
    CHECK(!load[1]->isCarried());
    CHECK(load[2]->isCarried());
}

TEST_CASE("a line is heard when it stretches, and snaps") {
    Pit pit;
    auto load = pit.tow(1)[0];
    auto& stretch = *pit.tarrow->child<Sound>("CarryLineStretch");
    load->setFrozen(true); // as if the load were stuck behind a rock
    load->setPosition(pit.at(104, 0));
    pit.steps(1);
    CHECK(!stretch.shouldPlay);
    load->setPosition(pit.at(106, 0));
    pit.steps(1);
    CHECK(stretch.shouldPlay);
    // The line stretches from 105 to 150. At 106 it has used 1 of these 45 units, which leaves
    // 44/45 and gives a pitch of about 1.037; at 151 it snaps.
    CHECK(stretch.pitch() == doctest::Approx(1 + (1 - std::pow(44.0 / 45, 1 / 0.6))).epsilon(0.001));
    CHECK(load->isCarried());
    load->setPosition(pit.at(151, 0));
    pit.steps(1);
    CHECK(!load->isCarried());
    CHECK(pit.plays("CarryLineBreak"));
    pit.steps(1);
    CHECK(!stretch.shouldPlay);
}

TEST_CASE("a load follows through a bend and stays near") {
    Pit pit;
    pit.usePreviewValues();
    auto load = pit.tow(5);
    for (Vec2 way : {Vec2(1, 0), Vec2(0, -1), Vec2(-1, 0), Vec2(0, 0)}) {
        pit.fly(way);
        pit.seconds(1);
        for (auto drop : load) {
            CHECK(drop->isCarried());
            CHECK(drop->globalPosition().distanceTo(pit.tarrow->globalPosition()) < 105);
        }
    }
}

TEST_CASE("ore in a hole beside the way comes along, although it is pulled against the rock") {
    Pit pit({"1111111111111", "1.......T1111", "11111111.1111", "11111111..111", "1111111111111"});
    pit.usePreviewValues();
    const Vec2 hole = pit.tarrow->globalPosition() + Vec2(0, 2 * TILE_SIZE);
    std::vector<Carryable*> ore;
    for (Vec2 place : {Vec2(12, -1), Vec2(4, 6), Vec2(-6, 4), Vec2(23, -6), Vec2(20, 6), Vec2(30, 1)})
        ore.push_back(spawn("iron", hole + place));
    pit.seconds(0.5);
    ore.resize(4); // the Tarrow leaves the others there
    for (auto lump : ore) pit.tarrow->attachCarry(lump);
    pit.fly({-1, 0});
    pit.seconds(0.4);
    pit.fly({});
    pit.seconds(0.6);
    // One tile above the hole's centre is the middle of the shaft, so each towed lump must have
    // left the hole, though its line pulls it left against the rock.
    for (auto lump : ore) CHECK(lump->globalPosition().y < hole.y - TILE_SIZE);
}

TEST_CASE("a Tarrow lets go of a load that becomes independent") {
    Pit pit;
    auto load = pit.tow(2);
    load[0]->setIndependent(true);
    pit.steps(2);
    CHECK(!load[0]->isCarried());
    CHECK(load[1]->isCarried());
    // The load is free after two steps, but its line gets another 0.2 seconds to go.
    pit.seconds(0.2);
    CHECK(pit.tarrow->carryLines.size() == 1);
}
