// A mine drawn in letters, to look at chambers, plants and light without a run.
//   class: MapSketch
//   biomes: [grey, red]              # side by side, with equal widths
//   rows: ["#########", "#..#.#..#"] # "." is open, "#" rock
//   lamps: [[1, 1]]                  # cells
//   isGrown: true                    # as after many waves
//   chambers:
//     - [content/map/chamber/gadget/GadgetChamber, [4, 1], 3] # its scene, corner and state
//     - [content/map/chamber/nest/NestCave, [9, 1], { hasEgg: false }] # a cave's state, as in a save
#pragma once
#include "engine/core/Value.h"
#include "engine/scene/Node2D.h"

class Map;
class MapData;

class MapSketch : public Node2D {
    NODE(MapSketch, Node2D)
public:
    std::vector<std::string> biomes{"grey"}, rows;
    std::vector<Vec2i> lamps;
    List chambers;
    bool isGrown = false;

    void onReady() override;

private:
    MapData drawn() const;
    void addChambers(Map& map) const;
    void addLamps(Map& map) const;
    void showPlants();
};
