// The drilling rig below the Kolv: how fast it sinks, where it stops, and its side drillers.
#include "content/gadgets/minedriller/Drill.h"
#include "content/gadgets/minedriller/DrillShaft.h"
#include "content/gadgets/minedriller/SideDriller.h"
#include "content/gadgets/minedriller/TileToucher.h"
#include "content/shared/LightLineOfSight.h"
#include "content/shared/StateSynchronizer.h"
#include "content/tarrow/tarrow3/Tarrow3.h"
#include "content/tarrow/tarrow4/Tarrow4.h"
#include "content/tarrow/tarrow4/Tentacles.h"
#include "tests/gadgets/Quarry.h"

namespace {
// A quarry whose gadget is the drilling rig. The rig belongs to the map; `rig` just points to it.
// The settings go in under team1.drill, and the rig picks them up in the steps that follow.
struct Site : Quarry {
    explicit Site(std::shared_ptr<MapData> mine = field({})) : Quarry(std::move(mine), "drillingrig") {
        rig = Level->map->descendant<Drill>("team1-*");
        REQUIRE(rig);
    }
    Drill* rig;
    static void set(const char* key, const Value& value) {
        Data->apply(std::string("team1.drill.") + key, value);
    }
    // The row of the cell in which the first shaft's head is, worked out from its place in the
    // world.
    int depth() const { return Level->map->getTileCoord(rig->shafts[0]->head->globalPosition()).y; }
    // Moves the rig's head down to the given row.
    void sink(int row) {
        // Starts from the head's present motion, so everything except its position is kept. Row 5
        // gives a height of 5 * 24 - 1 = 119, one pixel above that row's top edge.
        TileToucher::Motion motion = rig->shafts[0]->head->motion();
        motion.position = {0, row * 24.0 - 1};
        rig->shafts[0]->head->setMotion(motion);
        steps(2);
    }
    SideDriller* sideDriller() {
        // The head goes down first, so that there is a shaft along which the side driller can
        // move. at() throws if none has appeared after the two seconds.
        sink(Quarry::DEEP);
        set("sides", 1);
        seconds(2);
        return rig->sideDrillers.at(0);
    }
    // Adds a second player at a place.
    template <class T> static T* friendAt(Vec2 place, const std::string& kind) {
        auto tarrow = as<T>(GameWorld->addUpgrade(kind, "player2")["tarrow"]);
        REQUIRE(tarrow);
        // The ids must be set before the Tarrow is registered and initialised, since both of these
        // steps work with the Tarrow as it is by then.
        tarrow->playerId = "player2", tarrow->teamId = "team1";
        tarrow->setPosition(place);
        Tarrows->registerTarrow(tarrow);
        tarrow->init();
        return tarrow;
    }
};
} // namespace

TEST_CASE("the drilling rig sinks a cell in about 20 seconds, through any rock, down to the mine's edge") {
    constexpr int DEEP = Quarry::DEEP;
    // Puts a border tile into the rig's way. It stops a side driller's arms in the next test, but
    // the main drill must get through it.
    std::map<Vec2i, int> cells{{{0, DEEP + 3}, TILE_BORDER}};
    Site site(Quarry::field(cells));
    site.sink(DEEP + 1);
    double last = 0, time = 0;
    std::vector<double> times;
    for (int row = DEEP + 1; row < DEEP + 6; ++row) {
        while (!Level->map->isTileEmpty({0, row}) && time - last < 60) site.seconds(0.5), time += 0.5;
        // Stores how long this row took and moves `last` on in one go: with `last` at 20 and
        // `time` at 41.5, the row took 21.5 seconds. A row that never opens is given up after 60
        // and fails the range below.
        times.push_back(time - std::exchange(last, time));
    }
    // Leaves out the first row, as the head was placed there by hand and doesn't drill a full
    // cell.
    for (size_t i = 1; i < times.size(); ++i) CHECK((times[i] >= 14 && times[i] <= 26));
    // At about 20 seconds a cell, 120 seconds would be enough for six rows, yet the rig may not
    // get past row 32, whose tile has to remain.
    site.sink(30);
    site.seconds(120);
    CHECK(site.depth() <= 32);
    CHECK(Level->map->getTile({0, 32}));
}

TEST_CASE("a side driller's arms stop at rock that they can't break, and their lights go off") {
    constexpr int ROW = 5;
    Site site(Quarry::field({{{3, ROW}, TILE_BORDER}, {{-4, ROW}, TILE_BORDER}}));
    site.sink(Quarry::DEEP);
    Site::set("sidetimepertile", 2), Site::set("sidedrillcooldown", 0.2), Site::set("extensionspeed", 60);
    Site::set("sides", 1);
    site.steps(3);
    SideDriller* driller = site.rig->sideDrillers.at(0);
    // The middle of the row: 5 * 24 + 12 = 132.
    driller->placeAt(ROW * 24 + 12);
    site.seconds(60);
    auto opened = Quarry::opened();
    std::erase_if(opened, [](Vec2i cell) { return cell.x == 0; }); // the rig's own shaft
    // Each arm ends one cell before its border tile: the left one at -3, because of the border at
    // -4, and the right one at 2, because of the border at 3.
    CHECK(opened == std::set<Vec2i>{{-3, ROW}, {-2, ROW}, {-1, ROW}, {1, ROW}, {2, ROW}});
    for (std::string side : {"Left", "Right"}) {
        CHECK_FALSE(driller->child<Node2D>("Lamp" + side)->isVisible());
        CHECK_FALSE(driller->child<LightLineOfSight>("Head" + side + "/Light")->isLightActive());
    }
    // Taking the upgrade back must also remove the driller that is already there.
    Site::set("sides", 0);
    site.steps(2);
    CHECK(site.rig->sideDrillers.empty());
}

TEST_CASE("a side driller moves with the player who holds it, and then rests at the nearest cell") {
    // A cell is 24 high and its middle lies 12 below its top. Heights 30 and 47 are both in the
    // cell from 24 to 48, with its middle at 36; 48 already belongs to the next one.
    CHECK(SideDriller::getClampedTilePosition(30) == 36);
    CHECK(SideDriller::getClampedTilePosition(47) == 36);
    CHECK(SideDriller::getClampedTilePosition(48) == 60);
    Site site;
    site.sink(Quarry::DEEP);
    Site::set("sides", 1);
    site.seconds(20); // until the arms are out
    SideDriller* driller = site.rig->sideDrillers.at(0);
    Tarrow* tarrow = Tarrows->first();
    double start = driller->position().y;
    tarrow->teleport(driller->globalPosition() + Vec2(4, 0));
    site.steps(5);
    site.press("ui_select");
    site.seconds(1);
    CHECK(driller->grabber == tarrow);
    // The arms have to be drawn in before the driller can move, or they would be dragged through
    // rock.
    CHECK(driller->areSidesRetracted());
    site.press("ui_up");
    site.seconds(1);
    CHECK(driller->position().y < start - 20);
    site.release("ui_up"), site.release("ui_select");
    site.seconds(2);
    CHECK_FALSE(driller->grabber);
    CHECK(std::abs(driller->position().y - SideDriller::getClampedTilePosition(driller->position().y)) < 0.5);

    Dict saved = site.rig->serialize();
    double y = driller->position().y;
    // Moves the driller away from its saved place, so that only loading can bring it back there.
    driller->placeAt(60);
    site.rig->deserialize(saved);
    CHECK(driller->position().y == doctest::Approx(y));
}

TEST_CASE("a side driller that a player lets go of can be held by the next one, but not by another team") {
    Site site;
    SideDriller* driller = site.sideDriller();
    Tarrow *first = Tarrows->first(), *other = Site::friendAt<Tarrow>({}, "tarrow1");
    // The first player holds on for six steps, while the second one tries all the time. The grip
    // doesn't end with the last call of useHold but a little later, so at step 6 the first player
    // still has it. Once it has run out, the second player's next try succeeds.
    for (int step = 0; step < 60; ++step) {
        if (step < 6) CHECK(driller->useHold(first));
        driller->useHold(other);
        site.steps(1);
        if (step == 6) CHECK(driller->grabber == first);
    }
    CHECK(driller->grabber == other);
    // Nobody calls useHold in this second, so the driller is free again. Then the team is the one
    // thing that changes.
    site.seconds(1);
    CHECK(driller->canFocusUse(other));
    other->teamId = "team2";
    CHECK_FALSE(driller->canFocusUse(other));
    CHECK_FALSE(driller->useHold(other));
}

TEST_CASE("a jumper rides on a side driller as soon as its player presses the key") {
    Site site;
    SideDriller* driller = site.sideDriller();
    auto jumper = Site::friendAt<Tarrow3>(driller->globalPosition(), "tarrow3");
    site.steps(2);
    site.press("tarrow3_pickup"); // the ride lasts as long as this key is held
    jumper->useHold();
    // Checked before any step has run: the ride begins within the call itself.
    CHECK(jumper->drillClimbActive);
    CHECK(driller->grabber == jumper);
    double start = driller->position().y;
    jumper->moveDirectionInput = {0, 1};
    site.seconds(1.5);
    CHECK(driller->position().y > start + 40);
    // Driller and rider move down together. They may be up to 15 pixels apart, but the rider must
    // not get below the deepest place that the driller can reach.
    CHECK(std::abs(driller->globalPosition().y - jumper->globalPosition().y) < 15);
    CHECK(jumper->globalPosition().y <= driller->deepest());
    site.release("tarrow3_pickup");
    site.seconds(0.5);
    CHECK(!jumper->drillClimbActive);
    CHECK(!driller->grabber);
}

TEST_CASE("one of the fourth Tarrow's arms stays at the side driller's handle while the player holds it") {
    Site site;
    SideDriller* driller = site.sideDriller();
    auto tarrow = Site::friendAt<Tarrow4>(driller->globalPosition(), "tarrow4");
    site.seconds(1);
    // An arm counts if its claw has a firm hold and is less than 4 pixels from the driller's
    // middle.
    auto isAtHandle = [&](auto arm) {
        return arm->isGrounded() && arm->getClawPos().distanceTo(driller->globalPosition()) < 4;
    };
    double start = driller->position().y;
    tarrow->moveDirectionInput = {0, 1};
    for (int step = 0; step < 90; ++step) {
        // The hold has to be renewed in every step. Without these calls the driller is let go, as
        // the end of the test shows.
        CHECK(driller->useHold(tarrow));
        site.steps(1);
        // The arm gets the first 30 steps to reach the handle. After that it must be one arm at
        // every step, neither none nor a second.
        if (step > 30) CHECK(std::ranges::count_if(tarrow->tentacles->tentacles, isAtHandle) == 1);
    }
    CHECK(driller->position().y > start + 24);
    tarrow->moveDirectionInput = {};
    site.seconds(1);
    CHECK(!driller->grabber);
    CHECK(std::ranges::count_if(tarrow->tentacles->tentacles, isAtHandle) == 0);
}

TEST_CASE("the rig's magnetic shaft holds drops in place, and its pulling arms bring ore to the shaft") {
    Site site;
    site.sink(Quarry::DEEP);
    // Returns where the ore is two seconds after it appeared. In the plain shaft it falls more
    // than 60 pixels in that time; in the magnetic one it moves less than 10.
    auto drop = [&](Vec2 place) {
        auto ore = Level->drops->networkSpawn({.type = "iron", .position = place});
        site.seconds(2);
        return ore->globalPosition();
    };
    Vec2 high = Quarry::at({0, 6});
    CHECK(drop(high).y > high.y + 60);
    Site::set("magnetic", true);
    site.steps(3);
    CHECK(drop(high).distanceTo(high) < 10);

    // The magnet is switched off again, so that it can't hold the ore that the arms are meant to
    // pull.
    Site::set("magnetic", false), Site::set("resourcepull", true);
    Site::set("sidetimepertile", 1), Site::set("sidedrillcooldown", 0.2), Site::set("extensionspeed", 60);
    Site::set("sides", 1);
    site.steps(2);
    double y = site.rig->sideDrillers.at(0)->globalPosition().y;
    site.seconds(25);
    // The ore starts 60 pixels to the side, at the driller's height, and has to get at least half
    // of the way to the shaft.
    CHECK(drop({60, y}).x < 30);
}

TEST_CASE("the drilling rig's wide shaft is three cells wide") {
    Site site;
    site.sink(Quarry::DEEP);
    Site::set("widetunnel", true), Site::set("extensionspeed", 60), Site::set("maindrillcooldown", 0);
    site.seconds(60);
    CHECK(site.rig->shafts.size() == 3);
    // Row 1 is far above the place to which the head was moved, so the two outer shafts must have
    // been cut from the top.
    for (int x : {-1, 1}) CHECK(Level->map->isTileEmpty({x, 1}));
}

TEST_CASE("a side driller ignores a goal that isn't a finite number") {
    Site site;
    site.sink(Quarry::DEEP);
    Site::set("sides", 1);
    site.seconds(1);
    SideDriller* driller = site.rig->sideDrillers.at(0);
    // Sends a goal through the same bytes that a joining machine would read. The old goal is put
    // back before reading, so a value that is turned down leaves exactly that one behind.
    auto take = [&](double goal) {
        PackedByteStream out;
        double before = std::exchange(driller->goalPos, goal);
        driller->writeTo(out);
        driller->goalPos = before;
        auto in = PackedByteStream::fromBytes(out.data);
        driller->child<StateSynchronizer>()->setInitialData(in);
        return driller->goalPos;
    };
    double place = driller->goalPos;
    for (double nonsense : {double(NAN), double(INFINITY)}) CHECK(take(nonsense) == place);
    // An ordinary goal, one cell further down, does get through, so the checks above don't pass
    // just because nothing is read.
    CHECK(take(place + 24) == place + 24);
}
