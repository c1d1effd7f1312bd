/*
 * Places tracks in columns of balanced height and shares spare width equally among the columns.
 * `columns` works out the distribution anew for both the size and the arrangement, so the two
 * agree without stored state.
 */
#include "content/techtree/TrackColumns.h"
#include <algorithm>

REGISTER(TrackColumns, c) {}

void TrackColumns::setCount(size_t columns) {
    // The tree calls this in each frame, so only a real change may cause a new layout. The count
    // must be at least 1.
    if (std::exchange(count, columns) != columns) contentChanged();
}

std::vector<TrackColumns::Column> TrackColumns::columns() const {
    std::vector<Column> all(count);
    for (Control* track : shownChildren()) {
        // The first of equally short columns wins. Heights of 100, 60 and 30 in two columns give
        // 100 on the left and 60 + 12 + 30 = 102 on the right.
        auto& column = *std::ranges::min_element(all, {}, [](auto& each) { return each.size.y; });
        Vec2 least = leastCell(track);
        column.size = {std::max(column.size.x, least.x),
                       column.size.y + least.y + (column.tracks.empty() ? 0 : float(GAP))};
        column.tracks.push_back(track);
    }
    return all;
}

Vec2 TrackColumns::childrenSize(double) const {
    Vec2 whole(float(GAP * double(count - 1)), 0);
    for (auto& column : columns()) whole = {whole.x + column.size.x, std::max(whole.y, column.size.y)};
    return whole;
}

void TrackColumns::arrange(const Rect& inside) {
    auto all = columns();
    double spare = inside.size.x - childrenSize(0).x, x = inside.position.x;
    for (auto& column : all) {
        double width = column.size.x + std::max(0.0, spare) / double(count), y = inside.position.y;
        for (Control* track : column.tracks) {
            double height = leastCell(track).y;
            put(track, {{x, y}, {width, height}});
            y += height + GAP;
        }
        x += width + GAP;
    }
}
