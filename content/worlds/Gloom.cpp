// The dark at both sides of a land while monsters come: out of it they walk and fly, also where a view is so
// wide that one would see them appear.
#include "content/worlds/Worldd.h"
#include "game/GameWorld.h"

class Gloom : public Node2D {
    NODE(Gloom, Node2D)
public:
    void frame(double dt) override {
        constexpr double FALLS = 2; // seconds
        auto land = as<Worldd>(parent());
        bool isNight = land && !GameWorld->won && !GameWorld->lost &&
                       bool(Data->ofOr(land->teamId, ".monsters.wavepresent", false));
        setOpacity(clamp(opacity() + (isNight ? dt : -dt) / FALLS, 0, 1));
        setVisible(opacity() > 0);
    }
};
REGISTER(Gloom, c) {}
