// Shows a still picture, one frame of a sheet, or a part that can scroll and grow.
//   Sprite2D: { class: Sprite, texture: content/icons/icon_iron }
//   Base:     { class: Sprite, frames: content/weapons/laser/laserbase_small_sheet, frame: 3 }
//   Rails:    { class: Sprite, texture: content/gadgets/lift/rails, regionSize: [30, 400], centred: false }
#pragma once
#include "engine/render/AnySprite.h"
#include "engine/render/Sheet.h"

class Sprite : public AnySprite {
    NODE(Sprite, AnySprite)
public:
    const Shared<Texture>& texture() const { return picture; }
    void setTexture(Shared<Texture> texture) { picture = std::move(texture); } // keeps grid and frame
    void setFrames(const Shared<Sheet>& sheet); // takes picture and grid of a sheet

    Vec2i grid{1, 1}; // columns and rows of frames in the picture
    int shownFrame() const { return number; }
    void setFrame(int frame) { number = frame; } // counted row by row; too high a number shows the last
    Vec2i cell() const;                          // the frame as column and row
    void setCell(Vec2i cell) { number = cell.y * grid.x + cell.x; }

    // Shows only a part of the picture, `regionSize` large, from `scroll` on. Beyond its edges the picture
    // repeats: for flowing water, beams and bars. Zero size: the whole picture.
    Vec2 scroll, regionSize;

    Vec2 size() const override;
    void draw(Canvas& canvas) const override;

private:
    Shared<Sheet> noSheet() const { return {}; } // scenes can set the field `frames`, but nobody can read it

    Shared<Texture> picture;
    int number = 0;
};
