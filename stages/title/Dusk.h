// The animated background of the title: the first world with drifting clouds, and a miner who brings ore home
// again and again.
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
        const char* look; // name of the animation that shows the miner
    };
    static Moment at(double time); // `time`: seconds since the round began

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
