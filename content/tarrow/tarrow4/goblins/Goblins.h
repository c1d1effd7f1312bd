// The goblins of a team: who there are, their holes, and the squads that are out. Stands below each Kolv and
// sleeps until somebody plays the fourth Tarrow. The host makes them, and tells each change to all; who joins
// gets them from the synchroniser.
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
    static Goblins* of(const std::string& teamId); // none without a Kolv
    const std::string& teamId() const;

    GoblinNavigator navigator;
    GoblinTaskManager tasks{*this};
    std::vector<Goblin*> all() const; // in the order in which they came
    Goblin* find(uint32_t uid) const;
    GoblinCarrier* findGoblin(int64_t id) const override;

    // ---- the cellar, in the world ----
    Vec2 entrance() const;
    double cellarLength() const;
    Vec2 cellarPoint(double progress) const;
    double cellarProgress(Vec2 near) const;

    // ---- holes and squads ----
    void spawn_hole(const std::string& playerId, Vec2 position) override;
    std::vector<SquadContext> get_squad_data(const std::string& playerId) const override;
    void network_trigger_squad(Tarrow* tarrow, Node* hole) override;
    void punched(const GoblinBurrow& hole);      // here; the host hears of it
    void holeChanged(GoblinBurrow& hole);        // so do all others, from the host
    bool isUsed(const GoblinBurrow& hole) const; // somebody is to come back to it

    void network_update_goblin(const Goblin& goblin); // on the host: to all
    void network_free_goblin(Goblin& goblin);
    void voice(std::string_view sound, bool isDeep, Vec2 from);

    void keep(SaveRecord& save) override;
    void onBuilt() override;
    void physicsStep(double dt) override;

private:
    struct Squad {
        int id = 0, remaining = 0; // goblins that are still to come
        std::string playerId;
        uint32_t hole = 0;
        double duration = 0; // seconds
        void keep(SaveRecord& save);
    };
    const Path& way(std::string_view name) const;
    std::vector<GoblinBurrow*> holes() const;
    GoblinBurrow* get_goblin_hole(uint32_t uid) const;
    std::vector<Goblin*> workersOf(const std::string& playerId) const;
    uint32_t freeUid() const;
    void toAll(const Call& call) const;

    void settle();
    void mineChanged() { navigator.rebuildSoon(); }
    void publish(const std::string& playerId) const;
    void sendOut(Squad& squad);
    bool callSquad(const std::string& playerId, const GoblinBurrow& hole); // whether one comes
    Goblin* place(const GoblinState& state);
    void placeHole(const GoblinHoleState& state);
    void restore(std::vector<GoblinState> states);

    // ---- from other peers ----
    void client_register_hole(std::string playerId, Vec2 position);
    void client_punch_hole(int64_t uid);
    void trigger_squad(std::string playerId, int64_t hole);
    void update_goblin(Bytes state);
    void free_goblin(int64_t uid);
    void network_update_hole(Bytes state);

    std::vector<Weak<Goblin>> goblins;
    std::vector<Squad> squads; // on the host
    std::map<std::string, std::vector<Sound*>> voices;
    double untilSettled = 0, untilMatch = 0; // seconds
};
