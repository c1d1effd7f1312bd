/*
 * Taking the mushroom speeds the Tarrow up and starts a regrowth timer, both scaled by its team's
 * time between waves. The server counts the timer down, then restores the find and announces the
 * change.
 */
#include "content/caves/mushroomcave/MushroomCave.h"
#include "content/tarrow/Tarrow.h"
#include "game/GameWorld.h"
#include "systems/network/Network.h"

REGISTER(MushroomCave, c) {}

// Durations, as multiples of the time between two waves.
static constexpr double SPEED_BUFF_WAVES = 0.6, REGROWTH_WAVES = 2;

void MushroomCave::take(Tarrow& tarrow) {
    double cycle = GameWorld->getTimeBetweenWaves(tarrow.teamId);
    tarrow.addTemporaryBuff("tarrow.speedbuff", speedBuffAmount, cycle * SPEED_BUFF_WAVES, "mushroomcave");
    timeUntilNewMushroom = cycle * REGROWTH_WAVES;
    lastTarrow = tarrow.playerId;
}

void MushroomCave::frame(double dt) {
    if (hasFind || !Network->isServer()) return;
    // With 100 seconds between waves, the buff lasts 60 and regrowth takes 200.
    if ((timeUntilNewMushroom -= dt) > 0) return;
    hasFind = true;
    showState();
    Usable::update(*this);
    changed();
}

void MushroomCave::keep(SaveRecord& save) {
    Super::keep(save);
    save("timeUntilNewMushroom", timeUntilNewMushroom).forSaves("lastTarrow", lastTarrow);
}
