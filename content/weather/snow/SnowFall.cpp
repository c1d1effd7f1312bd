#include "content/weather/snow/SnowFall.h"
#include "engine/ui/ColourRect.h"

REGISTER(SnowFall, c) { c.field("frozen", &SnowFall::frozen); }

// It thaws with the snow, though no layer fades by itself.
void SnowFall::frame(double dt) {
    Super::frame(dt);
    double strength = frozen * opacity();
    auto ice = descendant<ColourRect>("Overlay");
    ice->setVisible(strength > 0);
    if (strength > 0) ice->ownMaterial().set("strength", strength);
}
