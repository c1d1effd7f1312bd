// Tells the other peers how the sphere shooter moves, how many spheres it has ready, and where those in
// flight are.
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
