// Unlocks achievements, which the platform stores. Code that sees the feat happen calls triggerIfOpen. If a
// feat takes some time, add a watcher below the node that the feat is about:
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
    static std::vector<std::string> forSkinOf(Id tarrowId); // achievements needed for the Tarrow's skin
    // Adds the watcher only on the peer that controls this player or team; without an id on all peers.
    void addIfOpen(Node* parent, Id id, const std::string& teamOrPlayerId = "");
    void add(Node* parent, Id id);

    void incrementStat(const std::string& id); // "run_wins" or "run_losses"
    void reactOnUnlock(const std::string& unlock);
    // Called when the program starts: grants achievements for what is unlocked, and unlocks what achievements
    // bring.
    void checkAchievementsAndUnlocks();
    void clearCache() { achievements.clear(); }

private:
    State stateOf(Id id);
    std::map<std::string, State, std::less<>> achievements; // states by id, as read from the platform
};

inline Service<AchievementsService> Achievements;
