/*
 * Tweens the panel's y to the height of its view, pauses briefly and then frees the panel.
 */
#include "gui/LeavingPanel.h"
#include "engine/render/View.h"
#include "engine/scene/Tween.h"

REGISTER(LeavingPanel, c) {}

void LeavingPanel::moveOut() {
    tween()
        .to(this, "position:y", View::of(this).logicalSize().y, 0.3)
        .ease(Easing::Cubic, Way::In)
        .wait(0.2)
        .call([this] { free(); });
}
