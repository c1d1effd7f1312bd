// The small life of the mine. It only looks and sounds: nothing in the run knows of it. Each machine lets its
// own copies live, with the same dice. `Critters` brings them.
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
    Vec2 lifetimes{10, 20}; // it draws between them; seconds

    int64_t UID = 0; // and the seed of its dice
    Vec2i cell;      // of the tile that it belongs to
    int dropId = -1; // what it is after
    void init();     // it stands in the mine: here it begins

    virtual Vec2 place() const { return globalPosition(); }
    bool isLeaving() const { return leaving; }

    void onBuilt() override;
    void physicsStep(double dt) override;

protected:
    virtual void begin() {}
    virtual void live(double /*dt*/) {}
    virtual void timeUp() { leave(); }
    void leave(); // once; if it has a way to disappear, it is seen
    void play(std::string_view animation, double speed = 1);
    void sound(std::string_view name);
    bool isTarrowWithin(double distance) const;
    bool isDisturbed() const { return isTarrowWithin(shyness); }
    bool hasTile() const;

    Random dice;
    AnimatedSprite* body = nullptr;

private:
    double left = 1; // seconds
    bool leaving = false, begun = false;
};

class CaveCritterEyes : public Critter { // beside ore that nobody has taken
    NODE(CaveCritterEyes, Critter)
protected:
    void begin() override;
    void live(double dt) override;
};

class CaveWorm : public Critter { // out of the rock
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
    void change_state(State next);
    void lookForTarget();
    void walk(Vec2 way, double speed, double dt);
    void die();
    Weak<Carryable> target;
    Vec2 target_position, target_origin, starting_position, direction;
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
    double cooldown = 0, walktime = 0, way = 1; // seconds; to the right
};
