/*
 * Measures and places children in a grid. linesFor works out columns and rows, and both
 * childrenSize and arrange use it, so the size asked for and the final places follow the same
 * rules.
 */
#include "engine/ui/GridBox.h"

REGISTER(GridBox, c) { c.field("columns", &GridBox::columns, &GridBox::setColumns); }

void GridBox::setColumns(int columns) {
    count = std::max(1, columns);
    contentChanged();
}

GridBox::Lines GridBox::linesFor(const std::vector<Control*>& children, Vec2 size) const {
    // Fewer children than columns leave no empty columns, and at least one is kept to divide by.
    size_t across = std::min(size_t(count), std::max(children.size(), size_t(1)));
    // Rounded up: 7 children in 3 columns need (7 + 2) / 3 = 3 rows.
    Lines lines{std::vector<Part>(across), std::vector<Part>((children.size() + across - 1) / across)};
    for (size_t i = 0; i < children.size(); ++i) {
        Part& column = lines.columns[i % across];
        column.least = std::max(column.least, double(leastCell(children[i]).x));
        column.share = std::max(column.share, double(children[i]->expand().x));
    }
    shareOut(lines.columns, size.x, look("separation").number());
    // Rows come after the columns have their final lengths, as the height of a child can depend on
    // its width.
    for (size_t i = 0; i < children.size(); ++i) {
        Part& row = lines.rows[i / across];
        row.least = std::max(row.least, double(leastCell(children[i], lines.columns[i % across].length).y));
        row.share = std::max(row.share, double(children[i]->expand().y));
    }
    shareOut(lines.rows, size.y, look("separation").number());
    return lines;
}

Vec2 GridBox::childrenSize(double width) const {
    auto children = shownChildren();
    // Without children there are no rows, and rows.back() would be invalid.
    if (children.empty()) return {};
    auto [columns, rows] = linesFor(children, {width, 0});
    return {columns.back().start + columns.back().length, rows.back().start + rows.back().length};
}

void GridBox::arrange(const Rect& inside) {
    auto children = shownChildren();
    auto [columns, rows] = linesFor(children, inside.size);
    for (size_t i = 0; i < children.size(); ++i) {
        Part &column = columns[i % columns.size()], &row = rows[i / columns.size()];
        put(children[i], {inside.position + Vec2(column.start, row.start), Vec2(column.length, row.length)});
    }
}
