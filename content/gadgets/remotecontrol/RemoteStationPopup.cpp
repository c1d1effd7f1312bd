/*
 * Draws the known part of the mine with its drops and miners, and shows the key hints that the
 * team's upgrades allow. knownMine runs a single time, from onReady, and its result is kept in
 * known. drawMinimap then paints that copy anew at each blink, so drops and miners move on the map
 * while the cells stay as they were at the start.
 */
#include "content/gadgets/remotecontrol/RemoteStationPopup.h"
#include "content/map/Map.h"
#include "content/map/MapDataView.h"
#include "content/map/drops/Drops.h"
#include "content/shared/Carryable.h"
#include "content/tarrow/Tarrow.h"
#include "engine/ui/Picture.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "systems/data/Data.h"

REGISTER(RemoteStationPopup, c) {}

namespace {
constexpr double MAP_SIZE = 640, BLINK_SECONDS = 0.3;
constexpr int LEAST_MAP_CELLS = 40; // along the longer side; smaller maps aren't enlarged any further
constexpr Vec2i AROUND[] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}};
const Colour MINER_COLOUR = Colour::WHITE, FIND_COLOUR = Colour::fromHex("#ff4fd8");

Colour colourOf(const Carryable& drop) {
    if (drop.carryableType != "resource") return FIND_COLOUR;
    return Colour::fromHex(drop.type == "water" ? "#c0f2ff" : drop.type == "sand" ? "#fff6c4" : "#ffc4a0");
}
} // namespace

void RemoteStationPopup::onReady() {
    Super::onReady();
    Data->follow(this, teamId + ".stationextension.buyupgrades", &RemoteStationPopup::setAllowUpgrades);
    Data->follow(this, teamId + ".stationextension.movetube", &RemoteStationPopup::setAllowEmergencyExit);
    setupMinimap();
}
void RemoteStationPopup::setAllowUpgrades(bool allowed) {
    descendant<Control>("Upgrades")->setVisible(allowed);
}
void RemoteStationPopup::setAllowEmergencyExit(bool allowed) {
    descendant<Control>("Ascent")->setVisible(allowed);
}

// ---- the small map ----

void RemoteStationPopup::setupMinimap() {
    auto picture = descendant<Picture>("Minimap");
    // Without the upgrade known stays empty, so the picture is hidden and the redrawing never
    // begins.
    if (Level->map && Data->ofOr(teamId, ".stationextension.showminimap", false)) known = knownMine();
    Vec2i size = known.getSize();
    picture->setVisible(size.y > 0);
    if (size.y <= 0) return;
    // Whole pixels per cell: a mine 100 cells long gets floor(640 / 100) = 6, one of 25 cells
    // counts as 40 and gets 16, and one above 640 still gets 1.
    picture->setZoom(std::max(1.0, std::floor(MAP_SIZE / std::max({size.x, size.y, LEAST_MAP_CELLS}))));
    drawMinimap();
}

// The cells that the team has uncovered, and as many rings around them as its upgrades allow.
MapData RemoteStationPopup::knownMine() const {
    MapData seen;
    auto& all = Level->map->getTileData();
    std::vector<Vec2i> ring;
    for (auto& [cell, content] : Level->map->getVisibleTileCoords()) ring.push_back(cell);
    std::unordered_set<Vec2i> met(ring.begin(), ring.end());
    int64_t depth = Data->ofOr(teamId, ".stationextension.minimapdepth", 0).whole();
    // Layer 0 is the uncovered cells themselves, copied even with a depth of 0. With a depth of 1
    // their neighbours follow as layer 1, and then the search returns.
    for (int64_t layer = 0;; ++layer) {
        std::vector<Vec2i> next;
        for (Vec2i cell : ring) {
            // Cells with a negative biome are neither copied nor searched further, so the rings
            // stop there.
            if (all.getBiomev(cell) < 0) continue;
            seen.setBiomev(cell, all.getBiomev(cell));
            seen.setHardnessv(cell, all.getHardnessv(cell));
            seen.setResourcev(cell, all.getResourcev(cell));
            for (Vec2i step : AROUND)
                if (met.insert(cell + step).second) next.push_back(cell + step);
        }
        if (layer >= depth) return seen;
        ring = std::move(next);
    }
}

void RemoteStationPopup::drawMinimap() {
    Image image = pictureOf(known);
    Recti area = known.getUsedRect();
    auto mark = [&](Vec2 place, const Colour& colour) {
        // Pixels count from the corner of the known area: if that starts at x = -12, a thing at x
        // = -10 lands on pixel 2.
        Vec2i cell = Level->map->getTileCoord(place);
        if (area.contains(cell))
            image.fill({cell.x - area.position.x, cell.y - area.position.y, 1, 1}, colour);
    };
    for (auto& [uid, drop] : Level->drops->drops)
        if (drop) mark(drop->globalPosition(), colourOf(*drop));
    // The old value decides, so the first picture has no miners and the next one does. They are
    // painted after the drops and cover them in a shared cell.
    if (std::exchange(blinks, !blinks))
        for (Tarrow* tarrow : Tarrows->getAllOfTeam(teamId)) mark(tarrow->globalPosition(), MINER_COLOUR);
    descendant<Picture>("Minimap")->setPicture(Texture::of(image));
    after(BLINK_SECONDS, [this] { drawMinimap(); });
}
