// Records once a frame all that one world or layer shows, for all its views. Pieces with the same look are
// drawn in one batch, unless something between them overlaps them.
#pragma once
#include "engine/render/Atlas.h"
#include "engine/render/Canvas.h"
#include "engine/render/Drawn.h"
#include <unordered_map>

class Shaders;
struct Shader;

class DrawList final : public Canvas {
public:
    // The look that all pieces of a batch share.
    struct Look {
        Shared<Texture> texture;
        Shared<Material> material;
        const Shader* shader;
        Filter filter;
        int repeats; // 1: the picture repeats sideways; 2: up and down; 3: both
        int clip;    // number of the clip area; 0: none
    };
    // The part of the world or layer that one view shows.
    struct Sight {
        Transform toPixels;
        Rect area;        // visible part of the world or layer
        uint32_t bits;    // the view's `viewBits`
        double sharpness; // screen pixels for one pixel of the world or layer
    };
    // What a node inherits from those above it: place, tint, material and so on.
    struct Frame {
        Transform place;
        Colour tint;
        const Shared<Material>* material = nullptr;
        uint32_t seenBy = ~0u; // one bit for each Sight that may show it
        int order = 0, clip = 0;
        Filter filter = Filter::Nearest;
    };

    DrawList(Shaders& shaders, Atlas& atlas) : shaders(shaders), atlas(atlas) {}
    void begin(std::vector<Sight> sights);
    uint32_t seenBy(uint32_t viewBits); // one bit for each Sight whose `bits` contain one of `viewBits`
    bool sees(const Frame& frame, const Rect& area) const;
    int clipWithin(const Frame& frame, const Rect& area); // adds a clip area and returns its number
    void record(const Drawn& item, const Frame& frame);
    void finish(); // sorts all pieces into batches

    // ---- for each view: the batches that it shows, in order ----
    struct Batch {
        const Look* look;
        uint32_t first, count; // range of the indices, three for each triangle
    };
    void pick(size_t sight, uint32_t firstCorner, std::vector<uint32_t>& indices,
              std::vector<Batch>& batches) const;
    std::span<const Corner> allCorners() const { return {corners.data(), cornerCount}; }
    const std::vector<Sight>& allSights() const { return sights; }
    const Rect& clipArea(int number) const { return clips[size_t(number)]; }

    // ---- the Canvas that nodes draw on ----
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
        Bounds common(const Bounds& other) const; // the part that both have
        static Bounds around(std::span<const Corner> corners, Vec2 Corner::* point);
        static Bounds of(const Rect& rect);
    };
    struct Piece { // a part of one node's drawing that has one look
        uint32_t first, count, look, seenBy;
        int order;
        uint32_t batch;
        Bounds bounds;
    };
    struct Cover { // hides all that is drawn before this piece in this area
        uint32_t piece;
        Bounds area;
    };
    struct Choice {
        uint32_t look;
        const AtlasSeat* seat; // nullptr if the picture isn't in an atlas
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
    std::vector<Bounds> areas; // the visible area of each Sight
    double sharpest = 1;
    uint32_t lastBits = 0, lastSeenBy = 0;

    std::vector<Corner> corners; // never shrinks, to save time: only the first `cornerCount` are valid
    size_t cornerCount = 0;
    std::vector<uint32_t> indices;
    std::vector<Piece> pieces;
    std::vector<Cover> covers;
    std::vector<uint32_t> sequence; // indices of the pieces, sorted by batch
    std::vector<Look> looks;
    std::unordered_map<LookKey, Choice, LookKey> choices;
    LookKey lastKey{};
    Choice lastChoice{};
    std::vector<Rect> clips;

    Frame now; // values of the node that is being drawn
    Transform itemPlace;
    size_t itemPieces = 0;
    std::vector<int> outerClips;
};
