// Gadgets that work the ore, together in one mine and over a slow line. All machines must see the same, even
// a machine that joins late.
#include "content/drop/packeddrop/PackedDrop.h"
#include "content/gadgets/furnace/FurnaceStation.h"
#include "content/gadgets/lift/Lift.h"
#include "content/gadgets/lift/LiftOrb.h"
#include "content/gadgets/mineraltree/MineralTree.h"
#include "content/gadgets/mineraltree/MineralTrees.h"
#include "content/gadgets/mushroomfarm/MushroomStation.h"
#include "content/gadgets/remotecontrol/RemoteControlStation.h"
#include "content/kolv/station/KolvStation.h"
#include "content/map/drops/Drops.h"
#include "content/map/tile/Tile.h"
#include "content/weapons/PrimaryWeapon.h"
#include "engine/core/Text.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "systems/data/Data.h"
#include "tests/Trip.h"

namespace {
// Rows in the shaft, and how often the work is repeated before the late guest joins.
constexpr int ROWS = 20, ROUNDS = 2;

// A mine on several machines whose line is slow and loses one packet in twenty. Each machine adds
// the gadgets for itself, then the host digs the shaft.
struct Works : Trip {
    Works(int clients, std::initializer_list<const char*> gadgets)
        : Trip(clients, Weather{.delay = 0.1, .loss = 0.05}) {
        setOff();
        for (size_t i : living())
            for (auto id : gadgets) (*this)[i], GameWorld->addUpgrade(id, "team1");
        for (int y = 0; y < ROWS; ++y) {
            (*this)[0];
            // A hit as strong as the tile's health breaks it in one blow. Cells that are open
            // already have no tile and are skipped.
            if (Tile* tile = Level->map->getTile({0, y})) tile->remoteHit({0, 1}, tile->health, "team1");
            steps(2);
        }
        (*this)[0];
    }
    // Also selects the machine, so what follows a call, such as Level or Tarrows, belongs to that
    // machine.
    template <class T> T* at(size_t machine, std::string_view name) {
        (*this)[machine];
        T* thing = tree().root()->descendant<T>(name);
        REQUIRE(thing);
        return thing;
    }
    // An empty text stands for an empty cabin, so machines can be compared without comparing
    // pointers.
    std::string sitter(size_t machine) {
        Tarrow* tarrow = at<RemoteControlStation>(machine, "Station")->getTarrowInStation();
        return tarrow ? tarrow->playerId : "";
    }

    // Everything on which the machines must agree, except for movements.
    struct Seen {
        std::vector<std::string> trees, packs;
        bool hasMushroom = false;
        std::string sitter;
        Dict fuel;
        bool operator==(const Seen&) const = default;
    };
    Seen seen(size_t i) {
        // Both calls select machine i, and the rest of this method reads from it.
        Seen all{.hasMushroom = at<MushroomStation>(i, "MushroomStation")->hasMushroom, .sitter = sitter(i)};
        for (MineralTree* tree : Level->map->child<MineralTrees>()->all()) {
            // The names must match the fields of the record in number and order; a new field has
            // to be added here too.
            auto& [uid, team, roots, stage, cooldown, fruits] = tree->record;
            // A tree with number 99, stage 2, three roots and one ripe iron fruit becomes
            // "99/2/3/iron!".
            all.trees.push_back(formatted("%d/%d/%d", int(uid), int(stage), int(roots.size())));
            for (auto& fruit : fruits) all.trees.back() += "/" + fruit.type + (fruit.isRipe() ? "!" : "");
        }
        // Other drops are left out. The size is rounded to two places, so tiny differences don't
        // count.
        for (auto& [uid, drop] : Level->drops->getAllDrops())
            if (auto pack = as<PackedDrop>(drop))
                all.packs.push_back(
                    formatted("%d/%d/%.2f", uid, int(pack->pack.lumps.size()), pack->pack.size));
        for (auto key : {".furnace.ironstack", ".furnace.isburningiron", ".inventory.iron"})
            all.fuel.set(key, Data->of("team1", key));
        return all;
    }
    void agree() {
        for (size_t i : living()) {
            CAPTURE(i);
            Seen host = seen(0), own = seen(i);
            // changes may still be on their way
            for (int patience = 10; patience > 0 && own != host; --patience) {
                seconds(0.15);
                host = seen(0), own = seen(i);
            }
            // Separate checks show which part differs.
            CHECK(own.trees == host.trees);
            CHECK(own.packs == host.packs);
            CHECK(own.hasMushroom == host.hasMushroom);
            CHECK(own.sitter == host.sitter);
            CHECK(own.fuel == host.fuel);
        }
        (*this)[0];
    }

    // Orbs are compared in each step with those of the host at the same tick, as a client shows the run a
    // little late.
    using Orbs = std::map<int, LiftOrb::Record>;
    // What the host's orbs were at each tick, kept so that a client can be compared with the
    // moment it is showing.
    std::map<int64_t, Orbs> told;
    // orbs whose loads haven't changed lately, and how many of these differ from the host's
    int settled = 0, different = 0;
    Orbs orbs(size_t i) {
        Orbs all;
        for (LiftOrb* orb : at<Lift>(i, "team1-Lift")->orbs()) all[orb->uid] = orb->record();
        return all;
    }
    void play(double time) {
        // Every change has arrived after this time, unless its packet was lost twice.
        constexpr int SETTLING_TICKS = 45;
        double apart = 0;
        for (int step = 0; step < time / STEP; ++step) {
            steps(1);
            // Stored before any client is looked at, under the host's own tick.
            told[((*this)[0], Network->tickCount)] = orbs(0);
            for (size_t i : living()) {
                // By the time the tick is read, orbs(i) has selected machine i, so it is that
                // machine's tick and not the host's. An unknown tick gives an empty map, and then
                // nothing is compared.
                Orbs own = orbs(i), early = told[Network->tickCount - SETTLING_TICKS];
                for (auto& [uid, orb] : told[Network->tickCount]) {
                    REQUIRE(own.contains(uid));
                    apart = std::max(apart, std::abs(own[uid].y - orb.y));
                    // Only clients count, and only orbs whose loads were the same 45 ticks
                    // earlier. A load picked up 20 ticks ago may still be on its way and is passed
                    // over.
                    if (i == 0 || orb.loads.empty() || early[uid].loads != orb.loads) continue;
                    ++settled;
                    different += own[uid].loads != orb.loads;
                }
            }
        }
        // Heights are compared for every orb, also those without loads, and the largest gap of the
        // whole run counts.
        CHECK(apart < 10);
        (*this)[0];
    }
};
} // namespace

TEST_CASE("gadgets that work the ore are the same on all machines, even for a late guest") {
    Works party(2, {"lift", "liftorbs", "liftspeed1", "liftspeed2", "liftload", "liftmoreorbs", "furnace",
                    "mushroomfarm", "stationextension", "player2.resourcepacker"});
    // The first rock below the shaft, as the dug rows are 0 to 19.
    Level->map->child<MineralTrees>()->plant(99, "team1", {0, ROWS});
    party.seconds(ROWS + 3); // until lift and rail have grown
    auto work = [&] {
        party[0];
        // Refills the iron in each round, so the furnace can always be paid.
        Data->apply("team1.inventory.iron", 5);
        Data->changeByInt("team1.monsters.cycle", 1);
        Vec2 foot = Level->map->getTilePos({0, ROWS - 1});
        // Three columns, each lump 2 higher than the one before, so the pile starts at the foot of
        // the shaft.
        for (int i = 0; i < 12; ++i)
            Level->drops->networkSpawn({.type = "iron", .position = foot + Vec2(i % 3 * 6 - 6, -i * 2)});
        // Each gadget is used from another machine, the furnace from 1 and the mushrooms from 2.
        // The lookup selects the machine first, so the local Tarrow is the one that plays there.
        party.at<FurnaceStation>(1, "FurnaceStation")->fuelSelected(Tarrows->local.first(), "iron");
        party.at<MushroomStation>(2, "MushroomStation")->use(Tarrows->local.first());
        party[1];
        // The packer belongs to the second player, who has to stand among the lumps when he uses
        // it.
        Tarrows->local.first()->teleport(foot);
        party[1].tap("tarrow_gadget1");
        party.play(18);
        party.agree();
    };
    for (int round = 0; round < ROUNDS; ++round) work();
    REQUIRE(party.join() == 3);
    REQUIRE(party.reach(LEVEL_STAGE_SYNC));
    party.seconds(6); // until the new machine's clock agrees with the host's
    // Before any new work, the guest must already know all that happened before it came.
    party.agree();
    // One more round with four machines, in which the guest's orbs are compared as well.
    work();
    // Without enough loads to compare, the next check would pass for nothing.
    CHECK(party.settled > 30);
    CHECK(party.different <= party.settled / 10); // the bad line sometimes loses the same update twice
    CHECK(Data->flag("team1.furnace.isburningiron"));
}

TEST_CASE("a late guest sees who sits in the cabin, and a lost connection frees it and stops the guns") {
    Works party(1, {"stationextension"});
    Vec2 below = Level->map->getTilePos({0, 8});
    party[1];
    // The player is moved on his own machine, to a place in the shaft under the rail.
    Tarrows->local.first()->teleport(below);
    std::string miner = Tarrows->local.first()->playerId;
    party.seconds(16); // until the rail has grown and the cabin has come
    // Looks the cabin up anew on each call, so it also works for the machine that joins later.
    auto cabin = [&](size_t i) { return party.at<RemoteControlStation>(i, "Station"); };
    party[1].tap("tarrow1_pickup");
    party.seconds(1);
    for (size_t i : {0, 1}) CHECK(party.sitter(i) == miner);
    // The guns start before the guest joins, so it has to learn of both sitter and guns from the
    // state it is sent and not from the events.
    party[1].tap("kolv_battle");
    party.seconds(2);
    REQUIRE(party.join() == 2);
    REQUIRE(party.reach(LEVEL_STAGE_SYNC));
    party.seconds(2);
    for (size_t i : {0, 1, 2}) {
        CAPTURE(i);
        CHECK(party.sitter(i) == miner);
        CHECK(cabin(i)->kolvStation()->getControlledWeapons()[0]->started);
    }
    // The connection just ends, without the player leaving the cabin first.
    party.kill(1);
    // Long enough for the host to give the player up and for the news to reach the guest.
    party.seconds(30);
    for (size_t i : {0, 2}) {
        CAPTURE(i);
        CHECK(party.sitter(i).empty());
        CHECK_FALSE(cabin(i)->kolvStation()->getControlledWeapons()[0]->started);
        // The Kolv's own station must be free too, or nobody could take over the guns.
        CHECK_FALSE(cabin(i)->kolvStation()->getTarrowInStation());
    }
}
