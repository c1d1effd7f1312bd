/*
 * Cuts spheres that touch the ring while it is active, and shows the ring's state. catchSpheres()
 * opens a window of one second. In each step of that window, physicsStep() hands the large enough
 * spheres inside the ring to Pinball::split(), which adds the ids of the new halves to
 * handledSpheres. Each cut comes back as countSphere(), which begins the cooldown that showState()
 * reads from the Tarrow.
 */
#include "content/tarrow/tarrow2/BallSplitArea.h"
#include "content/tarrow/tarrow2/Pinball.h"
#include "content/tarrow/tarrow2/Tarrow2.h"
#include "engine/render/AnimatedSprite.h"
#include "game/Level.h"
#include "systems/achievements/Achievements.h"
#include "systems/audio/Sound.h"
#include "systems/input/InputSystem.h"
#include <algorithm>

REGISTER(BallSplitArea, c) {}

void BallSplitArea::onBuilt() { sprite = child<AnimatedSprite>("Sprite"); }

void BallSplitArea::start(const std::string& playerId) {
    Data->follow(this, playerId + ".tarrow2.spheresplit", &BallSplitArea::bought, playerId);
}
void BallSplitArea::bought(std::string owner, bool isOwned) {
    if (isOwned && tarrow && owner == tarrow->playerId) Level->addTutorial(this, "tarrow2_split", owner);
}

void BallSplitArea::catchSpheres() {
    catchingFor = 1;
    handledSpheres.clear();
    child<Sound>("SplitActivated")->startSound();
}

void BallSplitArea::physicsStep(double dt) {
    if (!tarrow) return;
    if (catchingFor > 0) {
        catchingFor -= dt;
        // The halves may appear within the ring while it still catches. Without the look into
        // handledSpheres they would be cut again and again in the same second.
        for (Pinball* sphere : spheresInside())
            if (sphere->size > Pinball::SMALLEST_TO_SPLIT &&
                std::ranges::find(handledSpheres, sphere->UID) == handledSpheres.end())
                sphere->split(*tarrow);
    }
    showState();
}

void BallSplitArea::showState() {
    bool catches = catchingFor > 0, rests = tarrow->ballActionCooldown > 0;
    if (!catches && !rests) {
        // The sprite is hidden right after this, so the sound plays only once when the ring and
        // the cooldown are both over.
        if (sprite->isVisible()) child<Sound>("SplitReady")->startSound();
        return sprite->hide();
    }
    bool isOwned = tarrow->splits();
    sprite->setVisible(isOwned);
    if (!isOwned) return;
    sprite->play(catches ? "reflect" : "active");
    sprite->setRotation(Program::current->random.real(0, TAU));
}

// Called when a sphere was split. Only then does the ability need a cooldown.
void BallSplitArea::countSphere(int generation) {
    constexpr int GENERATION_FOR_ACHIEVEMENT = 4;
    tarrow->beginCooldown();
    if (!tarrow->isPlayedHere()) return;
    InputSystem->shakeTarget(tarrow, 100, 0.2);
    if (generation >= GENERATION_FOR_ACHIEVEMENT) Achievements->triggerIfOpen("TARROW2_SPLITS");
}
