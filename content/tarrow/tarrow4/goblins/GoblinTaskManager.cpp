/*
 * Chooses what goblins do next: fetch a drop, dig a tile, go home or take a walk.
 * `matchPendingTasks` serves idle goblins in the cellar, who need a hole to come out of, while
 * `requestTask` serves a single goblin in the mine from where it stands. There is no list of tasks
 * that are taken: a drop or tile is taken while it is the target of some goblin, so a target has
 * to be set before the next goblin is served. Costs are lengths of paths from the navigator, and a
 * chosen surface is turned into a path for the goblin.
 */
#include "content/tarrow/tarrow4/goblins/GoblinTaskManager.h"
#include "content/drop/Drop.h"
#include "content/drop/seed/Seed.h"
#include "content/kolv/Kolv.h"
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/map/tile/Tile.h"
#include "content/shared/FreeToTake.h"
#include "content/tarrow/tarrow4/goblins/Goblin.h"
#include "content/tarrow/tarrow4/goblins/GoblinBurrow.h"
#include "content/tarrow/tarrow4/goblins/Goblins.h"
#include "engine/math/Shuffle.h"
#include "engine/physics/Area.h"
#include "game/Level.h"
#include <algorithm>

namespace {
constexpr int NOWHERE = SurfacePathfinding::NOWHERE;
constexpr double RESOURCE_GRAB_RANGE = 216, MAX_GRAB_DISTANCE = 24, HOLE_RADIUS = 120; // distances in pixels
// These only limit the squares of cells that are searched, 13 by 13 around a hole for ore and 11
// by 11 for squads. For squads HOLE_RADIUS then cuts the square down to a circle.
constexpr int CAT_RADIUS_TILES = 6, HOLE_RADIUS_TILES = 5;
constexpr double SHORTEST_WALK = 24, LONGEST_WALK = 48;
constexpr double WANDER_POSITION_OFFSET = 5; // pixels; a larger offset would put a goblin into a wall
constexpr double FALLING_SPEED = 50;         // pixels a second; a faster drop counts as falling

// The tile of a cell; none if the tile is about to break, has plants or worms on it, or if a seed is to take
// root in it.
Tile* standingTile(Vec2i cell, const std::string& teamId) {
    Tile* tile = Level->map->getTile(cell);
    bool isLeft = tile && tile->health > 0 && !tile->hasTileOverlay() && !Seed::isSeeded(teamId, cell);
    return isLeft ? tile : nullptr;
}
// Gives NOWHERE if the list is empty or nothing in it can be reached. Of equally cheap surfaces
// the first one wins.
int cheapest(const std::vector<int>& surfaces, const SurfacePathfinding::Ways& ways) {
    int best = NOWHERE;
    for (int surface : surfaces)
        if (ways.reach(surface) && (best == NOWHERE || ways.cost(surface) < ways.cost(best))) best = surface;
    return best;
}
} // namespace

bool GoblinTaskManager::isOre(const Tile& tile) {
    return tile.type == "iron" || tile.type == "sand" || tile.type == "water";
}

// ---- tasks that are taken ----

bool GoblinTaskManager::isFree(const Carryable& drop) {
    // The cast gives null for carryables that aren't a `Drop`, and these skip the checks of
    // `absorbed` and `dropTargetRef`.
    auto ore = as<const Drop>(&drop);
    return !drop.isDying() && !drop.independent && !drop.deactivated && !drop.isAutoTransported &&
           !(ore && (ore->absorbed || ore->dropTargetRef)) && isFreeToTake(drop);
}
bool GoblinTaskManager::isWanted(int drop, const Goblin* asking) const {
    // The asking goblin is left out, so that its own present target remains a possible choice for
    // it. With null, the targets of all goblins count.
    return std::ranges::any_of(
        goblins.all(), [&](auto goblin) { return goblin != asking && goblin->targetResourceUid == drop; });
}
const Goblin* GoblinTaskManager::digger(Vec2i tile, const Goblin* asking) const {
    for (auto goblin : goblins.all())
        if (goblin != asking && goblin->targetTile == tile) return goblin;
    return nullptr;
}
bool GoblinTaskManager::isOccupied(Vec2i cell, const Goblin* asking) const {
    // A falling goblin has no `ground` and so occupies no cell.
    return std::ranges::any_of(goblins.all(), [&](auto goblin) {
        return goblin != asking && !goblin->isInCellar && goblin->ground && goblin->ground->cell == cell;
    });
}

// ---- possible tasks ----

std::vector<Carryable*> GoblinTaskManager::looseDrops(const Goblin* asking) const {
    std::vector<Carryable*> loose;
    for (auto& [uid, drop] : Level->drops->drops)
        if (drop && drop->carryableType == "resource" && isFree(*drop) && !isWanted(uid, asking))
            loose.push_back(drop);
    return loose;
}
std::vector<Carryable*> GoblinTaskManager::floatingInCellar() const {
    std::vector<Carryable*> floating;
    Kolv* kolv = Level->getKolv(goblins.teamId());
    auto detector = kolv ? kolv->child<Area>("GoblinCellarResourceDetector") : nullptr;
    if (!detector) return floating;
    // The detector finds the areas of drops, so the drop itself is the parent. Zero gravity
    // together with a damping of 1 is what marks a drop as floating here.
    for (Area* area : detector->areas())
        if (auto drop = as<Drop>(area->parent()); drop && drop->gravityScale == 0 &&
                                                  drop->linearDamping == 1 && isFree(*drop) &&
                                                  !isWanted(drop->UID, nullptr))
            floating.push_back(drop);
    return floating;
}

// The surface from which a goblin can take the drop; NOWHERE if there is none, as while the drop flies.
int GoblinTaskManager::besideDrop(const Carryable& drop) const {
    // The closest surface can still be far away, so its distance is checked as well.
    int surface = goblins.navigator.surfaceAt(drop.globalPosition());
    if (surface == NOWHERE) return NOWHERE;
    Vec2 there = goblins.navigator.surfaces()[surface].position;
    return there.distanceTo(drop.globalPosition()) <= MAX_GRAB_DISTANCE ? surface : NOWHERE;
}
GoblinBurrow* GoblinTaskManager::holeNear(const Carryable& drop) const {
    int surface = besideDrop(drop);
    if (surface == NOWHERE) return nullptr;
    GoblinBurrow* best = nullptr;
    double least = 0;
    // A hole must be within 216 pixels in a straight line and have a path to the drop, but the
    // shortest path decides. A hole 50 pixels away with a path of 300 loses to one 200 pixels away
    // with a path of 220.
    for (auto hole : goblins.navigator.holes) {
        auto& ways = goblins.navigator.waysFrom(*hole);
        bool isNear = hole->globalPosition().distanceTo(drop.globalPosition()) <= RESOURCE_GRAB_RANGE;
        if (!isNear || !ways.reach(surface) || (best && ways.cost(surface) >= least)) continue;
        best = hole;
        least = ways.cost(surface);
    }
    return best;
}
std::vector<GoblinTaskManager::Ore> GoblinTaskManager::oreNear(GoblinBurrow& hole,
                                                               const Goblin* asking) const {
    std::vector<Ore> ore;
    auto& ways = goblins.navigator.waysFrom(hole);
    auto& surfaces = goblins.navigator.surfaces();
    for (int y = -CAT_RADIUS_TILES; y <= CAT_RADIUS_TILES; ++y)
        for (int x = -CAT_RADIUS_TILES; x <= CAT_RADIUS_TILES; ++x) {
            Vec2i cell = hole.cell() + Vec2i(x, y);
            Tile* tile = standingTile(cell, goblins.teamId());
            if (!tile || !isOre(*tile) || digger(cell, asking)) continue;
            // The goblin digs from a neighbouring surface, so the way to a tile is the way to the
            // cheapest surface beside it. A tile enclosed by rock has none and is left out.
            int place = cheapest(surfaces.findAllSurfacesAdjacentToTile(cell), ways);
            if (place != NOWHERE) ore.push_back({cell, &hole, ways.cost(place)});
        }
    return ore;
}
std::vector<GoblinTaskManager::Ore> GoblinTaskManager::oreInReach(const Goblin* asking) const {
    std::vector<Ore> ore;
    // A tile near several holes is listed once for each of them, with a different way. Callers
    // have to expect these duplicates.
    for (auto hole : goblins.navigator.holes)
        for (auto& found : oreNear(*hole, asking)) ore.push_back(found);
    return ore;
}

// ---- tasks for goblins in the cellar ----

void GoblinTaskManager::matchPendingTasks() {
    std::vector<Goblin*> idle;
    for (auto goblin : goblins.all())
        if (goblin->isIdle()) idle.push_back(goblin);
    if (idle.empty() || !Level->map || !Level->drops) return;
    auto floating = floatingInCellar(), loose = looseDrops(nullptr);
    // Falling drops are left out, as they may land anywhere.
    std::erase_if(loose, [](auto drop) { return drop->velocity().length() > FALLING_SPEED; });
    shuffle(loose, Program::current->random); // so that no drop is always the last choice
    std::optional<std::vector<Ore>> ore;      // searched only if a goblin can dig; the nearest comes last
    for (auto goblin : idle) {
        // Floating drops come first, since they are in the cellar and need no hole. Each is
        // removed from the list when it is given away, so no two goblins get the same one.
        if (!floating.empty()) {
            goblin->acceptCellarResourceTask(*floating.back());
            floating.pop_back();
            continue;
        }
        GoblinBurrow* hole = nullptr;
        // The drop is removed after each attempt, whether or not a hole was found. If C in the
        // list A, B, C has no hole near it and B has one, this goblin takes B, and the next goblin
        // starts with A. C isn't tried again in this round.
        for (; !hole && !loose.empty(); loose.pop_back())
            if ((hole = holeNear(*loose.back()))) goblin->targetResourceUid = loose.back()->UID;
        if (!hole && goblin->getMiningSpeed() > 0) {
            if (!ore) {
                ore = oreInReach();
                std::ranges::sort(*ore, std::greater(), &Ore::way);
            }
            if (!ore->empty()) {
                Vec2i tile = ore->back().tile;
                goblin->targetTile = tile;
                hole = ore->back().hole;
                // Removes the tile for all holes. If it was listed with ways of 80 and 120 pixels,
                // the entry with 80 was used, and the one with 120 would send a second goblin to
                // the same tile.
                std::erase_if(*ore, [=](auto& other) { return other.tile == tile; });
            }
        }
        // A goblin for which nothing was found gets no task and is considered again in the next
        // call.
        if (hole) goblin->assignTask(hole);
    }
}

// ---- tasks for goblins in the mine ----

bool GoblinTaskManager::requestTask(Goblin& goblin, std::optional<Vec2i> pinned) {
    auto ways = goblins.navigator.waysFrom(goblin);
    // Squads only dig here. If they find nothing, the result is false and they aren't sent home by
    // this method.
    if (goblin.isSquadGoblin) return digForSquad(goblin, ways);
    if (!goblin.isCarrying()) {
        // The pinned tile is tried before all other work, but it may have been destroyed or
        // planted on in the meantime, so it is checked again. A goblin that carries something
        // skips all this and goes home.
        Tile* tile = pinned ? standingTile(*pinned, goblins.teamId()) : nullptr;
        if (tile && isOre(*tile) && dig(goblin, *pinned, ways)) return true;
        if (fetch(goblin, ways)) return true;
        if (goblin.getMiningSpeed() > 0 && digNearest(goblin, ways)) return true;
    }
    return sendHome(goblin);
}

// Fetches the nearest drop around the goblin's own hole. If there is none, fetches one around another hole.
bool GoblinTaskManager::fetch(Goblin& goblin, const Ways& ways) {
    Carryable* best = nullptr;
    std::pair<bool, double> least;
    for (auto drop : looseDrops(&goblin)) {
        Vec2 place = drop->globalPosition();
        if (place.distanceTo(goblin.globalPosition()) > RESOURCE_GRAB_RANGE ||
            goblin.isTargetBlacklisted(drop->UID))
            continue;
        int surface = besideDrop(*drop);
        if (!ways.reach(surface) || !holeNear(*drop)) continue;
        bool isElsewhere =
            !goblin.hole || goblin.hole->globalPosition().distanceTo(place) > RESOURCE_GRAB_RANGE;
        // Pairs are compared by their first part, and false is less than true. So a drop around
        // the goblin's own hole with a path of 300 pixels, (false, 300), beats one elsewhere with
        // a path of 20, (true, 20).
        std::pair cost(isElsewhere, ways.cost(surface));
        // `least` means nothing until there is a `best`, so the first suitable drop is taken
        // without a comparison.
        if (best && cost >= least) continue;
        best = drop;
        least = cost;
    }
    if (!best) return false;
    goblin.acceptResourceTask(*best, goblins.navigator.surfaces().path(ways, besideDrop(*best)));
    return true;
}

bool GoblinTaskManager::dig(Goblin& goblin, Vec2i tile, const Ways& ways) {
    auto& surfaces = goblins.navigator.surfaces();
    // If no surface beside the tile can be reached, the goblin isn't changed and the caller can
    // try another tile.
    int place = cheapest(surfaces.findAllSurfacesAdjacentToTile(tile), ways);
    if (place != NOWHERE) goblin.acceptMiningTask(tile, surfaces.path(ways, place));
    return place != NOWHERE;
}
bool GoblinTaskManager::digNearest(Goblin& goblin, const Ways& ways) {
    auto ore = oreInReach(&goblin);
    // Squared distances give the same order as distances.
    auto distance = [&](const Ore& found) {
        return Level->map->getTilePos(found.tile).distanceSquaredTo(goblin.globalPosition());
    };
    std::ranges::sort(ore, {}, distance);
    // The list holds tiles that can be reached from a hole, but perhaps not by this goblin. They
    // are tried from near to far, and `any_of` stops at the first that `dig` accepts, so the
    // goblin gets one task at most.
    return std::ranges::any_of(ore, [&](auto& found) { return dig(goblin, found.tile, ways); });
}

bool GoblinTaskManager::sendHome(Goblin& goblin) {
    auto& surfaces = goblins.navigator.surfaces();
    for (double reach : {GoblinNavigator::REACH, 1e9}) { // searches far away only if no hole is near
        auto ways = goblins.navigator.waysFrom(goblin, reach);
        GoblinBurrow* best = nullptr;
        int door = NOWHERE;
        for (auto hole : goblins.navigator.holes) {
            // A goblin of a squad returns only to its own hole, even if another is closer.
            if (goblin.isSquadGoblin && goblin.hole != hole) continue;
            int surface = cheapest(surfaces.getHoleAdjacentSurfaces(hole->cell()), ways);
            // `door` is NOWHERE until a hole is found, so `best` has to be checked before the cost
            // of `door` is read.
            if (surface == NOWHERE || (best && ways.cost(surface) >= ways.cost(door))) continue;
            best = hole;
            door = surface;
        }
        // Goes on to the wider search; the result is false only if that finds no hole either.
        if (!best) continue;
        goblin.acceptReturnTask(best, surfaces.path(ways, door));
        return true;
    }
    return false;
}

// ---- squads ----

// The tile with the lowest rank is dug first. Tiles beside the last one that the goblin dug come before all
// others. Among them, tiles with a gadget or another find come before rock, and rock beside ore or finds
// comes before other rock.
int GoblinTaskManager::rank(Vec2i tile, const Goblin& goblin) const {
    constexpr int ELSEWHERE_RANK = 10, PLAIN_ROCK_RANK = 4;
    auto& type = Level->map->getTile(tile)->type;
    // The length is 1 only for the four direct neighbours; for a diagonal one it is about 1.41.
    bool isNext = goblin.lastMined && (tile - *goblin.lastMined).length() == 1;
    // Ranks run from 0 to 4 beside the last tile and from 10 to 14 elsewhere. So plain rock next
    // to the last tile, with 4, still comes before a find elsewhere, with 10.
    int far = isNext ? 0 : ELSEWHERE_RANK;
    if (type != "dirt") return far; // the tile contains a gadget or another find
    auto hidesSomething = [&](std::initializer_list<Vec2i> offsets) {
        return std::ranges::any_of(offsets, [&](Vec2i offset) {
            int resource = Level->map->getTileData().getResourcev(tile + offset);
            return resource >= 0 && resource < TILE_DIRT_START;
        });
    };
    // The first match decides, so rock with something below it gets 1 even if there is more at its
    // sides.
    if (hidesSomething({{0, GoblinNavigator::down()}})) return far + 1;
    if (hidesSomething({Vec2i::LEFT, Vec2i::RIGHT})) return far + 2;
    return far + (hidesSomething({{1, 1}, {-1, 1}, {1, -1}, {-1, -1}}) ? 3 : PLAIN_ROCK_RANK);
}

bool GoblinTaskManager::digForSquad(Goblin& goblin, const Ways& ways) {
    constexpr int SHARED_TILE_RANK = 100; // sharing a tile is better than standing around
    if (!goblin.hole) return false;
    Map* map = Level->map;
    auto& surfaces = goblins.navigator.surfaces();
    struct Choice {
        int rank, place;
        Vec2i tile;
    };
    std::vector<Choice> choices;
    for (int y = -HOLE_RADIUS_TILES; y <= HOLE_RADIUS_TILES; ++y)
        for (int x = -HOLE_RADIUS_TILES; x <= HOLE_RADIUS_TILES; ++x) {
            Vec2i cell = goblin.hole->cell() + Vec2i(x, y);
            Tile* tile = standingTile(cell, goblins.teamId());
            bool isNear = map->getTilePos(cell).distanceTo(goblin.hole->globalPosition()) <= HOLE_RADIUS;
            if (!tile || !isNear || tile->type == "border" || isOre(*tile)) continue;
            auto other = digger(cell, &goblin);
            // Only a goblin that is already waiting may share a tile. The highest normal rank is
            // 14, so with 100 added a shared tile is chosen only if no free one is left.
            if (other && !goblin.isWaiting()) continue;
            auto places = surfaces.findAllSurfacesAdjacentToTile(cell);
            // Leaves out the surfaces in the cell of the other goblin, so that the two don't stand
            // in the same place.
            if (other && other->ground)
                std::erase_if(places, [&](int place) { return surfaces[place].cell == other->ground->cell; });
            int place = cheapest(places, ways);
            if (place != NOWHERE)
                choices.push_back({rank(cell, goblin) + (other ? SHARED_TILE_RANK : 0), place, cell});
        }
    if (choices.empty()) return false;
    // Keeps only the choices with the lowest rank and picks one at random. With ranks 3, 3 and 11,
    // one of the first two is dug, whatever the length of its path.
    int best = std::ranges::min(choices, {}, &Choice::rank).rank;
    std::erase_if(choices, [=](auto& choice) { return choice.rank > best; });
    Choice chosen = Program::current->random.pick(choices);
    goblin.acceptMiningTask(chosen.tile, surfaces.path(ways, chosen.place));
    return true;
}

void GoblinTaskManager::sendForAWalk(Goblin& goblin) {
    if (!goblin.hole) return;
    auto& surfaces = goblins.navigator.surfaces();
    auto ways = goblins.navigator.waysFrom(goblin);
    std::vector<int> places;
    for (int i = 0; i < surfaces.size(); ++i) {
        double distance = surfaces[i].position.distanceTo(goblin.globalPosition());
        // The goblin stays within 120 pixels of its hole, and walks to a place that is 24 to 48
        // pixels away in a straight line, though the path may be longer.
        if (distance >= SHORTEST_WALK && distance <= LONGEST_WALK && ways.reach(i) &&
            !isOccupied(surfaces[i].cell, &goblin) &&
            surfaces[i].position.distanceTo(goblin.hole->globalPosition()) <= HOLE_RADIUS)
            places.push_back(i);
    }
    int door = cheapest(surfaces.getHoleAdjacentSurfaces(goblin.hole->cell()), ways);
    // Without such a place the goblin goes back to its hole. A cost of 0 means that it is already
    // there, and then it stays where it is.
    if (places.empty() && door != NOWHERE && ways.cost(door) > 0) places = {door};
    if (places.empty()) return;
    SurfacePath way = surfaces.path(ways, Program::current->random.pick(places));
    // These are references into the last node, so the shift below changes the path itself. It must
    // happen before `wanderAlong`, which passes the path to the goblin and sends it to peers.
    auto& [x, y] = way.back().position;
    // The shift runs along the surface: sideways on a floor, up or down on a wall or vine. Goblins
    // that choose the same surface thus don't all stop at the same point.
    double aside = Program::current->random.real(-WANDER_POSITION_OFFSET, WANDER_POSITION_OFFSET);
    (way.back().type == FLOOR_TOP ? x : y) += float(aside);
    goblin.wanderAlong(std::move(way));
}
