/*
 * Decides when each hint about robots is due and when it has served its purpose. processTrigger()
 * tests the situation that a hint is for, and processConfirm() calls confirm() once the player has
 * done what it explains. The hints beside a robot reach it through tutorialParent and check for
 * null, since the robot may be gone.
 */
#include "content/gadgets/drillbot/DrillbotTutorials.h"
#include "content/gadgets/drillbot/Drillbot.h"
#include "game/Tarrows.h"

REGISTER(DrillbotCarryTutorial, c) {}
REGISTER(DrillbotTutorial, c) {}
REGISTER(DrillbotHandlingTutorial, c) {}
REGISTER(DrillbotSleepingTutorial, c) {}

namespace {
constexpr double NEAR_DISTANCE = 72, LONG_SLEEP_SECONDS = 15;
} // namespace

void DrillbotCarryTutorial::onReady() {
    splitTutorialText("level.tutorial.drillbot.carry", "Label1", "Label2");
}
bool DrillbotCarryTutorial::processTrigger(double) {
    return tarrow && tarrow->isInsideKolv && !tarrow->isInsideStation;
}
void DrillbotCarryTutorial::processConfirm(double) {
    // One robot of the team is enough, whoever let it out.
    if (!tree().group(teamId() + "-drillbots").empty()) confirm();
}

Drillbot* DrillbotTutorial::drillbot() const { return as<Drillbot>(tutorialParent); }
bool DrillbotTutorial::isNear() const {
    return drillbot() && tarrow &&
           tarrow->globalPosition().distanceTo(drillbot()->globalPosition()) < NEAR_DISTANCE;
}

void DrillbotHandlingTutorial::onReady() {
    splitTutorialText("level.tutorial.drillbot.handling1", "Label1", "Label2");
    splitTutorialText("level.tutorial.drillbot.handling2", "Label3", "Label4");
}
bool DrillbotHandlingTutorial::processTrigger(double) {
    // isNear() has to come first: it also makes sure that there is a robot to ask for its state.
    return isNear() && drillbot()->state == Drillbot::WORKING;
}
void DrillbotHandlingTutorial::processConfirm(double) {
    if (!drillbot()) return confirm();
    bool isCarried = drillbot()->state == Drillbot::CARRIED;
    // Only a change from free to carried counts. A robot that is carried from the outset has to be
    // put down and picked up again.
    wasFree |= !isCarried;
    if (wasFree && isCarried) confirm();
}

void DrillbotSleepingTutorial::onReady() {
    splitTutorialText("level.tutorial.drillbot.sleeping2", "Label1", "Label2");
    splitTutorialText("level.tutorial.drillbot.sleeping3", "Label3", "Label4");
}
bool DrillbotSleepingTutorial::processTrigger(double) {
    return isNear() && drillbot()->state == Drillbot::SLEEPING &&
           drillbot()->remainingSleepTime >= LONG_SLEEP_SECONDS;
}
void DrillbotSleepingTutorial::processConfirm(double) {
    // If a player on another machine wakes the robot, the hint isn't confirmed by that.
    if (!drillbot() || Tarrows->local.hasPlayerId(drillbot()->wokenBy)) confirm();
}
