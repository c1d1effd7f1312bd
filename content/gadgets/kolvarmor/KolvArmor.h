// Riveted plates over a Kolv's hull. Damage to the Kolv charges them. Once they are full, a pulse stuns all
// monsters at the hull.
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
    double damageReceived = 0; // damage counted toward the next pulse

    bool isPulsing() const { return time >= 0; }
    void init(CupolaPath* path) override;
    void onBuilt() override;
    void onReady() override;
    void frame(double dt) override;

private:
    void setStage(int stage);
    void countDamage(double health, double before);
    void pulse(); // called on every peer
    void light(bool on);
    void zap();

    int look = 0;     // strength that the plates show: 0 to 3
    double time = -1; // seconds since the pulse began; below 0: no pulse
    bool hasZapped = false;
    std::vector<Sprite*> plates;
    Area* reach = nullptr;
    TeslaArc* arc = nullptr;
};
