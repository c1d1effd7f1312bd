// Shows its player how near the next iron is, and the next find of each other kind that the team has bought:
// water, sand and chambers. The nearer the find, the fuller its bar.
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
        bool isKnown = false; // true for iron, and for other kinds once the team has bought them
        bool found = false;   // the last scan has found this kind
        double filling = 0;   // of the bar, 0 to 1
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
