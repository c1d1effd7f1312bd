/*
 * Fades the overlay in and out with a single tween at a time, as each new fade first kills the one
 * before.
 */
#include "content/shared/Overlay.h"
#include "engine/scene/Tween.h"
#include "systems/style/Style.h"

REGISTER(Overlay, c) {}

namespace {
constexpr double FADE_SECONDS = 0.3;
}

void Overlay::showOverlay() {
    // An overlay that is still fading out keeps its present colour, so that it doesn't jump.
    if (!isVisible()) colour = Style->OVERLAY_COLOR_OUT;
    show();
    fadeTo(Style->OVERLAY_COLOR_IN);
}
void Overlay::hideOverlay() {
    if (isVisible()) fadeTo(Style->OVERLAY_COLOR_OUT).call([this] { hide(); });
}
Tween& Overlay::fadeTo(const Colour& goal) {
    if (fading) fading->kill();
    Tween& next = tween();
    fading = &next;
    return next.to(this, "colour", goal, FADE_SECONDS);
}
