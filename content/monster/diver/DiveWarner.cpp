#include "content/monster/diver/DiveWarner.h"
#include "engine/scene/Timer.h"
#include "systems/style/Style.h"

REGISTER(DiveWarner, c) {}

void DiveWarner::onReady() {
    constexpr float BRIGHTER = 3;
    // The style replaces the palette index by a real colour. Only then can the colour be brightened.
    Style->init(this);
    Colour& colour = settings.own().colour;
    for (float* part : {&colour.r, &colour.g, &colour.b}) *part = std::min(1.0f, *part * BRIGHTER);
    child<Timer>()->timeout.connect(this, &DiveWarner::free);
}
