// Children one behind the other like words: a new row begins where the next one would not fit.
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
