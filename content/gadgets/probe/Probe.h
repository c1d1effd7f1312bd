// A probe on a Tarrow. It sends a ring through the rock that marks what is hidden there. The host counts the
// charges.
#pragma once
#include "content/gadgets/SuitGadget.h"
#include "systems/data/SaveRecord.h"

class Probe : public SuitGadget, public Saveable {
    NODE(Probe, SuitGadget)
public:
    double remainingTimeToRechargeOneCharge = 0; // seconds

    static int chargesOf(const std::string& playerId);
    static int mostCharges(const std::string& teamId);
    static void refill(const std::string& playerId, const std::string& teamId); // on the host

    void keep(SaveRecord& save) override;
    void onReady() override;
    void frame(double dt) override;

protected:
    bool isReady() const override { return chargesOf(playerId) > 0; }
    void setOff(Tarrow& wearer) override;

private:
    void setMostCharges(int most);
    void waveChanged(bool isPresent);
    void spawnProbeImpulse(Vec2 position);
    void sendMarkers(); // sends the markers to the peer that asks
    void takeMarkers(Bytes bytes);

    int most = 0;
    bool inWave = false;
};
