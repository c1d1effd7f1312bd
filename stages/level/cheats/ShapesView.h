// All that can be touched in the world, drawn over it: bodies green, areas blue, what is switched off grey.
//   Level->viewports->addElement(make<ShapesView>());
#pragma once
#include "engine/render/Drawn.h"

class ShapesView : public Drawn {
    NODE(ShapesView, Drawn)
public:
    void draw(Canvas& canvas) const override;
};
