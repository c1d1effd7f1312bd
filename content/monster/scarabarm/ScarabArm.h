// A claw that a scarab threw off. It falls onto a path beside the Kolv, swells and bursts, and a mucker walks
// on from there, unless the claw is shot down before.
#pragma once
#include "content/monster/Flight.h"
#include "content/monster/GroundMonster.h"

class ScarabArm : public GroundMonster {
    NODE(ScarabArm, GroundMonster)
public:
    static Bytes getSpawnData(const std::string& variant, const std::string& teamId, Vec2 spawnPosition);
    bool setSpawnData(PackedByteStream& in) override;

    void init() override;
    void subProcess(double dt) override;
    void leave(double dt) override;
    void startLeaving() override;
    void animateDeath() override;
    void frameShown(int frame) override;

protected:
    void record(Record& r) override;
    std::string_view wayKey() const override { return "walker"; }

private:
    bool isGrowing() const;
    bool fly(double dt); // true once it has landed
    void burst();
    Flight flight;
};
