/*
 * Draws the dome, its rim and its windows in sizes taken from `radius`, with darker tones and flat
 * lines for lights when `awake` is false.
 */
#include "content/kolv/SignArt.h"

void signDome(Drawing& d, double x, double ground, double radius, bool awake) {
    d.bottom = ground;
    d.ball({x, ground, 0}, {radius, radius, radius * 0.8}, {DOME, awake ? 0.02 : -0.14, 0.5});
    // Lifts the limit again, since the rim reaches below the ground by 0.15 of the radius.
    d.bottom = 1e9;
    double rim = radius * 0.15;
    d.capsule({x - radius, ground, radius}, {x + radius, ground, radius}, rim, rim,
              {TRIM, awake ? 0.06 : -0.1, 0.4});
    for (double side : {-0.4, 0.4}) {
        double wx = x + side * radius, wy = ground - radius * 0.46;
        d.ball({wx, wy, radius}, {radius * 0.2, radius * 0.24, 1}, {RUBBER, -0.1});
        if (awake)
            d.ball({wx, wy, radius + 4}, {radius * 0.12, radius * 0.17, 1}, {LAMP, 0.2, 0, true});
        else
            d.capsule({wx - radius * 0.1, wy + 1, radius + 4}, {wx + radius * 0.1, wy + 1, radius + 4}, 0.7,
                      0.7, {LAMP, -0.3, 0, true});
    }
}
