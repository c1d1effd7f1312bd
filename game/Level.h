// Access to all parts of the running level.
#pragma once
#include "engine/scene/Node2D.h"
#include "engine/scene/Service.h"
#include <map>
#include <optional>

class Drops;
class Kolv;
class Map;
class MapData;
class RunStage;
class Viewports;
struct Loadout;

class LevelService : public Node {
    NODE(LevelService, Node)
public:
    int64_t levelSeed = -1;           // random seed of the mine
    std::shared_ptr<Loadout> loadout; // never nullptr
    std::vector<std::string> teams;   // in the order of their Kolvs
    std::map<std::string, Weak<Kolv>, std::less<>> kolvsByTeamId;
    std::map<std::string, Weak<Node2D>, std::less<>> worldsByTeamId;
    std::map<std::string, Weak<Node>, std::less<>> monstersByTeamId;
    Weak<Map> map;
    Weak<Node> mode;
    Weak<RunStage> stage;
    Weak<Viewports> viewports; // the players' views, and the world in them
    Weak<Drops> drops;
    // Ids of the full-screen hints that a player of this machine has already got. The other players here
    // don't get them.
    std::vector<std::string> fullscreenTutorials;
    bool initialized = false; // true once views and HUDs exist

    void clear(); // forgets the ended level, but not teams, loadout and seed
    void moveHudOut() const;
    void immediateMoveOut() const; // hides the HUDs without sliding
    void moveHudIn() const;

    void setSeed(int64_t seed) { seed == -1 ? randomizeSeed() : void(levelSeed = seed); }
    Kolv* getKolv(std::string_view teamId) const;               // nullptr if the team has none
    std::optional<Vec2> placeOf(std::string_view teamId) const; // place of the team's Kolv
    const MapData* mine() const;                                // the mine's cells; nullptr without a map
    // Adds an instance of the scene to each HUD of this player or team; "" means all.
    void addHudElement(const std::string& scene, std::string_view teamOrPlayerId) const;
    // Offers a hint to a player or team once the level is complete. It is about the node `parent`.
    void addTutorial(Node* parent, const std::string& id, const std::string& teamOrPlayerId);
    void activateTutorials() const;
    void deactivateTutorials() const;
    int difficulty(std::string_view teamId = "map") const; // 0 if the loadout doesn't set it
    void randomizeSeed() { levelSeed = Program::current->random.whole(); }

    void onBuilt() override;
    void onEnter() override;
};

inline Service<LevelService> Level;
