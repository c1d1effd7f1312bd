// Places in a Kolv where finds go: gadgets and power cores, relics, eggs.
#pragma once
#include "content/kolv/Intake.h"

class ArtifactDropPoint : public Intake {
    NODE(ArtifactDropPoint, Intake)
public:
    ArtifactDropPoint() : Intake({"gadget", "powercore"}) {}
    void arrived(Drop* drop) override;

protected:
    void caught(Drop& drop) override;
};

class RelicDropPoint : public Intake {
    NODE(RelicDropPoint, Intake)
public:
    RelicDropPoint() : Intake({"relic"}) {}
    void arrived(Drop* drop) override;

protected:
    void caught(Drop& drop) override;
};

// A drop that stays upright at its place and hatches there: an egg.
struct Hatching {
    virtual ~Hatching() = default;
    virtual void grow() = 0;
};
class EggDropPoint : public Intake {
    NODE(EggDropPoint, Intake)
public:
    EggDropPoint() : Intake({"egg"}) {}
    void arrived(Drop* drop) override;
};
