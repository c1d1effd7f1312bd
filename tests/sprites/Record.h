// A canvas that records what an item draws instead of showing it, and small sheets made by code.
#pragma once
#include "engine/render/Canvas.h"
#include "engine/render/Sheet.h"
#include <doctest/doctest.h>

struct Record : Canvas {
    struct Call {
        Shared<Texture> texture;
        std::vector<Corner> corners;
        std::vector<uint16_t> indices;
    };
    struct Quad {
        Shared<Texture> texture;
        Rect to, uv;
    };
    std::vector<Call> calls;
    std::vector<Quad> quads;
    Transform item, extra; // the item's place, and the last transform that it passed to setTransform
    Rect view{-1e6, -1e6, 2e6, 2e6};

    void triangles(const Shared<Texture>& texture, std::span<const Corner> corners,
                   std::span<const uint16_t> indices) override {
        REQUIRE(std::ranges::all_of(indices, [&](uint16_t index) { return index < corners.size(); }));
        calls.push_back({texture, {corners.begin(), corners.end()}, {indices.begin(), indices.end()}});
    }
    void quad(const Shared<Texture>& texture, const Rect& to, const Rect& uv, const Colour&) override {
        quads.push_back({texture, to, uv});
    }
    void setTransform(const Transform& transform) override { extra = transform; }
    Transform place() const override { return item; }
    void beginClip(const Rect&) override {}
    void endClip() override {}
    double sharpness() const override { return 1; }
    bool shows(const Rect& area) const override { return view.intersects(area); }

    // How often a point is painted: 1 for once, 2 for two layers.
    int layersAt(Vec2 point) const {
        int layers = 0;
        for (auto& call : calls)
            for (size_t i = 0; i + 2 < call.indices.size(); i += 3) {
                Vec2 a = call.corners[call.indices[i]].position,
                     b = call.corners[call.indices[i + 1]].position,
                     c = call.corners[call.indices[i + 2]].position;
                double ab = (b - a).cross(point - a), bc = (c - b).cross(point - b),
                       ca = (a - c).cross(point - c);
                layers += (ab > 0 && bc > 0 && ca > 0) || (ab < 0 && bc < 0 && ca < 0);
            }
        return layers;
    }
};

inline Shared<Texture> plainTexture(int width, int height) { return Texture::of(Image(width, height)); }

// Frames of 10 x 8 pixels, four in a row.
inline Shared<Sheet> sheetOf(std::vector<Sheet::Animation> animations) {
    Sheet sheet;
    sheet.texture = plainTexture(40, 32);
    sheet.frameSize = {10, 8};
    sheet.columns = 4;
    sheet.animations = std::move(animations);
    return sheet;
}
