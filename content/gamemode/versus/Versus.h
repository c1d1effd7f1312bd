// The versus mode: two Kolvs above one mine. The team whose Kolv falls first loses; in a race for iron the
// first team to send off twenty loads of iron wins. Ore can also be spent on making the other team's waves
// harder.
#pragma once
#include "content/gamemode/shared/DeliveryHud.h"
#include "content/gamemode/shared/RunMode.h"

struct Member;

class Versus : public RunMode, public DeliveryRace {
    NODE(Versus, RunMode)
public:
    void init() override;
    void afterInitialized() override;
    double getRunWeight(std::string_view teamId) override;
    void propertyChanged(const std::string& key, const Value& oldValue, const Value& newValue) override;

    void keepRewards() override { rewards.keepSkins(); } // the rest stays locked, as one team always wins
    std::vector<DeliveryLane> deliveryLanes() const override;

    static std::string otherTeam(std::string_view teamOrKey); // "team2" of "team1.kolv.health"
    static bool isForIron(); // true: a race for iron; false: only the fall of a Kolv decides
    static double ironGoal(std::string_view teamId); // larger for a team that pays more iron for everything

private:
    // `how` names the team that has lost: "fallen.team1" or "beaten.team1"
    Task play(std::string how) override;
    EndingPanel* makePanel() override;
    void prepareIronDelivery();
    void relicReturned(const std::string& teamId) const;
    void onMemberRemoved(const std::shared_ptr<Member>& member);
    std::string loser;
};
