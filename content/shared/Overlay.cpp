#include "content/shared/Overlay.h"
#include "engine/scene/Tween.h"
#include "systems/style/Style.h"

REGISTER(Overlay, c) {}

namespace {
constexpr double FADE_TIME = 0.3;
}

void Overlay::showOverlay() {
    if (isVisible()) return;
    show();
    tween().fromTo(this, "colour", Style->OVERLAY_COLOR_OUT, Style->OVERLAY_COLOR_IN, FADE_TIME);
}
void Overlay::hideOverlay() {
    if (!isVisible()) return;
    tween().fromTo(this, "colour", Style->OVERLAY_COLOR_IN, Style->OVERLAY_COLOR_OUT, FADE_TIME).call([this] {
        hide();
    });
}
