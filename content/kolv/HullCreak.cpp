#include "content/kolv/HullCreak.h"
#include "content/kolv/Kolv.h"
#include "game/GameWorld.h"
#include "systems/data/Data.h"

REGISTER(HullCreak, c) {}

// It watches the hull while it is silent, too.
void HullCreak::onEnter() {
    Super::onEnter();
    setFraming(true);
}
void HullCreak::frame(double dt) {
    Super::frame(dt);
    setFraming(true);
    constexpr double FRAIL = 0.25, EVERY = 4; // of its health; seconds
    const std::string& team = ancestor<Kolv>()->teamId;
    if (GameWorld->gameover || team.empty()) return;
    double health = Data->ofOr(team, ".kolv.health", 0).real();
    bool isFrail = health > 0 && health < FRAIL * Data->ofOr(team, ".kolv.maxhealth", 0).real();
    rest = isFrail ? rest - dt : 0;
    if (!isFrail || rest > 0) return;
    rest = EVERY;
    startSound();
}
