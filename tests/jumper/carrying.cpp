// The third Tarrow, the jumper, tows loads and sends them home with a carrier blade.
#include "content/kolv/Kolv.h"
#include "content/map/tile/Tile.h"
#include "content/shared/WeakList.h"
#include "game/Tarrows.h"
#include "game/loadout/Loadout.h"
#include "tests/jumper/Haul.h"
#include "tests/level/Night.h"

namespace {
using State = KunaiCarrier::State;
// The jumper starts at T, in the bottom open row, with three open rows between it and the ceiling.
// Loads thrown up or sideways from here reach rock quickly.
const Rows ROOM{"11111111111111111111111", "1.....................1", "1.....................1",
                "1.....................1", "1..........T..........1", "11111111111111111111111"};
const Rows HALL{"11111111111111111111111", "1.....................1", "1.....................1",
                "1.....................1", "1.....................1", "1..........T..........1",
                "11111111111111111111111"}; // high enough for loads that hang below each other

// Sends two carriers, the second of which hangs on the first.
std::pair<KunaiCarrier*, KunaiCarrier*> sendTwo(Haul& haul) {
    // This setting comes before both throws, as the second carrier has to end on the first one's
    // load and not on rock.
    haul.set("tarrow3.rocketcarrier", true);
    haul.load(3);
    KunaiCarrier* first = haul.send({0, -1});
    haul.seconds(1);
    // The second throw goes the same way as the first, so it only meets the first row if that row
    // already hangs still from the ceiling.
    REQUIRE(first->state == State::OnRock);
    haul.load(1);
    haul.send({0, -1});
    haul.seconds(1);
    auto all = carriers();
    REQUIRE(all.size() == 2);
    // The order in which carriers() lists them isn't relied on: the second one is whichever isn't
    // the pointer kept from the first throw.
    KunaiCarrier* second = all[0] == first ? all[1] : all[0];
    REQUIRE(second->state == State::OnLoad);
    return {first, second};
}
} // namespace

// Five drops are put down with the limit at four. The first four are taken and the fifth stays
// free, so the row reads ore[3], ore[2], ore[1], ore[0] from the front.
TEST_CASE("a jumper takes the drops that it runs over, up to its limit, the newest in front") {
    Haul haul(ROOM);
    auto ore = haul.load(5);
    CHECK(haul.towed() == 4);
    CHECK(!ore[4]->isCarried());
    CHECK(haul.jumper->carriedCarryables[0].get() == ore[3]);
    // The throw key has to be down before the drop is let go, or the jumper, standing right beside
    // it, could take it again and the count would be back at 4.
    haul.jumper->pressingThrow = true;
    haul.jumper->dropCarry(ore[3]);
    haul.seconds(0.3);
    CHECK(haul.towed() == 3); // the jumper takes nothing while the throw key is held
    // A drop that leaves the line must get its normal collision back: it collides with other drops
    // again and is off the layer for carried ones.
    CHECK(ore[3]->masksLayer(Const::LAYER_DROP_COLLISION));
    CHECK(!ore[3]->isOnLayer(Const::LAYER_CARRIED_DROP_COLLISION));
}

TEST_CASE("a jumper loses none of ten towed drops, over steps, round corners or on its hook") {
    Haul haul({"1111111111111111111111111", "1.......................1", "1.......................1",
               "1.......................1", "1...T...1.......11......1", "1111111111..1111111111111",
               "1111111111..1111111111111", "1111111111......111111111", "1111111111111111111111111"});
    // The limit is raised before loading, because the default of four would leave six of the ten
    // on the floor.
    haul.set("tarrow3.carrylimit", 10);
    haul.load(10);
    REQUIRE(haul.towed() == 10);
    // One round to the right and one to the left. Each has eight jumps of 0.6 seconds, so 4.8
    // seconds of hopping over the steps and the hole in the floor, followed by a swing on the
    // hook.
    for (int way = 0; way < 2; ++way) {
        std::string side = way == 0 ? "ui_right" : "ui_left";
        haul.press(side, 1);
        for (int jump = 0; jump < 8; ++jump) {
            haul.press("tarrow3_jump", 1);
            haul.seconds(0.25);
            haul.release("tarrow3_jump", 1);
            haul.seconds(0.35);
        }
        haul.release(side, 1);
        // The hook is aimed up and back against the run, to the left after running right, so that
        // the row is pulled round behind a jumper that turns.
        haul.jumper->aimDirectionInput = Vec2(way == 0 ? -1 : 1, -0.7).normalized();
        haul.press("tarrow3_rope", 1);
        haul.seconds(1.5);
        haul.release("tarrow3_rope", 1);
        haul.seconds(1);
    }
    CHECK(haul.towed() == 10);
}

TEST_CASE("a towed drop that gets stuck comes off the line, with those behind it") {
    Haul haul({"11111111111", "1...1.....1", "1...1T....1", "11111111111"});
    auto ore = haul.load(4);
    haul.jumper->pressingThrow = true; // the jumper takes nothing while the throw key is held
    // The row is ore[3], ore[2], ore[1], ore[0] from the front, so ore[1] is the third. Once it is
    // stuck, it and ore[0] behind it come off, which leaves two in tow.
    ore[1]->setGlobalPosition(haul.place() - Vec2(44, 0)); // the third load in the row is now behind the wall
    haul.seconds(1);
    CHECK(haul.towed() == 2);
    CHECK(ore[3]->isCarried());
    CHECK(!ore[0]->isCarried());
}

TEST_CASE("a thrown load sticks to the rock, and the next jumper takes as much of it as it can carry") {
    Haul haul(ROOM);
    auto ore = haul.load(4);
    KunaiCarrier* carrier = haul.send({-1, -0.3});
    REQUIRE(carrier);
    // The carrier takes the whole row at the moment of the throw, so the jumper tows nothing even
    // before the blade lands.
    CHECK(haul.towed() == 0);
    haul.seconds(1.5);
    CHECK(carrier->state == State::OnRock);
    CHECK(carrier->carriedCarryables.size() == 4);
    // The row is copied because the carrier's own list shrinks as the jumper takes from it. The
    // copy keeps the first order for the checks below.
    std::vector<Weak<Carryable>> row = carrier->carriedCarryables;
    haul.set("tarrow3.carrylimit", 2);
    // The limit is already 2 when the jumper comes near. It waits 60 pixels off for three steps
    // and then moves to 10 pixels from the carrier, where it takes loads from the front of the
    // row: row[0], then row[1].
    haul.jumper->setGlobalPosition(carrier->globalPosition() + Vec2(60, 0));
    haul.steps(3);
    haul.jumper->setGlobalPosition(carrier->globalPosition() + Vec2(10, 4));
    haul.steps(4);
    REQUIRE(haul.towed() == 2);
    CHECK(haul.jumper->carriedCarryables[0].get() == row[0].get());
    CHECK(haul.jumper->carriedCarryables[1].get() == row[1].get());
    CHECK(carrier->carriedCarryables.size() == 2);
    // The copied row still lists all four loads, so the test for the carrier skips the two that
    // the jumper now tows. Only the remaining two are dropped.
    for (auto& load : row) // a carrier ends once it holds nothing
        if (load->isCarriedBy(carrier)) Level->drops->networkDropFromAll(load);
    haul.steps(3);
    CHECK(carriers().empty());
}

TEST_CASE("a thrown load that hangs on another one flies on when that one is taken") {
    Haul haul(HALL);
    auto [first, second] = sendTwo(haul);
    // The loop walks a copy, as dropping a load takes it out of the carrier's list. With its last
    // load gone the first carrier ends, so the pointer to it isn't used afterwards.
    for (auto& load : std::vector(first->carriedCarryables)) Level->drops->networkDropFromAll(load);
    haul.seconds(2);
    CHECK(second->state == State::OnRock);
    CHECK(second->carriedCarryables.size() == 1);
}

TEST_CASE("a thrown load falls loose when the tile that holds it breaks") {
    Haul haul(ROOM);
    auto ore = haul.load(2);
    KunaiCarrier* carrier = haul.send({0.05, -1});
    haul.seconds(1.5);
    REQUIRE(carrier->state == State::OnRock);
    // The carrier sticks to the underside of the ceiling, so a point three pixels above it lies in
    // the tile that holds it.
    Tile* tile = Level->map->getTile(Level->map->getTileCoord(carrier->globalPosition() + Vec2(0, -3)));
    REQUIRE(tile);
    // The jumper steps 100 pixels aside first. If it stayed below, it could catch the falling ore,
    // and the check that ore[0] is carried by nobody would fail.
    haul.jumper->setGlobalPosition(haul.place() + Vec2(100, 0));
    tile->hit({}, 100, "team1");
    haul.seconds(1);
    CHECK(carriers().empty());
    CHECK(!ore[0]->isCarried());
    CHECK(ore[0]->masksLayer(Const::LAYER_DROP_COLLISION));
}

TEST_CASE("a save keeps thrown loads, in flight and at rest") {
    Haul haul(ROOM);
    haul.load(3);
    KunaiCarrier* carrier = haul.send({-1, -0.3});
    // The first round saves right after the throw, with the blade still in the air. The second
    // waits 1.5 seconds, so that the same load is saved at rest.
    for (bool flies : {true, false}) {
        INFO(flies);
        if (!flies) haul.seconds(1.5);
        // The state is read before the carrier comes back, and the pointer is replaced by the one
        // that comeBack returns, since the old carrier must not be used after that.
        State before = carrier->state;
        carrier = comeBack(carrier);
        haul.steps(5);
        CHECK(carrier->state == before);
        CHECK(carrier->carriedCarryables.size() == 3);
    }
    haul.seconds(2);
    CHECK(carrier->state == State::OnRock);
    CHECK(carrier->carriedCarryables.size() == 3);
}

TEST_CASE("a save restores a thrown load that hung on another one, or on rock that is gone") {
    Haul haul(HALL);
    auto [first, second] = sendTwo(haul);
    // In this order the second carrier comes back first and then sees the one it hangs on replaced
    // as well. It must still end up on the load, and neither row may lose a drop.
    second = comeBack(second); // the second one is restored first
    first = comeBack(first);
    haul.seconds(2);
    CHECK(second->state == State::OnLoad);
    CHECK(first->carriedCarryables.size() == 3);
    CHECK(second->carriedCarryables.size() == 1);

    for (auto& load : std::vector(second->carriedCarryables)) Level->drops->networkDropFromAll(load);
    haul.seconds(0.5);
    // The cell and the record are both taken while the carrier still exists, as freeNow() ends it.
    // The tile is broken only after that, so the record describes a hold on rock that is no longer
    // there.
    Vec2i cell = Level->map->getTileCoord(first->globalPosition() + Vec2(0, -3));
    Dict record = first->serialize();
    first->freeNow();
    Level->map->getTile(cell)->hit({}, 100, "team1");
    haul.seconds(0.5);
    first = restore(record, Level->map->getTilePos(cell) + Vec2(0, 13));
    haul.seconds(4);
    CHECK(first->state == State::OnRock); // the carrier has flown on and sticks to other rock
    CHECK(first->carriedCarryables.size() == 3);
}

namespace {
struct Home : Night {
    Tarrow3* jumper;
    Home() {
        spoil = [](LevelStartData& data) { playAs(data, "tarrow3", 10); };
        start();
        seconds(4);
        jumper = as<Tarrow3>(Tarrows->first());
        REQUIRE(jumper);
    }
    // Each drop gets two steps to be picked up by the jumper itself. If it wasn't, it is attached
    // directly, so a test can rely on the number of loads without depending on the pick-up.
    void load(int count, const char* type = "iron") {
        for (int i = 0; i < count; ++i) {
            Carryable* ore = put(jumper->globalPosition(), type);
            steps(2);
            if (!ore->isCarried()) jumper->attachCarry(ore);
            steps(3);
        }
    }
    // Puts the jumper into the shaft, with a drop of this type and two pieces of iron on its lines.
    void towFromShaft(const char* type) {
        jumper->setGlobalPosition(Level->map->getTilePos({0, 2}) + Vec2(0, 4));
        seconds(0.5);
        load(1, type);
        load(2);
        REQUIRE(jumper->carriedCarryables.size() == 3);
    }
    // Tests compare this with a value read before the delivery, since the stock needn't start at
    // zero.
    int64_t iron() const { return Data->getInventory("iron", "team1"); }
};
} // namespace

TEST_CASE("four drops come home within eight seconds, thrown from seven cells below or carried in") {
    for (bool byBlade : {true, false}) {
        INFO(byBlade);
        Home home;
        home.jumper->setGlobalPosition(Level->map->getTilePos({0, byBlade ? 7 : 2}) + Vec2(0, 4));
        home.seconds(0.5);
        home.load(4);
        REQUIRE(home.jumper->carriedCarryables.size() == 4);
        int64_t before = home.iron();
        if (byBlade) {
            Options->singleplayerUseGamepad = true;
            home.jumper->aimDirectionInput = {0, -1};
            home.jumper->deploySingleCarrier();
        } else
            home.jumper->setGlobalPosition({0, -5});
        double time = 0;
        // The stock is polled every 0.1 seconds for up to 12, though only 8 are allowed. A
        // delivery that takes 9 seconds thus fails with its real time in the message and not just
        // with a missing count.
        for (; time < 12 && home.iron() < before + 4; time += 0.1) home.seconds(0.1);
        MESSAGE("home in " << time << " s");
        CHECK(home.iron() == before + 4);
        CHECK(time < 8);
        home.seconds(1);
        CHECK(carriers().empty());
    }
}

TEST_CASE("the rest of a load that was saved in the middle of unloading comes home as well") {
    for (bool byLift : {false, true}) {
        INFO(byLift);
        Home home;
        if (byLift) GameWorld->addUpgrade("lift", "team1");
        // Both variants wait this long, which gives the lift time to be built in the one that has
        // it.
        home.seconds(8);
        home.jumper->setGlobalPosition(Level->map->getTilePos({0, 6}) + Vec2(0, 4));
        home.seconds(0.5);
        home.load(4);
        int64_t before = home.iron();
        Options->singleplayerUseGamepad = true;
        home.jumper->aimDirectionInput = {0, -1};
        home.jumper->deploySingleCarrier();
        State dock = byLift ? State::Lifting : State::Unloading;
        // The carrier is watched step by step to catch the moment when it is docked with two of
        // its four loads left. Saving then splits the delivery: two drops have left the carrier
        // and two come back with it.
        for (int i = 0; i < 600; ++i) {
            home.steps(1);
            auto all = carriers();
            if (!all.empty() && all[0]->state == dock && all[0]->carriedCarryables.size() == 2) break;
        }
        REQUIRE(carriers().size() == 1);
        comeBack(carriers()[0]);
        home.seconds(byLift ? 14 : 8);
        // Exactly four tells both errors apart from success: a lost drop would give 3 or less, and
        // one delivered both before and after the save would give 5.
        CHECK(home.iron() == before + 4);
        CHECK(carriers().empty());
    }
}

TEST_CASE("the lift raises a thrown load one drop at a time") {
    Home home;
    GameWorld->addUpgrade("lift", "team1");
    home.seconds(8); // until the lift has been built
    home.jumper->setGlobalPosition(Level->map->getTilePos({0, 7}) + Vec2(0, 4));
    home.seconds(0.5);
    home.load(4);
    REQUIRE(home.jumper->carriedCarryables.size() == 4);
    int64_t before = home.iron();
    Options->singleplayerUseGamepad = true;
    home.jumper->aimDirectionInput = Vec2(0.1, -1).normalized();
    home.jumper->deploySingleCarrier();
    home.steps(10);
    REQUIRE(carriers().size() == 1);
    CHECK(carriers()[0]->state == State::Lifting);
    // `most` keeps the largest fall in the count within one step. From 4 to 3 gives 1, while 3 to
    // 1 would give 2 and fail. The numbers are unsigned, so a count that rises wraps to a huge
    // value and fails too.
    size_t last = 4, most = 0;
    for (int i = 0; i < 300 && !carriers().empty(); ++i) {
        size_t left = carriers()[0]->carriedCarryables.size();
        most = std::max(most, last - left);
        last = left;
        home.steps(1);
    }
    CHECK(carriers().empty());
    CHECK(most == 1);
    home.seconds(10);
    CHECK(home.iron() == before + 4);
}

TEST_CASE("a jumper that walks in with a gadget and iron delivers each to its own place") {
    Home home;
    home.towFromShaft("gadget");
    int64_t before = home.iron();
    home.jumper->setGlobalPosition({0, -5});
    home.seconds(6);
    CHECK(home.iron() == before + 2);
    CHECK(carriers().empty());
    // A gadget that has already arrived is no longer among the drops, and then this loop has
    // nothing to check. One that is still there must be on its way by itself.
    for (auto& [uid, drop] : Level->drops->drops)
        // a find that hasn't arrived yet floats to its place by itself
        if (drop->type == "gadget") CHECK(drop->independent);
}

TEST_CASE("a load that is let go anywhere in the Kolv is taken in") {
    Home home;
    Data->apply("team1.kolv.secondarystation", true);
    home.seconds(0.5);
    Options->singleplayerUseGamepad = true;
    for (std::string_view from : {"the room beside the shaft", "a corner of the hall"}) {
        INFO(from);
        bool isBelow = from == "the room beside the shaft";
        home.jumper->setGlobalPosition({0, 50});
        home.steps(2);
        home.load(3);
        REQUIRE(home.jumper->carriedCarryables.size() == 3);
        int64_t before = home.iron();
        home.jumper->isInsideKolv = !isBelow; // set first, as entering would deliver the loads at once
        home.jumper->setGlobalPosition(isBelow ? Vec2(-30, 54) : Vec2(-34, -6));
        home.steps(2);
        // In the hall the loads are thrown off with a carrier. In the room beside the shaft
        // nothing is thrown: being there with the loads has to be enough.
        if (!isBelow) {
            home.jumper->aimDirectionInput = Vec2(-1, -1).normalized();
            home.jumper->deploySingleCarrier();
        }
        double time = 0;
        for (; time < 12 && home.iron() < before + 3; time += 0.1) home.seconds(0.1);
        MESSAGE("taken in after " << time << " s");
        CHECK(home.iron() == before + 3);
        home.seconds(1);
        CHECK(carriers().empty());
    }
}

TEST_CASE("a jumper that walks into the Kolv keeps a drop that the Kolv has no use for") {
    Home home;
    home.towFromShaft("mine");
    Vec2 below = home.jumper->globalPosition(), over(0, -12), beside(-26, -6);
    // The jumper is led from the shaft up into the hall and then aside, in about forty small moves
    // for each leg. It therefore passes through the places in between, where a single jump to the
    // goal would skip them.
    for (auto& [from, to] : {std::pair(below, over), std::pair(over, beside)})
        for (double share = 0; share <= 1; share += 0.025) {
            home.jumper->setGlobalPosition(from.lerp(to, share));
            home.steps(1);
        }
    home.seconds(4);
    // Of the three loads only the mine may be left, so the two pieces of iron must have come off
    // the lines around it.
    REQUIRE(home.jumper->carriedCarryables.size() == 1);
    CHECK(home.jumper->carriedCarryables[0]->type == "mine");
}
