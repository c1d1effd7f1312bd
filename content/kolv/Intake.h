// An area inside a Kolv that catches drops which a Tarrow brings. They float there by themselves and are
// absorbed.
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
    const std::string& team() const; // the team of its Kolv
    virtual void caught(Drop&) {}

private:
    void take(Area* area);
    const std::vector<std::string_view> types; // types of drops; the first ones are caught first
};
