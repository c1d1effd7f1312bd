// What a view shows of its world: its position is the middle of the picture. The first one to come below a
// view is its current one, until another is chosen or it leaves.
#pragma once
#include "engine/scene/Node2D.h"

class View;

class Camera : public Node2D {
    NODE(Camera, Node2D)
public:
    Vec2 zoom() const { return magnified; } // a pixel of the world is so many units of the view wide
    void setZoom(Vec2 zoom);
    Vec2 offset() const { return moved; } // of the picture alone, in the world's pixels: the camera may shake
    void setOffset(Vec2 offset) { moved = offset; }

    bool isCurrent() const;
    void makeCurrent();
    View& view() const;

protected:
    void onPresence() override;

private:
    Vec2 magnified = Vec2::ONE, moved;
    Weak<View> shownBy; // while it stands in the tree
};
