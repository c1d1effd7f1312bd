// Critters are small animals in the mine. Players only see and hear them: they never change the run. Each
// machine simulates its own copies, with the same random seeds. `Critters` creates them.
#pragma once
#include "engine/math/Random.h"
#include "engine/scene/Node2D.h"

class AnimatedSprite;
class Carryable;
class Map;

class Critter : public Node2D {
    NODE(Critter, Node2D)
public:
    double shyness = 50;    // pixels: a Tarrow that comes nearer disturbs the critter
    Vec2 lifetimes{10, 20}; // seconds: the shortest and the longest

    int64_t UID = 0; // also the seed of its random numbers
    Vec2i cell;      // cell of the tile at which it appeared
    int dropId = -1; // UID of the drop beside which it appeared; -1: none
    void init();     // must be called after its position in the mine is set

    virtual Vec2 place() const { return globalPosition(); }
    bool isLeaving() const { return leaving; }

    void onBuilt() override;
    void physicsStep(double dt) override;

protected:
    virtual void begin() {}
    virtual void live(double /*dt*/) {}
    virtual void timeUp() { leave(); }
    void leave(); // plays the animation "disappear", if there is one, and ends
    void play(std::string_view animation, double speed = 1);
    void sound(std::string_view name);
    bool isTarrowWithin(double distance) const;
    bool isDisturbed() const { return isTarrowWithin(shyness); }
    bool hasTile() const;

    Random dice;
    AnimatedSprite* body = nullptr;

private:
    double left = 1; // seconds left to live
    bool leaving = false, begun = false;
};

class CaveCritterEyes : public Critter { // eyes that blink in the rock beside a drop
    NODE(CaveCritterEyes, Critter)
protected:
    void begin() override;
    void live(double dt) override;
};

class CaveWorm : public Critter { // looks out of the rock
    NODE(CaveWorm, Critter)
protected:
    void begin() override;
    void live(double dt) override;
};

class Roach : public Critter { // comes out of the rock, nibbles at a drop, and runs back
    NODE(Roach, Critter)
public:
    enum State : uint8_t { SEARCH, EAT, SCATTER, DIEING };
    State state = SEARCH;
    bool scared = false;

protected:
    void begin() override;
    void live(double dt) override;
    void timeUp() override;

private:
    void changeState(State next);
    void lookForTarget();
    void walk(Vec2 way, double speed, double dt);
    void die();
    Weak<Carryable> target;
    Vec2 targetPosition, targetOrigin, startingPosition, direction;
};

class Shroomer : public Critter { // a mushroom with legs
    NODE(Shroomer, Critter)
public:
    enum State : uint8_t { HIDE, GROW, IDLE, WALK };
    State state = GROW;

protected:
    void begin() override;
    void live(double dt) override;

private:
    void animateShrunken();
    void rest();
    double cooldown = 0, walktime = 0, way = 1; // seconds; way: 1 is right, -1 is left
};
