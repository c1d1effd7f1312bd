// The LandingStage of a client: it gets the mine from the host, and lands together with the host.
#pragma once
#include "game/LevelStartData.h"
#include "stages/landing/LandingStage.h"
#include <set>

class ClientLandingStage : public LandingStage, public JoiningStage {
    NODE(ClientLandingStage, LandingStage)
public:
    Kind kind() const override { return Kind::ClientLanding; }
    // ---- data from the host, which may arrive in any order ----
    void remoteSetMapData(const Dict& layers) override; // cells of each layer, by the layer's number
    void remoteSetUpgradeData(const Dict& upgradeData) override;
    void remoteSetLandmarkData(std::vector<std::string> biomes, Placements chamberPlacements,
                               Placements cavePlacements) override;

    void onReady() override;
    void build(const StageData& data) override;
    void start() override;
    void frame(double) override {} // empty, as a client generates no mine

protected:
    void land() override;
    void playEndAnimation(bool fast) override;

private:
    enum StatusCheck { LEVEL_LOADED, MAP_DATA, DATA_UPDATE, UPGRADE_DATA, LANDMARK_DATA };
    void done(StatusCheck check);
    std::set<StatusCheck> statusChecks; // the parts of the level that are ready here
};
