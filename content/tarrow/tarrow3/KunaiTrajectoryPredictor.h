// Where a blade thrown now would go: a V wherever it would glance off, and a dash where it would stick.
#pragma once
#include "content/tarrow/tarrow3/BladeFlight.h"

class Line;

class KunaiTrajectoryPredictor : public Node2D {
    NODE(KunaiTrajectoryPredictor, Node2D)
public:
    void update_prediction(Vec2 from, Vec2 velocity);
    std::optional<Vec2> hit_point; // none: it ends in the air
    size_t bounces() const { return turns.size(); }

private:
    struct Turn {
        Vec2 place, incoming, outgoing;
    };
    Line* mark(size_t number, double width, Vec2 place);
    std::vector<Turn> turns;
};
