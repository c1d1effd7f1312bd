// What a mine holds, and how that varies over a batch of them.
#pragma once
#include "game/mine/MapData.h"
#include <array>

struct MineCounts {
    static constexpr std::array NAMES{"Size",       "Iron",       "Water",       "Cobalt",
                                      "Resources",  "Hardness 1", "Hardness 2",  "Hardness 3",
                                      "Hardness 4", "Hardness 5", "Border Tiles"};
    using Measures = std::array<double, NAMES.size()>;

    explicit MineCounts(const MapData& map);
    bool isMine() const { return measures[0] >= 100; } // else the outline has failed
    std::string shortText() const;
    std::string text() const;

    Measures measures{};
    Vec2i size;
    std::string layers; // how many cells each has
};

class BatchCounts {
public:
    void add(const MineCounts& mine); // what is no mine doesn't count
    std::string text() const;         // least, mean and most of each

private:
    MineCounts::Measures least{}, sum{}, most{};
    int count = 0;
};
