// A monster that crawls up in heavy strides, stops in front of the hull, stands up like a lamp post, and
// burns the hull with a beam that no stun can stop. Standing up costs it more than half of its health.
#pragma once
#include "content/monster/PunchingMonster.h"
#include "engine/math/Noise.h"

class TormentorBeam;

class Tormentor : public PunchingMonster {
    NODE(Tormentor, PunchingMonster)
public:
    enum class Phase : uint8_t { WALK, TRANSFORM_TO_BEAM, BEAM, DIE };
    Phase phase = Phase::WALK;
    TormentorBeam* beam = nullptr;

    static Bytes getSpawnData(const std::string& variant, const std::string& teamId);
    bool setSpawnData(PackedByteStream& in) override { return readStart(in); }

    void init() override;
    void subProcess(double dt) override;
    void leave(double dt) override;
    void startLeaving() override;
    void resumeAfterStagger() override {}
    void frameShown(int frame) override;
    void animationEnded() override;
    void animateDeath() override;
    void kolvAcceptsDamage() override {} // nothing to show, as the end of the beam is visible
    void onBuilt() override;

protected:
    void arrive() override;
    void record(Record& r) override;
    std::string_view hitArea() const override;

private:
    double stride() const;
    void setBeaming(bool on);
    void burn(double dt);
    Noise beamNoise;
    double beamNoiseTime = 0, damageSum = 0;
};
