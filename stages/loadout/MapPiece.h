// A part of the mine in the rooms before a run, drawn in letters. Parts are laid over one
// another: open cells of the upper one make holes, and blanks leave the lower one unchanged.
//   class: MapPiece
//   corner: [-2, 0]                # the cell of the first letter
//   rows: ["#####", "#.:i#"]       # rock that stays, open, dirt; i, w and s are ore
#pragma once
#include "engine/scene/Node.h"
#include "game/mine/MapData.h"

class MapPiece : public Node {
    NODE(MapPiece, Node)
public:
    Vec2i corner;
    std::vector<std::string> rows;

    MapData drawn() const;
    static void stack(MapData& grid, std::string_view scene, Vec2i offset = {});
};
