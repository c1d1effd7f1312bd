// The plain one: walks up and hits.
#pragma once
#include "content/monster/PunchingMonster.h"

class Walker : public PunchingMonster {
    NODE(Walker, PunchingMonster)
public:
    // Part of the way may lie behind it, and its damage may be booked under whoever brought it.
    static Bytes get_spawn_data(const std::string& variant, const std::string& teamId, int pathIndex = -1,
                                double progress = -1, int damageSource = -1);
    bool set_spawn_data(PackedByteStream& in) override;
    void stagger() override { animation("hit"); }

protected:
    void arrive() override { animation("attack"); }
};
