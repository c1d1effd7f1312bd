// What a node draws with, in its own coordinates. Colours are multiplied by the node's tints. The product may
// leave the range from 0 to 1, so a colour may also carry any four numbers to a shader.
#pragma once
#include "engine/math/Transform.h"
#include "engine/render/Texture.h"
#include <span>

class Canvas {
public:
    virtual ~Canvas() = default;

    struct Corner {
        Vec2 position, uv; // uv: place on the texture, 0 to 1; it repeats beyond
        Colour colour;
    };
    // All other drawing operations use `triangles` and `quad`. Without a texture they draw in plain colour.
    virtual void triangles(const Shared<Texture>& texture, std::span<const Corner> corners,
                           std::span<const uint16_t> indices) = 0;
    virtual void quad(const Shared<Texture>& texture, const Rect& to, const Rect& uv,
                      const Colour& colour) = 0;

    // `from` is the part to draw, in pixels of the picture. A negative size of `to` mirrors it.
    void picture(const Shared<Texture>& texture, const Rect& to, const Rect& from, const Colour& colour = {});
    void picture(const Shared<Texture>& texture, Vec2 at, const Colour& colour = {});
    void rect(const Rect& area, const Colour& colour);
    void frame(const Rect& area, double width, const Colour& colour);
    void line(Vec2 from, Vec2 to, double width, const Colour& colour);
    void circle(Vec2 centre, double radius, const Colour& colour);
    void polygon(std::span<const Vec2> points, const Colour& colour); // a polygon that doesn't cross itself

    // All that follows is drawn with this transform in addition to the node's own, until the next call.
    virtual void setTransform(const Transform& extra) = 0;
    // The node's place in the world. To draw something that stays behind in the world, give the inverse of
    // this place to setTransform.
    virtual Transform place() const { return {}; }
    // Draws only inside this area, and inside those begun before it. Each beginClip needs an endClip.
    virtual void beginClip(const Rect& area) = 0;
    virtual void endClip() = 0;
    // Screen pixels for one pixel of the node: text is painted at this resolution.
    virtual double sharpness() const = 0;
    // Does any view show this area? Large nodes, such as the map, needn't draw the rest.
    virtual bool shows(const Rect&) const { return true; }
};
