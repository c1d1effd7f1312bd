// Tells the other peers how a climber moves, and shows it there as it was at the moment that they see: a jump
// is heard where it leaves the ground, not ahead of it.
#pragma once
#include "content/tarrow/TarrowSynchronizer.h"
#include "content/tarrow/tarrow3/Tarrow3.h"
#include <deque>

class Tarrow3Synchronizer : public TarrowSynchronizer {
    NODE(Tarrow3Synchronizer, TarrowSynchronizer)
public:
    void get_delta_data(int peerId, PackedByteStream& out) override;
    void set_delta_data(PackedByteStream& in) override;
    void get_initial_data(int peerId, PackedByteStream& out) override; // with the order of its load
    void set_initial_data(PackedByteStream& in) override;
    void physicsStep(double dt) override;

private:
    struct Told {
        int64_t tick;
        Vec2 input, velocity;
        Tarrow3::Motion motion;
    };
    Tarrow3* climber() const { return static_cast<Tarrow3*>(tarrow); }
    std::deque<Told> coming; // in the order of their ticks
    bool hasBegun = false;
    std::vector<int> row; // of what it had as this peer joined
    double patience = 0;  // seconds until all of that hangs here
};
