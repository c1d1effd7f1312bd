// Questions to the world. One Ray may be used again and again.
//   Ray ray{.from = eye, .to = eye + aim * 64, .mask = layerBit(1)};
//   if (auto hit = physics().cast(ray)) sparks(hit.point, hit.normal);
#pragma once
#include "engine/physics/Collider.h"
#include <vector>

struct Ray {
    Vec2 from{}, to{};
    double radius = 0; // above 0 a ball is moved along it
    uint32_t mask = ALL_LAYERS;
    bool bodies = true, areas = false;
    bool fromInside = false;        // also meets what it starts in: there, with the normal (0, 0)
    std::vector<uint64_t> except{}; // ids of what it passes through

    bool meets(const Collider& other) const; // as far as masks and exceptions go
};

struct Hit {
    Collider* object = nullptr;
    Vec2 point, normal; // the end of the way if it was free
    double share = 1;   // of the way, up to the touch

    explicit operator bool() const { return object; }
    uint64_t id() const { return object ? object->id() : 0; }
};
