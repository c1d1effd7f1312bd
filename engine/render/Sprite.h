// A still picture, one frame of a sheet that code picks, or a part that scrolls and grows.
//   Sprite2D: { class: Sprite, texture: content/icons/icon_iron }
//   Base:     { class: Sprite, frames: content/weapons/laser/base, frame: 12 }
//   Beam:     { class: Sprite, texture: content/weapons/laser/beam, regionSize: [600, 8], centred: false }
#pragma once
#include "engine/render/AnySprite.h"
#include "engine/render/Sheet.h"

class Sprite : public AnySprite {
    NODE(Sprite, AnySprite)
public:
    const Shared<Texture>& texture() const { return picture; }
    void setTexture(Shared<Texture> texture) { picture = std::move(texture); } // all else stays
    void setFrames(const Shared<Sheet>& sheet);                                // its picture and its grid

    Vec2i grid{1, 1}; // columns and rows of frames in the picture
    int shownFrame() const { return number; }
    void setFrame(int frame) { number = frame; } // row by row; past the end is the last
    Vec2i cell() const;                          // the same by column and row
    void setCell(Vec2i cell) { number = cell.y * grid.x + cell.x; }

    // It shows so much of the picture, from here on. Beyond its edges the picture repeats: what flows
    // scrolls, beams and bars grow. Without a size it is the whole picture.
    Vec2 scroll, regionSize;

    Vec2 size() const override;
    void draw(Canvas& canvas) const override;

private:
    Shared<Sheet> noSheet() const { return {}; } // a copy takes over what came from it

    Shared<Texture> picture;
    int number = 0;
};
