// An area inside a Kolv that catches what a Tarrow brings: it floats there by itself and is absorbed.
#pragma once
#include "content/drop/DropTarget.h"
#include "engine/physics/Area.h"

class Intake : public Area, public DropTarget {
    NODE(Intake, Area)
public:
    Vec2 dropTarget() const override { return globalPosition(); }
    void onBuilt() override { areaEntered.connect(this, &Intake::take); }

protected:
    explicit Intake(std::vector<std::string_view> types) : types(std::move(types)) {}
    const std::string& team() const; // that of its Kolv
    virtual void caught(Drop&) {}

private:
    void take(Area* area);
    const std::vector<std::string_view> types; // asked for in this order
};
