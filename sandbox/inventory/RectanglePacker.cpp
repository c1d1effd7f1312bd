/*
 * Packs ten random rectangles close to the origin and draws the result. The button tries all
 * heights from 10 to 49 and keeps the packing of the lowest weight that holds every rectangle; the
 * slider shows the packing at one height. Both use pack, which places the rectangles in the order
 * of the list.
 */
#include "sandbox/inventory/RectanglePacker.h"
#include "engine/core/Text.h"
#include "engine/math/Hull.h"
#include "engine/render/Line.h"
#include "engine/render/Polygon.h"
#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"
#include <algorithm>

REGISTER(RectanglePacker, c) {}

namespace {
constexpr int RECTANGLES = 10, LEAST_HEIGHT = 10, MOST_HEIGHT = 49;
constexpr int64_t WORST_WEIGHT = 999'999'999;

std::vector<Vec2> cornersOf(const Recti& rect) {
    Vec2 from(rect.position), to(rect.end());
    return {from, {to.x, from.y}, to, {from.x, to.y}};
}
} // namespace

// The lists belong together by index: renderRects gives the shape at place i the colour at place
// i.
void RectanglePacker::makeRects() {
    Random& dice = Program::current->random;
    rects.clear(), colours.clear();
    for (int i = 0; i < RECTANGLES; ++i) {
        int width = dice.whole(5, 20), height = dice.whole(5, 20);
        rects.emplace_back(0, 0, width, height);
        // Drawn in separate declarations, since C++ doesn't fix the order in which arguments are
        // evaluated.
        double red = dice.real(), green = dice.real(), blue = dice.real();
        colours.emplace_back(red, green, blue);
    }
}

// Takes the first free spot, column by column from the left and each from y 0 on. The rectangle
// has to end before allowedHeight: one of height 10 needs at least 11. allowedWidth limits only
// its left edge. Without a spot the list stays as it was.
bool RectanglePacker::placeRect(Recti rect, Rects& placedRects, int allowedHeight, int allowedWidth) {
    for (int x = 0; x < allowedWidth; ++x)
        for (int y = 0; y + rect.size.y < allowedHeight; ++y) {
            rect.position = {x, y};
            if (std::ranges::any_of(placedRects, [&](auto& other) { return other.intersects(rect); }))
                continue;
            placedRects.push_back(rect);
            return true;
        }
    return false;
}
// Only the corner nearest to the origin counts. The cubes make far places costly: (10, 0) weighs
// 1000, but (5, 5) only 125 + 125 + 25 = 275.
int64_t RectanglePacker::getWeight(const Rects& rects) {
    int64_t sum = 0;
    for (auto& rect : rects) {
        int64_t x = rect.position.x, y = rect.position.y;
        sum += x * x * x + y * y * y + x * y;
    }
    return sum;
}

// Rectangles without a place are left out, so callers compare the sizes of the lists to learn
// whether all fitted.
RectanglePacker::Packing RectanglePacker::pack(int height) const {
    Packing packing{.height = height};
    for (auto& rect : rects) placeRect(rect, packing.rects, height);
    return packing;
}
RectanglePacker::Packing RectanglePacker::best() {
    // The largest area goes first, while there is room, and small ones fill the gaps. This sorts
    // the member itself, so the slider packs in the same order later.
    std::ranges::stable_sort(rects, std::greater(), [](auto& rect) { return rect.size.x * rect.size.y; });
    Packing best;
    int64_t lowest = WORST_WEIGHT;
    for (int height = LEAST_HEIGHT; height <= MOST_HEIGHT; ++height) {
        Packing packing = pack(height);
        int64_t weight = getWeight(packing.rects);
        // Of equal weights the lowest height wins. If no height holds all rectangles, the result
        // has none.
        if (packing.rects.size() == rects.size() && weight < lowest) best = packing, lowest = weight;
    }
    return best;
}

void RectanglePacker::renderBackground(const Rects& rects) {
    std::vector<Vec2> corners;
    for (auto& rect : rects)
        for (Vec2 corner : cornersOf(rect)) corners.push_back(corner);
    descendant<Polygon>("Hull")->setPoints(convexHull(corners));
}
void RectanglePacker::renderRects(const Rects& rects, int height) {
    // The loop ends because freeNow removes the child at once. From the back, no other child has
    // to move up.
    auto shapes = descendant("Shapes");
    while (!shapes->children().empty()) shapes->children().back()->freeNow();
    Recti all;
    for (size_t i = 0; i < rects.size(); ++i) {
        auto shape = shapes->add(make<Polygon>());
        shape->setPoints(cornersOf(rects[i]));
        shape->colour = colours[i];
        all = all.merged(rects[i]);
    }
    descendant<Line>("ReferenceRect1")->points = cornersOf({{}, all.end() + Vec2i(2, 2)});
    descendant<Line>("ReferenceRect2")->points = cornersOf({0, 0, 164, height + 4});
    // Shown in thousands: a weight of 275000 reads as 275.
    descendant<Label>("Label")->setText("Weight: " + decimal(double(getWeight(rects)) * 0.001));
}

void RectanglePacker::onBuilt() {
    Super::onBuilt();
    press("UpdateButton", [this] {
        Packing packing = best();
        renderBackground(packing.rects);
        renderRects(packing.rects, packing.height);
        tell(formatted("Packed best at a height of %d", packing.height));
    });
    descendant<Slider>("HSlider")->changed.connect(this, [this](double height) {
        Packing packing = pack(int(height));
        descendant<Label>("SliderValue")->setText(formatted("Height: %d", packing.height));
        renderRects(packing.rects, packing.height);
        tell(formatted("%d of %d found a place", packing.rects.size(), rects.size()));
    });
}
void RectanglePacker::onReady() {
    Super::onReady();
    // Before the press, whose handler from onBuilt packs these rectangles.
    makeRects();
    descendant<Button>("UpdateButton")->press();
}
