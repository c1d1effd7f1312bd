// Keeps a chamber the same on all peers: it shows who comes later what has happened, and has the host decide
// who uses it first. Stands in the chamber's scene.
#pragma once
#include "content/map/chamber/Chamber.h"
#include "systems/network/Synchronizer.h"

class ChamberSynchronizer : public Synchronizer {
    NODE(ChamberSynchronizer, Synchronizer)
public:
    void get_delta_data(int, PackedByteStream&) override {}
    void get_initial_data(int peerId, PackedByteStream& out) override;
    void set_initial_data(PackedByteStream& in) override;
    void get_full_sync_data(int peerId, PackedByteStream& out) override { get_initial_data(peerId, out); }
    void set_full_sync_data(PackedByteStream& in) override { set_initial_data(in); }

    void onReady() override;

private:
    Chamber* chamber() const { return as<Chamber>(parent()); }
    void use(Tarrow* tarrow);
    void request_chamber_hit(std::string playerId);
    void remote_chamber_hit(std::string playerId);
};
