// A charge for the rock. Harmless while somebody has it; let go, it burns down and blows a room, or it sticks
// to the wall that it touches and blows a tunnel, or it waits until it hits something. The host decides, all
// see it.
#pragma once
#include "content/shared/Carryable.h"

class AnimatedSprite;

class Mine : public Carryable {
    NODE(Mine, Carryable)
public:
    bool activated = false;                           // its lamp blinks
    double untilExplosion = 0, maxUntilExplosion = 0; // seconds; none while it waits for a hit
    Vec2i stickingTo;                                 // the way to the wall that it sticks to; zero: to none
    bool sticks() const { return stickingTo != Vec2i(); }
    static int sizeFor(const std::string& teamId); // 0 to 4, or 100 for the largest kind

    bool canFocusCarry(std::string_view teamId = "") const override;
    void onCarried(Carrier* carrier) override;
    void onDropped(Carrier* carrier) override;
    void on_drop_event(const Bytes& event) override;
    void keep(SaveRecord& save) override;
    void onBuilt() override;
    void onReady() override;
    void tick(double dt) override;

private:
    enum DropEvent : uint8_t { EXPLODE, STICK, ARM }; // each with a direction
    bool does(std::string_view key) const;            // as its team has found out
    void tell(DropEvent event, Vec2 direction = {});
    void watch(Vec2 velocityBefore);
    void activate(double fuse, const char* sound);
    void explode(Vec2 direction);
    void breakRock(Vec2 direction) const;
    void showState();
    void blink();
    void beep(int frame);

    Vec2 lastVelocity;
    AnimatedSprite *sprite = nullptr, *adhesion = nullptr;
};
