// Who sits in a station: players ask, the host grants, every peer sits them down and lets them go.
#pragma once
#include "systems/network/Synchronizer.h"

class KolvStation;
class Tarrow;

class StationSynchronizer : public Synchronizer {
    NODE(StationSynchronizer, Synchronizer)
public:
    void askForSeat(const std::string& playerId);
    void giveSeatBack(); // the station here is empty already

    void get_delta_data(int, PackedByteStream&) override {} // calls tell the rest
    void get_initial_data(int peerId, PackedByteStream& out) override;
    void set_initial_data(PackedByteStream& in) override;
    void onReady() override;

private:
    void requestStationAuthority(std::string playerId);
    void stationAuthorityApproved(std::string playerId);
    bool isSendersSeat() const;
    void releaseStationAuthority();
    void tarrowLeft(Tarrow* tarrow);
    void tarrowRegistered(Tarrow* tarrow);

    KolvStation* station = nullptr;
    std::string awaitedPlayer; // has the seat, but this peer doesn't know the Tarrow yet
};
