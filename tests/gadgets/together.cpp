// All that digs by itself at work in one mine, with slow packets: every player sees the same, also who joins.
#include "content/gadgets/drillbot/Drillbot.h"
#include "content/gadgets/extractor/Extractor.h"
#include "content/gadgets/minedriller/Drill.h"
#include "content/gadgets/minedriller/DrillShaft.h"
#include "content/gadgets/minedriller/SideDriller.h"
#include "content/gadgets/minedriller/TileToucher.h"
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/map/tile/Tile.h"
#include "content/map/tile/Tiles.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "systems/data/Data.h"
#include "tests/Trip.h"

namespace {
struct Crowd : Trip {
    Crowd() : Trip(1, Weather{.delay = 0.1, .loss = 0.05}) {
        REQUIRE(reach(LOADOUT_STAGE_SYNC));
        (*this)[0].tap("ui_accept");
        REQUIRE(reach(LEVEL_STAGE_SYNC));
        for (size_t i : {0, 1})
            for (auto id : {"drillingrig", "extractor", "drillbot"})
                (*this)[i], GameWorld->addUpgrade(id, "team1");
        (*this)[0];
    }
    static Map* map() { return Level->map; }
    static Drill* rig() { return map()->descendant<Drill>("team1-*"); }
    void dig(int rows) {
        for (int y = 0; y < rows; ++y) {
            (*this)[0];
            if (Tile* tile = map()->getTile({0, y})) tile->remote_hit({0, 1}, tile->health, "team1");
            steps(2);
        }
        (*this)[0];
    }
    Dict seen(size_t player, int robot, int extractor) {
        (*this)[player];
        std::vector<Vec2i> worms;
        for (auto& [cell, resource] : map()->getVisibleTileCoords())
            if (Tile* tile = map()->getTile(cell); tile && tile->isTileOverlayType(TILE_OVERLAY_WORMS))
                worms.push_back(cell);
        std::ranges::sort(worms);
        auto bot = as<Drillbot>(Level->drops->get_drop(robot));
        auto grub = as<Extractor>(Level->drops->get_drop(extractor));
        REQUIRE(bot);
        REQUIRE(grub);
        REQUIRE(rig());
        REQUIRE(rig()->sideDrillers.size() == 1);
        return {{"robot", List{int(bot->state), bot->direction, int(bot->look)}},
                {"extractor", List{int(grub->phase), grub->tile}},
                {"worms", worms},
                {"driller", roundHalfAway(rig()->sideDrillers[0]->goalPos)}};
    }
    void agree(int robot, int extractor) {
        auto isAlike = [&] { // a step of a robot's day may be on its way
            for (size_t player = 1; player < size(); ++player)
                if (!(seen(player, robot, extractor) == seen(0, robot, extractor))) return false;
            return true;
        };
        for (int patience = 5; patience > 0 && !isAlike(); --patience) seconds(0.2);
        Dict host = seen(0, robot, extractor);
        double depth = rig()->shafts[0]->head->position().y;
        for (size_t player = 1; player < size(); ++player) {
            CAPTURE(player);
            Dict own = seen(player, robot, extractor);
            for (auto& [part, value] : host) {
                CAPTURE(part.text());
                CHECK(own.get(part) == value);
            }
            CHECK(rig()->shafts[0]->head->position().y == doctest::Approx(depth).epsilon(0.1));
        }
        (*this)[0];
    }
};
} // namespace

TEST_CASE("robot, extractor and rig do the same on all machines, and for who joins") {
    Crowd party;
    party.dig(8);
    for (Vec2i cell : {Vec2i(1, 5), Vec2i(1, 6)}) {
        Crowd::map()->tiles_node->network_change_tile_type(cell, TILE_IRON);
        Crowd::map()->getTile(cell)->richness = 9;
    }
    Data->apply("team1.drill.sides", 1), Data->apply("team1.drill.extensionspeed", 60);
    Vec2 place = Crowd::map()->getTilePos({0, 5});
    int extractor =
        Level->drops->network_spawn({.type = "extractor", .position = place, .team = "team1"})->UID;
    int robot = Level->drops->network_spawn({.type = "drillbot", .position = place, .team = "team1"})->UID;
    party.seconds(25);
    party.agree(robot, extractor);

    REQUIRE(party.join() == 2);
    REQUIRE(party.reach(LEVEL_STAGE_SYNC));
    party.seconds(3);
    party.agree(robot, extractor);

    // A client takes the side driller along; the host sees it.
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
    party.agree(robot, extractor);
    CHECK_FALSE(Crowd::rig()->sideDrillers[0]->grabber);

    // One press turns or wakes a robot, soon also for a client.
    party[1];
    auto bot = as<Drillbot>(Level->drops->get_drop(robot));
    Vec2i way = bot->direction;
    bot->remainingSleepTime = 1;
    bot->useHit(own);
    int steps = 0;
    while (bot->direction == way && bot->remainingSleepTime > 0.5 && steps < 60)
        party.steps(1), ++steps, party[1];
    CHECK(steps * STEP <= 0.3);
}
