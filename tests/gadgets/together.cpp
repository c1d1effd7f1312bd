// Drilling rig, extractor, drill robots, charges and probe in one mine, with slow packets. All machines must
// see the same, also one that joins.
#include "content/gadgets/blastMining/Mine.h"
#include "content/gadgets/drillbot/Drillbot.h"
#include "content/gadgets/drillbot/DrillbotStation.h"
#include "content/gadgets/extractor/Extractor.h"
#include "content/gadgets/minedriller/Drill.h"
#include "content/gadgets/minedriller/DrillShaft.h"
#include "content/gadgets/minedriller/SideDriller.h"
#include "content/gadgets/minedriller/TileToucher.h"
#include "content/gadgets/probe/ProbeMarker.h"
#include "content/kolv/Kolv.h"
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/map/tile/Tile.h"
#include "content/map/tile/Tiles.h"
#include "engine/core/TextForm.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "systems/data/Data.h"
#include "tests/Trip.h"
#include <set>

namespace {
// One round of work takes four quarters of about 14 seconds, 0.5 + 0.5 + 13, which is 56 seconds
// and so roughly a minute.
constexpr int MINUTES = 1, SHAFT_ROWS = 12;

// The host and two clients share a mine with every gadget unlocked and a shaft already open. Most
// helpers select a machine as a side effect, so whatever runs after them works on that one.
struct Crowd : Trip {
    Crowd() : Trip(2, Weather{.delay = 0.1, .loss = 0.05}) {
        setOff();
        for (size_t i : living())
            for (auto id : {"drillingrig", "extractor", "drillbot", "blastmining", "player2.probe"})
                (*this)[i], GameWorld->addUpgrade(id, "team1");
        (*this)[0];
        Data->apply("team1.drill.sides", 1), Data->apply("team1.drill.extensionspeed", 60);
        Data->apply("team1.blastmining.stickycharge", true);
        for (int y = 0; y < SHAFT_ROWS; ++y) {
            (*this)[0];
            // A hit as strong as the tile's health breaks it at once. The rows are opened from the
            // top down, and cells that hold no tile are skipped.
            if (Tile* tile = map()->getTile({0, y})) tile->remoteHit({0, 1}, tile->health, "team1");
            steps(2);
        }
        (*this)[0];
    }
    static Map* map() { return Level->map; }
    static Drill* rig() { return map()->descendant<Drill>("team1-*"); }
    // Gives back the UID and not a pointer, since each machine has its own object for the drop and
    // only the number means the same on all of them.
    int put(const char* type, int row) {
        (*this)[0];
        return Level->drops
            ->networkSpawn({.type = type, .position = map()->getTilePos({0, row}), .team = "team1"})
            ->UID;
    }
    // Null if the drop is gone or has another type, so callers have to check. The player's machine
    // stays selected afterwards.
    template <class T> T* find(size_t player, int uid) {
        (*this)[player];
        return as<T>(Level->drops->getDrop(uid));
    }

    // The states of gadgets and cells on a machine, without their smooth movements, as lines of text.
    std::set<std::string> seen(size_t player) {
        (*this)[player];
        std::set<std::string> all;
        // A set makes the order of the drops irrelevant, but it also swallows equal lines. Lines
        // of drops carry a UID and stay apart; markers have only their cell, so a second marker in
        // one cell is caught by a check of its own.
        auto add = [&](const char* what, const List& state) { all.insert(what + toText(state)); };
        for (auto& [uid, drop] : Level->drops->getAllDrops()) {
            if (auto robot = as<Drillbot>(drop))
                add("robot", {uid, int(robot->state), robot->direction, int(robot->look), robot->speed});
            if (auto charge = as<Mine>(drop)) add("charge", {uid, charge->activated, charge->stickingTo});
            if (auto grub = as<Extractor>(drop)) add("extractor", {uid, int(grub->phase), grub->tile});
        }
        for (ProbeMarker* marker : ProbeMarker::allOf("team1")) {
            CHECK_FALSE(all.contains("marker" + toText(List{marker->tileCoord})));
            add("marker", {marker->tileCoord});
        }
        for (auto& [cell, resource] : map()->getVisibleTileCoords()) {
            Tile* tile = map()->getTile(cell);
            add("cell", {cell, tile ? tile->type + tile->tileOverlayType : "open"});
        }
        // Uses the goal and not the current position, rounded, so that movement and tiny
        // differences in the fraction don't count.
        for (SideDriller* driller : rig()->sideDrillers) add("driller", {std::round(driller->goalPos)});
        return all;
    }
    void agree() {
        std::set<std::string> host, own;
        for (size_t player = 1; player < size(); ++player) {
            // Ten tries with 0.15 seconds between them allow for up to 1.5 seconds of delay. Equal
            // states end the wait early.
            for (int patience = 10; patience > 0; --patience) { // the last change may still be on its way
                host = seen(0), own = seen(player);
                if (own == host) break;
                seconds(0.15);
            }
            CAPTURE(player);
            // Differences are reported line by line in both directions, and FAIL_CHECK lets the
            // test go on, so one run shows all of them.
            for (auto& line : host)
                if (!own.contains(line)) FAIL_CHECK("the host alone has " << line);
            for (auto& line : own)
                if (!host.contains(line)) FAIL_CHECK("the host hasn't " << line);
            (*this)[0];
            // The drill head moves smoothly and is left out of the compared lines. Its depth may
            // differ by up to 24 between host and client.
            double depth = rig()->shafts[0]->head->position().y;
            (*this)[player];
            CHECK(std::abs(rig()->shafts[0]->head->position().y - depth) < 24);
        }
        (*this)[0];
    }
    std::set<std::string> met; // kinds of gadgets that were compared at least once, as some end early
    // Puts charges on the wall, uses the probe, and lets a client turn or wake the robot.
    void work(int robot) {
        // The charges go to rows 3, 5, 7 and 9, and the wearer of the probe to the row above each:
        // 2, 4, 6 and 8.
        for (int quarter = 0; quarter < 4; ++quarter) {
            put("mine", 3 + 2 * quarter);
            (*this)[1];
            Tarrow* wearer = Tarrows->getTarrow("player2");
            wearer->teleport(map()->getTilePos({0, 2 + 2 * quarter}));
            (*this)[0];
            // Refilled in each quarter, so the probe can be used every time. The wave is put off
            // again in the same way.
            Data->apply("player2.probe.chargesremaining", 2);
            Data->apply("team1.monsters.wavecooldown", 600);
            seconds(0.5);
            (*this)[1].tap("tarrow_gadget1");
            seconds(0.5);
            agree(); // while the charge burns
            for (std::string what : {"robot", "charge", "extractor", "marker", "driller"})
                for (auto& line : seen(0))
                    if (line.starts_with(what)) met.insert(what);
            // find leaves machine 2 selected, so the local player here is that client's. The robot
            // may be gone by now.
            if (auto bot = find<Drillbot>(2, robot)) bot->useHit(Tarrows->local.first());
            seconds(13);
            agree();
        }
        // All five kinds must have turned up at least once, or the comparisons would have passed
        // without testing some of them.
        CHECK(met.size() == 5);
    }
};
} // namespace

TEST_CASE("all digging gadgets do the same on all machines, also on one that joins") {
    Crowd party;
    int seams = 0;
    for (Vec2i cell : {Vec2i(1, 5), Vec2i(1, 6), Vec2i(-1, 5), Vec2i(-1, 6)}) // a mine may have holes there
        if (Tile* tile = Crowd::map()->getTile(cell); tile && seams < 2) {
            Crowd::map()->tilesNode->networkChangeTileType(cell, TILE_IRON);
            tile->richness = 90;
            ++seams;
        }
    party.put("extractor", 5);
    int robot = party.put("drillbot", 5);
    party.put("drillbot", SHAFT_ROWS - 1);
    party.seconds(20);
    for (int round = 0; round < MINUTES; ++round) party.work(robot);

    // Machines 0 to 2 exist already, so the newcomer is number 3. It must reach the synced stage
    // before its state can be compared.
    REQUIRE(party.join() == 3);
    REQUIRE(party.reach(LEVEL_STAGE_SYNC));
    party.seconds(3);
    party.agree();
    party.work(robot);

    // A client takes the side driller along, and the host sees it.
    party[1];
    Tarrow* own = Tarrows->local.first();
    own->teleport(Crowd::rig()->sideDrillers[0]->globalPosition());
    party.seconds(0.5);
    party[1].press("ui_select");
    party.seconds(1.5);
    party[0];
    REQUIRE(Crowd::rig()->sideDrillers[0]->grabber);
    CHECK(Crowd::rig()->sideDrillers[0]->grabber->peerId == party.id(1));
    party[1].release("ui_select");
    party.seconds(1.5);
    party.agree();
    // agree ends with the host selected, so this looks at the host's driller after the client has
    // let go.
    CHECK_FALSE(Crowd::rig()->sideDrillers[0]->grabber);

    // A client's press turns or wakes a robot within 0.3 seconds.
    party[1];
    auto bot = as<Drillbot>(Level->drops->getDrop(robot));
    Vec2i way = bot->direction;
    // Set on this client alone. A robot that is woken drops below 0.5 at once, while the time by
    // itself would need half a second for that, longer than the 0.3 allowed.
    bot->remainingSleepTime = 1;
    bot->useHit(own);
    int steps = 0;
    while (bot->direction == way && bot->remainingSleepTime > 0.5 && steps < 60)
        party.steps(1), ++steps, party[1];
    CHECK(steps * STEP <= 0.3);
}

TEST_CASE("a guest's press at a gadget counts, also if the second seat moves the gadget meanwhile") {
    Trip party(1, {.delay = 0.1});
    party.setOff();
    for (size_t i : {0, 1}) party[i], GameWorld->addUpgrade("drillbot", "team1");
    party.seconds(1);
    // Selects the machine as well as finding its station. The press below relies on this:
    // station(1) runs before its argument, so the local player is the client's.
    auto station = [&](size_t i) {
        party[i];
        return Level->getKolv("team1")->descendant<DrillbotStation>("DrillbotStation*");
    };
    party[0], GameWorld->serverAddUpgrade("kolvsecondseat", "team1");
    // A single step is shorter than the delay of 0.1 seconds, so the client presses before it can
    // have heard of the second seat.
    party.steps(1);
    REQUIRE(station(1));
    station(1)->useHit(Tarrows->local.first());
    party.seconds(2);
    CHECK(station(0)->producedBots == 1);
}
