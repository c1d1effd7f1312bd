// What throws lightning, for the eye alone. Each bolt is a node of its own in the world and stays where it
// was drawn. `TeslaArc` throws from where it stands to its target; `ArcGroupFollow` along the way that it has
// come.
//   arc->strike(from, to);     // one bolt at once
//   BlastArc: { class: TeslaArc, onlyManualSpawn: true }
#pragma once
#include "engine/scene/Node2D.h"
#include "systems/style/Style.h"

class Arc;

class ArcEmitter : public Node2D, public PaletteListener {
    NODE(ArcEmitter, Node2D)
public:
    // Cells of the palette.
    Colour lightColor = Colour::fromHex("78ff00"), darkColor = Colour::fromHex("083500");
    double darkColorAlpha = 1, arcTtlFactor = 1;
    double spawnInterval = 0.2, randomInterval = 0.7; // seconds; the higher, the rarer
    double arcIntensity = 1, arcWildness = 70;        // its waves, its scatter
    double extraPower = 1;                            // brightens
    Vec2 target;                                      // in the world
    void updateStyleColor() override;
    void onEnter() override;

protected:
    void place(Arc* bolt, bool fork) const; // into the world
    void pass(double dt);
    bool isTime(); // for another one, by chance
    Colour styledLightColor, styledDarkColor;
    double time = 0, bendTime = 0; // cycles of a tenth of a second and of a whole one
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
    double interval = 20, pointDieSpeed = 0.05; // pixels, seconds
    Vec2 spawnArea{3, 3};
    std::vector<Vec2> targetHistory; // the newest first

    void createArc(std::vector<Vec2> points, bool fork = false);
    void onBuilt() override;
    void frame(double dt) override;

private:
    void cut(double least, double most); // the trail, to a share of it
    double sinceLoss = 0;
};

// Leads a trail from one place to another, once.
class ArcFollowOneShot : public Node2D {
    NODE(ArcFollowOneShot, Node2D)
public:
    Vec2 start, target;
    double speed = 1;
    void onReady() override;
};
