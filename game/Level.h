// The level that runs, and what belongs to it.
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
    int64_t levelSeed = -1;           // of the mine
    std::shared_ptr<Loadout> loadout; // always one
    std::vector<std::string> teams;   // in the order of their Kolvs
    std::map<std::string, Weak<Kolv>, std::less<>> kolvsByTeamId;
    std::map<std::string, Weak<Node2D>, std::less<>> worldsByTeamId;
    std::map<std::string, Weak<Node>, std::less<>> monstersByTeamId;
    Weak<Map> map;
    Weak<Node> mode;
    Weak<RunStage> stage;
    Weak<Viewports> viewports; // the players' views, and the world in them
    Weak<Drops> drops;
    std::vector<std::string> fullscreenTutorials; // each is for one player of this machine
    bool initialized = false;                     // views and HUDs are there

    void clear(); // the level has ended; teams, loadout and seed stay
    void moveHudOut() const;
    void immediateMoveOut() const; // of the HUDs, without sliding
    void moveHudIn() const;

    void setSeed(int64_t seed) { seed == -1 ? randomizeSeed() : void(levelSeed = seed); }
    Kolv* getKolv(std::string_view teamId) const;               // none while the team has none
    std::optional<Vec2> placeOf(std::string_view teamId) const; // of its Kolv
    const MapData* mine() const;                                // none before it is laid out
    // A new instance for each HUD of that player or team; an empty id means all.
    void addHudElement(const std::string& scene, std::string_view teamOrPlayerId) const;
    // Offers a hint to the players concerned, once the level stands; the node is what it talks about.
    void addTutorial(Node* parent, const std::string& id, const std::string& teamOrPlayerId);
    void activateTutorials() const;
    void deactivateTutorials() const;
    int difficulty(std::string_view teamId = "map") const; // 0 unless the loadout says so
    void randomizeSeed() { levelSeed = Program::current->random.whole(); }

    void onBuilt() override;
    void onEnter() override;
};

inline Service<LevelService> Level;
