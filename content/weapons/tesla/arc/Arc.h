// One bolt of lightning, as an emitter has drawn it: it flashes, twitches, fades and ends, whatever happens
// to who threw it. It builds its own triangles once a picture, so that hundreds may live at the same time.
#pragma once
#include "engine/render/Canvas.h"
#include "engine/render/Drawn.h"

class Arc : public Drawn {
    NODE(Arc, Drawn)
public:
    std::vector<Vec2> points; // in its own frame, along x
    Colour lightColor, darkColor;
    double darkColorMod = 0.1, alphaMod = 1, ttlFactor = 1;
    bool fork = false;

    void onEnter() override;
    void frame(double dt) override;
    std::optional<Rect> extent() const override { return covered; }
    void draw(Canvas& canvas) const override { canvas.triangles({}, corners, indices); }

protected:
    struct Flash {
        double dark, light; // when it turns so, in lifetimes of factor 1
    };
    virtual Flash flash() const { return {0.05, 0.1}; }
    virtual bool hasEnds() const { return true; } // a glow at both
    virtual void twitch(double dt);
    double age = 0;

private:
    void build();
    void addGlow(Vec2 at, double size, Colour colour);

    double width = 1, startSize = 1, endSize = 1;
    std::vector<float> kinks; // to the side, halfway between two points
    Rect covered;
    std::vector<Canvas::Corner> corners;
    std::vector<uint16_t> indices;
};

// One along a trail: it jitters sharply and drifts to the side to which it bulges.
class ArcFollow : public Arc {
    NODE(ArcFollow, Arc)
public:
    void onEnter() override;

protected:
    Flash flash() const override { return {0.02, 0.05}; }
    bool hasEnds() const override { return false; }
    void twitch(double dt) override;

private:
    std::vector<Vec2> base; // without the jitter of the moment
    bool jumped = false;
};
