#include "content/monster/diver/DiveWarner.h"
#include "engine/scene/Timer.h"
#include "systems/style/Style.h"

REGISTER(DiveWarner, c) {}

void DiveWarner::onReady() {
    constexpr float BRIGHTER = 3;
    // `init` turns the palette index into a real colour. Only after that can the colour be made brighter.
    Style->init(this);
    Colour& colour = settings.own().colour;
    for (float* part : {&colour.r, &colour.g, &colour.b}) *part = std::min(1.0f, *part * BRIGHTER);
    child<Timer>()->timeout.connect(this, &DiveWarner::free);
}
