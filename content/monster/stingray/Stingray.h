// A flyer that sweeps low past the hull, leans into its curves, and spits from both sides in turn. It can
// always be hit.
#pragma once
#include "content/monster/flyer/Flyer.h"

class Stingray : public Flyer {
    NODE(Stingray, Flyer)
public:
    static Bytes getSpawnData(const std::string& variant, const std::string& teamId);
    void subProcess(double dt) override;
    void stagger() override { animation("hit"); }
    void resumeAfterStagger() override;
    void startLeaving() override;
    void frameShown(int frame) override;
    void animationEnded() override;

protected:
    static const Manner OWN;
    const Manner& manner() const override { return OWN; }
    std::string shot() override { return "shoot" + std::to_string(dice.whole(1, 3)); }

private:
    void bank(Vec2 way);
};
