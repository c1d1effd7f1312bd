// One bolt of lightning. It flashes, twitches, fades and ends by itself, even if its emitter is gone. It
// builds its triangles once a frame, so that hundreds can exist at the same time.
#pragma once
#include "engine/render/Canvas.h"
#include "engine/render/Drawn.h"

class Arc : public Drawn {
    NODE(Arc, Drawn)
public:
    std::vector<Vec2> points; // relative to the bolt, which runs along x
    Colour lightColor, darkColor;
    double darkColorMod = 0.1, alphaMod = 1, ttlFactor = 1;
    bool fork = false;

    void onEnter() override;
    void frame(double dt) override;
    std::optional<Rect> extent() const override { return covered; }
    void draw(Canvas& canvas) const override { canvas.triangles({}, corners, indices); }

protected:
    struct Flash {
        double dark, light; // seconds until the bolt gets dark, and light again, if ttlFactor is 1
    };
    virtual Flash flash() const { return {0.05, 0.1}; }
    virtual bool hasEnds() const { return true; } // true: both ends glow; of a fork only the first one
    virtual void twitch(double dt);
    double age = 0;

private:
    void build();
    void addGlow(Vec2 at, double size, Colour colour);

    double width = 1, startSize = 1, endSize = 1;
    std::vector<float> kinks; // sideways offsets halfway between two points
    Rect covered;
    std::vector<Canvas::Corner> corners;
    std::vector<uint16_t> indices;
};

// A bolt along a curved trail. It jitters, and slowly gets straighter.
class ArcFollow : public Arc {
    NODE(ArcFollow, Arc)
public:
    void onEnter() override;

protected:
    Flash flash() const override { return {0.02, 0.05}; }
    bool hasEnds() const override { return false; }
    void twitch(double dt) override;

private:
    std::vector<Vec2> base; // the points without the present jitter
    bool jumped = false;
};
