// The plainest monster: it walks to the hull and hits it.
#pragma once
#include "content/monster/PunchingMonster.h"

class Walker : public PunchingMonster {
    NODE(Walker, PunchingMonster)
public:
    // Writes the packet for a new walker. It may start in the middle of its path. `damageSource` is the
    // number of the kind for which the statistics count its damage, or -1 for walkers themselves.
    static Bytes getSpawnData(const std::string& variant, const std::string& teamId, int pathIndex = -1,
                              double progress = -1, int damageSource = -1);
    bool setSpawnData(PackedByteStream& in) override;
    void stagger() override { animation("hit"); }

protected:
    void arrive() override { animation("attack"); }
};
