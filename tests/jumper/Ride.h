// A side driller's handle in a shaft, and the third Tarrow, the jumper, which has grabbed it.
//   Ride ride;
//   ride.hold("ui_down", 1);
#pragma once
#include "content/shared/Usable.h"
#include "content/tarrow/Ridden.h"
#include "tests/jumper/Course.h"

// Plays the side driller: a test sets whether it agrees to carry, and reads how often it was used.
struct Handle : Node2D, UsedByTarrows, Ridden {
    NODE(Handle, Node2D)
public:
    Weak<Tarrow> rider;
    bool agrees = true, atOnce = true;
    int used = 0;
    static Handle* put(Vec2 at);
    bool canFocusUse(Tarrow*) override { return true; }
    // Counts the use; as the count is then above 0, this returns true.
    bool useHit(Tarrow*) override { return ++used; }
    bool useHold(Tarrow*) override { return true; }
    bool isHeldAtOnce() const override { return atOnce; }
    bool carries(Tarrow* tarrow) override {
        // Takes one rider at a time, but the same one may ask again.
        if (!agrees || (rider && rider != tarrow)) return false;
        rider = tarrow;
        // Follows the rider's height only, so the handle stays in its shaft.
        setPosition({position().x, tarrow->position().y});
        return true;
    }
    void letGo(Tarrow*) override {
        rider = nullptr;
        setPosition(Level->map->getTilePos(Level->map->getTileCoord(position())));
    }
    double shaftX() const override { return globalPosition().x; }
    double deepest() const override { return 200; }
};

struct Ride : Course {
    Handle* handle;
    Ride() : Course(shaft()) {
        // The jumper may have moved while the course settled, so it goes back to the start, and
        // the handle is put right there, within its reach.
        jumper->setPosition(trial->firstPlace());
        handle = Handle::put(place());
        steps(2);
        press("tarrow3_pickup");
        steps(3);
        REQUIRE(jumper->drillClimbActive);
    }

private:
    // Static, because the base class needs the rows before this object's own part exists.
    static Rows shaft() {
        Rows rows(14, "11.11");
        rows[3] = "11T11", rows[4] = "1...1";
        return rows;
    }
};
