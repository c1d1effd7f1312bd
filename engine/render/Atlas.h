// Puts small pictures together into large textures, so that the graphics card draws many of them in one call.
#pragma once
#include "engine/render/Texture.h"

struct AtlasSeat { // place of a picture in the large texture, as shares of the texture's size
    Shared<Texture> sheet;
    Vec2 from, size;
    Vec2 of(Vec2 uv) const { return from + uv * size; }
};

class Atlas {
public:
    // The place of a texture in an atlas; nullptr for pictures that are large or change. Without a texture it
    // is a white spot, for plain colours. isDrawnAlone: the picture needs a texture of its own.
    const AtlasSeat* seat(Texture* texture, bool isDrawnAlone = false);

private:
    // Rows of pictures waste less room in a narrow texture: at 2048 x 1024 the game needs twice as many
    // textures.
    static constexpr int WIDTH = 1024, HEIGHT = 2048, LARGEST_SIDE = WIDTH - 2, MOST_PIXELS = 400'000;
    struct Shelf {
        int top, height, used;
    };
    AtlasSeat place(const Image& image);

    Shared<Texture> sheet, full; // the texture being filled, and the one before it
    std::vector<Shelf> shelves;
    std::shared_ptr<const AtlasSeat> white;
};
