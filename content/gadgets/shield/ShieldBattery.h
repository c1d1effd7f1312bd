// The power cell of a Kolv's shield. Its filling shows the shield's strength. A unit of water overcharges it
// until the wave is over. A Kolv without the cell has no shield.
#pragma once
#include "content/gadgets/PrimaryGadget.h"
#include "systems/data/Data.h"
#include "systems/data/SaveRecord.h"

class AnimatedSprite;
class Sound;
class Sprite;

class ShieldBattery : public PrimaryGadget, public Saveable {
    NODE(ShieldBattery, PrimaryGadget)
public:
    double currentFilling = 0; // shown share of the filling, 0 to 1

    bool canOvercharge() const override;
    void setStage(int stage); // chooses one of three pictures
    void remove() override;

    void keep(SaveRecord& save) override;
    void onBuilt() override;
    void onReady() override;
    void frame(double dt) override;

private:
    void setMaxCharge(double charge) { maxCharge = charge; }
    void showOvercharge(bool on);
    void showFilling();

    double maxCharge = 0;
    std::string batteryTextureNamePrefix;
    Sprite *background = nullptr, *filling = nullptr;
    AnimatedSprite* overchargeSprite = nullptr;
    Sound* ambience = nullptr;
};
