// Shows its children over the world, unmoved by the camera: interfaces, vignettes, fades. It uses the
// coordinates of the view above it. Parents don't move or tint it.
//
// To change the whole picture, put a rectangle into the topmost layer: its shader gets the picture so far as
// `behind`.
#pragma once
#include "engine/scene/Node2D.h"

class View;

class Layer : public Node2D {
    NODE(Layer, Node2D)
public:
    Layer();
    PictureRole pictureRole() const override { return PictureRole::Layer; }

    int number = 1; // higher numbers are drawn later; the world has 0

protected:
    void onPresence() override;

private:
    Weak<View> shownBy;
};
