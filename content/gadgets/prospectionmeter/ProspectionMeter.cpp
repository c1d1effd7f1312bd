/*
 * Scans the cells around the player's Tarrow at intervals and shows the nearest find of each known
 * kind as a bar. init hides the rows that depend on upgrades; learn shows them and closes the gaps
 * when the team's data changes. frame waits for the cooldown and calls scan, which reads the map
 * and gives each row its filling through show. NAMES and rows have to keep the order of Kind.
 */
#include "content/gadgets/prospectionmeter/ProspectionMeter.h"
#include "content/map/Map.h"
#include "content/map/tile/Tile.h"
#include "engine/render/Sprite.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "systems/audio/Sound.h"
#include <optional>

REGISTER(ProspectionMeter, c) {}
REGISTER(ProspectionMeterDummy, c) {}

namespace {
constexpr double ROW_PLACES[] = {2, 9, 16, 23}; // y of the bars, in pixels
constexpr const char* NAMES[] = {"Iron", "Water", "Sand", "Gadget"};
constexpr double FILLING_CURVE = 0.8; // below 1: bars show small distances more precisely than large ones

// Relics and supplements count as chambers. Tiles from TILE_IRON to TILE_GADGET are returned
// unchanged, so they need the same numbers as Kind.
int kindOf(int tile) {
    if (tile == TILE_RELIC || tile == TILE_RELIC_SWITCH || tile == TILE_SUPPLEMENT)
        return ProspectionMeter::GADGET;
    return tile >= TILE_IRON && tile <= TILE_GADGET ? tile : -1;
}
} // namespace

void ProspectionMeter::init() {
    for (int kind = IRON; kind < KINDS; ++kind)
        rows[size_t(kind)].bar = descendant<Sprite>(std::string(NAMES[kind]) + "Meter");
    learn(IRON, 1);
    for (auto [kind, key] : {std::pair{int(WATER), ".prospectionmeter.water"},
                             {int(SAND), ".prospectionmeter.sand"},
                             {int(GADGET), ".prospectionmeter.gadget"}}) {
        learn(kind, 0);
        Data->follow(this, teamId + key, &ProspectionMeter::learn, kind);
    }
}

void ProspectionMeter::learn(int kind, int level) {
    rows[size_t(kind)].isKnown = level >= 1;
    size_t shown = 0;
    for (size_t i = 0; i < rows.size(); ++i) {
        auto row = child<Node2D>(NAMES[i]);
        row->setVisible(rows[i].isKnown);
        // Known rows move up without gaps: with iron and sand known, sand takes the second place,
        // y = 9.
        if (rows[i].isKnown) row->setPosition({row->position().x, ROW_PLACES[shown++]});
    }
    resize({elementSize.x, 1.0 + double(shown)});
}

void ProspectionMeter::frame(double dt) {
    // While the game is paused the cooldown stands still. While the meter is hidden it runs on, so
    // a scan that is due follows as soon as the meter is visible.
    if (GameWorld->paused || (cooldown -= dt) > 0 || !isVisible()) return;
    cooldown = Data->ofOr(teamId, ".prospectionmeter.scandelay", 1).real();
    scan();
}

void ProspectionMeter::scan() {
    Tarrow* tarrow = Tarrows->getTarrow(playerId);
    if (!tarrow || !Level->map) return;
    int range = int(Data->ofOr(teamId, ".prospectionmeter.range", 0).whole());
    Vec2i here = Level->map->getTileCoord(tarrow->globalPosition());
    std::array<std::optional<Vec2i>, KINDS> nearest;
    // The cells form a diamond: for range 3 and x = 2, y runs from -1 to 1. Within it, the
    // straight distance decides which find is nearest.
    for (int x = -range; x <= range; ++x)
        for (int y = std::abs(x) - range; y <= range - std::abs(x); ++y) {
            int kind = kindOf(Level->map->getTileData().getResource(here.x + x, here.y + y));
            if (kind < 0 || !rows[size_t(kind)].isKnown) continue;
            auto& best = nearest[size_t(kind)];
            if (best && best->length() <= Vec2i(x, y).length()) continue;
            Tile* tile = Level->map->getTile(here + Vec2i(x, y));
            if (!tile || !tile->hasTileOverlay()) best = Vec2i(x, y); // roots, worms and mycelium hide ore
        }
    constexpr double TILE = GameWorldService::TILE_SIZE;
    for (size_t i = 0; i < rows.size(); ++i) {
        if (!nearest[i]) {
            rows[i].found = false;
            show(rows[i], 0);
            continue;
        }
        // exchange returns the result of the last scan, so the sound comes once, when a kind comes
        // into range.
        if (!std::exchange(rows[i].found, true)) {
            child<Sound>("DetectSound")->startSound();
            if (i == GADGET) child<Sound>("ChamberSound")->startSound();
        }
        double distance = tarrow->globalPosition().distanceTo(Level->map->getTilePos(here + *nearest[i]));
        // Within one tile the bar is full. For range 5 and a find 3 tiles away, far is 2 / 4 =
        // 0.5, its power 0.57, and the bar is 0.43 full, so 6 pixels long. The lower limit of 1
        // avoids a division by 0 at range 1.
        double far = std::max(0.0, distance - TILE) / std::max(1.0, (range - 1) * TILE);
        show(rows[i], 1 - clamp(std::pow(far, FILLING_CURVE), 0, 1));
    }
}
void ProspectionMeter::show(Row& row, double filling) {
    row.filling = filling;
    row.bar->setVisible(filling > 0);
    row.bar->regionSize = {std::max(1.0, std::round(FULL_BAR_LENGTH * filling)), row.bar->regionSize.y};
}
