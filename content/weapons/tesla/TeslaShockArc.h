// A line of lightning that jitters between two places or two monsters, with small side arcs.
//   TeslaShockArc::between(from, to, 0.4); // lasts 0.4 seconds
#pragma once
#include "content/kolv/Foes.h"
#include "engine/render/Line.h"

class TeslaShockArc : public Line {
    NODE(TeslaShockArc, Line)
public:
    Signal<> removed;
    double arcNoiseX = 0.03, arcNoiseY = 0.03, midPointDistance = 15, midPointNoise = 0.3,
           jitterInverval = 0.05;
    Vec2 from, to;
    double lifetime = -1; // seconds; -1: until it is removed
    bool visual = false;  // only for show: without monsters, and both ends may be the same place
    std::vector<Weak<TeslaShockArc>> subArcs;

    static void between(Vec2 from, Vec2 to, double seconds);
    void init(Vec2 from, Vec2 to);
    void setOriginMonster(Hittable* monster) { originMonster = monster; }
    void setTargetMonster(Hittable* monster) { targetMonster = monster; }
    void arc(bool jitter = false, bool bindToMonsters = false);
    void remove();
    void frame(double dt) override;

private:
    Vec2 jittered(Vec2 point) const;
    void branch(size_t drawn);
    Weak<Hittable> originMonster, targetMonster;
    double age = 0, sinceJitter = 0;
    bool subArc = false;
};
