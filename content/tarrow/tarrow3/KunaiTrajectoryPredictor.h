// Shows the path of a blade that would be thrown now: a V at each place where it would bounce off, and a dash
// where it would stick.
#pragma once
#include "content/tarrow/tarrow3/BladeFlight.h"

class Line;

class KunaiTrajectoryPredictor : public Node2D {
    NODE(KunaiTrajectoryPredictor, Node2D)
public:
    void updatePrediction(Vec2 from, Vec2 velocity);
    std::optional<Vec2> hitPoint; // none if the blade would end in the air
    size_t bounces() const { return turns.size(); }

private:
    struct Turn {
        Vec2 place, incoming, outgoing;
    };
    Line* mark(size_t number, double width, Vec2 place);
    std::vector<Turn> turns;
};
