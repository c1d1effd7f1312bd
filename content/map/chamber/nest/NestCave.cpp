/*
 * Gives a nest's egg to the player who reaches in, after a short delay. used() empties the nest at
 * once and starts the timer, and giveEgg() hands the egg out when it runs out. showEmpty() jumps
 * straight to the end for a nest that was emptied earlier.
 */
#include "content/map/chamber/nest/NestCave.h"
#include "content/map/drops/Drops.h"
#include "content/tarrow/Tarrow.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/scene/Timer.h"
#include "game/Level.h"
#include "systems/audio/Sound.h"

REGISTER(NestCave, c) {}
static constexpr auto AMBIENT_SOUNDS = {"AmbBird", "AmbCricket"};

void NestCave::onBuilt() {
    Super::onBuilt();
    sprite = child<AnimatedSprite>("Sprites");
    eggDelay = child<Timer>("EggSpawnDelayer");
    eggDelay->timeout.connect(this, &NestCave::giveEgg);
}

void NestCave::startVoice() {
    for (auto name : AMBIENT_SOUNDS) sound(name);
}

// ---- the egg ----

void NestCave::used(Tarrow* tarrow, int) {
    if (!hasEgg) return;
    hasEgg = false;
    sprite->play("empty");
    // GizmoSpawn stays for now, as giveEgg() still needs its position.
    freeParts({"Usable"});
    for (auto name : AMBIENT_SOUNDS) child<Sound>(name)->stopIfPlaying();
    taker = tarrow;
    eggDelay->start();
}
void NestCave::giveEgg() {
    Level->drops->handOut("egg", child<Node2D>("GizmoSpawn")->globalPosition(), taker);
    freeParts({"GizmoSpawn"});
}

void NestCave::showEmpty() {
    hasEgg = false;
    // Otherwise a timer that still runs would call giveEgg() after GizmoSpawn has been freed.
    eggDelay->stop();
    sprite->play("empty");
    freeParts({"GizmoSpawn", "Usable", "AmbBird", "AmbCricket"});
}

// ---- saves ----

void NestCave::keep(SaveRecord& save) {
    Super::keep(save);
    // If the run is saved after a player has reached for the egg, but before getting it, the egg is still in
    // the nest.
    bool isThere = hasEgg || (!save.isForPeers() && !eggDelay->isStopped());
    save("hasEgg", isThere);
    // A nest is built with its egg, so only the empty one needs a change.
    if (save.isReading() && !isThere) showEmpty();
}
