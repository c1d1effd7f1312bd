// Hashes of cells and texts, the same on every machine and in every build: fit for seeds and packets.
#pragma once
#include "engine/math/Vec2.h"
#include <cstdint>
#include <string_view>

// Mixes the bits: each bit of the input changes about half of the bits of the result.
constexpr uint64_t scrambled(uint64_t bits) {
    bits += 0x9e3779b97f4a7c15;
    bits = (bits ^ bits >> 30) * 0xbf58476d1ce4e5b9;
    bits = (bits ^ bits >> 27) * 0x94d049bb133111eb;
    return bits ^ bits >> 31;
}

constexpr uint64_t hashOf(Vec2i cell) {
    return scrambled(uint64_t(uint32_t(cell.x)) << 32 | uint32_t(cell.y));
}

// Continues from the hash of the text before, so that two texts needn't be joined first:
// hashOf(".health", hashOf("team1")) == hashOf("team1.health").
constexpr uint64_t hashOf(std::string_view text, uint64_t before = 0xcbf29ce484222325) {
    for (char c : text) before = (before ^ uint8_t(c)) * 0x100000001b3;
    return before;
}

template <> struct std::hash<Vec2i> { // for tables with cells as keys
    size_t operator()(Vec2i cell) const { return hashOf(cell); }
};
