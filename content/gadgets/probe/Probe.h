// Lets the rock answer: a ring runs through it and marks what is hidden there. The host keeps count of the
// charges.
#pragma once
#include "content/shared/SpecialAction.h"
#include "engine/scene/Node2D.h"
#include "systems/data/SaveRecord.h"

class Probe : public Node2D, public SpecialAction, public Saveable {
    NODE(Probe, Node2D)
public:
    double remainingTimeToRechargeOneCharge = 0; // seconds; 0: not begun

    static int chargesOf(const std::string& playerId);
    static int mostCharges(const std::string& teamId);
    static void refill(const std::string& playerId, const std::string& teamId); // on the host

    bool canUseSpecial1(Tarrow* tarrow) const;
    bool executeSpecial1(Tarrow* tarrow) override;
    void keep(SaveRecord& save) override;
    void onReady() override;
    void frame(double dt) override;

private:
    void setMostCharges(int most);
    void waveChanged(bool isPresent);
    void serverExecuteSpecial1(std::string wearerId);
    void spawnProbeImpulse(Vec2 position);
    void sendMarkers(); // to who asks
    void takeMarkers(Bytes bytes);

    int most = 0;
    bool inWave = false;
};
