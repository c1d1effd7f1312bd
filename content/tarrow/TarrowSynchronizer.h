// Sends a Tarrow's motion to the other peers, and moves their copies to the right position. It has to be the
// last node in the Tarrow's scene, so that no other node changes the position after it.
#pragma once
#include "systems/network/PositionBuffer.h"
#include "systems/network/Synchronizer.h"

class Tarrow;

class TarrowSynchronizer : public Synchronizer {
    NODE(TarrowSynchronizer, Synchronizer)
public:
    void jumpedFrom(Vec2 place); // call this after a teleport
    void getDeltaData(int peerId, PackedByteStream& out) override;
    void setDeltaData(PackedByteStream& in) override;
    void onBuilt() override;
    void physicsStep(double dt) override;

protected:
    Tarrow* tarrow = nullptr;
    PositionBuffer positionBuffer;

private:
    double age = 0;
};
