#include "content/kolv/cellar/RelicMachine.h"
#include "content/kolv/Kolv.h"
#include "content/kolv/cellar/DropPoints.h"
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
    if (auto point = kolv ? kolv->child<RelicDropPoint>("RelicDropPoint") : nullptr)
        point->relic_recovered.connect(this, &RelicMachine::start);
    // Who joins later, or loads a save, finds it at work.
    if (kolv && Data->ofOr(kolv->teamId, ".inventory.relic", 0).real() > 0) run();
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
void RelicMachine::goOn() {
    if (animation() == "activate")
        run();
    else if (animation() == "deactivate") {
        play("none");
        child<AnimatedSprite>("SpinningRelic")->play("none");
        child<Sound>("Ambience")->stop();
    }
}
