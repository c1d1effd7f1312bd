// A vertical line through the mine, below a team's Kolv, along which bundles of loads rise. Players of the
// second Tarrow can buy it with their badges.
#pragma once
#include "engine/render/Line.h"
#include "systems/data/Data.h"

class Tarrow;

class CentralMarker : public Line {
    NODE(CentralMarker, Line)
public:
    std::string teamId;
    void init(double endY); // lower end of the mine in pixels

private:
    void showIf(bool isBought);
    void watch(Tarrow* tarrow);
    void follow(const std::string& owner);
    bool hasWorld = false;
};
