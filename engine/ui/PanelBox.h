// A container with the look "panel" behind its children, whose padding it takes.
#pragma once
#include "engine/ui/Container.h"

class PanelBox : public Container {
    NODE(PanelBox, Container)
public:
    void draw(Canvas& canvas) const override;

protected:
    Sides usualPadding() const override;
};
