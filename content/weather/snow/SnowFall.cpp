#include "content/weather/snow/SnowFall.h"
#include "engine/ui/ColourRect.h"

REGISTER(SnowFall, c) { c.field("frozen", &SnowFall::frozen); }

// The ice has to disappear together with the snow. A node's opacity has no effect on the ice's shader, so the
// shader gets it as a part of its strength.
void SnowFall::frame(double dt) {
    Super::frame(dt);
    double strength = frozen * opacity();
    auto ice = descendant<ColourRect>("Overlay");
    ice->setVisible(strength > 0);
    if (strength > 0) ice->ownMaterial().set("strength", strength);
}
