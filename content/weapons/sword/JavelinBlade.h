// A blade that the sword has thrown. It pierces monsters until its strength is used up, halts for a moment in
// each, and breaks in the last one. All peers move their own copies; the sword handles the hits.
//   javelin->setCollisionShapes(bladeShape, arrowShape, true); // true: with an arrow head
//   javelin->takeParts({sprite, arrowLeft, arrowRight});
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
    Weak<PrimaryWeapon> sword; // the sword that threw it
    double remainingPierceDamage = 0;

    void setCollisionShapes(const Shape& bladeCollisionShape, const Shape& arrowHead, bool hasArrowHead);
    void takeParts(std::initializer_list<const Node2D*> parts); // copies the visible parts of the blade
    void addBomb(Sprite* bomb);

    void onBuilt() override;
    void onReady() override;
    void physicsStep(double dt) override;

private:
    double real(std::string_view key) const;
    void pierce(Hittable* monster);
    void breakIn(Hittable* monster);

    std::vector<int64_t> piercedMonsters; // UIDs
    double hitSlowdown = 0;               // share of `hitTimer` for which the blade stands still after a hit
    Vec2 startPosition;
    Area* hitArea = nullptr;
    Timer* hitTimer = nullptr;
    Sprite* bomb = nullptr;
};

class JavelinPieces : public Node2D {
    NODE(JavelinPieces, Node2D)
public:
    void start(Vec2 pos, double rot); // position and rotation in the world
};
