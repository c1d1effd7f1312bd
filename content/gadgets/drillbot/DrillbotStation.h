// A hangar for the robots that the team has bought; they come out one by one. Once all are out, a plant grows
// there. Its fruit attracts robots.
#pragma once
#include "content/gadgets/CellarGadget.h"
#include "content/shared/SharedUse.h"

class AnimatedSprite;

class DrillbotStation : public CellarGadget, public SharedUse {
    NODE(DrillbotStation, CellarGadget)
public:
    int producedBots = 0;
    bool hasPlant = false; // a ripe plant
    double plantGrowth = 0;
    int remainingDrillbots() const;

    bool canUse(Tarrow*, int) const override {
        return opening <= 0 && (remainingDrillbots() > 0 || hasPlant);
    }
    void used(Tarrow* tarrow, int what) override;
    void keep(SaveRecord& save) override;
    void onBuilt() override;
    void onReady() override;
    void frame(double dt) override;

private:
    void release();
    void growPlant(double dt);
    void showState();
    void changed();
    void setHeadcount() { showState(); }

    AnimatedSprite* sprite = nullptr;
    Weak<Tarrow> opener;
    double opening = 0; // seconds until the lid is up
};
