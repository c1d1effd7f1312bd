/*
 * Runs the relic's machine, with the name of the current animation as its state. A relic count
 * above 0 starts it from "none", and the end of each animation leads through goOn to the next
 * state, with its sound and the turning relic.
 */
#include "content/kolv/cellar/RelicMachine.h"
#include "content/kolv/Kolv.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/input/InputSystem.h"

REGISTER(RelicMachine, c) {}

void RelicMachine::onBuilt() {
    finished.connect(this, &RelicMachine::goOn);
    looped.connect(this, &RelicMachine::goOn);
}
void RelicMachine::onReady() {
    auto kolv = ancestor<Kolv>();
    if (!kolv || kolv->teamId.empty()) return;
    std::string relics = kolv->teamId + ".inventory.relic";
    // If the relic is home already, as after loading, the machine runs from the start.
    if (Data->ofOr(relics, 0).real() > 0) run();
    // Comes after run, so that setRelics then finds "running" instead of "none" and doesn't play
    // the activation again.
    Data->follow(this, relics, &RelicMachine::setRelics);
}
void RelicMachine::setRelics(int64_t relics) {
    if (relics > 0 && animation() == "none") start();
}

void RelicMachine::start() {
    InputSystem->shake(80, 2, 5, globalPosition());
    play("activate");
    child<Sound>("Inserted")->startSound();
}

void RelicMachine::run() {
    play("running");
    child<AnimatedSprite>("SpinningRelic")->play("spinning");
    child<Sound>("Ambience")->startSound();
}
// A finished pass of "running" matches neither case, so the machine keeps turning.
void RelicMachine::goOn() {
    if (animation() == "activate")
        run();
    else if (animation() == "deactivate") {
        play("none");
        child<AnimatedSprite>("SpinningRelic")->play("none");
        child<Sound>("Ambience")->stop();
    }
}
