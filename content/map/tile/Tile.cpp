/*
 * Runs a solid cell from its set-up through hits to its break. The type leads to a table entry
 * that gives health, picture and whether the tile can be destroyed. Local and remote hits meet in
 * one damage step, which reports cracks to the map and, once the health is gone, starts the break.
 * The map then destroys the tile, and the parent Tiles node passes hits and breaks on to other
 * peers. An overlay can limit the damage of a single hit, and saves keep enough to finish a break
 * that was under way.
 */
#include "content/map/tile/Tile.h"
#include "content/map/Map.h"
#include "content/map/tile/TileBreak.h"
#include "content/map/tile/TileOverlay.h"
#include "content/map/tile/Tiles.h"
#include "engine/core/TextForm.h"
#include "engine/math/Hash.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Tween.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "systems/Utils.h"
#include "systems/data/Data.h"
#include "systems/style/Style.h"

REGISTER(Tile, c) { c.field("type", &Tile::type); }

namespace {
// Values above 1 make the picture brighter than its own colours.
const Colour HIT_FLASH{3, 3, 3};
constexpr double ROUNDING_ERROR = 1e-6;      // a tile with less health counts as broken
constexpr double BREAK_DELAY_SECONDS = 0.02; // shows the flash of the last hit

// What the tile's type decides. `additionalHealth` is a key in Data, empty if there is no extra
// health; the columns are an inclusive range of pictures in one row.
struct Sort {
    std::string_view type, additionalHealth;
    bool destructable, hasPicture = false;
    int firstColumn = 0, lastColumn = 0, row = 0;
};
constexpr Sort SORTS[] = {
    {"border", "", false},
    {"dirt", "", true},
    {"nest", "", true, true, 5, 5, 0},
    {"iron", "map.ironAdditionalHealth", true, true, 2, 6, 11},
    {"sand", "map.sandAdditionalHealth", true, true, 2, 2, 3},
    {"water", "map.waterAdditionalHealth", true, true, 2, 3, 7},
    {"gadget", "map.gadgetAdditionalHealth", true, true, 4, 4, 1},
    {"powercore", "map.gadgetAdditionalHealth", true, true, 4, 4, 1},
    {"relic", "map.relicAdditionalHealth", true, true, 4, 4, 2},
    {"relicswitch", "map.relicAdditionalHealth", true, true, 4, 4, 2},
};
// Null for an unknown type. Such a tile still gets health, but no mark and no picture.
const Sort* sortOf(std::string_view type) {
    auto found = std::ranges::find(SORTS, type, &Sort::type);
    return found == std::end(SORTS) ? nullptr : found;
}
std::string_view overlayScene(std::string_view type) {
    if (type == TILE_OVERLAY_ROOTS) return "content/gadgets/mineraltree/rootoverlay/RootOverlay";
    if (type == TILE_OVERLAY_MYZEL) return "content/gadgets/mushroomfarm/MyzelOverlay";
    if (type == TILE_OVERLAY_WORMS) return "content/gadgets/extractor/WormOverlay";
    return "";
}
} // namespace

Map* Tile::map() const { return ancestor<Map>(); }
// Null if the parent is of another class; callers then skip telling the peers.
Tiles* Tile::tiles() const { return as<Tiles>(parent()); }

void Tile::onReady() {
    setType(type);
    Style->init(this);
    dripIfOpen();
    // If the run was saved between the last hit and the break of this tile, it breaks now.
    if (health <= 0) after(0, [this] { emitDestroyed(brokenBy); });
}

// ---- type and picture ----

int Tile::usualHealth() const {
    // With a base of 4, an extra 2, a layer multiplier of 1.5, layer 2 and a hardness multiplier
    // of 2, the result is 2 * 2.25 * 6 = 27. It is at least 1, because damage is later divided by
    // it.
    const Sort* sort = sortOf(type);
    double base = Data->real("map.tileBaseHealth");
    if (sort && !sort->additionalHealth.empty()) base += Data->real(sort->additionalHealth);
    double deeper = std::pow(Data->real("map.tileHealthMultiplierPerLayer"), layer);
    return std::max(1, int(roundHalfAway(hardnessMultiplier * deeper * base)));
}

std::optional<double> Tile::usualRichness() const {
    // The second argument is the fallback for a missing entry. Sand has its value under the key
    // for cobalt.
    if (type == "iron") return Data->ofOr("map.ironrichness", 2).real();
    if (type == "sand") return Data->ofOr("map.cobaltrichness", 2).real();
    if (type == "water") return Data->ofOr("map.waterrichness", 2.5).real();
    return {};
}

void Tile::setType(const std::string& newType) {
    type = newType;
    const Sort* sort = sortOf(type);
    // Must be set before usualHealth(), which multiplies by it. Hardness and layer must therefore
    // be right before the type is set.
    hardnessMultiplier =
        hardness >= 0 && hardness <= 5 ? Data->real("map.hardnessMultiplier", std::to_string(hardness)) : 1;
    maxHealth = usualHealth();
    // Zero stands for health not set yet, so a damaged tile keeps its health when its type is set
    // again.
    if (health == 0) health = maxHealth;
    if (!sort) return;
    setMark("destructable", Value(sort->destructable));
    chooseSprite();
}

// Chooses a picture, the same one on every peer.
void Tile::chooseSprite() {
    // Requires a known type; setType() returns before this call if there is none.
    const Sort& sort = *sortOf(type);
    if (!sort.hasPicture) {
        // Clears the pointer before freeing the sprite, so that later hits don't tint a freed one.
        if (auto sprite = std::exchange(resourceSprite, nullptr)) sprite->free();
        return;
    }
    if (!resourceSprite) {
        resourceSprite = makeScene<Sprite>("content/map/tile/ResourceSprite");
        if (!resourceSprite) return;
        add(resourceSprite);
        Style->init(resourceSprite);
    }
    // A generator of its own, seeded by level and cell, makes the choice independent of the order
    // in which tiles appear.
    Random dice(uint64_t(Level->levelSeed) + hashOf(coord));
    // For iron, columns 2 to 6 give a remainder of 0 to 4, added to 2. A single column gives a
    // remainder of 0.
    int column = sort.firstColumn + int(dice.whole() % uint32_t(sort.lastColumn - sort.firstColumn + 1));
    resourceSprite->setCell({column, sort.row});
}

void Tile::dripIfOpen() {
    Map* mine = map();
    // May be called again when the cell below opens up; the named child prevents a second set of
    // drips.
    if (type != "water" || !mine || !mine->isTileEmpty(coord + Vec2i::DOWN) || child("WaterDrips")) return;
    auto drips = makeScene<Node2D>("content/map/border/WaterDrips");
    if (!drips) return;
    drips->setPosition({0, TILE_SIZE / 2.0});
    add(drips)->setName("WaterDrips");
    Style->init(drips);
}

// ---- hits ----

double Tile::relativeHealth() const { return clamp(health / maxHealth, 0, 1); }

// For hits made on this peer. Listeners and other peers hear of the hit before the health changes.
// A tile waiting to break ignores further hits.
void Tile::hit(Vec2 dir, double dmg, const std::string& teamId, const std::string& tarrowTechId) {
    if (health <= 0) return;
    tileHit(dir, dmg, teamId, tarrowTechId);
    if (auto all = tiles()) all->tellHit(*this, dir, dmg, teamId, tarrowTechId);
    applyDamage(dir, dmg, teamId, tarrowTechId, true);
}
// Applies a hit reported by another peer. It neither emits the signal nor tells the peers, or the
// hit would be sent back and forth.
void Tile::remoteHit(Vec2 dir, double dmg, const std::string& teamId, const std::string& tarrowTechId) {
    if (health > 0) applyDamage(dir, dmg, teamId, tarrowTechId, false);
}

void Tile::applyDamage(Vec2 dir, double dmg, const std::string& teamId, const std::string& tarrowTechId,
                       bool local) {
    double before = health;
    if (maxDamagePerHit >= 0) dmg = std::min(dmg, maxDamagePerHit);
    // Ten hits of 0.1 on a health of 1 leave a tiny remainder instead of 0; below the limit it
    // becomes 0, so the tenth hit breaks the tile. Surplus damage stays as negative health.
    health = health - dmg < ROUNDING_ERROR ? std::min(0.0, health - dmg) : health - dmg;
    if (Map* mine = map())
        mine->addTileDamage((before - health) / maxHealth, clamp(1 - health / maxHealth, 0, 1), dir, coord);

    // Two tweens on the same tint would disturb each other, so the old one ends first.
    if (flash) flash->kill();
    if (resourceSprite) {
        // Weak hits don't brighten the picture: damage 1 gives 0.6, raised to 1, while damage 5
        // gives 1.8.
        double bright = std::max(1.0, 1.5 * (0.2 + dmg / 5));
        resourceSprite->setTint({bright, bright, bright});
        flash = &tween().to(resourceSprite, "tint", Colour::WHITE, 0.2).ease(Easing::Sine, Way::Out);
    }
    if (health > 0) return;

    // Kept for queueDelete(), which throws the dust in this direction. The team is kept too, so
    // that a break finished after loading still counts for it.
    lastDamageFrom = dir;
    brokenBy = teamId;
    // Stops the fade started just above, which would wash out the stronger last flash.
    if (flash) flash->kill();
    if (resourceSprite) resourceSprite->setTint(HIT_FLASH);
    GameWorld->incrementRunStat("tiles_destroyed", teamId);
    // A local break waits for the flash, a remote one happens at once. The wait is held in
    // `flash`, so queueDelete() can cancel it if the tile is removed earlier.
    if (local)
        flash = &tween().wait(BREAK_DELAY_SECONDS).call([this, teamId, tarrowTechId] {
            emitDestroyed(teamId, tarrowTechId);
        });
    else
        emitDestroyed(teamId, tarrowTechId);
}

void Tile::emitDestroyed(const std::string& teamId, const std::string& tarrowTechId) {
    // Looked up first, as the tile may have lost its parent once the map has destroyed it.
    auto all = tiles();
    // The map comes first, so that its drops exist before other peers hear of the break.
    if (Map* mine = map()) mine->destroyTile(this, teamId, tarrowTechId);
    if (all) all->tellBreak(*this, teamId, tarrowTechId);
}

void Tile::queueDelete() {
    if (isDying()) return;
    if (flash) flash->kill();
    // A tile outside the tree goes without dust and without waking anything.
    if (Node* tiles = parent(); tiles && isInTree()) {
        if (auto call = makeScene<Node2D>("content/map/tile/RigidBodyWakeupCall")) {
            call->setPosition(position());
            // The wake-up call is added to the parent, so that it outlives this tile.
            tiles->later([tiles, call] { tiles->add(call); });
        }
        if (Map* mine = map())
            mine->spawnTileBreakParticles(coord, mine->getTilePos(coord), lastDamageFrom, type, exploded,
                                          true);
    }
    // Names the base class on purpose: the tile's own free() calls queueDelete() again and would
    // never end.
    TileBody::free();
}

// ---- overlays ----

void Tile::setTileOverlay(const std::string& overlayType, const std::string& teamId, int overlaySeed) {
    auto scene = overlayScene(overlayType);
    // A tile holds one overlay at a time. An empty or unknown type does nothing, which loading
    // relies on for tiles without one.
    if (hasTileOverlay() || scene.empty()) return;
    tileOverlayType = overlayType;
    if (overlayType == TILE_OVERLAY_ROOTS) {
        // Roots refill the health and then allow a tenth of it per hit, so even the strongest tool
        // needs ten hits.
        maxDamagePerHit = 0.1 * maxHealth;
        health = maxHealth;
        hardness = HARDNESS_VERY_HARD;
        if (Map* mine = map()) mine->setTileDamage(0, {}, coord);
    } else if (overlayType == TILE_OVERLAY_MYZEL)
        maxDamagePerHit = 0.15 * maxHealth;

    Node* overlay = makeScene(scene);
    // Set before the overlay is added, so that it has its team and seed when it enters the tree.
    if (auto grown = as<TileOverlay>(overlay)) grown->teamId = teamId, grown->s = overlaySeed;
    tileOverlay = add(overlay);
}

void Tile::removeTileOverlay() {
    if (auto grown = as<TileOverlay>(tileOverlay)) grown->removeFromTile();
    tileOverlay = nullptr;
    tileOverlayType.clear();
}

// ---- saves ----

Dict Tile::serialize() const {
    auto overlay = as<TileOverlay>(tileOverlay);
    Dict data{{"type", type},
              {"max_health", maxHealth},
              {"hardnessMultiplier", hardnessMultiplier},
              {"layer", layer},
              {"hardness", hardness},
              {"health", health},
              {"richness", richness},
              {"coord", toText(Value(coord))},
              {"biome", biome},
              {"last_damage_from", toText(Value(lastDamageFrom))},
              {"broken_by", brokenBy},
              {"tileOverlayTeamId", overlay ? overlay->teamId : ""},
              {"tileOverlaySeed", overlay ? overlay->s : -1},
              {"tileOverlayType", tileOverlayType}};
    if (overlay) data.set("tileOverlay", overlay->serialize());
    return data;
}

void Tile::deserialize(const Dict& data) {
    // Comes first because roots change health and hardness; the saved values below then replace
    // these.
    setTileOverlay(data.get("tileOverlayType").text(), data.get("tileOverlayTeamId").text(),
                   data.get("tileOverlaySeed", -1));
    type = data.get("type", type);
    // At least 1, since hits divide by it.
    maxHealth = std::max(1, data.get("max_health", maxHealth));
    hardness = data.get("hardness", hardness);
    // Needs the hardness read just above, which selects the fallback multiplier.
    hardnessMultiplier = data.get("hardnessMultiplier",
                                  Data->ofOr("map.hardnessMultiplier", std::to_string(hardness), 2).real());
    layer = data.get("layer", layer);
    health = data.get("health", health);
    richness = data.get("richness", richness);
    biome = data.get("biome", biome);
    coord = Vec2i(Utils::parseVector(data.get("coord")));
    lastDamageFrom = Utils::parseVector(data.get("last_damage_from"));
    auto overlay = as<TileOverlay>(tileOverlay);
    // The overlay's own state can be read only now that the overlay exists.
    if (overlay && data.has("tileOverlay")) overlay->deserialize(data.get("tileOverlay").dict());
    brokenBy = data.get("broken_by").text();
    if (health <= 0) after(0, [this] { emitDestroyed(brokenBy); });
}
