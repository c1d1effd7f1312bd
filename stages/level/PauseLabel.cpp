/*
 * Slides a label in from above the upper edge and out again as the pause state changes.
 * pauseChanged decides afresh on each call, and moveIn and moveOut act only when isIn flips, so
 * repeated calls start no second slide.
 */
#include "stages/level/PauseLabel.h"
#include "engine/scene/Tween.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/RunStage.h"
#include "game/Tarrows.h"
#include "gui/buttons/Action.h"
#include "stages/level/OfferQueue.h"

REGISTER(PauseLabel, c) {}

// One full height above the edge, which matches isIn being false at the start.
void PauseLabel::onReady() { setPosition({position().x, -size().y}); }
// Hidden while a menu, an offer, a station or the end of the run shows why the game stands still.
void PauseLabel::pauseChanged() {
    auto offers = Level->stage ? Level->stage->child<OfferQueue>("OfferQueue") : nullptr;
    bool isPlain = !GameWorld->gameover && !tree().first<MenuOfDevice>("pauseMenu") &&
                   !Tarrows->local.oneInsideStation() && !(offers && offers->isChoosing());
    isPlain && GameWorld->paused ? moveIn() : moveOut();
}

void PauseLabel::moveIn() {
    if (!std::exchange(isIn, true)) slideTo(5, Way::Out);
}
void PauseLabel::moveOut() {
    if (std::exchange(isIn, false)) slideTo(-size().y, Way::In);
}

void PauseLabel::slideTo(double y, Way way) {
    // A slide still running would go on writing the position too. The new one starts from wherever
    // the label is now, so turning round halfway makes no jump.
    if (sliding) sliding->kill();
    sliding = &tween()
                   .feed(position().y, y, 0.3, [this](double now) { setPosition({position().x, now}); })
                   .ease(Easing::Cubic, way);
}
