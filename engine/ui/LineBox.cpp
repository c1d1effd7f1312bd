/*
 * Arranges children along one line, where `row` decides which coordinate runs along it.
 * childrenSize and arrange both get the lengths from partsOf; arrange then shifts the parts
 * together within the space that is left.
 */
#include "engine/ui/LineBox.h"

REGISTER(LineBox, c) {
    c.choice("gathered", &LineBox::gathered, &LineBox::setGathered, {"auto", "begin", "centre", "end"});
}
REGISTER(RowBox, c) {}
REGISTER(ColumnBox, c) {}

void LineBox::setGathered(Align align) {
    together = align;
    contentChanged();
}

// The children's lengths along the line. `size` is the space available; a row doesn't use its height.
std::vector<Container::Part> LineBox::partsOf(const std::vector<Control*>& children, Vec2 size) const {
    std::vector<Part> parts;
    for (auto child : children) {
        // A row passes 0, as its widths are still to be shared out; a column knows its width, on
        // which heights can depend.
        Vec2 least = leastCell(child, row ? 0 : size.x);
        parts.push_back(
            {.least = row ? least.x : least.y, .share = row ? child->expand().x : child->expand().y});
    }
    shareOut(parts, row ? size.x : size.y, look("separation").number());
    return parts;
}

Vec2 LineBox::childrenSize(double width) const {
    auto children = shownChildren();
    auto parts = partsOf(children, {width, 0});
    Vec2 needed;
    // Three children 4 pixels apart have 2 gaps, 8 pixels. Without children it stays 0 rather than
    // negative.
    double gaps = look("separation").number() * std::max(0.0, double(parts.size()) - 1);
    for (size_t i = 0; i < parts.size(); ++i) {
        // Measured again in a row, since the final width can change a child's height.
        Vec2 cell = leastCell(children[i], row ? parts[i].length : width);
        needed = row ? Vec2(needed.x + cell.x, std::max(needed.y, cell.y))
                     : Vec2(std::max(needed.x, cell.x), needed.y + cell.y);
    }
    return needed + (row ? Vec2(gaps, 0) : Vec2(0, gaps));
}

void LineBox::arrange(const Rect& inside) {
    auto children = shownChildren();
    if (children.empty()) return;
    auto parts = partsOf(children, inside.size);
    double free = (row ? inside.size.x : inside.size.y) - parts.back().start - parts.back().length;
    // Children that don't fit start at the beginning. Centred ones move by whole pixels: 7 if 15
    // are free.
    double shift = free <= 0                   ? 0
                   : together == Align::Centre ? std::floor(free / 2)
                   : together == Align::End    ? free
                                               : 0;
    for (size_t i = 0; i < parts.size(); ++i) {
        double start = parts[i].start + shift, length = parts[i].length;
        put(children[i], row ? Rect(inside.position.x + start, inside.position.y, length, inside.size.y)
                             : Rect(inside.position.x, inside.position.y + start, inside.size.x, length));
    }
}
