// An egg in which a creature grows, turns and twitches. With `showEyes`, its three eyes open one after
// another. Bloaters carry seven eggs, breeders three, and larvae pupate in one.
//   egg->size = 0.4;                // 0 to 1
//   egg->hit();                     // makes it twitch for a while
#pragma once
#include "engine/math/Noise.h"
#include "engine/render/Drawn.h"

class Sprite;

class BloaterEgg : public Drawn {
    NODE(BloaterEgg, Drawn)
public:
    double size = 0, violence = 1;
    int offset = 1; // differs for each egg of a monster, so that they don't look alike
    bool showEyes = false;
    void hit() { violence = 10; }

    void onBuilt() override;
    void onReady() override;
    void frame(double dt) override;

private:
    struct Part {
        Sprite* sprite;
        Node2D* eye;
        Vec2 place;
        double eyeOpensAt; // size of the egg at which the eye opens
    };
    void move(Part& part, int number);
    Node2D* center = nullptr;
    std::vector<Part> parts;
    double time = 0;
    Noise noise;
};
