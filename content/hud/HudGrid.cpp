#include "content/hud/HudGrid.h"
#include "engine/render/Canvas.h"
#include <algorithm>

REGISTER(HudGrid, c) {}

// The grid's cells in the order in which they are tried: those near the corner and near its two edges come
// first.
static const std::vector<Vec2i>& cellsByPriority() {
    static const std::vector<Vec2i> cells = [] {
        std::vector<Vec2i> all;
        for (int x = 0; x < HudGrid::COLUMNS; ++x)
            for (int y = 0; y > -HudGrid::ROWS; --y) all.emplace_back(x, y);
        std::ranges::stable_sort(all, {}, [](Vec2i c) { return std::abs(c.x * c.y) + c.length(); });
        return all;
    }();
    return cells;
}

void HudGrid::clear() { taken.clear(), corners.clear(); }

bool HudGrid::isFree(Vec2i at, Vec2i size) const {
    for (int x = 0; x < size.x; ++x)
        for (int y = 0; y < size.y; ++y)
            if (taken.contains(at + Vec2i(x, -y))) return false;
    return true;
}

Vec2i HudGrid::placeFor(Vec2i size, Vec2 weights) const {
    // Only this many free cells are tried. An element that fits into none of them lies over the corner.
    constexpr int MOST_TRIED_CELLS = 50;
    Vec2i best;
    double lowest = INFINITY;
    int tried = 0;
    for (Vec2i cell : cellsByPriority()) {
        if (taken.contains(cell)) continue;
        if (++tried > MOST_TRIED_CELLS) break;
        double x = std::pow(weights.x * cell.x, 2), y = std::pow(weights.y * cell.y, 2);
        double rating = 0.5 * (x + y) + std::sqrt(x * y);
        if (rating < lowest && isFree(cell, size)) lowest = rating, best = cell;
    }
    return best;
}

// An element at the edge of the screen also takes the cells beyond it, so that the frame continues there.
void HudGrid::take(Vec2i at, Vec2i size) {
    for (int x = at.x == 0 ? -1 : 0; x < size.x; ++x)
        for (int y = at.y == 0 ? -1 : 0; y < size.y; ++y)
            if (x >= 0 || y >= 0) taken.insert(at + Vec2i(x, -y));
}

int HudGrid::height() const {
    if (taken.empty()) return 0;
    auto [low, high] = std::ranges::minmax(taken, {}, &Vec2i::y);
    return high.y - low.y + 1;
}
int HudGrid::width() const {
    int most = 0;
    for (Vec2i cell : taken) most = std::max(most, cell.x + 1);
    return most;
}

void HudGrid::drawFrame() {
    corners.clear();
    for (int x = -2; x <= COLUMNS; ++x)
        for (int y = -ROWS - 1; y <= 1; ++y) {
            auto is = [&](int dx, int dy) { return int(taken.contains({x + dx, y + dy})); };
            int around = is(0, 0) + 2 * is(1, 0) + 4 * is(1, 1) + 8 * is(0, 1);
            if (around) corners.push_back({{x, y}, around});
        }
}

void HudGrid::draw(Canvas& canvas) const {
    auto picture = Texture::load("content/hud/border");
    for (auto& [at, around] : corners) {
        Vec2i frame = around == 15 ? Vec2i(3, 3) : Vec2i((around - 1) % 4, (around - 1) / 4);
        Vec2 middle((at.x + 1) * CELL_SIZE, at.y * CELL_SIZE), half(CELL_SIZE / 2, CELL_SIZE / 2);
        canvas.picture(picture, {middle - half, half * 2}, {Vec2(frame) * CELL_SIZE, half * 2});
    }
}
