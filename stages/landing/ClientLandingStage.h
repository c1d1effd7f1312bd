// The same on a client: it gets the mine from the host, and lands when the host does.
#pragma once
#include "game/LevelStartData.h"
#include "stages/landing/LandingStage.h"
#include <set>

class ClientLandingStage : public LandingStage, public JoiningStage {
    NODE(ClientLandingStage, LandingStage)
public:
    Kind kind() const override { return Kind::ClientLanding; }
    // ---- from the session, in any order ----
    void remote_set_map_data(const Dict& layers) override; // of cells, each by its number
    void remote_set_upgrade_data(const Dict& upgradeData) override;
    void remote_set_landmark_data(std::vector<std::string> biomes, Placements chamberPlacements,
                                  Placements cavePlacements) override;

    void onReady() override;
    void build(const StageData& data) override;
    void start() override;
    void frame(double) override {} // nothing to make here

protected:
    void land() override;
    void playEndAnimation(bool fast) override;

private:
    enum StatusCheck { LEVEL_LOADED, MAP_DATA, DATA_UPDATE, UPGRADE_DATA, LANDMARK_DATA };
    void done(StatusCheck check);
    std::set<StatusCheck> statusChecks; // what has come
};
