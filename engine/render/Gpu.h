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

    // ---- for each view, after `load` ----
    // All that follows is drawn into this texture. `seconds`: the time that shaders see.
    void begin(const Texture& view, const Transform& worldToPixels, double seconds);
    void clear(const Colour& colour);
    void draw(const DrawList& list, std::span<const DrawList::Batch> batches, const Transform& toPixels);

    Image read(const Texture& target);
    void show(const Texture& target, Vec2i windowSize);

    int calls = 0; // draw calls since the program started

    struct Dead;

private:
    Texture::Uploaded& upload(const Texture& texture);
    bool isTarget(const Texture& texture) const { return texture.shows || &texture == coarse.get(); }
    void drawInto(const Texture& texture, Vec2i part);
    bool drawCoarse(const DrawList& list, std::span<const DrawList::Batch> batches,
                    const Transform& toPixels);
    void draw(const DrawList& list, const DrawList::Batch& batch, const Transform& toPixels);
    void bind(int unit, const Texture* texture, Filter filter, int repeats);
    void use(const DrawList::Look& look, const Transform& toPixels);
    void useMaterial(const DrawList::Look& look);
    void copyBehind();

    std::shared_ptr<Dead> dead; // textures freed since the last frame, to delete on the card
    unsigned corners = 0, cornerBuffer = 0, indexBuffer = 0;
    unsigned samplers[8] = {};
    Shared<Texture> white, transparent; // one pixel each
    unsigned behind = 0;                // a copy of the view so far, for shaders that read it
    Vec2i behindSize;
    Shared<Texture> coarse{Texture()}; // slow shaders draw here, with one pixel for each of the world's
    int square = 0;                    // first corner in `cornerBuffer` of the square that shows `coarse`
    const Texture* target = nullptr;
    Vec2i targetSize; // size of the part that is drawn into
    Transform worldToPixels;
    double seconds = 0;
};
