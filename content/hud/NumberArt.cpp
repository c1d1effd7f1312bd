/*
 * Stamps one sign of a small font, setting a dot for each '#' and leaving the other pixels as they
 * are.
 */
#include "content/hud/NumberArt.h"

void number(Drawing& d, int x, int y, char sign, Material material, int tone) {
    static constexpr std::string_view SIGNS[] = {
        ".##.#..##..##..##..#.##.", ".#..##...#...#...#..###.", ".##.#..#...#..#..#..####",
        "###....#.##....#...####.", "..##.#.##..#####...#...#", "#####...###....#...####.",
        ".##.#...###.#..##..#.##.", "####...#..#..#...#...#..", ".##.#..#.##.#..##..#.##.",
        ".##.#..##..#.###...#.##.", ".........#..###..#......"};
    // Signs other than digits and '+' would lie outside the table.
    auto& rows = SIGNS[sign == '+' ? 10 : sign - '0'];
    // The rows follow each other in one string: index 9 is column 1 of row 2.
    for (int i = 0; i < int(rows.size()); ++i)
        if (rows[size_t(i)] == '#') d.dot(x + i % 4, y + i / 4, material, tone);
}
