// A run for points. Each wave pays a base times a factor. Players raise the base or the factor with ore that
// rockets carry away. The run is over when the Kolv falls, when it takes off, or, in most variants, after
// some waves.
#pragma once
#include "content/gamemode/prestige/CheatDetection.h"
#include "content/gamemode/shared/RunMode.h"

struct Member;

class Prestige : public RunMode {
    NODE(Prestige, RunMode)
public:
    void prepareRun(LevelStartData& startData) override;
    void init() override;
    double getRunWeight(std::string_view teamId) override;
    void propertyChanged(const std::string& key, const Value& oldValue, const Value& newValue) override;
    void onLeave() override;
    static std::vector<std::string> getEnabledModsNotAllowedInPrestige(); // ids of the mods

private:
    void beforeEnd() override;
    Task play(std::string how) override; // `how` is "finished", "takeoff" or "fallen"
    void writeStart();
    static void keepScore(bool isWon);
    void payWave(int64_t waves);
    void chargeForLoads();
    void onMemberRemoved(const std::shared_ptr<Member>& member);
    void raisePads(); // adds a launch pad for rockets to the background of each view
    std::string variant;
    CheatDetection measurement; // used on the host
};
