// Draws all physics shapes over the world: bodies green, areas blue, switched off ones grey.
//   Level->viewports->addElement(make<ShapesView>());
#pragma once
#include "engine/render/Drawn.h"

class ShapesView : public Drawn {
    NODE(ShapesView, Drawn)
public:
    void draw(Canvas& canvas) const override;
};
