/*
 * Two fillings follow the share of device markers in their areas; from them come the tint of each
 * area's parent, the length of the bar and the mode that `getMode` reports.
 */
#include "stages/loadout/ProceedArea.h"
#include "engine/physics/Area.h"
#include "engine/ui/ColourRect.h"
#include "stages/loadout/StartRunArea.h"
#include "systems/Const.h"

REGISTER(ProceedArea, c) {}

void ProceedArea::onBuilt() {
    fillings = {{Const::MODE_COOP, descendant<Area>("CoopArea")},
                {Const::MODE_VERSUS, descendant<Area>("VersusArea")}};
    bar = descendant<ColourRect>("ProgressBar");
}

std::string_view ProceedArea::getMode() const {
    // `frame` doesn't clamp a filling, so it can hover slightly around 100 instead of resting
    // there.
    constexpr double FULL_PERCENT = 99;
    auto full = std::ranges::find_if(fillings, [](auto& field) { return field.filling >= FULL_PERCENT; });
    return full == fillings.end() ? "" : full->mode;
}

void ProceedArea::shakeBar(double amount) { StartRunArea::shake(*bar, amount); }

void ProceedArea::frame(double dt) {
    constexpr double LEAST_PERCENT_PER_SECOND = 4, GLOW_PER_PERCENT = 0.0075;
    size_t signs = tree().group("moveable-device").size();
    if (!isVisible() || signs == 0) return;
    for (auto& [mode, area, filling] : fillings) {
        double way = 100.0 * double(area->bodies().size()) / double(signs) - filling;
        // With 4 markers, 2 of them inside, and a filling of 30, `way` is 20 and the filling grows
        // by 24 a second.
        filling += (way + LEAST_PERCENT_PER_SECOND * sign(way)) * dt;
        float glow = float(1 + GLOW_PER_PERCENT * filling);
        area->parent()->as2D()->setTint({glow, glow, glow});
    }
    double most = std::ranges::max(fillings, {}, &Field::filling).filling;
    bar->setSize({as<Control>(bar->parent())->size().x * most / 100, bar->size().y});
}
