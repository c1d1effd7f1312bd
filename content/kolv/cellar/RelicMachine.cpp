#include "content/kolv/cellar/RelicMachine.h"
#include "content/kolv/Kolv.h"
#include "content/kolv/cellar/DropPoints.h"
#include "systems/audio/Sound.h"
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
}

void RelicMachine::start() {
    InputSystem->shake(80, 2, 5, globalPosition());
    play("activate");
    child<Sound>("Inserted")->startSound();
}

void RelicMachine::goOn() {
    auto relic = child<AnimatedSprite>("SpinningRelic");
    if (animation() == "activate") {
        play("running");
        relic->play("spinning");
        child<Sound>("Ambience")->startSound();
    } else if (animation() == "deactivate") {
        play("none");
        relic->play("none");
        child<Sound>("Ambience")->stop();
    }
}
