/*
 * Compares the node's rectangle, in world coordinates, with what the shown views of the same world
 * see, and sends `came` or `went` only when the answer changes.
 */
#include "engine/render/OnScreen.h"
#include "engine/render/View.h"

REGISTER(OnScreen, c) { c.field("area", &OnScreen::areaNumbers, &OnScreen::setAreaNumbers); }

void OnScreen::setAreaNumbers(List numbers) {
    if (numbers.size() == 4)
        area = {numbers[0].real(), numbers[1].real(), numbers[2].real(), numbers[3].real()};
}

void OnScreen::advance(double) {
    Rect covered = globalTransform().toOuter(area);
    View& world = View::of(this).world();
    bool now =
        isVisibleInTree() && std::ranges::any_of(View::all(), [&](View* view) {
            return &view->world() == &world && view->isShown() && view->visibleWorld().intersects(covered);
        });
    // `seen` changes before the signal goes out, so a listener that asks isOnScreen() gets the new
    // answer.
    if (std::exchange(seen, now) != now) now ? came() : went();
}
