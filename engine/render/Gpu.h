// What goes to the graphics card: pictures, corners, and the batches drawn from them.
#pragma once
#include "engine/render/DrawList.h"
#include "engine/render/Shaders.h"

class Gpu {
public:
    Gpu();
    ~Gpu();
    Shaders shaders;

    // ---- once a picture ----
    void load(std::span<const DrawList* const> lists, std::span<const uint32_t> indices);

    // ---- then for each view ----
    void begin(const Texture& target); // draws into it from here on
    void clear(const Colour& colour);
    void draw(const DrawList& list, const DrawList::Batch& batch, const Transform& toPixels);

    Image read(const Texture& target);
    void show(const Texture& target, Vec2i windowSize);

    int calls = 0; // since the start

    struct Dead;

private:
    Texture::Uploaded& upload(const Texture& texture);
    void bind(int unit, const Texture* texture, Filter filter, int repeats);
    void useMaterial(const DrawList::Look& look);
    void copyBehind();

    std::shared_ptr<Dead> dead; // what was freed since the last picture
    unsigned corners = 0, cornerBuffer = 0, indexBuffer = 0;
    unsigned samplers[8] = {};
    Shared<Texture> white;
    unsigned behind = 0;
    Vec2i behindSize;
    const Texture* target = nullptr;
    double seconds = 0;
};
