// Something in a thin skin that grows, turns and twitches; three eyes open late. Bloaters carry seven, and
// larvae pupate in one. Its owner is the monster above it.
//   egg->size = 0.4;                // 0 to 1
//   egg->hit();                     // it is upset for a while
#pragma once
#include "engine/math/Noise.h"
#include "engine/render/Drawn.h"

class Sprite;

class BloaterEgg : public Drawn {
    NODE(BloaterEgg, Drawn)
public:
    double size = 0, violence = 1;
    int offset = 1; // makes eggs of one owner differ
    bool show_eyes = false;
    void hit() { violence = 10; }

    void onBuilt() override;
    void onReady() override;
    void frame(double dt) override;

private:
    struct Part {
        Sprite* sprite;
        Node2D* eye;
        Vec2 place;
        double eyeOpensAt; // size
    };
    void move(Part& part, int number);
    Node2D* center = nullptr;
    std::vector<Part> parts;
    double time = 0;
    Noise noise;
};
