// A press that makes explosive charges, a pack at a time. A row of flames shows the progress.
#pragma once
#include "content/gadgets/PackStation.h"

class AnimatedSprite;

class MiningStation : public PackStation {
    NODE(MiningStation, PackStation)
public:
    MiningStation() : PackStation("mine", ".blastmining.bombs", ".blastmining.growthtime") {}
    void onBuilt() override;
    void onReady() override;

protected:
    void showState() override;
    void showProgress() override { showFlames(true); }

private:
    void setBombSize();
    void showFlames(bool loud);

    std::vector<AnimatedSprite*> flames;
};
