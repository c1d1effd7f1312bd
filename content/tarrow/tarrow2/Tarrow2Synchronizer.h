// Sends the sphere shooter's motion, the number of its loaded spheres and the positions of those in flight to
// the other peers.
#pragma once
#include "content/tarrow/TarrowSynchronizer.h"

class Tarrow2;

class Tarrow2Synchronizer : public TarrowSynchronizer {
    NODE(Tarrow2Synchronizer, TarrowSynchronizer)
public:
    void get_delta_data(int peerId, PackedByteStream& out) override;
    void set_delta_data(PackedByteStream& in) override;
    void get_initial_data(int peerId, PackedByteStream& out) override;
    void set_initial_data(PackedByteStream& in) override;

private:
    Tarrow2& shooter() const;
};
