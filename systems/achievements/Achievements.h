// What players have achieved, as the platform keeps it. Whoever sees the feat itself says so; where it takes
// patience, a watcher sits below the thing that it is about:
//   Achievements->triggerIfOpen("RELICHUNT_RELICTAKEN");
//   Achievements->addIfOpen(this, "TARROW1_SPEED", playerId);    // content/achievements/
#pragma once
#include "engine/scene/Service.h"
#include <map>
#include <string>
#include <vector>

class AchievementsService : public Node {
    NODE(AchievementsService, Node)
public:
    using Id = std::string_view;
    enum State { UNAVAILABLE = -1, OPEN, ACHIEVED };

    bool isOpen(Id id) { return stateOf(id) == OPEN; }
    void triggerIfOpen(Id id);
    static std::vector<std::string> forSkinOf(Id tarrowId); // all of them together bring it one
    // Only on the peer that plays this player or for this team; without one on every peer.
    void addIfOpen(Node* parent, Id id, const std::string& teamOrPlayerId = "");
    void add(Node* parent, Id id);

    void incrementStat(const std::string& id); // "run_wins" or "run_losses"
    void reactOnUnlock(const std::string& unlock);
    void checkAchievementsAndUnlocks(); // at the start, in both directions
    void clearCache() { achievements.clear(); }

private:
    State stateOf(Id id);
    std::map<std::string, State, std::less<>> achievements; // those that were asked for since the start
};

inline Service<AchievementsService> Achievements;
