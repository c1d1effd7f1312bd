// A client with the third Tarrow, the jumper, works for a long time over a bad line. All machines must show
// the same, also a machine that joins later.
#include "content/tarrow/tarrow3/Kunai.h"
#include "engine/render/AnimatedSprite.h"
#include "systems/data/Data.h"
#include "tests/jumper/Descent.h"
#include <set>

namespace {
using Hook = Tarrow3::HookState;

// Plays a client's jumper through the pad of machine 1 and compares what the machines show of it.
// Machine 0 is the host, machine 2 belongs to a third player, and [] makes a machine the current
// one, on which Level, Data and Options then work. watch() steps the machines and fills seen,
// while checkSame() holds the present state of a machine against that of the host. seen gets its
// entries in the constructor, so once another machine has joined, time must pass with seconds()
// and not with watch().
struct Shift : Descent {
    Shift() : Descent(2, {.delay = 0.1, .loss = 0.05}) {
        place({0, 8});
        for (size_t machine = 0; machine < size(); ++machine) (*this)[machine], seen.emplace_back();
        (*this)[1].room<Input>().connectPad(0, "Pad");
        // Must run while machine 1 is still current, as it is the one with the new pad. The host
        // has to be current again before the data is changed.
        Options->tellInputMethod();
        (*this)[0];
        Data->apply("team1.monsters.wavecooldown", 10'000);
        Data->apply("player2.tarrow3.kunaidamage", 12);
        Data->apply("player3.tarrow3.carrylimit", 0); // the third player stays near by and only watches
        jumper(2, 3)->setGlobalPosition(Level->map->getTilePos({2, 8}));
    }
    // Moves the jumper on its own machine, not on the host, so the second that follows gives the
    // others time to get the new place.
    void place(Vec2i cell) {
        own()->setGlobalPosition(Level->map->getTilePos(cell) + Vec2(0, 4));
        seconds(1);
    }
    Tarrow3* own() { return jumper(1, 2); }
    void aim(Vec2 way) { (*this)[1].room<Input>().moveStick(way, 1, AXIS_RIGHT_X); }
    // Steps all machines, and counts the blades, bursts and carriers that each of them shows.
    void watch(int count) {
        // Looks after each single step, so that short-lived nodes aren't missed. The sets of ids
        // count a node once, however many steps it stays.
        while (count-- > 0) {
            steps(1);
            for (size_t machine = 0; machine < size(); ++machine) {
                Tarrow3* jumper = this->jumper(machine, 2);
                if (!jumper) continue;
                for (auto carrier : carriers(machine)) seen[machine].loads.insert(carrier->id());
                for (auto& node : jumper->parent()->children()) {
                    if (as<Kunai>(node.get())) seen[machine].blades.insert(node->id());
                    if (node->scenePath().ends_with("KunaiExplosion"))
                        seen[machine].bursts.insert(node->id());
                }
            }
        }
    }
    int cells(size_t machine) {
        (*this)[machine];
        return Level->map->getTileData().getRemainingMineableTileCount();
    }
    std::vector<int> row(size_t machine) {
        std::vector<int> uids;
        // An empty slot becomes -1, so a gap in the row counts as a difference too.
        for (auto& load : jumper(machine, 2)->carriedCarryables) uids.push_back(load ? load->UID : -1);
        return uids;
    }
    void checkSame(size_t machine) {
        INFO("machine ", machine);
        // if the jumper is just taking something, the other machines show it a moment later
        for (int i = 0; i < 60 && row(machine) != row(0); ++i) steps(1);
        CHECK(cells(machine) == cells(0));
        CHECK(row(machine) == row(0));
        auto atHost = carriers(0), here = carriers(machine);
        // The carriers are compared by index, so both machines must list them in the same order. A
        // different number ends the test before an index can run past the end.
        REQUIRE(here.size() == atHost.size());
        for (size_t i = 0; i < here.size(); ++i) {
            INFO("state ", int(atHost[i]->state));
            CHECK(here[i]->state == atHost[i]->state);
            // a carrier that hangs on a load sways with it
            double sway = atHost[i]->state == KunaiCarrier::State::OnLoad ? 10 : 3;
            CHECK(here[i]->globalPosition().distanceTo(atHost[i]->globalPosition()) < sway);
            REQUIRE(here[i]->carriedCarryables.size() == atHost[i]->carriedCarryables.size());
            for (size_t load = 0; load < here[i]->carriedCarryables.size(); ++load)
                CHECK(here[i]->carriedCarryables[load]->UID == atHost[i]->carriedCarryables[load]->UID);
        }
    }
    struct Seen {
        std::set<uint64_t> blades, bursts, loads;
    };
    std::vector<Seen> seen;
};
} // namespace

TEST_CASE("all machines see the same while a client's jumper digs, hooks on and sends loads home") {
    Shift shift;
    Random dice(4);
    int before = shift.cells(0);
    // Ends once the host has lost 30 tiles, or after 90 throws of 120 steps each.
    for (int throws = 0; throws < 90 && before - shift.cells(0) < 30; ++throws) {
        shift.aim(Vec2::fromAngle(dice.real(0, TAU)));
        shift[1].press("tarrow3_throw", 1);
        shift.watch(110);
        shift[1].release("tarrow3_throw", 1);
        shift.watch(10);
    }
    shift.watch(60);
    MESSAGE("dug ", before - shift.cells(0), " tiles with ", shift.seen[1].blades.size(), " blades");
    CHECK(before - shift.cells(0) >= 30);
    for (size_t machine : {0, 1, 2}) {
        INFO("machine ", machine);
        CHECK(shift.seen[machine].blades.size() == shift.seen[1].blades.size());
        // Each blade must burst once, so the bursts on a machine are held against the blades that
        // the thrower, machine 1, has seen.
        CHECK(shift.seen[machine].bursts.size() == shift.seen[1].blades.size());
        shift.checkSame(machine);
    }

    for (int load = 0; load < 5; ++load) {
        shift.place({0, 8});
        for (int i = 0; i < 3; ++i) {
            Vec2 place = shift.jumper(0, 2)->globalPosition();
            Level->drops->networkSpawn({.type = "iron", .position = place});
            shift.seconds(0.7);
        }
        for (int patience = 30; patience > 0 && shift.row(0).size() < 3; --patience) shift.seconds(0.1);
        CHECK(shift.row(0).size() >= 3);
        for (size_t machine : {1, 2}) shift.checkSame(machine);
        // Alternates right and left and aims higher each time: before normalizing, load 0 gives
        // (1, 0), load 1 (-1, -0.2) and load 4 (1, -0.8).
        shift.aim(Vec2(load % 2 ? -1 : 1, -0.2 * load).normalized());
        shift[1].tap("tarrow3_throw", 1);
        shift.watch(150);
        // seen is never cleared, so this also fails if a carrier showed up while the blades were
        // digging.
        CHECK(shift.seen[0].loads.size() == size_t(load + 1));
        for (size_t machine : {1, 2}) shift.checkSame(machine);
    }

    int held = 0;
    for (int round = 0; round < 600 && held < 20; ++round) {
        if (round % 5 == 0) shift.place({0, 8});
        shift.aim(Vec2::fromAngle(dice.real(-PI * 0.9, -PI * 0.1)));
        shift[1].press("tarrow3_rope", 1);
        shift.watch(90);
        Tarrow3* own = shift.own();
        if (own->motion.hook == Hook::Attached) {
            Vec2 place = own->motion.hookPlace;
            if (++held == 20) break; // the hook still holds when another player joins
            for (size_t machine : {0, 2}) {
                CHECK(shift.jumper(machine, 2)->motion.hook == Hook::Attached);
                CHECK(shift.jumper(machine, 2)->motion.hookPlace.distanceTo(place) < 0.1);
            }
        }
        // Not reached after the 20th hold, so the rope key stays pressed while the new machine
        // joins.
        shift[1].release("tarrow3_rope", 1);
        shift.watch(30);
    }
    REQUIRE(held == 20);

    size_t late = shift.join();
    REQUIRE(shift.reach(LEVEL_STAGE_SYNC));
    shift.seconds(3);
    Vec2 place = shift.own()->motion.hookPlace;
    REQUIRE(shift.own()->motion.hook == Hook::Attached);
    for (size_t machine : {size_t(0), size_t(2), late}) {
        CHECK(shift.jumper(machine, 2)->motion.hookPlace.distanceTo(place) < 0.1);
        CHECK(shift.jumper(machine, 2)->motion.gait == shift.own()->motion.gait);
        shift.checkSame(machine);
    }
}
