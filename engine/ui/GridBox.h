// Arranges children in a grid, row by row. Each column is at least as wide as its widest child; rows
// likewise.
#pragma once
#include "engine/ui/Container.h"

class GridBox : public Container {
    NODE(GridBox, Container)
public:
    int columns() const { return count; }
    void setColumns(int columns);

protected:
    Vec2 childrenSize(double width) const override;
    void arrange(const Rect& inside) override;

private:
    struct Lines {
        std::vector<Part> columns, rows;
    };
    Lines linesFor(const std::vector<Control*>& children, Vec2 size) const;
    int count = 1;
};
