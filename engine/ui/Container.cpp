/*
 * Measures and places the children of a container. Measuring takes the padding off the width, asks
 * childrenSize and adds the padding again; arranging hands the inside to arrange and then sends
 * childrenPlaced. Both steps use shownChildren, so hidden controls and those that stand alone take
 * no space. Derived classes replace the two steps, which have to agree with each other.
 */
#include "engine/ui/Container.h"

REGISTER(Container, c) { c.field("padding", &Container::paddingValue, &Container::setPaddingValue); }
REGISTER(CentreBox, c) {}

void Container::setPadding(const Sides& padding) {
    inner = padding;
    hasPadding = true;
    contentChanged();
}

std::vector<Control*> Container::shownChildren() const {
    // The list is made anew only after the children have changed. Visibility can change without
    // that, so it is checked on each call.
    if (!std::exchange(hasListedControls, true)) {
        controls.clear();
        for (auto& node : children())
            if (auto child = as<Control>(node.get())) controls.push_back(child);
    }
    std::vector<Control*> shown;
    std::ranges::copy_if(controls, std::back_inserter(shown),
                         [](Control* child) { return child->isVisible() && !child->standsAlone(); });
    return shown;
}

Vec2 Container::leastCell(const Control* child, double width) {
    Vec2 around = child->distance.sum();
    return child->leastSize(width - around.x) + around;
}

Vec2 Container::contentSize(double width) const {
    Vec2 around = padding().sum();
    // Padding wider than the given width must not make it negative; 0 asks for the narrowest size.
    return childrenSize(std::max(0.0, width - around.x)) + around;
}

Vec2 Container::childrenSize(double width) const {
    Vec2 least;
    for (auto child : shownChildren()) least = least.max(leastCell(child, width));
    return least;
}

void Container::arrangeAll() {
    arrange(inside());
    childrenPlaced();
}
void Container::arrange(const Rect& inside) {
    for (auto child : shownChildren()) put(child, inside);
}

void Container::put(Control* child, const Rect& cell) {
    Rect place = child->fit(cell, usualAlign());
    child->stand(place.position);
    // A new size marks the child, so that layOut of this container, which visits the children
    // after arranging them, goes on into it.
    if (std::exchange(child->given, place.size) != place.size) child->unsettled = true;
}

void Container::shareOut(std::vector<Part>& parts, double length, double gap) {
    double left = length - gap * (double(parts.size()) - 1), shares = 0;
    for (auto& part : parts) {
        part.length = part.least;
        part.share > 0 ? shares += part.share : left -= part.least;
    }
    // A part that needs more than its share gets what it needs, and the others divide the rest.
    for (bool again = true; std::exchange(again, false) && shares > 0;)
        for (auto& part : parts)
            if (part.share > 0 && part.least > left * part.share / shares) {
                // With a length of 100, no gap and two shares of 1 that need 70 and 10, each would
                // get 50. The first is fixed at its 70, and the second gets the remaining 30.
                // Fixing a part changes what the others get, so they are checked again.
                left -= part.least;
                shares -= part.share;
                part.share = 0;
                again = true;
            }
    double at = 0, spread = 0; // lengths are rounded to whole pixels
    for (auto& part : parts) {
        if (part.share > 0) {
            double before = std::floor(spread);
            // The running total is rounded, not each length, so that no pixel is lost: 100 in
            // three equal shares gives 33, 33 and 34. The tiny addition keeps a total just below a
            // whole number from losing a pixel.
            spread += left * part.share / shares + 1e-6;
            part.length = std::floor(spread) - before;
        }
        part.start = at;
        at += part.length + gap;
    }
}
