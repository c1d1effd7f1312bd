// Arranges children in a row or column, "separation" pixels apart. Those with `expand` share free space.
#pragma once
#include "engine/ui/Container.h"

class LineBox : public Container {
    NODE(LineBox, Container)
public:
    explicit LineBox(bool row = false) : row(row) {}
    // Where the children are if none of them expands: at the beginning, centre or end.
    Align gathered() const { return together; }
    void setGathered(Align align);

protected:
    Vec2 childrenSize(double width) const override;
    void arrange(const Rect& inside) override;

private:
    std::vector<Part> partsOf(const std::vector<Control*>& children, Vec2 size) const;
    const bool row;
    Align together = Align::Begin;
};

class RowBox : public LineBox {
    NODE(RowBox, LineBox)
public:
    RowBox() : LineBox(true) {}
};
class ColumnBox : public LineBox {
    NODE(ColumnBox, LineBox)
};
