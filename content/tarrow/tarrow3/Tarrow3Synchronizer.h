// Sends a jumper's motion to the other peers. They show its motion and its position with the same delay, so
// that a jump is heard when the jumper leaves the ground.
#pragma once
#include "content/tarrow/TarrowSynchronizer.h"
#include "content/tarrow/tarrow3/Tarrow3.h"
#include <deque>

class Tarrow3Synchronizer : public TarrowSynchronizer {
    NODE(Tarrow3Synchronizer, TarrowSynchronizer)
public:
    void getDeltaData(int peerId, PackedByteStream& out) override;
    void setDeltaData(PackedByteStream& in) override;
    void getInitialData(int peerId, PackedByteStream& out) override; // also contains the order of the loads
    void setInitialData(PackedByteStream& in) override;
    void physicsStep(double dt) override;

private:
    struct Told {
        int64_t tick;
        Vec2 input, velocity;
        Tarrow3::Motion motion;
    };
    Tarrow3* jumper() const { return static_cast<Tarrow3*>(tarrow); }
    std::deque<Told> coming; // sorted by tick
    bool hasBegun = false;
    std::vector<int> row; // UIDs of the jumper's loads when this peer joined
    double patience = 0;  // seconds left to wait for the jumper's loads
};
