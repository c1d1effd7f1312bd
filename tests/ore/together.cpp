// All that works the ore in one mine, over a slow line: every player sees the same, also who joins.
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
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "systems/data/Data.h"
#include "tests/Trip.h"

namespace {
constexpr int ROWS = 10;

struct Works : Trip {
    explicit Works(std::initializer_list<const char*> gadgets)
        : Trip(1, Weather{.delay = 0.1, .loss = 0.05}) {
        REQUIRE(reach(LOADOUT_STAGE_SYNC));
        (*this)[0].tap("ui_accept");
        REQUIRE(reach(LEVEL_STAGE_SYNC));
        for (size_t i : {0, 1})
            for (auto id : gadgets) (*this)[i], GameWorld->addUpgrade(id, "team1");
        for (int y = 0; y < ROWS; ++y) {
            (*this)[0];
            if (Tile* tile = Level->map->getTile({0, y})) tile->remote_hit({0, 1}, tile->health, "team1");
            steps(2);
        }
        (*this)[0];
    }
    template <class T> T* at(size_t machine, std::string_view name) {
        (*this)[machine];
        T* thing = tree().root()->descendant<T>(name);
        REQUIRE(thing);
        return thing;
    }
    void agree() {
        struct Seen {
            std::vector<std::string> trees, packs;
            std::map<int, LiftOrb::Record> orbs;
            bool hasMushroom = false;
            Dict fuel;
        } host, own;
        for (size_t i : living()) {
            CAPTURE(i);
            Seen& seen = i == 0 ? host : own;
            seen = {};
            (*this)[i];
            for (MineralTree* tree : Level->map->child<MineralTrees>()->all())
                seen.trees.push_back(std::to_string(tree->record.uid) + "/" +
                                     std::to_string(tree->record.stage) + "/" +
                                     std::to_string(tree->record.roots.size()));
            for (auto& [uid, drop] : Level->drops->get_all_drops())
                if (auto pack = as<PackedDrop>(drop))
                    seen.packs.push_back(std::to_string(uid) + "/" + std::to_string(pack->pack.lumps.size()) +
                                         "/" + std::to_string(int(pack->pack.size * 100)));
            for (LiftOrb* orb : at<Lift>(i, "team1-Lift")->orbs()) seen.orbs[orb->uid] = orb->record();
            seen.hasMushroom = at<MushroomStation>(i, "MushroomStation")->hasMushroom;
            for (auto key : {".furnace.ironstack", ".furnace.isburningiron"})
                seen.fuel.set(key, Data->of("team1", key));
            if (i == 0) continue;
            CHECK(own.trees == host.trees);
            CHECK(own.packs == host.packs);
            CHECK(own.hasMushroom == host.hasMushroom);
            CHECK(own.fuel == host.fuel);
            REQUIRE(own.orbs.size() == host.orbs.size());
            for (auto& [uid, orb] : host.orbs) {
                REQUIRE(own.orbs.contains(uid));
                CHECK(std::abs(own.orbs[uid].y - orb.y) < 48); // half a second of its way
            }
        }
        (*this)[0];
    }
};
} // namespace

TEST_CASE("lift, farm, furnace, packs and trees are the same on all machines, and for who joins") {
    Works party({"lift", "furnace", "mushroomfarm"});
    for (auto [key, value] : {std::pair{"speed", 95}, {"capacity", 4}, {"orbs", 3}})
        Data->apply("team1.lift.", key, value);
    Data->apply("team1.lift.useorbs", true);
    Data->apply("team1.inventory.iron", 5);
    Vec2 foot = Level->map->getTilePos({0, ROWS - 1});
    PackedDrop::Contents pack{
        .lumps = {{PackedDrop::IRON, {-5, 0}}, {PackedDrop::WATER, {5, 0}}}, .size = 0.45, .isNew = true};
    Level->drops->network_spawn(
        {.type = "pack", .position = foot + Vec2(0, -10), .team = "team1", .data = pack.bytes()});
    for (int i = 0; i < 6; ++i)
        Level->drops->network_spawn({.type = "iron", .position = foot + Vec2(i % 2 * 6 - 3, -i * 3)});
    Level->map->child<MineralTrees>()->plant(99, "team1", {0, ROWS});
    party.seconds(2);

    party[1]; // a client feeds the fire and picks the mushroom
    Tarrow* own = Tarrows->local.first();
    party.at<FurnaceStation>(1, "FurnaceStation")->fuelSelected(own, "iron");
    party.at<MushroomStation>(1, "MushroomStation")->use(own);
    party.seconds(8);
    party.agree();
    CHECK(Data->flag("team1.furnace.isburningiron"));

    REQUIRE(party.join() == 2);
    REQUIRE(party.reach(LEVEL_STAGE_SYNC));
    party.seconds(3);
    party.agree();
    party.seconds(20);
    party.agree();
}

TEST_CASE("who joins knows who sits in the cabin; if that machine dies while it fires, the seat is free and "
          "the guns rest") {
    Works party({"stationextension"});
    Vec2 below = Level->map->getTilePos({0, ROWS - 2});
    party[1];
    Tarrows->local.first()->teleport(below);
    std::string miner = Tarrows->local.first()->playerId;
    party.seconds(16); // the rail grows, and the cabin comes
    auto cabin = [&](size_t i) { return party.at<RemoteControlStation>(i, "Station"); };
    auto sitter = [&](size_t i) {
        Tarrow* tarrow = cabin(i)->getTarrowInStation();
        return tarrow ? tarrow->playerId : "";
    };
    party[1].tap("tarrow1_pickup");
    party.seconds(1);
    for (size_t i : {0, 1}) CHECK(sitter(i) == miner);
    party[1].tap("kolv_battle");
    party.seconds(2);
    REQUIRE(party.join() == 2);
    REQUIRE(party.reach(LEVEL_STAGE_SYNC));
    party.seconds(2);
    for (size_t i : {0, 1, 2}) {
        CAPTURE(i);
        CHECK(sitter(i) == miner);
        CHECK(cabin(i)->kolvStation()->getControlledWeapons()[0]->started);
    }
    party.kill(1);
    party.seconds(30);
    for (size_t i : {0, 2}) {
        CAPTURE(i);
        CHECK(sitter(i).empty());
        CHECK_FALSE(cabin(i)->kolvStation()->getControlledWeapons()[0]->started);
        CHECK_FALSE(cabin(i)->kolvStation()->getTarrowInStation());
    }
}
