/*
 * Turns the map of a mine into a row of numbers and gathers such rows over a batch. The
 * constructor counts the cells once, and the text methods only format what it stored. BatchCounts
 * keeps the lowest, summed and highest value of each measure, so its text needs none of the mines
 * any more.
 */
#include "tool/MapGeneration/MineCounts.h"
#include "engine/core/Text.h"
#include <map>

constexpr int HARDNESS_GRADES = 6;

MineCounts::MineCounts(const MapData& map) : size(map.getSize()) {
    auto ore = [&](int id) { return double(map.getResourceCellsById(id).size()); };
    double iron = ore(TILE_IRON), water = ore(TILE_WATER), cobalt = ore(TILE_SAND);
    measures = {double(map.getMineableTileCount()), iron, water, cobalt, 2 * iron + 2 * cobalt + 2.5 * water};
    // The grades fill the last six of the eleven places: 11 - 6 = 5, so grade 0 goes to index 5,
    // right after the five values above.
    for (int grade = 0; grade < HARDNESS_GRADES; ++grade)
        measures[measures.size() - HARDNESS_GRADES + size_t(grade)] =
            double(map.getHardnessCellsByGrade(grade).size());
    std::map<int, int> cells;
    for (Vec2i cell : map.getUsedBiomeCells()) ++cells[map.getBiomev(cell)];
    for (auto [layer, count] : cells) layers += formatted("%s: %s  ", layer, count);
}

std::string MineCounts::shortText() const {
    return formatted("%s x %s = %s cells\niron %s, water %s, cobalt %s", size.x, size.y, decimal(measures[0]),
                     decimal(measures[1]), decimal(measures[2]), decimal(measures[3]));
}
std::string MineCounts::text() const {
    std::string hardness;
    for (size_t i = measures.size() - HARDNESS_GRADES; i < measures.size(); ++i)
        hardness += (hardness.empty() ? "" : " - ") + decimal(measures[i]);
    return formatted("%s\nResources: %s\nHardness: %s\nBiome Sizes %s", shortText(), decimal(measures[4]),
                     hardness, layers);
}

void BatchCounts::add(const MineCounts& mine) {
    if (!mine.isMine()) return;
    for (size_t i = 0; i < sum.size(); ++i) {
        double value = mine.measures[i];
        // The first mine sets the least value, which would otherwise stay at its initial 0. Sizes
        // of 300 and then 200 are shown as 200 ~ 250 ~ 300.
        least[i] = count ? std::min(least[i], value) : value;
        most[i] = std::max(most[i], value);
        sum[i] += value;
    }
    ++count;
}

std::string BatchCounts::text() const {
    if (count == 0) return "no mine";
    std::string lines;
    for (size_t i = 0; i < sum.size(); ++i)
        lines += formatted(i ? "\n%s: %.0f ~ %.0f ~ %.0f" : "%s: %.0f ~ %.0f ~ %.0f", MineCounts::NAMES[i],
                           least[i], sum[i] / count, most[i]);
    return lines;
}
