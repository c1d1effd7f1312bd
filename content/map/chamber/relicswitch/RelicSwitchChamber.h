// One of the levers that unlock a relic near it.
#pragma once
#include "content/map/chamber/Chamber.h"

class CablePath;
class LightLineOfSight;
class RelicChamber;

class RelicSwitchChamber : public Chamber {
    NODE(RelicSwitchChamber, Chamber)
public:
    // True once the pulled lever takes effect. Players can pull it while its chamber still opens, but it acts
    // only afterwards.
    bool isCarriedOut() const { return currentState == EMPTY && readyToUse; }
    void deactivate(); // called when the relic has been taken

    int getTileType() const override { return TILE_RELIC_SWITCH; }
    void keep(SaveRecord& save) override;
    void onBuilt() override;
    void onReady() override;

protected:
    void onRevealed() override;
    void onExcavated() override { open(); }
    void onOpening() override;
    void onUsed() override;
    void showState() override;

private:
    void findRelic();
    RelicChamber* chooseRelic() const;
    double distanceTo(const RelicChamber& other) const;
    void layCable();
    void lightCable();
    void serve(int chamberId);
    void onAnimationEnd();

    int chamberId = 0; // number of its relic's chamber
    bool readyToUse = false;
    Weak<RelicChamber> relic;
    Weak<CablePath> cable;
    AnimatedSprite* sprite = nullptr;
    LightLineOfSight* lamp = nullptr;
};
