/*
 * Holds a fixed table of the plants of each biome, with the shape of wall that each plant needs.
 * DecorPattern::of looks up a biome and hands out a view of its list, so the table stays the only
 * owner. A picture that suits one side of a wall is listed again as flipped for the other side.
 */
#include "content/map/decorations/DecorPattern.h"
#include <map>

namespace {
using Patterns = std::vector<DecorPattern>;
constexpr bool FLIPPED = true;

// A layout adds up the solid quarters around a corner: 1 upper left, 2 upper right, 4 lower right,
// 8 lower left (see Wall::isSolid). So 3 is a ceiling, 12 a floor, 9 has rock on the left, and 11
// = 1 + 2 + 8 is open only at the lower right. To mirror a shape, reverse its columns and swap 1
// with 2 and 4 with 8: {{11, 9}, {3, 0}} becomes {{3, 0}, {7, 6}}.
const std::map<std::string_view, Patterns> decorPatterns{
    {"blue",
     {
         {{{3}}, "square/Ceiling1"},
         {{{3}, {3}, {3}}, "square/Ceiling2"},
         {{{12}}, "square/Floor1"},
         {{{8}}, "square/EdgeFloor1"},
         {{{4}}, "square/EdgeFloor1", FLIPPED},
         {{{1}}, "square/EdgeCeiling1"},
         {{{2}}, "square/EdgeCeiling1", FLIPPED},
     }},
    {"grey",
     {
         {{{3}, {3}}, "grass/Ceiling1"},
         {{{11, 9}, {3, 0}}, "grass/CornerCeiling1"},
         {{{3, 0}, {7, 6}}, "grass/CornerCeiling1", FLIPPED},
         {{{12}}, "grass/Floor1"},
         {{{12}, {12}}, "grass/Floor2"},
         {{{9, 13}, {0, 12}}, "grass/CornerFloor1"},
         {{{0, 12}, {6, 14}}, "grass/CornerFloor1", FLIPPED},
         {{{8}}, "grass/EdgeFloor1"},
         {{{4}}, "grass/EdgeFloor1", FLIPPED},
         {{{1}}, "grass/EdgeCeiling1"},
         {{{2}}, "grass/EdgeCeiling1", FLIPPED},
     }},
    {"green",
     {
         {{{3}, {3}}, "mushroom/Ceiling1"},
         {{{11, 9}, {3, 0}}, "mushroom/CornerCeiling1"},
         {{{12}}, "mushroom/Floor1"},
         {{{12}, {12}, {12}}, "mushroom/Floor2"},
         {{{9}}, "mushroom/Wall1"},
         {{{6}}, "mushroom/Wall1", FLIPPED},
         {{{9, 9}}, "mushroom/Wall2"},
         {{{6, 6}}, "mushroom/Wall2", FLIPPED},
     }},
    {"yellow",
     {
         {{{12}}, "seaweed/Floor2"},
         {{{3}}, "seaweed/Ceiling1"},
         {{{11, 9}, {3, 0}}, "seaweed/CornerCeiling1"},
         {{{3, 0}, {7, 6}}, "seaweed/CornerCeiling1", FLIPPED},
         {{{9}}, "seaweed/Wall1"},
         {{{6}}, "seaweed/Wall1", FLIPPED},
     }},
    {"red",
     {
         {{{9, 13}, {0, 12}}, "fuzzy/CornerFloor1"},
         {{{0, 12}, {6, 14}}, "fuzzy/CornerFloor1", FLIPPED},
         {{{3}, {3}}, "fuzzy/Ceiling1", FLIPPED},
         {{{11, 9}, {3, 0}}, "fuzzy/CornerCeiling1"},
         {{{3, 0}, {7, 6}}, "fuzzy/CornerCeiling1", FLIPPED},
         {{{8}}, "fuzzy/EdgeFloor1"},
         {{{4}}, "fuzzy/EdgeFloor1", FLIPPED},
         {{{2}}, "fuzzy/EdgeCeiling1"},
         {{{1}}, "fuzzy/EdgeCeiling1", FLIPPED},
         {{{12}, {12}}, "fuzzy/Floor1"},
         {{{12}}, "fuzzy/Floor2"},
         {{{9}}, "fuzzy/Wall2"},
         {{{6}}, "fuzzy/Wall2", FLIPPED},
         {{{9, 9}}, "fuzzy/Wall1"},
         {{{6, 6}}, "fuzzy/Wall1", FLIPPED},
     }},
};
} // namespace

// The span points into the constant table, so callers may keep it while the program runs.
std::span<const DecorPattern> DecorPattern::of(std::string_view biome) {
    auto found = decorPatterns.find(biome);
    return found == decorPatterns.end() ? std::span<const DecorPattern>() : found->second;
}
