// Riveted plates over a Kolv's hull. Each blow loads them; once that is enough, whoever presses against the
// hull is stunned by a pulse.
#pragma once
#include "content/kolv/Mounted.h"
#include "engine/scene/Node2D.h"
#include "game/Owned.h"

class Area;
class Sprite;
class Synchronizer;
class TeslaArc;

class KolvArmor : public Node2D, public Owned, public Mounted {
    NODE(KolvArmor, Node2D)
public:
    Synchronizer* synchronizer = nullptr;
    double damageReceived = 0; // toward the next pulse

    bool isPulsing() const { return time >= 0; }
    void init(CupolaPath* path) override;
    void onBuilt() override;
    void onReady() override;
    void frame(double dt) override;

private:
    void setStage(int stage);
    void countDamage(double health, double before);
    void pulse(); // on every peer
    void light(bool on);
    void zap();

    int look = 0;     // one of four
    double time = -1; // of the pulse that runs; none below 0
    bool hasZapped = false;
    std::vector<Sprite*> plates;
    Area* reach = nullptr;
    TeslaArc* arc = nullptr;
};
