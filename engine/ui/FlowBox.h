// Arranges its children like words: a new row begins when the next one wouldn't fit.
#pragma once
#include "engine/ui/Container.h"

class FlowBox : public Container {
    NODE(FlowBox, Container)
protected:
    Vec2 childrenSize(double width) const override;
    void arrange(const Rect& inside) override;

private:
    std::vector<Rect> cellsFor(const std::vector<Control*>& children, double width) const;
};
