// Tells all other peers how a Tarrow moves, and there puts it where its player's peer has it. It stands last
// in the Tarrow's scene: after all steps of the Tarrow it has the last word on where that is.
#pragma once
#include "systems/network/PositionBuffer.h"
#include "systems/network/Synchronizer.h"

class Tarrow;

class TarrowSynchronizer : public Synchronizer {
    NODE(TarrowSynchronizer, Synchronizer)
public:
    void jumpedFrom(Vec2 place); // by a teleport
    void get_delta_data(int peerId, PackedByteStream& out) override;
    void set_delta_data(PackedByteStream& in) override;
    void onBuilt() override;
    void physicsStep(double dt) override;

protected:
    Tarrow* tarrow = nullptr;
    PositionBuffer position_buffer;

private:
    double age = 0;
};
