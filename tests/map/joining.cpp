// A client that joins late must get the same mine as everybody else, and be able to win there.
#include "content/kolv/Kolv.h"
#include "content/map/Map.h"
#include "content/map/chamber/relicswitch/NewCable/CablePath.h"
#include "content/map/chamber/relicswitch/NewCable/CableSegment.h"
#include "content/map/chamber/relicswitch/RelicSwitchChamber.h"
#include "content/map/tile/Tile.h"
#include "content/monster/waves/Monsters.h"
#include "content/shared/LightLineOfSight.h"
#include "engine/render/Sprite.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "game/mine/MapArchetype.h"
#include "systems/data/Data.h"
#include "tests/Trip.h"

namespace {
// Gives small mines the plan of medium ones.
Files mediumMines() {
    // The text of the medium plan goes under the file name of the small one, so a game that asks
    // for a small mine reads the medium plan.
    std::string folder = "content/map/generation/archetypes/";
    auto plan = Files::besideProgram("kolv-tests").game.readText(folder + "regular-medium.yaml");
    return projectWith("gadgets", {{folder + "regular-small.yaml", plan.value()}, MEETING});
}

// Indexing with a player makes that machine's game the current one, and globals such as Level,
// Data and Tarrows then speak for it. Pointers taken from one machine mean nothing on another, so
// the tests carry coordinates across.
struct Miners : Trip {
    Miners() : Trip(1, Weather(), mediumMines()) { setOff(); }
    static Map* map() { return Level->map; }
    template <class T = Chamber> static std::vector<T*> all() {
        std::vector<T*> found;
        tree().each<T>("chamber", [&](T& each) { found.push_back(&each); });
        // Sorting by place gives a fixed order, whatever the order in the tree. The test relies on
        // it when it tells the two switches apart.
        std::ranges::sort(found, {}, &Chamber::coord);
        return found;
    }
    static Chamber* holding(std::string_view drop) {
        for (auto chamber : all())
            if (chamber->dropType == drop) return chamber;
        // FAIL ends the test case, so the return below is there just for the compiler.
        FAIL("no chamber with a " << drop);
        return nullptr;
    }
    void dig(Vec2i cell) {
        // Cells without a tile are skipped, be they open already or not yet revealed. The damage
        // equals the health that is left, so one hit is enough.
        if (Tile* tile = map()->getTile(cell)) tile->remoteHit({0, 1}, tile->health, "team1");
    }
    // Digs down the shaft, then to all cells of the chamber.
    void digOut(Chamber* chamber) {
        (*this)[0];
        // A copy, so the list stays the same while the digging changes the chamber.
        auto cells = chamber->tileCoords;
        Vec2i first = chamber->coord + cells[0];
        // The step after each hit lets the next cell be revealed before dig() looks for its tile.
        // The first machine is picked again, as the step runs the others too.
        for (int y = 0; y <= first.y; ++y) dig({0, y}), steps(1), (*this)[0];
        // For a first cell at (-3, 9) the shaft goes down to (0, 9), then the tunnel takes x = 0,
        // -1 and -2. It stops beside the chamber, and the rounds below open the cell itself. A
        // chamber right under the shaft needs no tunnel.
        for (int x = 0; x != first.x; x += sign(first.x)) dig({x, first.y}), steps(1), (*this)[0];
        // In the worst case a round opens just one more cell, so as many rounds as cells are
        // enough.
        for (size_t round = 0; round < cells.size(); ++round) { // each break reveals the cells behind it
            for (Vec2i cell : cells) dig(chamber->coord + cell);
            steps(3);
            (*this)[0];
        }
    }
    void use(size_t player, Vec2i coord) {
        (*this)[player];
        // The local list holds the players who sit at this machine, so the hit comes from there
        // and has to travel to the others.
        Tarrow* own = Tarrows->local.getAll().at(0);
        for (auto chamber : all())
            if (chamber->coord == coord) CHECK(chamber->useHit(own));
        seconds(2);
        (*this)[0];
    }
    // The mine as one machine knows it.
    Dict seen(size_t player) {
        (*this)[player];
        // Everything goes into plain values with cells as keys, so the result of one machine can
        // be compared with that of another.
        Dict tiles, states;
        int lit = 0, lamps = 0;
        for (Vec2i cell : map()->getTileData().getUsedHardnessCells())
            if (Tile* tile = map()->getTile(cell))
                tiles.set(cell, List{tile->type, tile->health, tile->maxHealth});
        for (auto chamber : all()) {
            states.set(chamber->coord, int(chamber->currentState));
            if (auto lamp = chamber->child<LightLineOfSight>()) lamps += lamp->isLightActive();
        }
        // A cable counts as lit when its first line is more than half transparent.
        for (auto& node : map()->descendant("BackgroundElements")->children())
            if (auto cable = as<CablePath>(node.get())) lit += cable->lines().at(0)->selfTint().a < 0.5;
        // The cracks are read from the texture that the shader gets, not from the tiles. A pixel
        // with some blue marks a cracked place, and the scan by rows gives the same order on both
        // sides.
        auto damage = map()->descendant<Sprite>("MainStones")->material()->get<Shared<Texture>>("damage_map");
        List cracks;
        for (int y = 0; y < damage->image().height(); ++y)
            for (int x = 0; x < damage->image().width(); ++x)
                if (damage->image().pixel(x, y).b > 0) cracks.push(Vec2i(x, y));
        return {{"grid", map()->getMapData()},
                {"tiles", tiles},
                {"chambers", states},
                {"lit", lit},
                {"lamps", lamps},
                {"cracks", cracks}};
    }
};
} // namespace

TEST_CASE("a client joins a mine that is half dug, and wins there") {
    Miners party;
    party[0];
    auto switches = Miners::all<RelicSwitchChamber>();
    // Both switches are needed: one is used before the client joins, the other by the client.
    REQUIRE(switches.size() == 2);
    // Places instead of pointers, because use() looks the chamber up again on the machine of its
    // player.
    Vec2i used = switches[0]->coord, unused = switches[1]->coord, relic = Miners::holding("relic")->coord;
    party.digOut(Miners::holding("gadget"));
    // The first visible tile that can break and has more than 1 health takes 1 damage, so it
    // survives the hit.
    for (auto& [cell, kind] : Miners::map()->getVisibleTileCoords())
        if (Tile* tile = Miners::map()->getTile(cell);
            tile && Data->isDestructable(tile) && tile->health > 1) {
            tile->hit({1, 0}, 1, "team1"); // the tile is half broken, so it shows cracks
            break;
        }
    party.digOut(switches[0]);
    party.digOut(switches[1]);
    party.seconds(3);
    // Just one switch is used before the join, so the host must show exactly one lit cable.
    party.use(0, used);

    size_t late = party.join();
    REQUIRE(party.reach(LEVEL_STAGE_SYNC));
    Dict host = party.seen(0);
    CHECK(host.get("lit") == Value(1));
    CHECK(host.get("cracks").list().size() > 0);
    // Player 1 was there from the start and the late one got the mine in one go. Both must agree
    // with the host part by part, and the captures name the part that differs.
    for (size_t player : {size_t(1), late}) {
        Dict own = party.seen(player);
        for (auto& [part, value] : host) {
            CAPTURE(player);
            CAPTURE(part.text());
            CHECK(own.get(part) == value);
        }
    }

    // use() ends on the first machine, so holding() below searches the host's chambers.
    party.use(late, unused);
    party.digOut(Miners::holding("relic"));
    // Every machine moves its own copies of the tarrows, so none of them still has a player far
    // from the relic.
    for (size_t i = 0; i < party.size(); ++i) {
        party[i];
        for (Tarrow* tarrow : Tarrows->getAll())
            tarrow->setGlobalPosition(Miners::map()->getTilePos(relic + Vec2i(1, 1)));
    }
    party.seconds(5);
    party.use(late, relic);
    CHECK(Data->flag("map.relictaken"));
    // Taking the relic must put out the cables and the lamps of the switches on every machine, the
    // late one included.
    for (size_t player = 0; player < party.size(); ++player)
        for (auto light : {"lit", "lamps"}) CHECK(party.seen(player).get(light) == Value(0));

    // Brings the relic home, and wins the last wave.
    party[late].tap("tarrow1_drop");
    party.seconds(0.5);
    party[0];
    Kolv* kolv = Level->getKolv("team1");
    // The relic is set down at its goal on the host alone, which saves the way home.
    tree().first<Node2D>("relic")->setGlobalPosition(
        kolv->child<Node2D>("Cellar/RelicActivation")->globalPosition());
    party.seconds(8);
    party[0];
    CHECK(Data->whole("team1.inventory.relic") == 1);
    // Without a running wave the kill below would prove nothing, so the test stops here.
    REQUIRE(Data->flag("team1.monsters.wavepresent"));
    Monsters::of("team1")->instantlyKillWave();
    party.seconds(4);
    for (size_t player = 0; player < party.size(); ++player) {
        party[player];
        CHECK(GameWorld->won);
    }
}
