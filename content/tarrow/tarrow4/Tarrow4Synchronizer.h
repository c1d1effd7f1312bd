// Tells the other peers how the fourth Tarrow moves and which tile it works on; their copies strike the same
// one.
#pragma once
#include "content/tarrow/TarrowSynchronizer.h"

class Tarrow4Synchronizer : public TarrowSynchronizer {
    NODE(Tarrow4Synchronizer, TarrowSynchronizer)
public:
    void get_delta_data(int peerId, PackedByteStream& out) override;
    void set_delta_data(PackedByteStream& in) override;
};
