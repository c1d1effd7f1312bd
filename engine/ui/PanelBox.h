// A container with a background, the look "panel", which also sets its padding.
#pragma once
#include "engine/ui/Container.h"

class PanelBox : public Container {
    NODE(PanelBox, Container)
public:
    void draw(Canvas& canvas) const override;

protected:
    Sides usualPadding() const override;
};
