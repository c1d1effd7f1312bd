// Sends textures and triangles to the graphics card and draws them in batches.
#pragma once
#include "engine/render/DrawList.h"
#include "engine/render/Shaders.h"

class Gpu {
public:
    Gpu();
    ~Gpu();
    Shaders shaders;

    // ---- once a frame ----
    void load(std::span<const DrawList* const> lists, std::span<const uint32_t> indices);

    // ---- then for each view ----
    void begin(const Texture& target); // all that follows is drawn into this texture
    void clear(const Colour& colour);
    void draw(const DrawList& list, const DrawList::Batch& batch, const Transform& toPixels);

    Image read(const Texture& target);
    void show(const Texture& target, Vec2i windowSize);

    int calls = 0; // draw calls since the program started

    struct Dead;

private:
    Texture::Uploaded& upload(const Texture& texture);
    void bind(int unit, const Texture* texture, Filter filter, int repeats);
    void useMaterial(const DrawList::Look& look);
    void copyBehind();

    std::shared_ptr<Dead> dead; // textures freed since the last frame, to delete on the card
    unsigned corners = 0, cornerBuffer = 0, indexBuffer = 0;
    unsigned samplers[8] = {};
    Shared<Texture> white;
    unsigned behind = 0;
    Vec2i behindSize;
    const Texture* target = nullptr;
    double seconds = 0;
};
