// What an item draws itself with, in pixels of its own frame. Colours are multiplied with its tints, and
// a shader gets the product as it is: four numbers for each corner, if that is what they are to it.
#pragma once
#include "engine/math/Transform.h"
#include "engine/render/Texture.h"
#include <span>

class Canvas {
public:
    virtual ~Canvas() = default;

    struct Corner {
        Vec2 position, uv; // uv in shares of the texture, which repeats beyond 0..1
        Colour colour;
    };
    // Everything else comes down to these two. `texture` none: plain colour.
    virtual void triangles(const Shared<Texture>& texture, std::span<const Corner> corners,
                           std::span<const uint16_t> indices) = 0;
    virtual void quad(const Shared<Texture>& texture, const Rect& to, const Rect& uv,
                      const Colour& colour) = 0;

    // `from` is a part of the picture in its pixels; a negative size of `to` mirrors.
    void picture(const Shared<Texture>& texture, const Rect& to, const Rect& from, const Colour& colour = {});
    void picture(const Shared<Texture>& texture, Vec2 at, const Colour& colour = {});
    void rect(const Rect& area, const Colour& colour);
    void frame(const Rect& area, double width, const Colour& colour);
    void line(Vec2 from, Vec2 to, double width, const Colour& colour);
    void circle(Vec2 centre, double radius, const Colour& colour);
    void polygon(std::span<const Vec2> points, const Colour& colour); // any simple one

    // Drawn from here on with this added to the item's own place, until the next call.
    virtual void setTransform(const Transform& extra) = 0;
    // Where the item is shown in the world. What it left behind there is drawn with the inverse added.
    virtual Transform place() const { return {}; }
    // Only inside this area of the item's frame, and of those around it; each needs its end.
    virtual void beginClip(const Rect& area) = 0;
    virtual void endClip() = 0;
    // How many screen pixels one of its own comes to: text is made that sharp.
    virtual double sharpness() const = 0;
    // Does any view show this area of the item's frame? Large ones, such as a map, leave out the rest.
    virtual bool shows(const Rect&) const { return true; }
};
