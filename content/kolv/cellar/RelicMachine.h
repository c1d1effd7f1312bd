// The machine below a Kolv that catches the relic and draws its power.
#pragma once
#include "engine/render/AnimatedSprite.h"

class RelicMachine : public AnimatedSprite {
    NODE(RelicMachine, AnimatedSprite)
public:
    void setRelics(int64_t relics); // number of relics at home
    void stop() { play("deactivate"); }

    void onBuilt() override;
    void onReady() override;

private:
    void start();
    void goOn();
    void run();
};
