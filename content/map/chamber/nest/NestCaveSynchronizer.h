// Tells who comes later whether the nest still has its egg, and lets the host say who took it.
#pragma once
#include "systems/network/Synchronizer.h"

class NestCave;
class Tarrow;

class NestCaveSynchronizer : public Synchronizer {
    NODE(NestCaveSynchronizer, Synchronizer)
public:
    void get_delta_data(int, PackedByteStream&) override {}
    void get_initial_data(int peerId, PackedByteStream& out) override;
    void set_initial_data(PackedByteStream& in) override;

    void onReady() override;

private:
    NestCave* nest() const;
    void use(Tarrow* tarrow);
    void request_egg_hit(std::string playerId);
    void remote_egg_hit(std::string playerId);
};
