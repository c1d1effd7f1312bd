#include "content/map/chamber/nest/NestCave.h"
#include "content/map/drops/Drops.h"
#include "content/tarrow/Tarrow.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/scene/Timer.h"
#include "game/Level.h"
#include "systems/audio/AmbienceFade.h"

REGISTER(NestCave, c) {}

void NestCave::onBuilt() {
    sprite = child<AnimatedSprite>("Sprites");
    eggDelay = child<Timer>("EggSpawnDelayer");
    eggDelay->timeout.connect(this, &NestCave::giveEgg);
}

static void eachAmbience(NestCave& nest, void (AmbienceFade::*call)()) {
    for (auto name : {"AmbBird", "AmbCricket"})
        if (auto sound = nest.descendant<AmbienceFade>(name)) (sound->*call)();
}
void NestCave::onRevealed() { eachAmbience(*this, &AmbienceFade::start); }

// ---- the egg ----

void NestCave::used(Tarrow* tarrow, int) {
    if (!hasEgg) return;
    hasEgg = false;
    sprite->play("empty");
    freeParts({"Usable"});
    eachAmbience(*this, &AmbienceFade::stop);
    taker = tarrow;
    eggDelay->start();
}
void NestCave::giveEgg() {
    Level->drops->handOut("egg", child<Node2D>("GizmoSpawn")->globalPosition(), taker);
    freeParts({"GizmoSpawn"});
}

void NestCave::showEmpty() {
    hasEgg = false;
    eggDelay->stop();
    sprite->play("empty");
    freeParts({"GizmoSpawn", "Usable"});
}

// ---- saves ----

void NestCave::keep(SaveRecord& save) {
    Super::keep(save);
    bool isThere =
        hasEgg || (!save.isForPeers() && !eggDelay->isStopped()); // on its way it is in nobody's hands
    save("hasEgg", isThere);
    if (save.isReading() && !isThere) showEmpty();
}
