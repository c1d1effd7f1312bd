/*
 * Scales a puff on request and frees it when its child Timer runs out.
 */
#include "content/effects/StepDust.h"
#include "engine/scene/Timer.h"
#include "systems/style/Style.h"

REGISTER(StepDust, c) {}

// Multiplies the present values, so a second call scales on top of the first.
void StepDust::setSize(double size, double spread) {
    auto& own = settings.own();
    own.scale = {own.scale.low * size, own.scale.high * size};
    own.extents *= spread;
}
void StepDust::onReady() {
    Style->init(this);
    child<Timer>()->timeout.connect(this, &StepDust::free);
}
