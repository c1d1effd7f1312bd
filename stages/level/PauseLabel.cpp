#include "stages/level/PauseLabel.h"
#include "engine/scene/Tween.h"
#include "game/GameWorld.h"

REGISTER(PauseLabel, c) {}

void PauseLabel::onReady() { setPosition({position().x, -size().y}); }
void PauseLabel::pauseChanged() { GameWorld->paused ? moveIn() : moveOut(); }

void PauseLabel::moveIn() {
    if (!std::exchange(isIn, true)) slideTo(5, Way::Out);
}
void PauseLabel::moveOut() {
    if (std::exchange(isIn, false)) slideTo(-size().y, Way::In);
}

void PauseLabel::slideTo(double y, Way way) {
    if (sliding) sliding->kill();
    sliding = &tween()
                   .feed(position().y, y, 0.3, [this](double now) { setPosition({position().x, now}); })
                   .ease(Easing::Cubic, way);
}
