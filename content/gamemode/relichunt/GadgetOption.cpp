/*
 * Shows one gadget as a button whose dark or bright plate and pulse tell whether it is chosen;
 * init has to run first, as it sets the id that the panel stores for the chosen tile.
 */
#include "content/gamemode/relichunt/GadgetOption.h"
#include "engine/scene/Tween.h"
#include "systems/data/Data.h"

REGISTER(GadgetOption, c) {}

void GadgetOption::init(const std::string& gadgetId) {
    id = gadgetId;
    setIcon(Data->loadIconOrFallback("content/icons/" + id));
    setPlate("big_dark");
}

void GadgetOption::setPlate(const std::string& plate) {
    for (auto state : {"normal", "hover", "pressed"})
        setLook(state, Value("content/techtree/panels/" + plate));
}

void GadgetOption::select() {
    constexpr double HALF_PULSE_SECONDS = 0.5, PULSE_SCALE = 1.05;
    setPlate("big");
    pulse = &tween()
                 .to(this, "scale", Vec2::ONE * PULSE_SCALE, HALF_PULSE_SECONDS)
                 .ease(Easing::Quad)
                 .to(this, "scale", Vec2::ONE, HALF_PULSE_SECONDS)
                 .ease(Easing::Quad)
                 .loop();
}
void GadgetOption::deselect() {
    setPlate("big_dark");
    // The pulse loops until it is killed, and it may be stopped halfway, at a scale of up to 1.05,
    // so the scale is set back as well.
    if (pulse) pulse->kill();
    setScale(Vec2::ONE);
}
