#include "content/kolv/HullCreak.h"
#include "content/kolv/Kolv.h"
#include "game/GameWorld.h"
#include "systems/data/Data.h"

REGISTER(HullCreak, c) {}

// The sound has to run code while it is silent, too, as it watches the hull's health.
void HullCreak::onEnter() {
    Super::onEnter();
    setFraming(true);
}
void HullCreak::frame(double dt) {
    Super::frame(dt);
    setFraming(true);
    constexpr double FRAIL_HEALTH_SHARE = 0.25, SECONDS_BETWEEN_CREAKS = 4;
    const std::string& team = ancestor<Kolv>()->teamId;
    if (GameWorld->gameover || team.empty()) return;
    double health = Data->ofOr(team, ".kolv.health", 0).real();
    bool isFrail = health > 0 && health < FRAIL_HEALTH_SHARE * Data->ofOr(team, ".kolv.maxhealth", 0).real();
    rest = isFrail ? rest - dt : 0;
    if (!isFrail || rest > 0) return;
    rest = SECONDS_BETWEEN_CREAKS;
    startSound();
}
