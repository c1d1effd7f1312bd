// The mine is drawn by two shaders over one picture of rock. These small pictures, a pixel or a few for each
// cell, tell them what is open, seen, hard and cracked; only what changed is sent to the graphics card.
#pragma once
#include "engine/math/Rect.h"
#include "engine/render/Texture.h"

class Material;

class MapPictures {
public:
    static constexpr int edge_scaling = 4; // pixels a cell side in the picture of holes: edges are ragged

    struct Picture {
        Image image;
        Shared<Texture> texture;
        int scale = 1;
        Recti dirty;

        void set(Vec2i pixel, const Colour& colour); // outside it nothing happens
        void fill(Vec2i cell, const Colour& colour); // all pixels of a cell
        void upload();
    };
    // hole: white where a cell was removed. falloff: red is shown, green lies beside a removed cell.
    // damage, 2 x 2 a cell: blue is cracked, red and green cracked on its left and top side.
    // cave: red is special, green has no rock, blue lies near a special one. noise: how even the edges are.
    Picture hole, falloff, damage, cave, noise, biome;

    void create(Vec2i sizeInCells);
    Vec2i pixelOf(Vec2i cell) const { return cell + Vec2i(size.x / 2, 2); }

    void removeCell(Vec2i cell, int revealDistance);
    bool showCell(Vec2i cell);                             // false above the mine
    void crack(Vec2i cell, double damage, Vec2 direction); // damage as a share; from where it came
    void upload();                                         // what has changed
    void give(Material& foreground, Material& background) const;

private:
    Vec2i size;
};
