/*
 * Keeps a panel centred at the lower edge of its parent control, or of the view without one.
 * slideTo() ends the former slide first, so two never pull at the position.
 */
#include "gui/popup/SlidingPanel.h"
#include "engine/render/View.h"
#include "engine/scene/Tween.h"

REGISTER(SlidingPanel, c) {}

// Corrects the position when the size of the view or panel changes.
void SlidingPanel::onEnter() {
    auto centre = [this] {
        constexpr double CORRECTION_SECONDS = 0.2;
        if (!isIn) return;
        // A running slide still aims at the old place, so a new one replaces it; a resting panel
        // jumps.
        sliding && sliding->isRunning() ? void(slideTo(shownPlace(), CORRECTION_SECONDS, Way::Out))
                                        : setPosition(shownPlace());
    };
    resized.connect(this, centre);
    if (auto around = as<Control>(parent()))
        around->resized.connect(this, [=, this] { isIn ? centre() : setPosition(outside()); });
}

Vec2 SlidingPanel::outerSize() const {
    auto around = as<Control>(parent());
    return around ? around->size() : View::of(this).logicalSize();
}
Vec2 SlidingPanel::shownPlace() const {
    return {std::floor((outerSize().x - size().x) / 2), outerSize().y - size().y};
}

double SlidingPanel::heightAtEdge() const {
    double height = size().y * scale().y;
    // A panel 200 high at scale 0.5 ends 100 above the edge and counts as 0.
    return isIn && shownPlace().y + height > outerSize().y - 1 ? height : 0;
}

Tween& SlidingPanel::slideTo(Vec2 goal, double seconds, Way way, double delay) {
    if (sliding) sliding->kill();
    Tween& next = tween();
    sliding = &next;
    return next.wait(delay).to(this, "position", goal, seconds).ease(Easing::Cubic, way);
}
