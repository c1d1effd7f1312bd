// Flies over the Kolv and lobs fans of eight shots. Badly hurt, it shuts itself in a shell until nobody has shot at it
// for a while, once. Nearly dead, it throws off both arms, out of which muckers crawl, and goes on spitting. The host
// tells when it shuts, opens and throws.
#pragma once
#include "content/monster/FlyingMonster.h"

class Scarab : public FlyingMonster {
    NODE(Scarab, FlyingMonster)
public:
    enum class Phase : uint8_t { ENTER, SHOOT, SHRINK, GROW, PROTECTED, ARMOFF, DIE }; // the numbers travel
    Phase phase = Phase::ENTER;

    static Bytes get_spawn_data(const std::string& variant, const std::string& teamId);
    bool set_spawn_data(PackedByteStream& in) override;
    void remote_set_phase(int phase, PackedByteStream& in) override;

    void init() override;
    void subProcess(double dt) override;
    void startLeaving() override;
    void animateDeath() override;
    void frameShown(int frame) override;
    void animationEnded() override;

protected:
    void record(Record& r) override;
    std::string_view hitArea() const override;

private:
    void recordStep(Record& r, float& health, Random& draws);
    void clang();
    void tell(Phase next);
    void enter(Phase next);
    void shut(bool closed);
    void throwArms();
    void shoot();
    void fan();
    void spit(int side);
    void lob(Vec2 direction, double speed);
    void silence();
    double cooldown = 0, protectedDuration = 0;
    bool wasProtected = false;
};
