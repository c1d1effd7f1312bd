/*
 * Switches between a full bell and a countdown. used() empties the bell and sets the time,
 * physicsStep() counts it down on the host and reports the new mushroom, and keep() stores both
 * values. The pictures run on their own: when a clip ends, breathe() chooses the next one.
 */
#include "content/gadgets/mushroomfarm/MushroomStation.h"
#include "content/shared/StateSynchronizer.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Particles.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include "systems/style/Style.h"

REGISTER(MushroomStation, c) {}

static constexpr double CALM_CHANCE = 0.6; // chance that the mushroom rests once more between two breaths

void MushroomStation::onBuilt() {
    sprite = child<AnimatedSprite>("Sprite");
    sprite->finished.connect(this, &MushroomStation::breathe);
}
void MushroomStation::onReady() {
    Style->init(this);
    showState(true);
    Data->follow(this, teamId + ".mushroomfarm.growthtime", &MushroomStation::setGrowthTime);
    Level->addTutorial(this, "mushroomfarm", teamId);
}

void MushroomStation::used(Tarrow* tarrow, int) {
    hasMushroom = false;
    // The growth time is a share of the time between waves: 0.5 of 120 seconds is 60.
    timeUntilGrown = Data->real(teamId, ".mushroomfarm.growthtime") * GameWorld->getTimeBetweenWaves(teamId);
    handOut("spore", tarrow);
    child<Sound>("TakeSound")->startSound();
    showState(false);
}

// The upgrade also speeds up the mushroom that is growing.
void MushroomStation::setGrowthTime(double now, double before) {
    // The time left shrinks in proportion: 40 seconds become 30 when the value falls from 1 to
    // 0.75. The test avoids a division by zero.
    if (before > 0) timeUntilGrown *= now / before;
}

void MushroomStation::physicsStep(double dt) {
    // The countdown comes last in the condition, so it stands still on peers and while the bell is
    // full.
    if (hasMushroom || !Network->isServer() || (timeUntilGrown -= dt) > 0) return;
    hasMushroom = true;
    showState(false);
    child<StateSynchronizer>()->changed();
}

void MushroomStation::showState(bool atOnce) {
    sprite->play(!hasMushroom ? "empty" : atOnce ? "ready" : "grow");
    if (atOnce) return;
    child<Particles>("Puff")->restart();
    if (hasMushroom) child<Sound>("GrowSound")->startSound();
}
void MushroomStation::breathe() {
    if (!hasMushroom) return;
    // "grow" leads to "ready" and that to "idle"; after "idle", chance decides. An empty bell
    // stays still.
    bool isCalm = sprite->animation() == "ready" ||
                  (sprite->animation() == "idle" && Program::current->random.chance(CALM_CHANCE));
    sprite->restart(isCalm ? "idle" : "ready");
}

void MushroomStation::keep(SaveRecord& save) {
    CellarGadget::keep(save);
    bool had = hasMushroom;
    save("hasMushroom", hasMushroom)("timeUntilGrown", timeUntilGrown);
    // Only a real change plays the puff, so reading the same state again is silent. Before the
    // station is in the tree, onReady() does the showing.
    if (save.isReading() && isInTree() && had != hasMushroom) showState(false);
}
