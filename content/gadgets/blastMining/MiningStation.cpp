/*
 * Shows what the press is doing: finished charges lie on it while a pack is ready, and otherwise
 * flames light up one by one with the progress. onBuilt collects the flames that showFlames later
 * switches. The size of the charges on show follows the team's upgrade through Mine::sizeFor.
 */
#include "content/gadgets/blastMining/MiningStation.h"
#include "content/gadgets/blastMining/Mine.h"
#include "engine/render/AnimatedSprite.h"
#include "game/Level.h"
#include "systems/achievements/Achievements.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"

REGISTER(MiningStation, c) {}

void MiningStation::onBuilt() {
    for (auto& node : child("Flames")->children()) {
        auto flame = as<AnimatedSprite>(node.get());
        // "start" plays once and then hands over to the loop.
        flame->finished.connect(flame, [flame] { flame->play("run"); });
        flames.push_back(flame);
    }
}
void MiningStation::onReady() {
    Super::onReady();
    Data->follow(this, teamId + ".blastmining.bombsize", &MiningStation::setBombSize);
    Level->addTutorial(this, "blastmining", teamId);
    Achievements->addIfOpen(this, "BLASTMINING_USE", teamId);
}
void MiningStation::setBombSize() {
    for (auto charge : {"Bomb", "Extra"})
        child<AnimatedSprite>(charge)->play("normal_" + std::to_string(Mine::sizeFor(teamId)));
}

void MiningStation::showState() {
    child<AnimatedSprite>("Sprite")->play(isReady ? "ready" : "working");
    bool isPair = count() > 1;
    child<Node2D>("Bomb")->setVisible(isReady);
    // The single charge lies in the middle. A pair moves it 4 pixels away from the side on which
    // the extra one lies.
    double aside = child<Node2D>("Extra")->position().x < 0 ? 4 : -4; // mirrored in the left room
    child<Node2D>("Bomb")->setPosition(isPair ? Vec2(aside, 2) : Vec2(0, 1));
    child<Node2D>("Extra")->setVisible(isReady && isPair);
    // Silent, since a change of state is no progress.
    showFlames(false);
}

// Shows the progress of the next pack. The first flame burns at once, and the others follow at ever shorter
// intervals.
void MiningStation::showFlames(bool loud) {
    // With four flames, a progress of 0.5 lights 1 + 1 = 2, and the others follow at about 0.71
    // and 0.87. At 1 the count exceeds the row by one, which the loop's own limit absorbs.
    size_t lit = isReady ? 0 : 1 + size_t(double(flames.size()) * progress() * progress());
    for (size_t i = 0; i < flames.size(); ++i) {
        bool burns = i < lit;
        // Flames that stay as they are must be left alone, or they would start anew at each call.
        if (flames[i]->isVisible() == burns) continue;
        flames[i]->setVisible(burns);
        if (!burns) continue;
        flames[i]->restart("start");
        auto sound = child<Sound>("FlameSound");
        // Each further flame sounds a little higher.
        sound->setAdditionalPitch(0.05 * double(i));
        if (loud) sound->startSound();
    }
}
