// The land around a team's Kolv: its backdrop, the paths on which monsters walk, the points between which
// they fly, its weather and its sound.
//   int number = world->getPathIndex("walk_medium", "left");   // of the path with the fewest monsters
//   Path* path = world->getPaths("walk_medium", "left")[number];
//   world->assignPathOccupation("walk_medium", path, monster);
//
// Peers refer to paths and points by their index, so new ones have to be added at the end of the scene.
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
    static Worldd* of(std::string_view teamId); // none if the team has no land
    std::string teamId;
    bool showsGags = true; // false: no joke before the landing; set it before adding the land

    ParallaxBG* createNewParallaxBG() const; // a copy for one player's view
    Vec2 getKolvPosition() const;            // in the coordinates of the whole level
    FlyerPaths* getFlyerPathProvider() const;
    AmbienceFade* ambience() const;
    WeatherSystem* weather() const; // none if the land is only a picture
    void addBackgroundHub(Node* hub);
    void kolvImpact(); // ends the landing joke when the Kolv comes down

    // ---- paths by kind of motion, "walk_medium" or "walk_large", and side, "left" or "right" ----
    using Text = std::string_view;
    std::vector<Path*> getPaths(Text moveType, Text side) const;
    int getPathIndex(Text moveType, Text side) const; // of the path with the fewest monsters; -1: none
    Path* getPath(Text moveType, Text side) const;
    // Sorted by the number of monsters, the highest first.
    std::vector<Path*> getDefensivePaths(Text moveType, Text side) const;
    void assignPathOccupation(Text moveType, Path* path, Occupant* monster);
    void freePathOccupation(Text moveType, Path* path, Occupant* monster);
    // Takes the path with the fewest monsters, until this monster dies.
    Path* assignRandomPath(Text moveType, Text side, Occupant* monster);
    // Moves the starting places of monsters nearer, to at most this distance from the Kolv.
    void bringNearer(Text side, double reach);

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
