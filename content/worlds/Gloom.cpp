// Darkness on both sides of a land during a wave. It hides the places where monsters appear, also in very
// wide views.
#include "content/worlds/Worldd.h"
#include "game/GameWorld.h"

class Gloom : public Node2D {
    NODE(Gloom, Node2D)
public:
    void frame(double dt) override {
        constexpr double FADE_SECONDS = 2;
        auto land = as<Worldd>(parent());
        bool isNight = land && !GameWorld->won && !GameWorld->lost &&
                       bool(Data->ofOr(land->teamId, ".monsters.wavepresent", false));
        setOpacity(clamp(opacity() + (isNight ? dt : -dt) / FADE_SECONDS, 0, 1));
        setVisible(opacity() > 0);
    }
};
REGISTER(Gloom, c) {}
