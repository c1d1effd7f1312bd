// Half of the rings that float around the tesla's crystal: the far half is drawn behind it, the near half in
// front of it. Both compute the same motion. Rings consist of links. As the charge grows, they spin faster
// and move closer together.
#pragma once
#include "content/kolv/Battle.h"
#include "content/weapons/tesla/Tesla.h"

class Copies;

class Kolv4_3DRing : public Node2D, public BattleListener {
    NODE(Kolv4_3DRing, Node2D)
public:
    bool front = false; // the near half
    double speed = 0, targetSpeed = 0, power = 0;
    void init(const Tesla& weapon);
    void start() override;
    void stop() override;
    double getRingHeight() const; // y of the rings' middle, relative to the weapon
    void onBuilt() override;
    void frame(double dt) override;

private:
    void setStage(int stage);
    void setPerfectStage(int stage);
    double ringHeight() const; // in units of 14 pixels, upward
    void lift(double dt);
    void holdPerfect(double dt);
    void put(Copies& links, double radius, double up, double turn, double glow) const;

    const Tesla* mainScene = nullptr;
    Copies *rings = nullptr, *perfectRings = nullptr;
    bool isActive = false;
    double untilStart = 0, untilEnd = 0; // seconds until the rings rise or sink; 0: neither
    double height = 0, targetHeight = 0, time = 0, time2 = 0, powerSmoothed = 0;
    double gap = 0, perfectGlow = 0;
};
