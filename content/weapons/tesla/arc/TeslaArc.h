// Emitters of lightning, without damage. Each bolt is a separate node in the world, which doesn't move with
// the emitter. `TeslaArc` creates bolts from its own position to its target, `ArcGroupFollow` along its own
// trail.
//   arc->strike(from, to);     // one bolt at once
//   BlastArc: { class: TeslaArc, onlyManualSpawn: true }
#pragma once
#include "engine/scene/Node2D.h"
#include "systems/style/Style.h"

class Arc;

class ArcEmitter : public Node2D, public PaletteListener {
    NODE(ArcEmitter, Node2D)
public:
    // Index colours, which the palette turns into real ones.
    Colour lightColor = Colour::fromHex("78ff00"), darkColor = Colour::fromHex("083500");
    double darkColorAlpha = 1, arcTtlFactor = 1;
    // The higher these are, the fewer bolts; `spawnInterval` is in seconds.
    double spawnInterval = 0.2, randomInterval = 0.7;
    double arcIntensity = 1, arcWildness = 70; // size of its waves; random spread
    double extraPower = 1;                     // brightness
    Vec2 target;                               // position in the world
    void updateStyleColor() override;
    void onEnter() override;

protected:
    void place(Arc* bolt, bool fork) const; // adds the bolt to the world
    void pass(double dt);
    bool isTime(); // true, at random, if it is time for another bolt
    Colour styledLightColor, styledDarkColor;
    // Phases of two oscillations, with periods of a tenth of a second and of a second.
    double time = 0, bendTime = 0;

private:
    double waited = 0;
};

class TeslaArc : public ArcEmitter {
    NODE(TeslaArc, ArcEmitter)
public:
    bool spawnSparksAtImpact = false, onlyManualSpawn = false, showEndFork = true;
    Vec2 forkSpawnArea{0, 20};
    double baseCurvature = 1, randomCurvature = 0.3, impactRadius = 6;

    void forceCreateArc();
    void strike(Vec2 from, Vec2 to);
    void createArc(Vec2 pos, Vec2 tar, bool fork = false);
    void frame(double dt) override;

private:
    double curvature = 0;
};

class ArcGroupFollow : public ArcEmitter {
    NODE(ArcGroupFollow, ArcEmitter)
public:
    ArcGroupFollow() { arcIntensity = 2, arcWildness = 30; }
    bool useGlobalPos = true, timeBaseSpawn = false;
    int lengthBasedSpawnThreshold = 8, maxPoints = 30;
    double interval = 20, pointDieSpeed = 0.05; // pixels between points; seconds until a point is removed
    Vec2 spawnArea{3, 3};
    std::vector<Vec2> targetHistory; // trail of positions, the newest first

    void createArc(std::vector<Vec2> points, bool fork = false);
    void onBuilt() override;
    void frame(double dt) override;

private:
    void cut(double least, double most); // shortens the trail to a random share of its length
    double sinceLoss = 0;
};

// Moves a trail of lightning from one place to another, once.
class ArcFollowOneShot : public Node2D {
    NODE(ArcFollowOneShot, Node2D)
public:
    Vec2 start, target;
    double speed = 1; // factor for the time that this takes: 2 is half as fast
    void onReady() override;
};
