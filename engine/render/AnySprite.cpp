/*
 * Gives a sprite's rectangle, and draws part of a texture into it, mirrored if wanted.
 */
#include "engine/render/AnySprite.h"
#include "engine/render/Canvas.h"

REGISTER(AnySprite, c) {
    c.field("centred", &AnySprite::centred)
        .field("offset", &AnySprite::offset)
        .field("flipX", &AnySprite::flipX)
        .field("flipY", &AnySprite::flipY);
}

std::optional<Rect> AnySprite::extent() const {
    Vec2 size = this->size();
    return Rect(centred ? offset - size / 2 : offset, size);
}

void AnySprite::show(Canvas& canvas, const Shared<Texture>& picture, const Rect& from) const {
    if (!picture || picture->size().x <= 0 || picture->size().y <= 0) return;
    Vec2 whole(picture->size());
    Rect uv(from.position / whole, from.size / whole);
    // Starts at the far edge and runs back: 0.25 with size 0.5 becomes 0.75 with size -0.5. The
    // rectangle on the canvas stays the same.
    if (flipX) uv = {uv.end().x, uv.position.y, -uv.size.x, uv.size.y};
    if (flipY) uv = {uv.position.x, uv.end().y, uv.size.x, -uv.size.y};
    canvas.quad(picture, *extent(), uv, {});
}
