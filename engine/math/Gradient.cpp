/*
 * Blends the nearest stops on either side of a share, found in one pass.
 */
#include "engine/math/Gradient.h"

Colour Gradient::at(double share) const {
    const Stop *below = nullptr, *above = nullptr;
    for (const Stop& stop : stops) {
        // Of two stops at 0.5, the first ends the blend before, the last starts the next.
        if (stop.at <= share && (!below || stop.at >= below->at)) below = &stop;
        if (stop.at > share && (!above || stop.at < above->at)) above = &stop;
    }
    if (below && above) return below->colour.lerp(above->colour, inverseLerp(below->at, above->at, share));
    return below ? below->colour : above ? above->colour : Colour::WHITE;
}
