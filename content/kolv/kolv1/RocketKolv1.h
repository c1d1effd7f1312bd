// A small rocket that stands beside the base for luck, until somebody lights it.
#pragma once
#include "engine/render/AnimatedSprite.h"

class RocketKolv1 : public AnimatedSprite {
    NODE(RocketKolv1, AnimatedSprite)
public:
    void start() { restart("start"); }
    void onBuilt() override;

private:
    void goOn();
};
