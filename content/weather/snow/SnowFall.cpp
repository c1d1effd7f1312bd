#include "content/weather/snow/SnowFall.h"
#include "engine/ui/ColourRect.h"

REGISTER(SnowFall, c) { c.field("frozen", &SnowFall::frozen); }

// Lets the ice disappear together with the snow, as the opacity has no effect on its shader.
void SnowFall::frame(double dt) {
    Super::frame(dt);
    double strength = frozen * opacity();
    auto ice = descendant<ColourRect>("Overlay");
    ice->setVisible(strength > 0);
    if (strength > 0) ice->ownMaterial().set("strength", strength);
}
