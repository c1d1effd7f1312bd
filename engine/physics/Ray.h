// A ray to search the world for bodies and areas. One Ray may be used many times.
//   Ray ray{.from = eye, .to = eye + aim * 64, .mask = layerBit(1)};
//   if (auto hit = physics().cast(ray)) sparks(hit.point, hit.normal);
#pragma once
#include "engine/physics/Collider.h"
#include <vector>

struct Ray {
    Vec2 from{}, to{};
    double radius = 0; // above 0: a ball of this radius moves along the ray
    uint32_t mask = ALL_LAYERS;
    bool bodies = true, areas = false;
    bool fromInside = false;        // also hits what it starts in, with the normal (0, 0)
    std::vector<uint64_t> except{}; // ids of colliders that it passes through

    bool meets(const Collider& other) const; // checks masks and exceptions, but not the place
};

struct Hit {
    Collider* object = nullptr;
    Vec2 point, normal; // point: the ray's end if nothing was hit
    double share = 1;   // the part of the ray before the hit, 0 to 1

    explicit operator bool() const { return object; }
    uint64_t id() const { return object ? object->id() : 0; }
};
