/*
 * Drives a carryable that looks for iron, clings to it, spreads worms through the connected iron
 * and spits out lumps until nothing is left. The simulating peer decides in tick() and announces
 * each decision with tell(); onDropEvent() then applies it through enter() or showExtraction().
 * During work one timer paces both spread() and extract(). The worms on the tiles are themselves
 * the record of how far the extractor has spread, and patch() reads it back.
 */
#include "content/gadgets/extractor/Extractor.h"
#include "content/gadgets/extractor/WormOverlay.h"
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/map/tile/Tile.h"
#include "content/map/tile/Tiles.h"
#include "engine/math/Shuffle.h"
#include "engine/net/Net.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Shape.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Particles.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include "systems/style/Style.h"

REGISTER(Extractor, c) {}

namespace {
constexpr double SECONDS_BETWEEN_SEARCHES = 0.2, GRIP_SECONDS = 0.5, VANISH_SECONDS = 0.8,
                 SPIT_DELAY_SECONDS = 0.35;
constexpr double CROWD_DELAY_SECONDS = 0.3;
constexpr int SCENT_CELLS = 3;
constexpr double TILE_DISTANCE = 15.6; // from the middle of the tile to the extractor
constexpr double SLOW_WORM_SPEED = 2;  // up to this speed the worms rest after each lump
constexpr size_t MOST_TILES = 1001, CROWD_LUMPS = 5;
constexpr Vec2i AROUND[] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}};

bool isIron(const Tile* tile) { return tile && tile->type == "iron" && tile->health > 0; }
bool hasWorms(const Tile* tile) { return tile && tile->isTileOverlayType(TILE_OVERLAY_WORMS); }

// The direction from the extractor to the ore that it clings to. It takes the nearest side of the ore's tile,
// or the second nearest if another tile covers only the nearest.
Vec2 toward(const Tile& iron, Vec2 way) {
    // For a way of (10, -4) the nearest side is (1, 0) and the second (0, -1). The cell to check
    // lies against that direction, at the ore's coordinate minus the side.
    Vec2 nearest(sign(way.x), 0), second(0, sign(way.y));
    if (std::abs(way.x) <= std::abs(way.y)) std::swap(nearest, second);
    auto isBlocked = [&](Vec2 side) { return Level->map->getTile(iron.coord - Vec2i(side)) != nullptr; };
    return isBlocked(nearest) && !isBlocked(second) ? second : nearest;
}

// Blows up the emptied tiles one after the other, and the rock around them.
Task blastOut(Map& map, std::vector<Vec2i> cells, std::string teamId) {
    // Holds the emptied cells, which the outer loop blasts itself, and gathers each neighbour once
    // visited, so that no cell is blasted twice. The list was passed by value because this
    // coroutine goes on after end() has returned.
    std::set<Vec2i> spared(cells.begin(), cells.end());
    auto blast = [&](Vec2i cell) {
        Tile* tile = map.getTile(cell);
        // Looked up only now, since the tile may have gone during the pauses.
        if (!tile || !Data->isDestructable(tile) || tile->health <= 0) return;
        tile->exploded = true;
        tile->hit(Vec2::UP, std::max<double>(tile->health, tile->maxHealth), teamId);
    };
    Random dice(Program::current->random.whole());
    double pause = 0.5;
    for (Vec2i cell : cells) {
        co_await seconds(pause);
        blast(cell);
        auto ways = Const::DIRECTIONS;
        shuffle(ways, dice);
        for (Vec2i way : ways)
            if (spared.insert(cell + way).second) {
                co_await seconds(dice.real(0.03, 0.1));
                blast(cell + way);
            }
        pause = dice.real(0.1, 0.2);
    }
}
} // namespace

void Extractor::onBuilt() {
    Super::onBuilt();
    sprite = child<AnimatedSprite>("Sprite");
    sprite->finished.connect(this, &Extractor::animationEnded);
}
void Extractor::onReady() {
    Super::onReady();
    Style->init(this);
    showPhase();
}

// ---- carriers ----

bool Extractor::canFocusCarry(std::string_view teamId) const {
    // Relies on the order of the phases: from Finishing on, the extractor can't be picked up any
    // more.
    return phase <= Phase::Attaching && Super::canFocusCarry(teamId);
}
void Extractor::onCarried(Carrier*) {
    enter(Phase::Idle);
    // enter() doesn't stop this sound when the next phase is Idle, so it has to happen here.
    child<Sound>("SearchSound")->stopIfPlaying();
}
void Extractor::onDropped(Carrier*) { child<Sound>("SearchSound")->startIfNotPlaying(); }

// ---- each step ----

void Extractor::tick(double dt) {
    inPhase += dt;
    if (!isSimulatedHere() || !Level->map) return;
    // Comes before the checks for carriers and phase, so that a lump already announced by
    // extract() still comes out if the phase changes meanwhile.
    emitDrop(dt);
    if (isCarried()) return;
    switch (phase) {
    case Phase::Idle:
    case Phase::Drawn: return search(dt);
    case Phase::Attaching: return creep(dt);
    case Phase::Finishing:
        // The tile is passed along because the event overwrites it on arrival.
        if (inPhase > GRIP_SECONDS) tell(Phase::Working, tile);
        return;
    case Phase::Working: return work(dt);
    case Phase::Vanishing:
        if (inPhase > VANISH_SECONDS) Level->drops->networkFreeDrop(UID);
    }
}

void Extractor::search(double dt) {
    // Turns the extractor back upright, by the shorter way round.
    torqueImpulse(-wrapAngle(rotation()) * 1.5);
    for (Body* body : touching())
        if (auto iron = as<Tile>(body); isIron(iron)) return tell(Phase::Attaching, iron->coord);
    if ((untilLook -= dt) <= 0) {
        untilLook = SECONDS_BETWEEN_SEARCHES;
        scent = nearestIron();
        // Tells only changes: Idle becomes Drawn when there is a scent, and Drawn becomes Idle
        // when it is lost. Otherwise an event would go out with each search.
        if (scent.has_value() != (phase == Phase::Drawn)) tell(scent ? Phase::Drawn : Phase::Idle);
    }
    // Pulls in each step, also between two searches, toward the place found last.
    if (scent) impulse(globalPosition().directionTo(*scent));
}

// The place beside the nearest ore that the extractor can reach in a straight line.
std::optional<Vec2> Extractor::nearestIron() {
    constexpr double BODY_RADIUS = 3, PLACE_DISTANCE = TILE_DISTANCE + 0.5;
    Map& mine = *Level->map;
    Vec2 here = globalPosition();
    Vec2i own = mine.getTileCoord(here);
    std::vector<std::pair<double, Vec2>> places;
    // With 3 cells to each side this covers a square of 7 by 7 cells around its own.
    for (int y = -SCENT_CELLS; y <= SCENT_CELLS; ++y)
        for (int x = -SCENT_CELLS; x <= SCENT_CELLS; ++x) {
            Tile* iron = mine.getTile(own + Vec2i(x, y));
            if (!isIron(iron)) continue;
            for (Vec2i way : AROUND) {
                Vec2 place = iron->globalPosition() + Vec2(way) * PLACE_DISTANCE;
                // Only sides without a tile in front of them offer a place.
                if (!mine.getTile(iron->coord + way)) places.emplace_back(place.distanceTo(here), place);
            }
        }
    std::ranges::sort(places, {}, &std::pair<double, Vec2>::first);
    auto isFree = [&](auto& entry) {
        return !physics().cast(
            {.from = here, .to = entry.second, .radius = BODY_RADIUS, .mask = layerBit(1)});
    };
    // The places are sorted by distance, so the first free one is the nearest, and no casts are
    // spent on those behind it.
    auto nearest = std::ranges::find_if(places, isFree);
    return nearest == places.end() ? std::nullopt : std::optional(nearest->second);
}

void Extractor::creep(double dt) {
    Tile* iron = Level->map->getTile(tile);
    // The ore may be dug away while the extractor creeps toward it; then the search starts over.
    if (!isIron(iron)) return tell(Phase::Idle);
    Vec2 way = toward(*iron, iron->globalPosition() - globalPosition());
    Vec2 goal = iron->globalPosition() - way * TILE_DISTANCE - globalPosition();
    // Unrotated, the extractor stands on ore below it: that way has an angle of half pi, which
    // gives 0 here. Ore to the right gives minus half pi.
    double turn = angleDifference(rotation(), way.angle() - Const::PI_HALF);
    // Closes a share of the remaining angle; the minimum keeps a long step from turning too far.
    setRotation(rotation() + turn * std::min(1.0, 2 * dt));
    impulse(goal.limitLength());
    if (std::abs(turn) < 0.05 && goal.length() < 2) tell(Phase::Finishing, tile);
}

void Extractor::work(double dt) {
    Tile* own = Level->map->getTile(tile);
    if (!own || own->health <= 0) return end();
    // The first tick at a tile gives it worms and starts the timer. After that, spread() picks a
    // tile and sets the timer, extract() empties it by one lump once the time is up, and as
    // extract() sets no timer, spread() follows on the next tick.
    if (!own->hasTileOverlay()) {
        infest(tile);
        timeUntilNextTick = value(".extractor.processingtime");
    } else if (timeUntilNextTick > 0)
        timeUntilNextTick -= dt * GameWorld->cycleSpeed;
    else if (tileToMine)
        extract();
    else
        spread();
}

void Extractor::infest(Vec2i cell) {
    Level->map->tilesNode->networkInfestWithWorms(cell, teamId(), UID);
    // If the cell already has an entry, what is left of its bonus stays as it is.
    additionalIronByTileCoord.try_emplace(cell, int(value(".extractor.additionalresources")));
}

std::vector<Vec2i> Extractor::patch() const {
    std::vector<Vec2i> cells{tile};
    std::set<Vec2i> met{tile};
    // The list is also the queue: the loop runs over cells that it appends itself, and the set
    // keeps out those already met. MOST_TILES limits how many cells are expanded, so the list
    // itself can get somewhat longer. The extractor's own tile is included even without worms.
    for (size_t i = 0; i < cells.size() && i < MOST_TILES; ++i)
        for (Vec2i way : AROUND)
            if (Vec2i next = cells[i] + way; hasWorms(Level->map->getTile(next)) && met.insert(next).second)
                cells.push_back(next);
    return cells;
}

// Sends worms from their tiles into the iron beside them, one tile at a time, also into tiles that players
// haven't uncovered yet. Once all connected iron has worms, they bring it out lump by lump.
void Extractor::spread() {
    Map& mine = *Level->map;
    Random& dice = Program::current->random;
    double time = value(".extractor.processingtime");
    auto cells = patch();
    for (Vec2i cell : cells) {
        auto ways = Const::DIRECTIONS;
        shuffle(ways, dice);
        for (Vec2i way : ways) {
            Vec2i next = cell + way;
            Tile* beside = mine.getTile(next);
            // Asks the map's data rather than the tile, since a covered cell has no tile yet.
            if (mine.getTileData().getResourcev(next) != TILE_IRON) continue;
            if (beside && (beside->hasTileOverlay() || beside->health <= 0)) continue;
            infest(next);
            // Spreading takes half as long as a lump: with a processing time of 4, the next step
            // comes after 2 seconds at a cycle speed of 1.
            timeUntilNextTick = time / 2;
            return;
        }
    }
    // After shuffling, the first rich tile found is a random one, so the lumps come from all over
    // the patch.
    shuffle(cells, dice);
    auto rich = std::ranges::find_if(cells, [&](Vec2i cell) {
        Tile* each = mine.getTile(cell);
        return each && each->type == "iron" && each->richness > 0;
    });
    if (rich == cells.end()) return end();
    tileToMine = *rich;
    timeUntilNextTick = time + (isCrowded() ? CROWD_DELAY_SECONDS : 0);
    mine.tilesNode->networkPlayTileOverlay(*rich);
}

void Extractor::extract() {
    // Needs a chosen tile, which work() checks. The choice is cleared even if the iron turns out
    // to be gone, so that the next tick picks another.
    Vec2i cell = *std::exchange(tileToMine, {});
    Tile* iron = Level->map->getTile(cell);
    if (!isIron(iron)) return; // the iron may be gone by now
    // With the last argument set, the receivers only show the extraction. Their phase and the tile
    // to which the extractor clings stay as they are, although another cell is sent.
    tell(phase, cell, true);
    untilDrop = SPIT_DELAY_SECONDS;
    // The bonus is used up before the richness. A tile with a bonus of 2 and a richness of 3 gives
    // 5 lumps, and turns into dirt with the fifth.
    if (int& extra = additionalIronByTileCoord[cell]; extra > 0)
        --extra;
    else if (--iron->richness <= 0)
        Level->map->changeTileType(iron, TILE_DIRT_START);
}

// Lumps come out here, and pile up if no player fetches them.
Vec2 Extractor::mouth() const { return globalPosition() + Vec2::UP.rotated(rotation()) * 10; }
bool Extractor::isCrowded() const {
    return physics().overlapping({.from = mouth(), .radius = 10, .mask = layerBit(2)}, CROWD_LUMPS).size() >=
           CROWD_LUMPS;
}

// Spits out a lump. It flies away from the rock, unless many lumps lie there already.
void Extractor::emitDrop(double dt) {
    // A positive value means that a lump is due. It drops to zero or below just once, so each
    // extraction spits out one lump; later ticks already stop at the first test.
    if (untilDrop <= 0 || (untilDrop -= dt) > 0) return;
    Vec2 away = Vec2::UP.rotated(rotation());
    Random& dice = Program::current->random;
    // The angle strays by up to 0.4 radians, about 23 degrees, to either side.
    double aside = dice.real(-0.4, 0.4), speed = dice.real(30, 60);
    Level->drops->networkSpawn({.type = "iron",
                                .position = mouth(),
                                .team = teamId(),
                                .impulse = isCrowded() ? Vec2() : away.rotated(aside) * speed});
    GameWorld->incrementRunStat("resources_mined", teamId());
}

// Ends the extractor. With an upgrade this blasts out the emptied tiles, unless the tile to which the
// extractor clings was dug away.
void Extractor::end() {
    Map& mine = *Level->map;
    // Has to be collected before the overlays are removed, because patch() finds its way by the
    // worms.
    auto cells = patch();
    if (mine.getTile(tile) && Data->ofOr(teamId(), ".extractor.destroyonfinish", false))
        blastOut(mine, cells, teamId());
    else
        for (Vec2i cell : cells)
            if (hasWorms(mine.getTile(cell))) mine.tilesNode->networkRemoveTileOverlay(cell);
    tell(Phase::Vanishing, tile);
}

// ---- the host's decisions, carried out on every peer ----

void Extractor::tell(Phase next, Vec2i where, bool extracts) {
    PackedByteStream out;
    // onDropEvent() reads these values in the same order, so both have to change together.
    out.encodeU8(int(next));
    out.encodeBool(extracts);
    out.encodeVector(Vec2(where));
    dropEvent(out.data);
}
void Extractor::onDropEvent(const Bytes& event) {
    auto in = PackedByteStream::fromBytes(event);
    int next = in.decodeU8();
    bool extracts = in.decodeBool();
    Vec2 where = in.decodeVector();
    // The phase serves as an index into the tables of sounds and animations, so it must not exceed
    // the last one. The vector has to be finite before it is converted to whole coordinates.
    if (!in.ok() || next > int(Phase::Vanishing) || !where.isFinite())
        return net().refuse("the event of an extractor", "it is cut short or makes no sense");
    if (extracts) return showExtraction(Vec2i(where));
    tile = Vec2i(where);
    enter(Phase(next));
}

void Extractor::enter(Phase next) {
    // Indexed by the number of the phase, like ANIMATIONS in showPhase(): a new or moved phase
    // needs its entry at the same place in both.
    constexpr const char* SOUNDS[] = {"",          "NoticeSound", "AttachSound",
                                      "GripSound", "WorkSound",   "VanishSound"};
    // Entering the same phase again restarts its time and animation, but not its sound.
    bool isNew = std::exchange(phase, next) != next;
    inPhase = 0;
    showPhase();
    if (next != Phase::Idle) child<Sound>("SearchSound")->stopIfPlaying();
    if (isNew && *SOUNDS[int(next)]) child<Sound>(SOUNDS[int(next)])->startSound();
}

void Extractor::showPhase() {
    constexpr const char* ANIMATIONS[] = {"floating", "going_to_iron", "attach1",
                                          "attach2",  "extract_idle",  "vanish"};
    sprite->restart(ANIMATIONS[int(phase)]);
    // While attaching, creep() sets the rotation itself, so physics must not turn the body as
    // well.
    setRotationLocked(phase == Phase::Attaching);
    hold(phase >= Phase::Finishing);
    // Whether it can be picked up depends on the phase, see canFocusCarry().
    updateFocus();
}
void Extractor::hold(bool firmly) {
    child<Shape>("Body")->setOff(firmly);
    if (isSimulatedHere()) setFrozen(firmly);
}

void Extractor::showExtraction(Vec2i cell) {
    sprite->restart("extract");
    child<Sound>("ExtractSound")->startSound();
    // The same delay as for the lump in extract(), so that splinters and lump appear together.
    after(SPIT_DELAY_SECONDS, [this] { child<Particles>("Splinters")->restart(); });
    Tile* iron = Level->map ? Level->map->getTile(cell) : nullptr;
    auto worms = iron ? as<WormOverlay>(iron->getTileOverlay()) : nullptr;
    if (worms && value(".extractor.wormanimationspeed") <= SLOW_WORM_SPEED) worms->stop();
}

// The grub peeps out now and then, looks around, and hides again.
void Extractor::animationEnded() {
    const std::string& over = sprite->animation();
    // Rolled for each ended animation but used only after two: 0.2 is the chance to come out, 0.3
    // the chance to hide. Animations that the chain doesn't name simply end, until showPhase() or
    // an extraction starts another.
    bool likesTo = Program::current->random.chance(over == "floating" ? 0.2 : 0.3);
    if (over == "floating")
        sprite->restart(likesTo ? "come_out" : "floating");
    else if (over == "come_out")
        sprite->restart("idle");
    else if (over == "idle")
        sprite->restart(likesTo ? "hide" : "idle");
    else if (over == "hide")
        sprite->restart("floating");
    else if (over == "extract")
        sprite->restart("extract_idle");
}

void Extractor::keep(SaveRecord& save) {
    Super::keep(save);
    save("phase", phase, Phase::Vanishing)("tile", tile);
    // The tile chosen for mining isn't kept. Without it, work() calls spread() once the timer has
    // run out, and that chooses anew.
    save.forSaves("timeUntilNextTick", timeUntilNextTick).forSaves("untilDrop", untilDrop);
    save.forSaves("additionalIronByTileCoord", additionalIronByTileCoord);
    // If the record is read before the extractor enters the tree, onReady() shows the phase.
    if (save.isReading() && isInTree()) showPhase();
}
