// A short run with special rules, for badges: bring the relic home, survive some waves, or deliver in time.
// Each assignment's rules are in its record.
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

    std::shared_ptr<Assignment> assignment; // set by `init`, and never nullptr afterwards

private:
    // Adds the win to the progress of this machine's player. Returns the number of new badges.
    int updateAssignmentsProgress() const;
    int earnedBadges = 0;
    Task play(std::string how) override; // `how`: "won", "fallen", "fulfilled" or "failed"
    EndingPanel* makePanel() override;
    void rewardWin() override;
    void addHudElements();
    void countWave(int64_t waves);
    void judge();                        // ends the run, as time is up or a delivery is late
    static std::string missedDelivery(); // the upgrade that should have been bought by now; "": none
};
