// A line between neighbours, with the look "line". In a row it is vertical.
#pragma once
#include "engine/ui/Control.h"

class Separator : public Control {
    NODE(Separator, Control)
public:
    void draw(Canvas& canvas) const override;

protected:
    Vec2 contentSize(double width) const override;
};
