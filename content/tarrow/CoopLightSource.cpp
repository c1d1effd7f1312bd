/*
 * Makes the glow breathe with the lamp's flicker and shrink inside the Kolv, while callers set its
 * opacity through `setGlow`.
 */
#include "content/tarrow/CoopLightSource.h"
#include "content/tarrow/Tarrow.h"
#include "content/tarrow/TarrowLight.h"

REGISTER(CoopLightSource, c) { c.field("light", &CoopLightSource::light); }

void CoopLightSource::onBuilt() {
    tarrow = ancestor<Tarrow>();
    join("coop_light_source");
}

void CoopLightSource::setGlow(double share) { setOpacity(lerp(0.2, 0.4, share)); }

void CoopLightSource::frame(double dt) {
    // Eases toward the new size, so the glow doesn't jump at the Kolv's entrance.
    factor = lerp(factor, tarrow->isInsideKolv ? 0.3 : 1.0, atRate(2, dt));
    double size = (1 + 0.07 * (light ? light->flickerValue() : 0)) * factor;
    setScale({size, size});
}
