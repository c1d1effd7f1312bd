// An eye in the wall of the last days of October. Dug free it looks at whoever is nearest, and glows when
// they come close. The cobalt around it is as good as any.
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
