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
    int getID() const { return number; } // in its pool

    void begin(Vec2 position);                               // a new trail, torn in a way of its own
    void linger(double wait, double seconds);                // thick at once, then so long until it is gone
    void dissolve(double seconds, Way way);                  // from now on
    void follow(Vec2 position, double spacing, size_t most); // the oldest points go

private:
    Weak<Tween> fading;
    int number = -1;
};

class BulletSmokeManager : public Node2D {
    NODE(BulletSmokeManager, Node2D)
public:
    static BulletSmokeManager& get();    // of this world
    BulletSmoke* getPooledBulletSmoke(); // the one that came back last, or a new one
    void returnBulletSmokeToPool(BulletSmoke* smoke);

private:
    std::vector<int> returned; // numbers of those that nobody uses; each is also its place among the children
};
