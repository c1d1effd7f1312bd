// All that one world or one layer shows, recorded once a picture for all views together. What looks alike
// goes to the card together, also across other items, as long as they don't lie over one another.
#pragma once
#include "engine/render/Atlas.h"
#include "engine/render/Canvas.h"
#include "engine/render/Drawn.h"
#include <unordered_map>

class Shaders;
struct Shader;

class DrawList final : public Canvas {
public:
    // What the pixels of a batch have in common.
    struct Look {
        Shared<Texture> texture;
        Shared<Material> material;
        const Shader* shader;
        Filter filter;
        int repeats; // the picture, beyond its edges: 1 sideways, 2 up and down
        int clip;    // number of an area, 0: none
    };
    // What one view shows of it.
    struct Sight {
        Transform toPixels;
        Rect area; // of the world or layer
        uint32_t bits;
        double sharpness; // pixels that one of ours comes to
    };
    // Where an item stands and how it looks, as far as that comes from above.
    struct Frame {
        Transform place;
        Colour tint;
        const Shared<Material>* material = nullptr;
        uint32_t seenBy = ~0u; // by which sights, a bit each
        int order = 0, clip = 0;
        Filter filter = Filter::Nearest;
    };

    DrawList(Shaders& shaders, Atlas& atlas) : shaders(shaders), atlas(atlas) {}
    void begin(std::vector<Sight> sights);
    uint32_t seenBy(uint32_t viewBits); // the sights that have one of these bits
    bool sees(const Frame& frame, const Rect& area) const;
    int clipWithin(const Frame& frame, const Rect& area); // the number of that area of its frame
    void record(const Drawn& item, const Frame& frame);
    void finish(); // sorts all into batches

    // ---- for each view: what it sees, one batch after the other ----
    struct Batch {
        const Look* look;
        uint32_t first, count; // of the indices, three to a triangle
    };
    void pick(size_t sight, uint32_t firstCorner, std::vector<uint32_t>& indices,
              std::vector<Batch>& batches) const;
    std::span<const Corner> allCorners() const { return {corners.data(), cornerCount}; }
    const std::vector<Sight>& allSights() const { return sights; }
    const Rect& clipArea(int number) const { return clips[size_t(number)]; }

    // ---- as the items know it ----
    void triangles(const Shared<Texture>& texture, std::span<const Corner> given,
                   std::span<const uint16_t> order) override;
    void quad(const Shared<Texture>& texture, const Rect& to, const Rect& uv, const Colour& colour) override;
    void setTransform(const Transform& extra) override { now.place = itemPlace * extra; }
    Transform place() const override { return itemPlace; }
    void beginClip(const Rect& area) override;
    void endClip() override;
    double sharpness() const override { return now.place.x.length() * sharpest; }
    bool shows(const Rect& area) const override { return sees(now, area); }

private:
    struct Bounds {
        float left, top, right, bottom;
        void add(Vec2 point);
        bool meets(const Bounds& other) const;
        bool isWithin(const Bounds& other) const;
        static Bounds around(std::span<const Corner> corners, Vec2 Corner::* point);
        static Bounds of(const Rect& rect);
    };
    struct Piece { // of one item, with one look
        uint32_t first, count, look, seenBy;
        int order;
        uint32_t batch;
        Bounds bounds;
    };
    struct Choice {
        uint32_t look;
        const AtlasSeat* seat; // if the picture lies in a larger one
    };
    struct LookKey {
        const void *texture, *material;
        int rest;
        bool operator==(const LookKey&) const = default;
        size_t operator()(const LookKey& key) const;
    };
    class Pile;

    Corner* addCorners(size_t count);
    uint32_t* addIndices(const Shared<Texture>& texture, std::span<Corner> own, size_t count);
    Choice lookOf(const Shared<Texture>& texture, int repeats, int clip);

    Shaders& shaders;
    Atlas& atlas;
    std::vector<Sight> sights;
    std::vector<Bounds> areas; // of the sights
    double sharpest = 1;
    uint32_t lastBits = 0, lastSeenBy = 0;

    std::vector<Corner> corners; // grows and stays: only the first `cornerCount` are in use
    size_t cornerCount = 0;
    std::vector<uint32_t> indices;
    std::vector<Piece> pieces;
    std::vector<uint32_t> sequence; // the pieces, batch by batch
    std::vector<Look> looks;
    std::unordered_map<LookKey, Choice, LookKey> choices;
    LookKey lastKey{};
    Choice lastChoice{};
    std::vector<Rect> clips;

    Frame now; // of the item that draws itself
    Transform itemPlace;
    size_t itemPieces = 0;
    std::vector<int> outerClips;
};
