// An explosive charge that breaks rock. It is harmless while it is carried. What it does once it is let go
// depends on the team's upgrades: it explodes after a while and leaves a round hole; or it sticks to a wall
// and blasts a tunnel into it; or it explodes when it hits something. The host decides, and all peers show
// it.
#pragma once
#include "content/shared/Carryable.h"

class AnimatedSprite;

class Mine : public Carryable {
    NODE(Mine, Carryable)
public:
    bool activated = false; // the charge is armed, and its lamp blinks
    // Seconds of the fuse: left, and in all; 0 without a fuse.
    double untilExplosion = 0, maxUntilExplosion = 0;
    Vec2i stickingTo; // direction of the wall that it sticks to; zero: none
    bool sticks() const { return stickingTo != Vec2i(); }
    static int sizeFor(const std::string& teamId); // 0 to 4, or 100 for the largest kind

    bool canFocusCarry(std::string_view teamId = "") const override;
    void onCarried(Carrier* carrier) override;
    void onDropped(Carrier* carrier) override;
    void onDropEvent(const Bytes& event) override;
    void keep(SaveRecord& save) override;
    void onBuilt() override;
    void onReady() override;
    void tick(double dt) override;

private:
    enum DropEvent : uint8_t { EXPLODE, STICK, ARM }; // each is sent with a direction
    bool does(std::string_view key) const;            // whether the team has the upgrade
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
