// Sends the sphere shooter's motion, the number of its loaded spheres and the positions of those in flight to
// the other peers.
#pragma once
#include "content/tarrow/TarrowSynchronizer.h"

class Tarrow2;

class Tarrow2Synchronizer : public TarrowSynchronizer {
    NODE(Tarrow2Synchronizer, TarrowSynchronizer)
public:
    void getDeltaData(int peerId, PackedByteStream& out) override;
    void setDeltaData(PackedByteStream& in) override;
    void getInitialData(int peerId, PackedByteStream& out) override;
    void setInitialData(PackedByteStream& in) override;

private:
    Tarrow2& shooter() const;
};
