#include "content/monster/diver/DiveWarner.h"
#include "engine/scene/Timer.h"
#include "systems/style/Style.h"

REGISTER(DiveWarner, c) {}

void DiveWarner::onReady() {
    constexpr float BRIGHTENING_FACTOR = 3;
    // Turns its index colour into a real one, as only real colours can be brightened.
    Style->init(this);
    Colour& colour = settings.own().colour;
    for (float* part : {&colour.r, &colour.g, &colour.b}) *part = std::min(1.0f, *part * BRIGHTENING_FACTOR);
    child<Timer>()->timeout.connect(this, &DiveWarner::free);
}
