// The first world behind the title: while the clouds drift, somebody brings ore home through the mine below, again
// and again, and now and then something flies past in the distance.
#pragma once
#include "engine/render/Sprite.h"

class AnimatedSprite;
class Line;

class Dusk : public Node2D {
    NODE(Dusk, Node2D)
public:
    void onBuilt() override;
    void frame(double dt) override;

private:
    struct Moment {
        Vec2 place;
        const char* look; // the animation on the way to the next one
    };
    static Moment at(double time); // of the round

    void showMiner();
    void showLoad();
    void showFlock();

    double time = 0;
    Sprite* clouds = nullptr;
    Node2D *miner = nullptr, *flock = nullptr;
    AnimatedSprite* body = nullptr;
    std::vector<Node2D*> load;
    std::vector<Line*> ropes;
};
