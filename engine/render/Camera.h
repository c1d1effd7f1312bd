// Decides which part of the world a view shows: its position is the middle of the picture. A view uses the
// first camera added below it, until makeCurrent chooses another or that one leaves.
#pragma once
#include "engine/scene/Node2D.h"

class View;

class Camera : public Node2D {
    NODE(Camera, Node2D)
public:
    Vec2 zoom() const { return magnified; } // 2 shows the world twice as large
    void setZoom(Vec2 zoom);
    Vec2 offset() const { return moved; } // moves only the picture, in world pixels: for shaking
    void setOffset(Vec2 offset) { moved = offset; }

    bool isCurrent() const;
    void makeCurrent();
    View& view() const;

protected:
    void onPresence() override;

private:
    Vec2 magnified = Vec2::ONE, moved;
    Weak<View> shownBy; // empty outside the tree
};
