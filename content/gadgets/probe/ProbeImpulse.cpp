/*
 * Sends a ring outwards from a point and decides at once, in start, what it will find. Cells in
 * range go through pass, which puts markers that wait for their own delay and queues the tiles to
 * be revealed. physicsStep then grows and fades the ring, reveals queued tiles when their time
 * comes and frees the node. teamId has to be set before start, because the upgrades are read with
 * it.
 */
#include "content/gadgets/probe/ProbeImpulse.h"
#include "content/gadgets/probe/ProbeMarker.h"
#include "content/map/Map.h"
#include "engine/render/Line.h"
#include "engine/render/Particles.h"
#include "game/Level.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/style/Style.h"
#include <algorithm>

REGISTER(ProbeImpulse, c) {}

void ProbeImpulse::start(Vec2 from) {
    setGlobalPosition(from);
    child<Sound>("ImpulseSound")->startSound();
    double range = Data->ofOr(teamId, ".probe.range", 4).real(),
           speed = std::max(Data->ofOr(teamId, ".probe.impulsespeed", 120).real(), 1.0);
    reach = (range + 1) * TILE_SIZE;
    duration = reach / speed;
    auto sparks = child<Particles>("Sparks");
    // For a range of 4 that is 10 * 4 * ln 4, so 55 sparks. The minimum of 2 keeps the logarithm
    // above 0 for small ranges.
    sparks->amount = int(10 * range * std::log(std::max(range, 2.0)));
    sparks->settings.own().colour = Style->getColor(StyleService::tarrowHighlight);
    sparks->setEmitting(true);
    Vec2i middle = Level->map->getTileCoord(from);
    int cells = int(std::ceil(range));
    for (int y = -cells; y <= cells; ++y)
        for (int x = -cells; x <= cells; ++x) {
            Vec2i cell = middle + Vec2i(x, y);
            double far = Level->map->getTilePos(cell).distanceTo(from);
            // The ring ends one tile beyond the range, these cells at most 0.6 tiles beyond it, so
            // their delays are over before the ring is at its end.
            if (far <= (range + 0.6) * TILE_SIZE) pass(cell, far / speed);
        }
}

void ProbeImpulse::pass(Vec2i cell, double delay) {
    Map& map = *Level->map;
    int code = map.getTileData().getResourcev(cell);
    if (code == TILE_EMPTY || map.isRevealed(cell)) return;
    auto can = [this](std::string_view key) { return bool(Data->ofOr(teamId, key, false)); };
    bool isOre = Map::isResourceTile(code);
    bool isChamber =
        code == TILE_GADGET || code == TILE_RELIC || code == TILE_RELIC_SWITCH || code == TILE_SUPPLEMENT;
    if (isOre || (isChamber && can(".probe.detectchambers")))
        ProbeMarker::put(teamId, cell, delay, Data->ofOr(teamId, ".probe.markerretention", 15).real());
    // Either upgrade reveals ores, while other cells need the one for rock. The delay is the same
    // as the marker's, so both happen as the ring passes.
    if (can(".probe.permanentrevealrock") || (isOre && can(".probe.permanentrevealresources")))
        reveals.emplace_back(delay, cell);
}

void ProbeImpulse::physicsStep(double dt) {
    time += dt;
    // The condition also does the work: a tile that is due is revealed and dropped from the list
    // in one go, so it is not revealed again in the next step.
    std::erase_if(reveals, [this](auto& reveal) {
        if (reveal.first > time) return false;
        Level->map->networkRevealTile(reveal.second);
        return true;
    });
    // The fourth power keeps the ring bright until late: halfway it still has 94 % of its opacity.
    double share = std::min(time / duration, 1.0), opacity = 1 - std::pow(share, 4);
    double radius = 5 + (reach - 5) * share;
    drawRing(*child<Line>("Ring"), radius, opacity);
    drawRing(*child<Line>("Echo"), radius * 0.9, opacity * 0.35);
    auto sparks = child<Particles>("Sparks");
    auto& ring = sparks->settings.own();
    ring.radius = radius, ring.innerRadius = radius * 0.9;
    sparks->share = opacity;
    if (share < 1 || !reveals.empty()) return;
    if (Node* sound = child("ImpulseSound")) sound->giveTo(parent()); // the sound outlasts the ring
    free();
}

void ProbeImpulse::drawRing(Line& ring, double radius, double opacity) const {
    constexpr int CORNERS = 56;
    ring.points.resize(CORNERS);
    for (int i = 0; i < CORNERS; ++i) ring.points[size_t(i)] = Vec2::fromAngle(TAU * i / CORNERS) * radius;
    ring.colour = Style->getColor(StyleService::tarrowHighlight).withAlpha(opacity);
}
