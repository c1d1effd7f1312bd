#include "content/map/chamber/nest/NestCave.h"
#include "content/map/chamber/nest/NestCaveSynchronizer.h"
#include "content/map/drops/Drops.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/scene/Timer.h"
#include "game/Level.h"
#include "systems/audio/AmbienceFade.h"

REGISTER(NestCave, c) { c.field("synchronizer", &NestCave::synchronizer); }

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

bool NestCave::useHit(Tarrow* tarrow) {
    if (!hasEgg) return false;
    hit(tarrow);
    return true;
}

void NestCave::registerHit(const std::string& playerId) {
    if (!hasEgg) return;
    hasEgg = false;
    sprite->play("empty");
    freeParts({"Usable"});
    eachAmbience(*this, &AmbienceFade::stop);
    taker = playerId;
    eggDelay->start();
}
void NestCave::giveEgg() {
    Level->drops->handOut("egg", child<Node2D>("GizmoSpawn")->globalPosition(), taker);
    freeParts({"GizmoSpawn"});
}

void NestCave::showEmpty() {
    hasEgg = false;
    sprite->play("empty");
    freeParts({"GizmoSpawn", "Usable"});
}

// ---- saves ----

Dict NestCave::serialize() const {
    Dict data = Super::serialize();
    data.set("hasEgg", hasEgg || !eggDelay->isStopped()); // on its way it is in nobody's hands yet
    return data;
}
void NestCave::deserialize(const Dict& data) {
    Super::deserialize(data);
    if (!bool(data.get("hasEgg", true))) showEmpty();
}
