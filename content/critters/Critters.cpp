/*
 * On the host, a timer in the physics step starts a search about each tarrow. The search sorts
 * nearby tiles by biome, draws which kinds to try, and picks either a tile with an open side or a
 * tile next to a drop. Such a place goes through announce, which checks the kind's cap, records an
 * entry and sends the spawn call, also to the host itself. spawn then builds the local copy and,
 * on the host, ties it to the newest entry, so recording must come before sending.
 */
#include "content/critters/Critters.h"
#include "content/critters/Critter.h"
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/map/tile/Tile.h"
#include "content/shared/Carryable.h"
#include "engine/core/ClassInfo.h"
#include "engine/net/Limits.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Tree.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include "systems/options/Options.h"
#include "systems/style/Style.h"
#include <array>

namespace {
struct Kind {
    std::string_view name, scene;
    double chance; // the chance that a search for places includes this kind
    int cap;
    // Limits how long an announced critter counts when the host has no copy of it.
    double longestLife; // seconds
    // A kind with one biome leaves the second name empty. lookAbout drops empty biome names, so
    // that slot matches nothing.
    std::array<std::string_view, 2> biomes;
};
// In the order of the enum below. The host sends a kind's index in this list to the clients.
constexpr Kind KINDS[] = {{"shroomer", "Shroomer", 0.2, 4, 121, {"green"}},
                          {"roach", "Roach", 0.4, 20, 26, {"red"}},
                          {"eyes", "CaveCritterEyes", 0.5, 8, 20, {"red", "yellow"}},
                          {"rat", "Rat", 0.15, 2, 125, {"yellow"}},
                          {"worm", "Worm", 0.2, 3, 21, {"blue"}}};
enum : uint8_t { SHROOMER, ROACH, EYES, RAT, WORM };

constexpr double CRITTER_MIN_DISTANCE = 50, LONGEST_DISTANCE = 250, TILE = 24;
constexpr Vec2i COORD_ABOVE{0, -1};
constexpr int FIRST_ROW = 3, FREE_CELLS_ABOUT_TARROW = 3;

// Works from the back and swaps each element with a random one among the first i. Lists with fewer
// than two elements use up no random number.
template <class List> void shuffle(List& list, Random& dice) {
    for (size_t i = list.size(); i > 1; --i) std::swap(list[i - 1], list[size_t(dice.whole(0, int(i) - 1))]);
}
Vec2 aside(double most, Random& dice) {
    double far = dice.real(0, most);
    return Vec2(far, 0).rotated(dice.real(0, 2 * PI));
}
} // namespace

REGISTER(Critters, c) {
    c.field("seconds", &Critters::seconds);
    // spawn uses the kind as an index without a test of its own, so this range, 0 to 4 for five
    // kinds, has to follow the length of KINDS.
    c.remote("spawn", &Critters::spawn, FromHost).accepts(between(0, std::size(KINDS) - 1));
}

Map* Critters::map() const { return ancestor<Map>(); }
void Critters::onEnter() {
    dice.setSeed(uint64_t(Level->levelSeed));
    Data->follow(this, "options.changed", &Critters::leaveIfUnwanted);
}
void Critters::leaveIfUnwanted() {
    if (!Options->disableCritters) return;
    for (auto& child : children())
        if (auto critter = as<Critter>(child.get())) critter->free();
}

// Clears outdated entries of all kinds before it counts. An entry with a copy here goes when that
// critter is gone. One without a copy lasts until its time is over: a rat announced at clock 10
// counts up to clock 135.
int Critters::count(size_t kind) {
    std::erase_if(announced, [this](auto& one) { return one.isHere ? !one.critter : one.until < clock; });
    return int(std::ranges::count(announced, kind, &Announced::kind));
}

// ---- choice of places, on the host ----

void Critters::physicsStep(double dt) {
    if (!Network->isServer() || !map() || !map()->isMapReady()) return;
    clock += dt;
    // untilLook starts at 0, so the first search comes in the first step with a ready map.
    if ((untilLook -= dt) > 0) return;
    untilLook = seconds;
    if (!Tarrows->getAll().empty() && !Tarrows->allInsideKolv()) lookAround();
}

void Critters::lookAround() {
    auto drops = getDropsNearTarrow();
    for (Tarrow* tarrow : std::vector(Tarrows->getAll())) lookAbout(*tarrow, drops);
}

Critters::Ring Critters::ringAbout(const Tarrow& tarrow) const {
    Vec2i middle = map()->getTileCoord(tarrow.globalPosition());
    Ring ring;
    for (int x = -10; x < 10; ++x)
        for (int y = -8; y < 8; ++y) {
            Vec2i cell = middle + Vec2i(x, y);
            // Leaves out the 7 by 7 cells about the tarrow, so that nothing appears right beside
            // it.
            if ((std::abs(x) <= FREE_CELLS_ABOUT_TARROW && std::abs(y) <= FREE_CELLS_ABOUT_TARROW) ||
                cell.y < FIRST_ROW)
                continue;
            if (Tile* tile = map()->getTile(cell); tile && !tile->type.empty())
                ring[tile->biome].push_back(tile);
        }
    return ring;
}

void Critters::lookAbout(const Tarrow& tarrow, const std::vector<Carryable*>& drops) {
    Vec2i middle = map()->getTileCoord(tarrow.globalPosition());
    // Not const, as ring[biome] below adds an empty list for a biome without tiles here. choose
    // finds no place in such a list.
    Ring ring = ringAbout(tarrow);
    std::vector<std::string> close;
    for (int rows : {-4, 0, 4}) {
        std::string biome = map()->getBiomeOfCoord(middle + Vec2i(0, rows));
        // A biome goes in once, but a kind draws once per biome: near both red and yellow, eyes
        // miss out only with 0.5 * 0.5 = 0.25.
        if (!biome.empty() && !std::ranges::count(close, biome)) close.push_back(biome);
    }
    for (auto& biome : close)
        for (size_t kind = 0; kind < std::size(KINDS); ++kind)
            if (std::ranges::count(KINDS[kind].biomes, biome) && dice.chance(KINDS[kind].chance))
                choose(kind, ring[biome], drops);
}

std::vector<Carryable*> Critters::getDropsNearTarrow() {
    std::vector<Carryable*> near;
    if (!Level->drops) return near;
    for (auto& [uid, drop] : Level->drops->drops)
        for (Tarrow* tarrow : Tarrows->getAll()) {
            // A null drop gets distance 0 and so fails the test for the least distance.
            double far = drop ? drop->globalPosition().distanceTo(tarrow->globalPosition()) : 0;
            if (far > CRITTER_MIN_DISTANCE && far <= LONGEST_DISTANCE) near.push_back(drop);
        }
    // besideDrops stops at the cap, so without this the first drops in the container would be
    // favoured.
    shuffle(near, dice);
    return near;
}

// Returns the first tile whose neighbour at `offset` is an open cell that players have uncovered.
Tile* Critters::getFreeTile(const Tiles& tiles, Vec2i offset) const {
    auto& seen = map()->getVisibleTileCoords();
    // The first match wins, so a random choice depends on the caller shuffling the tiles.
    for (Tile* tile : tiles)
        if (auto cell = seen.find(tile->coord + offset);
            cell != seen.end() && cell->second < 0 && map()->isTileEmpty(tile->coord + offset))
            return tile;
    return nullptr;
}

void Critters::choose(size_t kind, Tiles tiles, const std::vector<Carryable*>& drops) {
    if (kind == EYES || kind == ROACH) return besideDrops(kind, tiles, drops);
    shuffle(tiles, dice);
    std::vector<Vec2i> sides{COORD_ABOVE};
    if (kind == WORM) {
        sides = {Vec2i::LEFT, Vec2i::RIGHT, Vec2i::UP, Vec2i::DOWN};
        shuffle(sides, dice);
    }
    // Only a worm has more than one side to try. The first side with a free tile ends the search,
    // so a call brings at most one critter.
    for (Vec2i side : sides) {
        Tile* tile = getFreeTile(tiles, side);
        if (!tile) continue;
        Vec2 at = map()->getTilePos(tile->coord), out = Vec2(side);
        if (kind == WORM) {
            // Shifts the worm by up to 8 pixels along the tile's face. Its picture grows out of
            // rock on the left, so turning it by the angle of `out` points it away from the tile.
            Vec2 along = out.rotated(PI / 2) * dice.real(-8, 8);
            announce(kind, {at + out * (TILE * 0.93) + along, out.angle(), tile->coord});
        } else
            announce(kind, {at + out * (kind == RAT ? TILE : TILE * 0.45), 0, tile->coord});
        return;
    }
}

void Critters::besideDrops(size_t kind, const Tiles& tiles, const std::vector<Carryable*>& drops) {
    for (Carryable* drop : drops) {
        if (!dice.chance(kind == EYES ? 0.2 : 0.4)) continue;
        Vec2 place = drop->globalPosition();
        bool isWatched = kind == EYES && std::ranges::any_of(announced, [&](auto& one) {
                             return one.kind == EYES && one.critter &&
                                    one.critter->place().distanceTo(place) < CRITTER_MIN_DISTANCE;
                         });
        if (isWatched) continue;
        std::vector<Vec2i> sides{Vec2i::LEFT, Vec2i::RIGHT, Vec2i::UP, Vec2i::DOWN};
        shuffle(sides, dice);
        for (Vec2i side : sides) {
            Tile* tile = map()->getTile(map()->getTileCoord(place) + side);
            // The list holds only tiles of the wanted biome from the ring, so this tests both
            // biome and distance from the tarrow.
            if (!tile || !std::ranges::count(tiles, tile)) continue;
            if (kind == EYES && tile->type != "dirt") continue; // eyes would not be visible among ore
            // A refusal means that the cap is reached, so the remaining drops needn't be tried.
            if (!announce(kind, {map()->getTilePos(tile->coord) + aside(8, dice), 0, tile->coord, drop->UID}))
                return;
            // Eyes take one tile per drop, while roaches go on and can take all four sides.
            if (kind == EYES) break;
        }
    }
}

// Skips the kind's chance and its biomes, but the cap and the draw for each drop still apply. The
// name must be one of those in KINDS.
void Critters::bring(std::string_view kind, const Tarrow& tarrow) {
    auto found = std::ranges::find(KINDS, kind, &Kind::name);
    for (auto& [biome, tiles] : ringAbout(tarrow)) choose(size_t(found - KINDS), tiles, getDropsNearTarrow());
}

// ---- creation on all machines ----

bool Critters::announce(size_t kind, const Place& place) {
    if (count(kind) >= KINDS[kind].cap) return false;
    announced.push_back({kind, clock + KINDS[kind].longestLife, false, {}});
    // The host draws the UID and sends it along, so that a critter has the same one on all
    // machines.
    Network->rpcIfState(remote(this, &Critters::spawn, int(kind), place.position, place.rotation,
                               int64_t(dice.whole()), place.cell, place.drop),
                        LEVEL_STAGE_SYNC, HERE_TOO);
    return true;
}

void Critters::spawn(int kind, Vec2 position, double rotation, int64_t uid, Vec2i cell, int drop) {
    if (Options->disableCritters) return;
    auto critter = makeScene<Critter>("content/critters/" + std::string(KINDS[kind].scene));
    critter->UID = uid, critter->cell = cell, critter->dropId = drop;
    critter->join("critters_" + std::string(KINDS[kind].name));
    critter->setRotation(rotation);
    if (kind != EYES) { // eyes shine, and need no light from lamps
        if (!look) {
            look = Shared<Material>(*Material::load("content/map/decorations/plant"));
            map()->showIn(*look);
        }
        critter->descendant<AnimatedSprite>("Sprite")->setMaterial(look);
    }
    critter->setPosition(toLocal(position));
    add(critter);
    Style->init(critter);
    critter->init();
    // The last entry is the right one because announce adds it just before the call.
    if (Network->isServer() && !announced.empty())
        announced.back().isHere = true, announced.back().critter = critter;
}
