// A throwing blade. It bounces off walls, sticks in one, and bursts, which damages the tile there. The big
// star never bounces off, and damages several tiles.
//
// Each peer moves its own copy along the same path. Only the thrower's copy damages rock, or asks the host to
// reveal some.
#pragma once
#include "content/tarrow/tarrow3/BladeFlight.h"
#include "engine/scene/Node2D.h"
#include <functional>

class Line;
class Tarrow3;
class Tile;

class Kunai : public Node2D {
    NODE(Kunai, Node2D)
public:
    static constexpr std::string_view SCENE = "content/tarrow/tarrow3/Kunai";
    static constexpr double SPEED = 500, STAR_SPEED = 250; // pixels a second
    static constexpr int SHARPEST = 4;

    // ---- set by its thrower ----
    Weak<Tarrow3> tarrow;
    std::string playerId, teamId;
    bool charged = false; // true: the big star
    double damage = 10;
    double radius = 1; // of the star's blast, in cells
    int sharpness = 0; // number of damage upgrades, 0 to 4
    bool hasFastThrow = false;
    int shurikenLevel = 1; // level of the big star, 1 to 3
    BladeFlight flight;

    bool hasHit = false; // it sticks in something
    bool exploded = false;
    void explode();
    // Calls a function for each cell that a sonar ring of the given range passes, with its distance from the
    // middle.
    static void eachInSonar(Vec2i middle, int range, const std::function<void(Vec2i, int)>& visit);

    void onReady() override;
    void physicsStep(double dt) override;

private:
    bool isThrownHere() const;
    void fly(double dt);
    void bounce(const BladeFlight::Touch& touch);
    void stick(const BladeFlight::Touch& touch);
    void listenIntoRock(const BladeFlight::Touch& touch);
    void breakRock();
    void blink(double dt);
    void trace();
    void leaveSound(std::string_view name); // plays a sound that goes on after the blade has ended

    Vec2 thrownFrom;
    Weak<Tile> hitTile;
    double countdown = 0, phase = 0; // countdown: seconds until it bursts; phase: of its blinking
    Line* trail = nullptr;
    Node2D *blade = nullptr, *star = nullptr, *flash = nullptr, *light = nullptr;
};
