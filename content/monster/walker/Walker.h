// The plainest monster: it walks to the hull and hits it.
#pragma once
#include "content/monster/PunchingMonster.h"

class Walker : public PunchingMonster {
    NODE(Walker, PunchingMonster)
public:
    // Writes the packet for a new walker. `progress`: pixels along its path where it starts; -1: at the
    // beginning. `damageSource`: number of the kind for which the statistics count its damage; -1: walkers.
    static Bytes getSpawnData(const std::string& variant, const std::string& teamId, int pathIndex = -1,
                              double progress = -1, int damageSource = -1);
    bool setSpawnData(PackedByteStream& in) override;
    void stagger() override { animation("hit"); }

protected:
    void arrive() override { animation("attack"); }
};
