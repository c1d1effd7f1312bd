#include "content/gadgets/blastMining/MiningStation.h"
#include "content/gadgets/blastMining/Mine.h"
#include "content/shared/StateSynchronizer.h"
#include "engine/render/AnimatedSprite.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "systems/achievements/Achievements.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include "systems/style/Style.h"

REGISTER(MiningStation, c) {}

void MiningStation::onBuilt() {
    for (auto& node : child("Flames")->children()) {
        auto flame = as<AnimatedSprite>(node.get());
        flame->finished.connect(flame, [flame] { flame->play("run"); });
        flames.push_back(flame);
    }
}
void MiningStation::onReady() {
    Style->init(this);
    Data->follow(this, teamId + ".blastmining.bombsize", &MiningStation::setBombSize);
    showState();
    Level->addTutorial(this, "blastmining", teamId);
    Achievements->addIfOpen(this, "BLASTMINING_USE", teamId);
}
void MiningStation::setBombSize() {
    child<AnimatedSprite>("Bomb")->play("normal_" + std::to_string(Mine::sizeFor(teamId)));
}

void MiningStation::used(Tarrow* tarrow, int) {
    for (int left = int(Data->real(teamId, ".blastmining.bombs")); left > 0; --left) handOut("mine", tarrow);
    hasMine = false;
    growth = 0,
    grownAfter = GameWorld->getTimeBetweenWaves(teamId) * Data->real(teamId, ".blastmining.growthtime");
    child<Sound>("PickupSound")->startSound();
    showState();
}

// All peers see it grow; the host says when it is done.
void MiningStation::frame(double dt) {
    if (hasMine || GameWorld->softPaused(teamId)) return;
    growth = std::min(growth + dt * GameWorld->cycleSpeed, grownAfter);
    showFlames(true);
    if (growth < grownAfter || !Network->is_server()) return;
    hasMine = true;
    showState();
    child<Sound>("ReadySound")->startSound();
    child<StateSynchronizer>()->changed();
}

void MiningStation::showState() {
    child<AnimatedSprite>("Sprite")->play(hasMine ? "ready" : "working");
    child<Node2D>("Bomb")->setVisible(hasMine);
    showFlames(false);
}

// The first burns at once, and each of the others a little sooner after the one before.
void MiningStation::showFlames(bool loud) {
    double share = grownAfter > 0 ? growth / grownAfter : 0;
    size_t lit = hasMine ? 0 : 1 + size_t(double(flames.size()) * share * share);
    for (size_t i = 0; i < flames.size(); ++i) {
        bool burns = i < lit;
        if (flames[i]->isVisible() == burns) continue;
        flames[i]->setVisible(burns);
        if (!burns) continue;
        flames[i]->restart("start");
        auto sound = child<Sound>("FlameSound");
        sound->setAdditionalPitch(0.05 * double(i));
        if (loud) sound->startSound();
    }
}

void MiningStation::keep(SaveRecord& save) {
    CellarGadget::keep(save);
    bool had = hasMine;
    save("hasMine", hasMine)("growth", growth)("grownAfter", grownAfter);
    if (!save.isReading() || !isInTree()) return;
    if (hasMine && !had) child<Sound>("ReadySound")->startSound();
    showState();
}
