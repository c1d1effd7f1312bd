// The surface about a team's Kolv: its backdrop, the ways on which monsters walk to it, the points between
// which they fly, its weather and the sound of the land.
//   int number = world->getPathIndex("walk_medium", "left");   // the host chooses the emptiest and tells it
//   Path* path = world->getPaths("walk_medium", "left")[number];
//   world->assignPathOccupation("walk_medium", path, monster);
//
// Ways and points travel by their numbers: new ones go behind the others in the scene.
#pragma once
#include "content/worlds/Occupant.h"
#include "engine/scene/Path.h"
#include "systems/data/Data.h"
#include <map>

class AmbienceFade;
class FlyerPaths;
class ParallaxBG;
class WeatherSystem;

class Worldd : public Node2D, public PropertyListener {
    NODE(Worldd, Node2D)
public:
    static Worldd* of(std::string_view teamId); // none where that team has no land
    std::string teamId;
    bool showsGags = true; // tools that swap worlds clear it before the world enters the tree

    ParallaxBG* createNewParallaxBG() const; // for one player's view
    Vec2 getKolvPosition() const;            // in the world of all
    FlyerPaths* getFlyerPathProvider() const;
    AmbienceFade* ambience() const;
    WeatherSystem* weather() const; // none where a land is only a picture
    void addBackgroundHub(Node* hub);
    void kolvImpact(); // the gag has seen enough

    // ---- ways by kind of walk, "walk_medium" or "walk_large", and side, "left" or "right" ----
    using Text = std::string_view;
    std::vector<Path*> getPaths(Text moveType, Text side) const;
    int getPathIndex(Text moveType, Text side) const; // the one with the fewest monsters; -1: there is none
    Path* getPath(Text moveType, Text side) const;
    std::vector<Path*> getDefensivePaths(Text moveType, Text side) const; // where most come first
    void assignPathOccupation(Text moveType, Path* path, Occupant* monster);
    void freePathOccupation(Text moveType, Path* path, Occupant* monster);
    Path* assignRandomPath(Text moveType, Text side, Occupant* monster); // until it dies
    void bringNearer(Text side, double reach); // whence they come: no farther away than that

    void propertyChanged(const std::string&, const Value&, const Value&) override {
        updateBackgroundVisibility();
    }
    void onEnter() override;

private:
    struct Route {
        Path* path;
        Occupants occupants;
    };
    using Routes = std::vector<Route>;
    const Routes& routes(Text moveType, Text side) const;
    Route* route(Text moveType, const Path* path);
    void findPaths(const std::string& moveType, Text container);
    void chooseGag();
    void updateBackgroundVisibility();
    void claimWeatherSlots(Node* above);

    std::map<std::string, std::map<std::string, Routes, std::less<>>, std::less<>> paths;
};
