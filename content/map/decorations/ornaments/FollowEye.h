// An eye in the rock. In the weeks around Halloween, each tile of sand hides one. Once it is dug out, it
// looks at the nearest Tarrow, and glows when that comes close.
#pragma once
#include "content/map/chamber/Chamber.h"

class Sprite;

class FollowEye : public Chamber {
    NODE(FollowEye, Chamber)
public:
    int getTileType() const override { return TILE_SAND; }
    void place(Vec2i at) override;
    void keep(SaveRecord& save) override;
    void onBuilt() override;
    void frame(double dt) override;

protected:
    void onExcavated() override { setFraming(true); }

private:
    void setVariant(int variant);
    Sprite *background = nullptr, *eye = nullptr, *front = nullptr;
};
