// Sends the fourth Tarrow's motion and the tile on which it works to the other peers.
#pragma once
#include "content/tarrow/TarrowSynchronizer.h"

class Tarrow4Synchronizer : public TarrowSynchronizer {
    NODE(Tarrow4Synchronizer, TarrowSynchronizer)
public:
    void getDeltaData(int peerId, PackedByteStream& out) override;
    void setDeltaData(PackedByteStream& in) override;
};
