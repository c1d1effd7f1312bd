// Two shaders draw the mine from one picture of rock. These small pictures, with one or a few pixels for each
// cell, tell them which cells are open, visible, hard and cracked. Only changes are sent to the graphics
// card.
#pragma once
#include "engine/math/Rect.h"
#include "engine/render/Texture.h"

class Material;

class MapPictures {
public:
    // Width and height of a cell in the picture of holes, in pixels.
    static constexpr int edgeScaling = 4;

    struct Picture {
        Image image;
        Shared<Texture> texture;
        int scale = 1;
        Recti dirty;

        void set(Vec2i pixel, const Colour& colour); // does nothing outside the picture
        void fill(Vec2i cell, const Colour& colour); // all pixels of a cell
        void upload();
    };
    // hole: white where a cell was removed. falloff: red for visible cells, green for cells near a removed
    // one. damage, with 2 x 2 pixels for each cell: blue for a cracked cell, red and green for cracks on its
    // left and top side. cave: red for cells with ore, finds or unbreakable rock, green for cells without
    // rock, blue for red cells and their neighbours. noise: red for unbreakable rock, green for the hardness,
    // which decides how even the edges are. biome: the colour that stands for the layer's biome.
    Picture hole, falloff, damage, cave, noise, biome;

    void create(Vec2i sizeInCells);
    Vec2i pixelOf(Vec2i cell) const { return cell + Vec2i(size.x / 2, 2); }

    void removeCell(Vec2i cell, int revealDistance);
    bool showCell(Vec2i cell); // false above the mine
    // `damage`: the share of its health that the tile has lost. `direction`: from the tile to what hit it.
    void crack(Vec2i cell, double damage, Vec2 direction);
    void upload(); // sends the changes to the graphics card
    void give(Material& foreground, Material& background) const;

private:
    Vec2i size;
};
