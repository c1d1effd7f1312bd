/*
 * Brings a dropped seed to rest above a free tile, roots it there and replaces it with a tree when
 * its time is up. The host runs this in `tick`: `settle` claims a tile and steers the seed to it,
 * and `tell` sends each change of phase to `onDropEvent`. The claim is held both in `targeted` and
 * in the team's list in `Data`, through which seeds of a team avoid each other's tiles. `take` and
 * `release` change the two together.
 */
#include "content/drop/seed/Seed.h"
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/map/tile/Tile.h"
#include "engine/input/Input.h"
#include "engine/net/Net.h"
#include "engine/render/AnimatedSprite.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include <numbers>

REGISTER(Seed, c) { c.field("roots_sprite", &Seed::rootsSprite); }

namespace {
constexpr double RESTING_SPEED = 1, RESTING_SPIN = 0.3; // limits for averages over a second
constexpr double ABOVE_TILE_DISTANCE = 0.5; // pixels that a seed may be off the middle of its tile
constexpr double GLIDE_SPEED_PER_PIXEL = 4, MOST_GLIDE_SPEED = 24;
constexpr double PUSHING_SECONDS = 5; // after this long, a seed may be half a tile off the middle
constexpr int SEARCH_CELLS = 8;       // to each side of the tile below the seed
constexpr std::string_view SEEDED_TILES_KEY = "seededTiles";

// Gives a copy, which callers change and then hand to `Data->apply`.
List seededTiles(const std::string& teamId) {
    return Data->ofOr(teamId, SEEDED_TILES_KEY, List()).list().copy();
}
} // namespace

bool Seed::isSeeded(const std::string& teamId, Vec2i cell) { return seededTiles(teamId).has(Value(cell)); }
Vec2i Seed::down() { return Data->ofOr("world.inversegravity", false) ? Vec2i::UP : Vec2i::DOWN; }
std::optional<Vec2i> Seed::tile() const {
    return targeted.empty() ? std::nullopt : std::optional(targeted[0]);
}

void Seed::onReady() {
    Super::onReady();
    rootsSprite->hide();
    if (phase == Phase::Rooted) takeRoot();
    setMaySleep(false); // a sleeping body reports no touches, and the seed would find no tile
    if (!teamId().empty()) Level->addTutorial(this, "mineraltree", teamId());
}

// ---- carriers ----

void Seed::onCarried(Carrier* carrier) {
    Super::onCarried(carrier);
    // A loose seed does nothing in `tick`. The claim is given up as well, so another seed can have
    // the tile.
    phase = Phase::Loose;
    release();
    uproot();
}
void Seed::onDropped(Carrier* carrier) {
    Super::onDropped(carrier);
    setMaySleep(false);
    phase = Phase::Settling;
    // Growth starts from the beginning after each drop, however long the seed was rooted before.
    countDown = GROWTH_SECONDS;
}

// ---- on the host: from the first touch to the tree ----

void Seed::tick(double dt) {
    if (!Network->isServer() || !Level->map || independent) return;
    if (tile() && !Level->map->getTile(*tile())) { // the tile has been dug away
        release();
        // A rooted seed has to be freed on every peer, so this goes through an event. One that was
        // still settling goes on below and looks for another tile.
        if (phase == Phase::Rooted) return tell(Phase::Settling);
    }
    if (phase == Phase::Settling) return settle(dt);
    if (phase != Phase::Rooted || GameWorld->softPaused(teamId())) return;
    countDown -= dt;
    if (GameWorld->devMode && input().justPressed("f4")) countDown = 0;
    auto trees = Level->map->child<Nursery>("Trees");
    if (countDown > 0 || !trees) return;
    // Needs the claimed tile, so it comes before the seed is freed. The claim isn't released here.
    trees->plant(UID, teamId(), *tile());
    Level->drops->networkFreeDrop(UID);
}

void Seed::settle(double dt) {
    // Running averages: a step of 1/60 second moves them 1/60 of the way to the present value. A
    // short halt, as at the top of a bounce, therefore doesn't pass for rest.
    turning += (std::abs(spin()) - turning) * dt;
    moving += (velocity().length() - moving) * dt;
    if (!tile()) {
        if (moving < RESTING_SPEED)
            if (auto cell = freeTile()) take(*cell);
        return;
    }
    double way = Level->map->getTilePos(*tile()).x - globalPosition().x;
    // `pushing` only adds up in steps in which the seed is more than 0.5 off, as `||` skips the
    // rest otherwise. After 5 seconds in all, less than half a tile is close enough, so an
    // obstacle can't hold up the seed for good.
    bool isAboveIt = std::abs(way) <= ABOVE_TILE_DISTANCE ||
                     ((pushing += dt) > PUSHING_SECONDS && std::abs(way) < GameWorld->HALF_TILE_SIZE);
    // Glides first, then brakes the spin, and roots only when both are done. The speed falls with
    // the distance: 3 pixels off gives 12, while 6 or more give the limit of 24. The vertical
    // speed is left to physics.
    if (!isAboveIt)
        setVelocity({clamp(way * GLIDE_SPEED_PER_PIXEL, -MOST_GLIDE_SPEED, MOST_GLIDE_SPEED), velocity().y});
    else if (turning < RESTING_SPIN)
        tell(Phase::Rooted);
    else
        setSpin(spin() * 0.8);
}

std::optional<Vec2i> Seed::tileBelow() const {
    constexpr int HEAP_CELLS = 3; // the seed may lie on lumps of ore
    // A seed that touches nothing is in the air, and has no floor yet.
    if (touching().empty()) return {};
    Vec2i cell = Level->map->getTileCoord(globalPosition());
    for (int row = 1; row <= HEAP_CELLS; ++row)
        if (Tile* tile = Level->map->getTile(cell + Vec2i(down()) * row)) return tile->coord;
    return {};
}
// The tile below the seed, or the nearest free one on the same floor.
std::optional<Vec2i> Seed::freeTile() const {
    auto start = tileBelow();
    if (!start) return {};
    // Whether the floor still continues on each side. Once false it stays false, so the search
    // can't cross a gap or a wall.
    bool leads[] = {true, true};
    for (int distance = 0; distance <= SEARCH_CELLS; ++distance)
        for (int side : {0, 1}) {
            // Goes outwards by turns: from column 10 it tries 10, 9, 11, 8, 12 and so on, so the
            // nearest free tile wins.
            Vec2i cell = *start + Vec2i(side ? distance : -distance, 0);
            Tile* tile = Level->map->getTile(cell);
            // The floor goes on only where there is a tile with an open cell above it.
            leads[side] = leads[side] && tile && !Level->map->getTile(cell - down());
            // A border tile or one without health can't bear a seed, but the search may pass over
            // it.
            bool bears = leads[side] && tile->type != "border" && tile->health > 0;
            if (bears && !isSeeded(teamId(), cell)) return cell;
        }
    return {};
}

void Seed::take(Vec2i cell) {
    targeted = {cell};
    // The time spent on an earlier tile doesn't count for the new one.
    pushing = 0;
    List all = seededTiles(teamId());
    all.push(cell);
    Data->apply(teamId(), SEEDED_TILES_KEY, all);
}
void Seed::release() {
    if (!tile()) return;
    List all = seededTiles(teamId());
    // Only the host changes the shared list, and only if the tile was in it. Every peer clears its
    // own `targeted`.
    if (Network->isServer() && all.erase(Value(*tile()))) Data->apply(teamId(), SEEDED_TILES_KEY, all);
    targeted.clear();
}

// ---- the host's decisions, carried out on every peer ----

void Seed::tell(Phase next) {
    PackedByteStream out;
    out.encodeU8(int(next));
    out.encodeVector(position());
    out.encodeFloat(rotation());
    dropEvent(out.data);
}
void Seed::onDropEvent(const Bytes& event) {
    auto in = PackedByteStream::fromBytes(event);
    auto next = Phase(in.decodeU8());
    Vec2 place = in.decodeVector();
    double turn = in.decodeFloat();
    // Tests all values before the phase changes, so a refused event has no effect. `Loose` is
    // refused too, as it is never sent: picking up the seed sets it.
    if (!in.ok() || (next != Phase::Settling && next != Phase::Rooted) || !place.isFinite() ||
        !std::isfinite(turn))
        return net().refuse("the event of a seed", "it is cut short or makes no sense");
    phase = next;
    if (phase == Phase::Settling) {
        countDown = GROWTH_SECONDS;
        return uproot();
    }
    setPosition({std::round(place.x), std::round(place.y)});
    setRotation(turn);
    // Must follow `setRotation`, as the angle of the roots is worked out from the seed's rotation.
    takeRoot();
    child<Sound>("TreePlantSound")->startSound();
}

void Seed::takeRoot() {
    setFrozenKind(Frozen::Still);
    setFrozen(true);
    setDrawOrder(1);
    // The roots turn with the seed, so its rotation is subtracted: for a seed turned by 0.4 they
    // get -0.4 and point straight down. With inverse gravity, half a turn is added.
    rootsSprite->setRotation((down().y > 0 ? 0 : std::numbers::pi) - rotation());
    rootsSprite->show();
    rootsSprite->restart("rooting");
}
void Seed::uproot() {
    rootsSprite->hide();
    setDrawOrder(0);
    // Only the peer that simulates the seed lets it move again.
    if (isSimulatedHere()) setFrozen(false);
    ensurePhysicsProcessed();
}

void Seed::keep(SaveRecord& save) {
    Super::keep(save);
    save("phase", phase, Phase::Rooted)("countDown", countDown);
    save.forSaves("targetedTile", targeted);
    // When a save is read before the seed is in the tree, `onReady` does this instead.
    if (save.isReading() && isInTree() && phase == Phase::Rooted) takeRoot();
}
