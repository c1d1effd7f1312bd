// Children in columns as wide as their widest and rows as high as their highest, filled row by row.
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
