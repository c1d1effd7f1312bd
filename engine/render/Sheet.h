// A sheet: one picture with many frames, and the animations made of them.
#pragma once
#include "engine/render/Texture.h"

class Sheet {
public:
    struct Animation {
        std::string name;
        int first = 0, count = 1;
        double fps = 10;
        bool loop = true;
    };
    static Shared<Sheet> load(std::string_view path); // "content/monster/walker/walker"; each is loaded once
    static Shared<Sheet> fromValue(const Value& path) { return load(path.text()); }

    const Animation* animation(std::string_view name) const;
    Rect frameRect(int frame) const; // the frame's area, in pixels of the texture
    int frameCount() const;          // including empty places at the end of the grid

    Shared<Texture> texture;
    Vec2i frameSize;
    int columns = 1;
    std::vector<Animation> animations;
};
