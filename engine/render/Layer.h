// A sheet over the world that no camera moves: an interface, a vignette, a fade. It belongs to the view that
// it hangs below and is laid out in that view's units. Nothing above it places or tints it.
//
// A layer above all others works on the finished picture: a rectangle whose shader reads `behind`.
#pragma once
#include "engine/scene/Node2D.h"

class View;

class Layer : public Node2D {
    NODE(Layer, Node2D)
public:
    Layer();
    PictureRole pictureRole() const override { return PictureRole::Layer; }

    int number = 1; // from below; the world lies at 0, over those below that

protected:
    void onPresence() override;

private:
    Weak<View> shownBy;
};
