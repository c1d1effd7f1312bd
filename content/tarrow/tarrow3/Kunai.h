// A throwing blade: it glances off walls, sticks, and bursts the tile that holds it. The big star never
// glances off, and opens a whole pocket.
//
// Each peer flies its own copy from the same throw, along the same way. The thrower's alone breaks rock and
// looks into it.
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

    // ---- told by its thrower ----
    Weak<Tarrow3> tarrow;
    std::string playerId, teamId;
    bool charged = false; // the big star
    double damage = 10;
    double radius = 1; // of the star's pocket, in cells
    int sharpness = 0; // as often as it was whetted, to 4
    bool has_fast_throw = false;
    int shuriken_level = 1; // to 3
    BladeFlight flight;

    bool has_hit = false;  // it sticks
    bool exploded = false; // once
    void explode();
    // The cells that a ring of that range runs through, and how many steps from its middle.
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
    void leaveSound(std::string_view name); // it outlasts the blade

    Vec2 thrownFrom;
    Weak<Tile> hitTile;
    double countdown = 0, phase = 0; // seconds until it bursts
    Line* trail = nullptr;
    Node2D *blade = nullptr, *star = nullptr, *flash = nullptr, *light = nullptr;
};
