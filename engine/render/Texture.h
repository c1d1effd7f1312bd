// A picture as shaders see it, from a file, from an Image that code fills, or what a view shows.
// Without a window and without `./look` it knows its size and nothing is drawn.
#pragma once
#include "engine/core/ClassInfo.h"
#include "engine/render/Image.h"

class View;
struct AtlasSeat;

class Texture {
public:
    // By path without ending, from the painted pictures or the project's own: "content/icons/icon_iron".
    // Each file is loaded once. A missing one logs a line and gives a picture without pixels.
    static Shared<Texture> load(std::string_view path);
    static bool exists(std::string_view path);
    static Shared<Texture> of(Image image);
    static Shared<Texture> fromValue(const Value& path) { return load(path.text()); }

    Texture() = default;
    Texture(Texture&&) = default;
    Texture& operator=(Texture&&) = default;

    Vec2i size() const { return extent; }
    const std::string& path() const { return from; }
    const Image& image() const { return source; } // for code that reads pixels; a view's is empty
    View* view() const { return shows; }          // whose picture it is, if it is one's
    void update(Image image);                     // sends it again; the size may change
    void update(const Image& part, Vec2i at);     // only a part of it
    void useSmoothing() { smooth = true; }        // whatever the item wants: it holds letters
    bool isSmooth() const { return smooth; }

private:
    friend class Atlas;
    friend class Gpu;
    friend class View;
    struct Uploaded; // the graphics card's side

    Image source;
    Vec2i extent;
    std::string from;
    bool smooth = false, still = false; // as its file has it
    Weak<View> shows;                   // whose picture it is
    mutable Recti stale;                // what the card has not seen yet
    mutable std::shared_ptr<Uploaded> uploaded;
    mutable std::shared_ptr<const AtlasSeat> seat; // in a larger picture
};
