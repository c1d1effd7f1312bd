#include "engine/math/Triangles.h"
#include <algorithm>

// Ear clipping: cuts off corners that point outward and contain no other corner, one after the other.
std::vector<uint16_t> triangulate(std::span<const Vec2> corners) {
    std::vector<uint16_t> left, triangles;
    double area = 0;
    for (size_t i = 0; i < corners.size() && i < 65536; ++i) {
        left.push_back(uint16_t(i));
        area += corners[i].cross(corners[(i + 1) % corners.size()]);
    }
    if (area < 0) std::ranges::reverse(left);
    auto turn = [&](uint16_t a, uint16_t b, uint16_t c) {
        return (corners[b] - corners[a]).cross(corners[c] - corners[b]);
    };
    auto isEar = [&](uint16_t a, uint16_t b, uint16_t c) {
        if (turn(a, b, c) < 0) return false;
        return std::ranges::none_of(left, [&](uint16_t p) {
            return corners[p] != corners[a] && corners[p] != corners[b] && corners[p] != corners[c] &&
                   turn(a, b, p) >= 0 && turn(b, c, p) >= 0 && turn(c, a, p) >= 0;
        });
    };
    size_t at = 0, tried = 0;
    while (left.size() > 2) {
        size_t count = left.size();
        uint16_t a = left[at % count], b = left[(at + 1) % count], c = left[(at + 2) % count];
        // A polygon that crosses itself may have no corner left that can be cut off properly: then cut off
        // any corner.
        if (!isEar(a, b, c) && tried++ < count) {
            ++at;
            continue;
        }
        triangles.insert(triangles.end(), {a, b, c});
        left.erase(left.begin() + long((at + 1) % count));
        at = at % count;
        tried = 0;
    }
    return triangles;
}
