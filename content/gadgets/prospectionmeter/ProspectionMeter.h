// Shows its player how far the nearest ores and chambers are, with a bar for each kind that the team has
// bought. The nearer the find, the fuller the bar.
#pragma once
#include "content/hud/HudElement.h"
#include <array>

class Sprite;

class ProspectionMeter : public HudElement {
    NODE(ProspectionMeter, HudElement)
public:
    static constexpr double FULL_BAR_LENGTH = 13;
    enum Kind : uint8_t { IRON, WATER, SAND, GADGET, KINDS };
    struct Row {
        Sprite* bar = nullptr;
        bool isKnown = false; // the team has bought this kind
        bool found = false;   // the last scan has found this kind
        double filling = 0;   // 0 to 1
    };
    std::array<Row, KINDS> rows;

    void init() override;
    void frame(double dt) override;

private:
    void learn(int kind, int level);
    void scan();
    void show(Row& row, double filling);
    double cooldown = 0;
};

// The meter has no picture on the Tarrow. This node only stands for it among the things that the Tarrow
// wears.
class ProspectionMeterDummy : public Node2D, public Owned {
    NODE(ProspectionMeterDummy, Node2D)
};
