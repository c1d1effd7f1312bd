// A short run with a twist, for badges: bring the relic home, live through some waves, or deliver in time.
// All that is special about one stands in its record.
#pragma once
#include "content/gamemode/shared/DeliveryHud.h"
#include "content/gamemode/shared/RelicRun.h"

class Assignments : public RelicRun, public DeliveryRace {
    NODE(Assignments, RelicRun)
public:
    void prepareRun(LevelStartData& startData) override;
    void init() override;
    void afterInitialized() override;
    double getRunWeight(std::string_view teamId) override;
    void propertyChanged(const std::string& key, const Value& oldValue, const Value& newValue) override;
    void frame(double dt) override;
    std::vector<DeliveryLane> deliveryLanes() const override;
    void keepRewards() override;

    std::shared_ptr<Assignment> assignment; // always one

private:
    int update_assignments_progress() const; // of this machine's player; how many badges the win brings
    int earnedBadges = 0;
    Task play(std::string how) override; // that of a relic, or "fulfilled" and "failed"
    EndingPanel* makePanel() override;
    void rewardWin() override;
    void addHudElements();
    void countWave(int64_t waves);
    void judge();                        // what has been reached must do
    static std::string missedDelivery(); // the upgrade that should have been bought by now
};
