// The head of a drill: it feels what lies right ahead, bores through it, and goes on to the next cell. Every
// peer moves its own copy; the rock takes the host's blows alone.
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
    bool large = true; // takes on rock that nothing else breaks, and smokes
    std::string teamId;
    double timePerTile = 6; // seconds, for the softest

    struct Motion {
        Vec2 position;
        double cooldown = 0;                        // seconds
        double moveSpeed = 0, drillSpeed = 0;       // 0 to 1
        double drillOffset = 0;                     // how deep it is in its tile, pixels
        bool didDrill = false;                      // the tile ahead
        bool passThroughIndestructibleRock = false; // on its way to the height of the others
        void keep(SaveRecord& save);
    };
    Motion motion() const;
    void setMotion(const Motion& motion);
    void wait(double seconds) { state.cooldown = std::max(state.cooldown, seconds); }
    bool isBlocked() const { return blocked; } // by rock that it can't drill
    Signal<> tile_destroyed;

    void onBuilt() override;
    void physicsStep(double dt) override;

private:
    double value(std::string_view key, double otherwise) const;
    bool canDrill(const Tile& tile) const;
    void push(double distance) { setPosition(position() + Vec2(direction) * distance); }
    void move(double speed, double dt);
    void drill(Tile& tile);
    void showWork(bool touches);

    Motion state; // its position is the node's
    bool blocked = false, bites = false;
    AnimatedSprite* sprite = nullptr;
};
