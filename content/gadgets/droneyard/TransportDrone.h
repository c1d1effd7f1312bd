// A flying pot that fetches loose ore. It flies where the dispatcher sends it and reports when it arrives.
// The host decides what follows.
#pragma once
#include "engine/scene/Node2D.h"
#include "game/Listeners.h"
#include "systems/data/SaveRecord.h"

class AnimatedSprite;
class Carryable;
class Sound;

// All that other peers and saves need to know of a drone.
struct Errand : Saveable {
    enum State : uint8_t { WAIT, PICKUP, WAIT_FOR_PATH_HOME, RETRIEVE };
    int64_t UID = 0;
    State state = WAIT;
    Vec2 position, velocity;
    double cooldown = 0, baseSpeed = 50; // seconds of rest; pixels a second
    std::vector<std::string> cargo;      // types of ore; a pack contains several
    int deliveredResources = 0;          // number of completed deliveries
    int targettedDrop = -1;              // id of the drop that it is to fetch; -1: none
    std::vector<Vec2> currentPath;
    Vec2 targetSpot; // where it delivers its load, after the last point of the path
    void keep(SaveRecord& save) override;
};

class TransportDrone : public Node2D, public LossListener {
    NODE(TransportDrone, Node2D)
public:
    double retrieveSpeedMod = 0.6; // factor for the speed while it is loaded

    std::string teamId;
    Errand errand;
    Vec2 berth;                    // where it waits while it is at home
    void take(const Errand& next); // follows an errand that the host has sent
    Errand now() const;            // the errand with the drone's present position and speed
    bool isLoaded() const { return !errand.cargo.empty(); }
    static bool canTransport(const Carryable* drop);

    // Events after which the drone needs a new task. The dispatcher listens to them on the host only.
    Signal<> dropPickedUp, dropRetrieved, stoppedTargetingDrop, requestPathHome;
    virtual double speedAfter(int /*deliveries*/) const { return errand.baseSpeed; }

    void onGameLost() override { hide(), setStill(true); }
    void onBuilt() override;
    void onReady() override;
    void physicsStep(double dt) override;

private:
    void rest(double dt);
    void approachDrop(double dt);
    bool followPath(double dt);
    bool reach(Vec2 spot, double speed, double dt);
    void move(Vec2 way, double speed, double dt);
    void showWay(Vec2 way);
    void play(std::string_view way);
    void showCargo();

    // About 1, different for each drone: a factor for its animation, and for its speed near its goal.
    double speedMod = 1;
    // Bonuses for the direction that is shown, so that the picture doesn't flicker on diagonal ways.
    double verticalBias = -0.1, horizontalBias = 0;
    size_t currentPathIndex = 0;
    AnimatedSprite *sprite = nullptr, *claw = nullptr;
    Node2D* cargo = nullptr;
    Sound* movement = nullptr;
};
