// A flying pot that fetches loose ore. It goes where its dispatcher has sent it and tells when it is there;
// what comes of that is up to the host.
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
    double cooldown = 0, baseSpeed = 50; // seconds that it rests; pixels a second
    std::vector<std::string> cargo;      // a pack holds several
    int deliveredResources = 0;          // errands that it has ended
    int targettedDrop = -1;              // which it is after
    std::vector<Vec2> currentPath;       // it flies between these points
    Vec2 targetSpot;                     // and from the last one there
    void keep(SaveRecord& save) override;
};

class TransportDrone : public Node2D, public LossListener {
    NODE(TransportDrone, Node2D)
public:
    double retrieveSpeedMod = 0.6; // how fast it still is under a load

    std::string teamId;
    Errand errand;
    Vec2 berth;                    // where it waits, as long as it is at home
    void take(const Errand& next); // which the host has told
    Errand now() const;            // as it goes on from here
    bool isLoaded() const { return !errand.cargo.empty(); }
    static bool canTransport(const Carryable* drop);

    // Where it is told to go next; the host's copy alone is heard.
    Signal<> drop_picked_up, drop_retrieved, stopped_targeting_drop, request_path_home;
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

    double speedMod = 1; // no two fly alike
    double verticalBias = -0.1,
           horizontalBias = 0; // keep the picture from flickering between two directions on diagonal ways
    size_t currentPathIndex = 0;
    AnimatedSprite *sprite = nullptr, *claw = nullptr;
    Node2D* cargo = nullptr;
    Sound* movement = nullptr;
};
