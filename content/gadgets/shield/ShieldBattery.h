// The power cell of a Kolv's shield, where players see how strong it is. For a unit of water it is
// overcharged until the wave is over; without it the Kolv has no shield.
#pragma once
#include "content/gadgets/PrimaryGadget.h"
#include "game/Saveable.h"
#include "systems/data/Data.h"

class AnimatedSprite;
class Sound;
class Sprite;
class Synchronizer;

class ShieldBattery : public PrimaryGadget, public Saveable {
    NODE(ShieldBattery, PrimaryGadget)
public:
    Synchronizer* synchronizer = nullptr;
    double currentFilling = 0; // as shown, from 0 to 1

    bool canFocusUse(Tarrow*) override { return canOvercharge(); }
    bool useHit(Tarrow* tarrow) override;
    bool useHold(Tarrow* tarrow) override { return useHit(tarrow); }
    bool canOvercharge() const override;
    void overcharge() override;
    void setStage(int stage); // one of three looks
    void remove() override;

    Dict serialize() const override;
    void deserialize(const Dict& data) override;
    void onBuilt() override;
    void onReady() override;
    void frame(double dt) override;

private:
    void setMaxCharge(double most) { maxCharge = most; }
    void registerHit();
    void showOvercharge(bool on);
    void showFilling();

    double maxCharge = 0;
    std::string batteryTextureNamePrefix;
    Sprite *background = nullptr, *filling = nullptr;
    AnimatedSprite* overchargeSprite = nullptr;
    Sound* ambience = nullptr;
};
