// The crystal of a tesla, which rises out of the roof.
#pragma once
#include "content/kolv/Battle.h"
#include "engine/scene/Node2D.h"
#include "systems/data/Data.h"

class Kolv4_Ring : public Node2D, public BattleListener {
    NODE(Kolv4_Ring, Node2D)
public:
    static constexpr double IDLE_POS = 375, TARGET_POS = 320; // y of the crystal: down and up
    void init(const std::string& teamId);
    void start() override;
    void stop() override;
    void frame(double dt) override;

private:
    void setPower(int level);
    double restHeight() const { return IDLE_POS + levelIdlePos; }
    std::string teamId;
    // levelIdlePos: how many pixels lower a larger crystal rests; targetPos: 1 if it should be up, 0 if down.
    double levelIdlePos = 0, targetPos = 0;
    double untilStart = 0, time = 0, speed = 1;
};
