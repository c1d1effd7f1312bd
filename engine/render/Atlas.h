// Small pictures from files share large ones, so that most of what the game shows goes to the card together.
#pragma once
#include "engine/render/Texture.h"

struct AtlasSeat { // where a picture lies in the large one, in shares of that
    Shared<Texture> sheet;
    Vec2 from, size;
    Vec2 of(Vec2 uv) const { return from + uv * size; }
};

class Atlas {
public:
    // None for what is large, changes or has smaller copies. No texture: a white spot, for plain colours.
    const AtlasSeat* seat(const Texture* texture);

private:
    static constexpr int SIDE = 2048, LARGEST = 512;
    struct Shelf {
        int top, height, used;
    };
    AtlasSeat place(const Image& image);

    Shared<Texture> sheet, full; // the one being filled, and the one before
    std::vector<Shelf> shelves;
    std::shared_ptr<const AtlasSeat> white;
};
