// An old bomb. It is harmless while it is carried. Three seconds after a player has let it go, its blast runs
// through the rock in all four directions, unless somebody picks it up before. The host decides, and all
// peers show it.
#pragma once
#include "content/shared/Carryable.h"

class AnimatedSprite;

class CaveBomb : public Carryable {
    NODE(CaveBomb, Carryable)
public:
    bool activated = false, exploded = false;
    double untilExplosion = 0, maxUntilExplosion = 0; // seconds

    bool canFocusCarry(std::string_view teamId = "") const override;
    void onCarried(Carrier* carrier) override;
    void onDropped(Carrier* carrier) override;
    void onDropEvent(const Bytes& event) override;
    void keep(SaveRecord& save) override;
    void onBuilt() override;
    void onReady() override;
    void tick(double dt) override;

private:
    enum DropEvent : uint8_t { DISARM, ARM, EXPLODE };
    void tell(DropEvent event);
    void activate();
    void deactivate();
    void explode();
    void showState();

    AnimatedSprite* sprite = nullptr;
};
