/*
 * Turns the shared health, maximum and potential repair into bar widths and draws them. A change
 * of any of these values ends in `updateBars`, which stores the widths in `shown` and resizes the
 * element, while `draw` only reads them. `frame` advances nothing but the phase of the repair's
 * light.
 */
#include "content/hud/HealthMeter.h"
#include "engine/math/Easing.h"
#include "engine/render/Canvas.h"
#include "engine/scene/Tween.h"
#include "systems/network/Network.h"

REGISTER(HealthMeter, c) {}

void HealthMeter::init() {
    Data->follow(this, teamId + ".kolv.health", &HealthMeter::setHealth);
    Data->follow(this, playerId + ".kolv.potentialrepair", &HealthMeter::setPotentialRepair);
    Data->follow(this, teamId + ".kolv.maxhealth", &HealthMeter::setMost);
}

void HealthMeter::setHealth(Value now, Value before) {
    // Health that was merely lowered to a smaller maximum is equal to it, so it causes no flash.
    if (now < before && now < most()) flash();
    setMost(most().real());
}
void HealthMeter::setMost(double most) {
    keepWithin(most);
    updateBars();
}
void HealthMeter::setPotentialRepair(double amount) {
    potentialRepair = amount;
    updateBars();
}

// Lowers the health to the maximum. Only the host writes it; clients get the new value.
void HealthMeter::keepWithin(double most) {
    if (health() > most && Network->isServer()) Data->apply(teamId, ".kolv.health", most);
}

void HealthMeter::flash() {
    tween().fromTo(this, "tint", Colour(10, 10, 10), Colour::WHITE, 0.2).ease(Easing::Cubic, Way::Out);
}

void HealthMeter::updateBars() {
    double all = most().real(), now = std::min(health(), all);
    // With a maximum of 410, health 205 and a repair of 287, the length is 10, the health 5 and
    // `repaired` 1.2: the repair fills all 10 pixels and `overRepair` gets 2. With a maximum of 0
    // the other widths stay 0 and nothing is divided by it.
    shown = {.length = (most() / HEALTH_PER_PIXEL).real()}; // division of whole numbers rounds down
    if (all > 0) {
        double repaired = (now + potentialRepair) / all;
        shown.health = shown.length * now / all;
        shown.repair = shown.length * std::min(1.0, repaired);
        shown.overRepair = shown.length * std::max(0.0, repaired - 1);
    }
    // The next repair then starts its light from the beginning.
    if (potentialRepair <= 0) pulse = 0;
    resize({std::max(shown.length / HudGrid::CELL_SIZE + 3, 6.5), 3});
}

void HealthMeter::frame(double dt) {
    if (potentialRepair > 0) pulse += dt;
}

// The pulsing light of a bar: it rises quickly and falls slowly.
static Colour glow(double seconds, double rise, double fall, double low, double high) {
    double at = std::fmod(seconds, rise + fall);
    // With a rise of 0.1 and a fall of 0.4, second 0.8 lies 0.3 into its period, so the share is 1
    // - 0.2 / 0.4 = 0.5.
    double share = at < rise ? at / rise : 1 - (at - rise) / fall;
    double light = lerp(low, high, eased(share, Easing::Sine, Way::InOut));
    return {light, light, light};
}

void HealthMeter::draw(Canvas& canvas) const {
    constexpr double BAR_LEFT = 13, BAR_TOP = 5, BAR_HEIGHT = 7; // to the right of the heart
    auto bar = [&](double from, double width, Fill fill, const Colour& light = {}) {
        drawBar(canvas, {BAR_LEFT + from, BAR_TOP, width, BAR_HEIGHT}, fill, light);
    };
    canvas.picture(Texture::load("content/hud/heart"), {2, 4});
    drawBar(canvas, {BAR_LEFT - 1, BAR_TOP - 1, shown.length + 2, BAR_HEIGHT + 2}, Fill::Edge);
    bar(0, shown.length, Fill::Empty);
    if (potentialRepair > 0) {
        bar(0, shown.repair, Fill::Repair, glow(pulse, 0.1, 0.4, 1, 1.3));
        bar(shown.repair, shown.overRepair, Fill::OverRepair, glow(pulse, 0.05, 0.2, 0.5, 1.5));
    }
    // Drawn last, over the repair bar with the same left edge, so only the gain stays visible to
    // its right.
    bar(0, shown.health, Fill::Health);
}
