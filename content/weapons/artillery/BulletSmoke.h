// number in its pool
#pragma once
#include "engine/render/Line.h"
#include "engine/scene/Tween.h"

class BulletSmoke : public Line {
    NODE(BulletSmoke, Line)
public:
    void init(int id) { number = id; }
    int getID() const { return number; } // begins a new trail with its own random shape

    void begin(Vec2 position);                // thick for `wait` seconds, then it dissolves
    void linger(double wait, double seconds); // starts to dissolve at once
    void dissolve(double seconds, Way way);   // removes the oldest points if there are more than `most`
    void follow(Vec2 position, double spacing, size_t most); // the one of this world

private:
    Weak<Tween> fading;
    int number = -1;
};

class BulletSmokeManager : public Node2D {
    NODE(BulletSmokeManager, Node2D)
public:
    static BulletSmokeManager& get();    // returns the one that was given back last, or a new one
    BulletSmoke* getPooledBulletSmoke(); // numbers of unused trails; each is also the index of that child
    void returnBulletSmokeToPool(BulletSmoke* smoke);

private:
    std::vector<int> returned; // numbers of unused trails; each number is also the index of that child
};
