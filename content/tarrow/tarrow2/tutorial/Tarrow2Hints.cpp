/*
 * Decides when the hints for the sphere shooter apply and when they count as done. processTrigger
 * tests whether the player could try the lesson now, from the ore carried or the spheres in
 * flight, and processConfirm looks for the result and calls confirm. These checks remember nothing
 * between calls; they read the current state of bundles, spheres or the shooter. The video
 * tutorial only fills its split texts.
 */
#include "content/tarrow/tarrow2/tutorial/Tarrow2Hints.h"
#include "content/tarrow/tarrow2/BallExplodeArea.h"
#include "content/tarrow/tarrow2/Bundle.h"
#include "content/tarrow/tarrow2/Pinball.h"
#include "content/tarrow/tarrow2/Tarrow2.h"
#include "game/Tarrows.h"

REGISTER(Tarrow2Tutorial, c) {}
REGISTER(Tarrow2Hint, c) { c.field("lesson", &Tarrow2Hint::lesson); }
REGISTER(Tarrow2BundleTutorial, c) {}
REGISTER(Tarrow2GuidanceTutorial, c) {}
REGISTER(Tarrow2ReflectTutorial, c) {}
REGISTER(Tarrow2SplitTutorial, c) {}
REGISTER(Tarrow2ExplodeTutorial, c) {}

void Tarrow2Tutorial::onReady() {
    Super::onReady();
    splitTutorialText("level.tutorial.tarrow2.spheres.desc1", "LabelDesc1_1", "LabelDesc1_2");
    splitTutorialText("level.tutorial.tarrow2.carry.desc1", "LabelDesc3_1", "LabelDesc3_2");
    splitTutorialText("level.tutorial.tarrow2.carry.desc2", "LabelDesc4_1", "LabelDesc4_2");
}

Tarrow2* Tarrow2Hint::shooter() const { return as<Tarrow2>(tarrow.get()); }
bool Tarrow2Hint::hasOreInReach() const {
    constexpr size_t PIECES_FOR_BUNDLE = 4;
    return shooter() && shooter()->carryables.size() >= PIECES_FOR_BUNDLE;
}
// Takes any member of the group, whoever shot it.
bool Tarrow2Hint::hasSphereInFlight() const { return !tree().group("tarrow_projectiles").empty(); }

void Tarrow2BundleTutorial::processConfirm(double) {
    tree().each<Bundle>("bundle", [this](Bundle& bundle) {
        // A bundle of a teammate counts here too, while the guidance hint wants one of this
        // player's own.
        Tarrow* owner = Tarrows->getTarrow(bundle.playerId);
        if (owner && owner->teamId == teamId()) confirm();
    });
}

bool Tarrow2GuidanceTutorial::processTrigger(double) {
    return shooter() && shooter()->has(".tarrow2.bundleguide") && hasOreInReach();
}
void Tarrow2GuidanceTutorial::processConfirm(double) {
    tree().each<Bundle>("bundle", [this](Bundle& bundle) {
        if (shooter() && bundle.isLed && bundle.playerId == shooter()->playerId) confirm();
    });
}

void Tarrow2ReflectTutorial::processConfirm(double) {
    if (shooter() && shooter()->ballActionCooldown > 0) confirm();
}
void Tarrow2SplitTutorial::processConfirm(double) {
    tree().each<Pinball>("tarrow_projectiles", [this](Pinball& sphere) {
        // Generation 1 isn't enough; a sphere of generation 2 or more from any Tarrow of the team
        // confirms the hint.
        if (sphere.generation > 1 && sphere.tarrow && sphere.tarrow->teamId == teamId()) confirm();
    });
}
void Tarrow2ExplodeTutorial::processConfirm(double) {
    if (shooter() && shooter()->ballExplodeArea->ballsExploded > 0) confirm();
}
