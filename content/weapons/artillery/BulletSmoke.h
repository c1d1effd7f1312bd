// The trail of smoke behind a shot. Bullets are many and short-lived, so they borrow theirs from a pool.
//   smoke = BulletSmokeManager::get().getPooledBulletSmoke();
//   smoke->begin(position());
//   smoke->follow(position(), 15, 10);                    // each step
//   BulletSmokeManager::get().returnBulletSmokeToPool(smoke);
#pragma once
#include "engine/render/Line.h"
#include "engine/scene/Tween.h"

class BulletSmoke : public Line {
    NODE(BulletSmoke, Line)
public:
    void init(int id) { number = id; }
    int getID() const { return number; } // number in its pool

    void begin(Vec2 position);                // begins a new trail with its own random shape
    void linger(double wait, double seconds); // thick for `wait` seconds, then it dissolves
    void dissolve(double seconds, Way way);   // starts to dissolve at once
    // Leads the trail on to `position`. Its points are `spacing` pixels apart, and only the newest `most` of
    // them are kept.
    void follow(Vec2 position, double spacing, size_t most);

private:
    Weak<Tween> fading;
    int number = -1;
};

class BulletSmokeManager : public Node2D {
    NODE(BulletSmokeManager, Node2D)
public:
    static BulletSmokeManager& get();    // the manager of this world
    BulletSmoke* getPooledBulletSmoke(); // reuses a trail, or makes a new one
    void returnBulletSmokeToPool(BulletSmoke* smoke);

private:
    std::vector<int> returned; // numbers of unused trails, which are also their indices among the children
};
