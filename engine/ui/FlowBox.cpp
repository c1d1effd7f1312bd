/*
 * Breaks the children into rows and makes all cells of a row as high as its tallest. Measuring and
 * placing both go through cellsFor, so they agree if they get the same width. Its cells start at
 * the origin, and arrange moves them into the inside.
 */
#include "engine/ui/FlowBox.h"

REGISTER(FlowBox, c) {}

std::vector<Rect> FlowBox::cellsFor(const std::vector<Control*>& children, double width) const {
    double gap = look("separation").number();
    std::vector<Rect> cells;
    Vec2 pen;
    size_t row = 0; // index of the row's first child
    auto endRow = [&] {
        float height = 0;
        for (size_t i = row; i < cells.size(); ++i) height = std::max(height, cells[i].size.y);
        for (size_t i = row; i < cells.size(); ++i) cells[i].size.y = height;
        pen = {0, pen.y + height + gap};
        row = cells.size();
    };
    for (auto child : children) {
        Vec2 cell = leastCell(child);
        // The first test keeps a child wider than the row from leaving an empty row above it. With
        // a width of 100 and a gap of 10, children 40, 40 and 30 wide start at 0, at 50 and in a
        // new row.
        if (pen.x > 0 && pen.x + cell.x > width) endRow();
        cells.push_back({pen, cell});
        pen.x += float(cell.x + gap);
    }
    endRow();
    return cells;
}

Vec2 FlowBox::childrenSize(double width) const {
    double widest = minSize().x, bottom = 0;
    auto children = shownChildren();
    for (auto child : children) widest = std::max(widest, double(leastCell(child).x));
    // No row can be narrower than the widest child, so a width of 0 is measured at that width.
    for (auto& cell : cellsFor(children, std::max(width, widest)))
        bottom = std::max(bottom, double(cell.end().y));
    return {widest, bottom};
}

void FlowBox::arrange(const Rect& inside) {
    auto children = shownChildren();
    auto cells = cellsFor(children, inside.size.x);
    for (size_t i = 0; i < children.size(); ++i) put(children[i], cells[i].moved(inside.position));
}
