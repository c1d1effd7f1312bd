// The chamber that contains the relic. Even when it has been dug out, it stays closed until all its switches
// have been used and a Tarrow is near.
#pragma once
#include "content/map/chamber/Chamber.h"

class LightLineOfSight;

class RelicChamber : public Chamber {
    NODE(RelicChamber, Chamber)
public:
    int getChamberId();  // the first chamber has 1; 0: this peer doesn't know the id yet
    Signal<> relicTaken; // emitted on every peer
    bool isTaken() const { return currentState == EMPTY; }

    int getTileType() const override { return TILE_RELIC; }
    void used(Tarrow* tarrow, int what) override;
    void keep(SaveRecord& save) override;
    void onBuilt() override;
    void onReady() override;
    void frame(double dt) override;

protected:
    void onOpening() override;
    void onUsed() override;
    void showState() override;

private:
    void setChamberId(int id);
    bool isUnlocked();
    void onFrame(int frame);

    int chamberId = 0;
    AnimatedSprite *back = nullptr, *front = nullptr;
    LightLineOfSight* lamp = nullptr;
};
