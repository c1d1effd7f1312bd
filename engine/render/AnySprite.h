// Base of nodes that show one picture, or a part of one: Sprite and AnimatedSprite.
#pragma once
#include "engine/render/Drawn.h"

class AnySprite : public Drawn {
    NODE(AnySprite, Drawn)
public:
    bool centred = true;               // false: the position is the upper left corner
    Vec2 offset;                       // moves the picture, but not the children
    bool flipX = false, flipY = false; // mirrors the picture without moving it

    using Drawn::show;             // Node2D::show, which the overload below would hide
    virtual Vec2 size() const = 0; // pixels of the picture shown now
    std::optional<Rect> extent() const override;

protected:
    // `from` is the part to show, in pixels of the picture; beyond its edges the picture repeats.
    void show(Canvas& canvas, const Shared<Texture>& picture, const Rect& from) const;
};
