// All goblins of a team, with their holes and squads. Each Kolv has this node as a child; it does nothing
// until a player has the fourth Tarrow. The host creates the goblins and sends each change to all peers.
// Joining peers get all of them from the synchroniser.
#pragma once
#include "content/map/drops/GoblinCarrier.h"
#include "content/map/drops/GoblinHole.h"
#include "content/tarrow/tarrow4/goblins/GoblinBurrow.h"
#include "content/tarrow/tarrow4/goblins/GoblinNavigator.h"
#include "content/tarrow/tarrow4/goblins/GoblinState.h"
#include "content/tarrow/tarrow4/goblins/GoblinTaskManager.h"
#include "engine/scene/Node2D.h"

class Call;
class Goblin;
class Path;
class Sound;

class Goblins : public Node2D, public GoblinCaller, public GoblinManager, public Saveable {
    NODE(Goblins, Node2D)
public:
    static constexpr double SURFACE_MOVE_SPEED = 60; // pixels a second
    static constexpr double ENTRANCE_HOP_HEIGHT = 40, HOLE_HOP_DURATION = 0.5, THROW_DURATION = 0.4;
    static Goblins* of(const std::string& teamId); // none if the team has no Kolv
    const std::string& teamId() const;

    GoblinNavigator navigator;
    GoblinTaskManager tasks{*this};
    std::vector<Goblin*> all() const; // in the order in which they were created
    Goblin* find(uint32_t uid) const;
    GoblinCarrier* findGoblin(int64_t id) const override;

    // ---- the cellar, in world coordinates ----
    Vec2 entrance() const;
    double cellarLength() const;
    Vec2 cellarPoint(double progress) const;
    double cellarProgress(Vec2 near) const;

    // ---- holes and squads ----
    void spawnHole(const std::string& playerId, Vec2 position) override;
    std::vector<SquadContext> getSquadData(const std::string& playerId) const override;
    void networkTriggerSquad(Tarrow* tarrow, Node* hole) override;
    void punched(const GoblinBurrow& hole);      // on a client: tells the host
    void holeChanged(GoblinBurrow& hole);        // on the host: tells all others
    bool isUsed(const GoblinBurrow& hole) const; // true if a goblin will still use it

    void networkUpdateGoblin(const Goblin& goblin); // on the host: sends its state to all others
    void networkFreeGoblin(Goblin& goblin);
    void voice(std::string_view sound, bool isDeep, Vec2 from);

    void keep(SaveRecord& save) override;
    void onBuilt() override;
    void physicsStep(double dt) override;

private:
    struct Squad {
        int id = 0, remaining = 0; // remaining: goblins that still have to come
        std::string playerId;
        uint32_t hole = 0;
        double duration = 0; // seconds that each of its goblins stays
        void keep(SaveRecord& save);
    };
    const Path& way(std::string_view name) const;
    std::vector<GoblinBurrow*> holes() const;
    GoblinBurrow* getGoblinHole(uint32_t uid) const;
    std::vector<Goblin*> workersOf(const std::string& playerId) const;
    uint32_t freeUid() const;
    void toAll(const Call& call) const;

    void settle();
    void mineChanged() { navigator.rebuildSoon(); }
    void publish(const std::string& playerId) const;
    void sendOut(Squad& squad);
    bool callSquad(const std::string& playerId, const GoblinBurrow& hole); // true if a squad comes
    Goblin* place(const GoblinState& state);
    void placeHole(const GoblinHoleState& state);
    void restore(std::vector<GoblinState> states);

    // ---- from other peers ----
    void clientRegisterHole(std::string playerId, Vec2 position);
    void clientPunchHole(int64_t uid);
    void triggerSquad(std::string playerId, int64_t hole);
    void updateGoblin(Bytes state);
    void freeGoblin(int64_t uid);
    void networkUpdateHole(Bytes state);

    std::vector<Weak<Goblin>> goblins;
    std::vector<Squad> squads; // used on the host
    std::map<std::string, std::vector<Sound*>> voices;
    double untilSettled = 0, untilMatch = 0; // seconds until `settle` and `matchPendingTasks` run
};
