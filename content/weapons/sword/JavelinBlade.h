// A blade that the sword has thrown: it goes through all in its way until its strength is spent, stops short
// in each and leaves its pieces in the last. All peers fly their own; whose sword it was books the hits.
//   javelin->setCollisionShapes(bladeShape, arrowShape, true); // with fins
//   javelin->takeParts({sprite, leftFin, rightFin});
//   Battlefield::add(javelin);
#pragma once
#include "engine/scene/Node2D.h"

class Area;
class PrimaryWeapon;
class Shape;
class Sprite;
class Timer;
struct Hittable;

class JavelinBlade : public Node2D {
    NODE(JavelinBlade, Node2D)
public:
    std::string teamId;
    Weak<PrimaryWeapon> sword; // that threw it
    double remainingPierceDamage = 0;

    void setCollisionShapes(const Shape& bladeCollisionShape, const Shape& arrowHead, bool hasArrowHead);
    void takeParts(std::initializer_list<const Node2D*> parts); // copies of what one sees of the blade
    void addBomb(Sprite* bomb);

    void onBuilt() override;
    void onReady() override;
    void physicsStep(double dt) override;

private:
    double real(std::string_view key) const;
    void pierce(Hittable* monster);
    void breakIn(Hittable* monster);

    std::vector<int64_t> piercedMonsters; // by number
    double hit_slowdown = 0;              // for this share of the halt after a hit it stands still
    Vec2 _startPosition;
    Area* hitArea = nullptr;
    Timer* hitTimer = nullptr;
    Sprite* bomb = nullptr;
};

class JavelinPieces : public Node2D {
    NODE(JavelinPieces, Node2D)
public:
    void start(Vec2 pos, double rot); // in the world
};
