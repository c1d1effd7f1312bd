// The small life of the mine. It is only seen and heard, and never changes the run. Each machine simulates
// its own copies with the same random seed. `Critters` creates them.
#pragma once
#include "engine/math/Random.h"
#include "engine/scene/Node2D.h"

class AnimatedSprite;
class Carryable;
class Map;

class Critter : public Node2D {
    NODE(Critter, Node2D)
public:
    double shyness = 50;    // a Tarrow nearer than that disturbs it; pixels
    Vec2 lifetimes{10, 20}; // seconds: the shortest and the longest

    int64_t UID = 0; // also the seed of its random numbers
    Vec2i cell;      // the tile that it belongs to
    int dropId = -1; // the drop that it wants to eat
    void init();     // called once its position in the mine is set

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

class CaveCritterEyes : public Critter { // eyes that blink beside ore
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

class Roach : public Critter { // nibbles at ore, and runs home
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
