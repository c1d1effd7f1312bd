// Catches the relic below a Kolv and draws its power.
#pragma once
#include "engine/render/AnimatedSprite.h"

class RelicMachine : public AnimatedSprite {
    NODE(RelicMachine, AnimatedSprite)
public:
    void start(); // the relic is in
    void stop() { play("deactivate"); }

    void onBuilt() override;
    void onReady() override;

private:
    void goOn();
    void run();
};
