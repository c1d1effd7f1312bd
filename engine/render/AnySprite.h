// What shows one picture, or a part of one, about its position: Sprite, AnimatedSprite, ClipPlayer.
#pragma once
#include "engine/render/Drawn.h"

class AnySprite : public Drawn {
    NODE(AnySprite, Drawn)
public:
    bool centred = true;               // else its upper left corner stands at the position
    Vec2 offset;                       // of the picture alone
    bool flipX = false, flipY = false; // mirrored on the spot

    using Drawn::show;             // for all to see, beside the one below
    virtual Vec2 size() const = 0; // of what it shows now, in pixels
    std::optional<Rect> extent() const override;

protected:
    // `from` is a part of the picture in its pixels; beyond the edges the picture repeats.
    void show(Canvas& canvas, const Shared<Texture>& picture, const Rect& from) const;
};
