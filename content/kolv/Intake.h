// An area inside a Kolv that catches the drops that a Tarrow brings. Caught drops float on to their goal by
// themselves.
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
    const std::vector<std::string_view> types; // the types of drops that it catches
};
