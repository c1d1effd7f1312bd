#include "content/caves/mushroomcave/MushroomCave.h"
#include "content/tarrow/Tarrow.h"
#include "game/GameWorld.h"
#include "systems/network/Network.h"

REGISTER(MushroomCave, c) {}

static constexpr double QUICK_FOR = 0.6, GROWS_FOR = 2; // times between two waves

void MushroomCave::take(Tarrow& tarrow) {
    double cycle = GameWorld->getTimeBetweenWaves(tarrow.teamId);
    tarrow.addTemporaryBuff("tarrow.speedbuff", speedBuffAmount, cycle * QUICK_FOR, "mushroomcave");
    timeUntilNewMushroom = cycle * GROWS_FOR;
    lastTarrow = tarrow.playerId;
}

void MushroomCave::frame(double dt) {
    if (hasFind || GameWorld->paused || !Network->is_server()) return;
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
