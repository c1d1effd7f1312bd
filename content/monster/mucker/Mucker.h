// A heavy monster that stands up at the hull and hits it with both fists, again and again.
#pragma once
#include "content/monster/PunchingMonster.h"

class Mucker : public PunchingMonster {
    NODE(Mucker, PunchingMonster)
public:
    static Bytes getSpawnData(const std::string& variant, const std::string& teamId, int pathIndex = -1,
                              double progress = -1);
    bool setSpawnData(PackedByteStream& in) override;
    void handleFullStun() override { animation("hit"); }
    void animateDeath() override;

protected:
    void arrive() override { animation("start_attack"); }
    void animationEnded() override;
};
