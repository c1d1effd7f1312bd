// The head of a drill: it detects the tile ahead, drills through it, and goes on to the next cell. Every peer
// moves its own copy; only the host's copy damages tiles.
#pragma once
#include "engine/scene/Node2D.h"
#include "systems/data/SaveRecord.h"

class AnimatedSprite;
class Sound;
class Tile;

class TileToucher : public Node2D {
    NODE(TileToucher, Node2D)
public:
    Vec2i direction = Vec2i::DOWN;
    bool large = true; // a large head smokes, and drills unbreakable rock, too
    std::string teamId;
    double timePerTile = 6; // seconds for the softest tile

    struct Motion {
        Vec2 position;
        double cooldown = 0;                        // seconds until the next hit
        double moveSpeed = 0, drillSpeed = 0;       // shares of the full speed, 0 to 1
        double drillOffset = 0;                     // pixels that the head has sunk into its tile
        bool didDrill = false;                      // the head has damaged the tile ahead
        bool passThroughIndestructibleRock = false; // set for a new head, which starts in such rock
        void keep(SaveRecord& save);
    };
    Motion motion() const;
    void setMotion(const Motion& motion);
    void wait(double seconds) { state.cooldown = std::max(state.cooldown, seconds); }
    bool isBlocked() const { return blocked; } // true in front of rock that it can't drill
    Signal<> tileDestroyed;

    void onBuilt() override;
    void physicsStep(double dt) override;

private:
    double value(std::string_view key, double otherwise) const;
    bool canDrill(const Tile& tile) const;
    void push(double distance) { setPosition(position() + Vec2(direction) * distance); }
    void move(double speed, double dt);
    void drill(Tile& tile);
    void showWork(bool touches);

    Motion state; // without the position, which is the node's own
    bool blocked = false, bites = false;
    AnimatedSprite* sprite = nullptr;
};
