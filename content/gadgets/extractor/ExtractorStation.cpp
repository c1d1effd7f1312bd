#include "content/gadgets/extractor/ExtractorStation.h"
#include "engine/render/AnimatedSprite.h"
#include "game/Level.h"

REGISTER(ExtractorStation, c) {}

void ExtractorStation::onReady() {
    Super::onReady();
    child<AnimatedSprite>("Sprite")->finished.connect(this, &ExtractorStation::showState);
    Level->addTutorial(this, "extractor", teamId);
}

void ExtractorStation::showState() {
    child<AnimatedSprite>("Sprite")->play(isReady ? "ready" : "working");
    child<Node2D>("Extra")->setVisible(isReady && count() > 1);
    showProgress();
}
// Plays the animation in which the arm lowers the new cage.
void ExtractorStation::present() {
    Super::present();
    child<AnimatedSprite>("Sprite")->restart("made");
}

// While a cage is made, one worm comes out after half of the time, and another one after four fifths.
void ExtractorStation::showProgress() {
    for (auto [name, share] : {std::pair{"Worm1", 0.5}, {"Worm2", 0.8}}) {
        auto worm = child<AnimatedSprite>(name);
        bool isOut = !isReady && progress() >= share;
        if (worm->isVisible() == isOut) continue;
        worm->setVisible(isOut);
        if (isOut) worm->restart("coming_out");
    }
}
