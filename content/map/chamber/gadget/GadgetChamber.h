// A vault with a gadget in its socket. It opens as soon as it is dug out.
#pragma once
#include "content/map/chamber/Chamber.h"

class GadgetChamber : public Chamber {
    NODE(GadgetChamber, Chamber)
public:
    void onBuilt() override;

protected:
    void onRevealed() override { showState(); }
    void onExcavated() override { open(); }
    void onOpening() override;
    void onUsed() override { showState(); }
    void showState() override;

private:
    void onFrame(int frame);
    void onOpened();

    AnimatedSprite* sprite = nullptr;
};
