// The crystal of a tesla, and what lifts it out of the roof.
#pragma once
#include "content/kolv/Battle.h"
#include "engine/scene/Node2D.h"
#include "systems/data/Data.h"

class Kolv4_Ring : public Node2D, public BattleListener {
    NODE(Kolv4_Ring, Node2D)
public:
    static constexpr double IDLE_POS = 375, TARGET_POS = 320; // of the crystal
    void init(const std::string& teamId);
    void start() override;
    void stop() override;
    void frame(double dt) override;

private:
    void setPower(int level);
    double restHeight() const { return IDLE_POS + levelIdlePos; }
    std::string teamId;
    double levelIdlePos = 0, targetPos = 0; // 1: up
    double untilStart = 0, time = 0, speed = 1;
};
