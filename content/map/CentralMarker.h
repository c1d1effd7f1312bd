// A line down through the whole mine, below a team's Kolv. Sphere shooters can have it shown: what they send
// along it arrives by itself.
#pragma once
#include "engine/render/Line.h"
#include "systems/data/Data.h"

class Tarrow;

class CentralMarker : public Line, public PropertyListener {
    NODE(CentralMarker, Line)
public:
    std::string teamId;
    void init(double endY); // of the mine, in pixels
    void propertyChanged(const std::string& key, const Value& oldValue, const Value& newValue) override;

private:
    void watch(Tarrow* tarrow);
    void listenTo(const std::string& owner);
    bool hasWorld = false;
};
