// Synchronises who sits in a station. Players ask the host, and every peer carries out its answer.
#pragma once
#include "systems/network/Synchronizer.h"

class KolvStation;
class Tarrow;

class StationSynchronizer : public Synchronizer {
    NODE(StationSynchronizer, Synchronizer)
public:
    void askForSeat(const std::string& playerId);
    void giveSeatBack(); // tells the other peers that the seat is empty, as it already is here

    void getDeltaData(int, PackedByteStream&) override {} // remote calls tell all changes
    void getInitialData(int peerId, PackedByteStream& out) override;
    void setInitialData(PackedByteStream& in) override;
    void onReady() override;

private:
    void requestStationAuthority(std::string playerId);
    void stationAuthorityApproved(std::string playerId);
    bool isSendersSeat() const;
    void releaseStationAuthority();
    void tarrowLeft(Tarrow* tarrow);
    void tarrowRegistered(Tarrow* tarrow);

    KolvStation* station = nullptr;
    // Id of the player in the seat while this peer doesn't know that player's Tarrow yet.
    std::string awaitedPlayer;
};
