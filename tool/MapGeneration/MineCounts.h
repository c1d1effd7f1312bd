// Counts what a mine contains, and how this varies over a batch of mines.
#pragma once
#include "game/mine/MapData.h"
#include <array>

struct MineCounts {
    static constexpr std::array NAMES{"Size",       "Iron",       "Water",       "Cobalt",
                                      "Resources",  "Hardness 1", "Hardness 2",  "Hardness 3",
                                      "Hardness 4", "Hardness 5", "Border Tiles"};
    using Measures = std::array<double, NAMES.size()>;

    explicit MineCounts(const MapData& map);
    bool isMine() const { return measures[0] >= 100; } // false if the outline of the mine has failed
    std::string shortText() const;
    std::string text() const;

    Measures measures{};
    Vec2i size;
    std::string layers; // number of cells in each layer
};

class BatchCounts {
public:
    void add(const MineCounts& mine); // ignores failed mines
    std::string text() const;         // lowest, mean and highest value of each count

private:
    MineCounts::Measures least{}, sum{}, most{};
    int count = 0;
};
