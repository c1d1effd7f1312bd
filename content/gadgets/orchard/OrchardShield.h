// Half a fruit that grows on the hull and takes the shots of monsters, until it shrivels.
#pragma once
#include "engine/physics/Area.h"
#include "game/Listeners.h"
#include "systems/data/SaveRecord.h"

class AnimatedSprite;

struct ShieldRecord { // for saves and other peers
    int64_t UID = 0;
    Vec2 position; // relative to its Kolv
    double rotation = 0;
    int remainingHp = 0;
    bool outer = false; // in the outer of two rows
    void keep(SaveRecord& save) {
        save("UID", UID)("position", position)("rotation", rotation)("remainingHp", remainingHp)("outer",
                                                                                                 outer);
    }
};

class OrchardShield : public Area, public LossListener {
    NODE(OrchardShield, Area)
public:
    std::string teamId;
    ShieldRecord record;
    bool done = false;
    Signal<> exhausted; // emitted on the host for each shot that the shield takes

    void init(double delay); // lets the shield rise out of the hull after a delay in seconds
    void dissolve();
    void onGameLost() override { dissolve(); }
    void onBuilt() override;
    void onReady() override;

private:
    void absorb(Area* shot);
    Vec2 inward(double pixels) const;
    AnimatedSprite* sprite = nullptr;
};
