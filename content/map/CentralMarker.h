// A line down through the whole mine, below a team's Kolv. Teams with a sphere shooter can buy it: spheres
// and bundles sent along it arrive by themselves.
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
