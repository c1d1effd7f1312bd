// A picture that can be drawn: from a file, from an Image that code fills, or the picture of a view.
// Without a window it still knows its size.
#pragma once
#include "engine/core/ClassInfo.h"
#include "engine/render/Image.h"

class View;
struct AtlasSeat;

class Texture {
public:
    // Loads a picture by its path without ending: "content/icons/icon_iron". Each file is loaded once. A
    // missing one logs an error and gives an empty picture.
    static Shared<Texture> load(std::string_view path);
    static bool exists(std::string_view path);
    static Shared<Texture> of(Image image);
    static Shared<Texture> fromValue(const Value& path) { return load(path.text()); }

    Texture() = default;
    Texture(Texture&&) = default;
    Texture& operator=(Texture&&) = default;

    Vec2i size() const { return extent; }
    const std::string& path() const { return from; }
    const Image& image() const { return source; } // only for pictures made by code; see Pixels.h
    View* view() const { return shows; }          // the view whose picture it is, else nullptr
    void update(Image image);                     // replaces the picture, also by one of another size
    void update(const Image& part, Vec2i at);     // replaces only a part
    void useSmoothing() { smooth = true; }        // always filters linearly: for letters
    bool isSmooth() const { return smooth; }

private:
    friend class Atlas;
    friend class Gpu;
    friend class View;
    struct Uploaded; // its texture on the graphics card

    Image source;
    Vec2i extent;
    std::string from;
    bool smooth = false, still = false; // smooth: filters linearly; still: as in its file, never updated
    Weak<View> shows;                   // the view whose picture it is
    mutable Recti stale;                // the part that the graphics card doesn't have yet
    mutable std::shared_ptr<Uploaded> uploaded;
    mutable std::shared_ptr<const AtlasSeat> seat; // its place in an atlas
};
