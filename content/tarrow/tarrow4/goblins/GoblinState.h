// The part of a goblin's state that is saved and sent to other peers.
#pragma once
#include "content/tarrow/tarrow4/goblins/SurfacePathfinding.h"
#include "systems/data/SaveRecord.h"

struct GoblinState : Saveable {
    enum State : uint8_t {
        CELLAR_WANDER,
        WALKING_TO_ENTRANCE_HOLE, // unused: goblins jump instead
        JUMPING_TO_ENTRANCE_HOLE,
        TELEPORTING, // invisible, between the cellar and a hole in the mine
        HOPPING_FROM_HOLE,
        CAVE_WANDER, // walks around in the mine
        MOVING_TO_RESOURCE,
        GRABBING,
        MOVING_TO_HOLE,
        HOPPING_TO_HOLE,
        JUMPING_FROM_ENTRANCE_HOLE,
        THROW_DELAY,
        THROWING,
        WAITING_FOR_PATH,
        DISAPPEARING, // disappears in a hole of its own
        FALLING,
        MOVING_TO_MINE_SURFACE,
        MINING,
        NAPPING,
        MOVING_TO_CELLAR_RESOURCE,
    };
    static constexpr int NO_DROP = -1;

    uint32_t UID = 0;
    std::string playerId;
    bool isSquadGoblin = false;
    int squadId = 0;
    double squadTimer = 0; // seconds until the goblin goes home

    State state = CELLAR_WANDER;
    double stateTimer = 0; // seconds until the next event in this state
    uint8_t phase = 0;     // part of a state that has several
    Vec2 spot, goal;       // positions in the world
    SurfaceType surface = FLOOR_TOP;
    bool isInCellar = true, facesLeft = false, climbsUp = true;
    int carriedResourceUid = NO_DROP;
    double wanderProgress = 0, wanderTargetProgress = 0; // place and goal: pixels along the cellar's path
    double napWanderTimer = 0;                           // seconds that the goblin walks before it sleeps
    SurfacePath path;                                    // the rest of the goblin's path

    void keep(SaveRecord& save) override;
};
