#include "content/tarrow/tarrow3/KunaiTrajectoryPredictor.h"
#include "engine/render/Line.h"

REGISTER(KunaiTrajectoryPredictor, c) {}

namespace {
constexpr double HIT_SIZE = 1, HIT_WIDTH = 2, V_SIZE = 4, V_WIDTH = 1.3, OPACITY = 0.4;
} // namespace

void KunaiTrajectoryPredictor::update_prediction(Vec2 from, Vec2 velocity) {
    BladeFlight flight{.place = from, .velocity = velocity};
    double way = BladeFlight::MAX_DISTANCE;
    hit_point.reset();
    turns.clear();
    while (way > 0) {
        Vec2 incoming = flight.velocity.normalized();
        auto touch = flight.advance(way);
        if (!touch) break;
        if (touch->glances)
            turns.push_back({flight.place, incoming, flight.velocity.normalized()});
        else
            hit_point = flight.place;
    }
    for (auto& child : children()) static_cast<Node2D*>(child.get())->hide();
    for (size_t i = 0; i < turns.size(); ++i) {
        auto& [place, in, out] = turns[i];
        mark(i + 1, V_WIDTH)->points = {place - in * V_SIZE, place, place + out * V_SIZE};
    }
    if (hit_point)
        mark(0, HIT_WIDTH)->points = {*hit_point - Vec2(HIT_SIZE, 0), *hit_point + Vec2(HIT_SIZE, 0)};
}

// The first one is the dash.
Line* KunaiTrajectoryPredictor::mark(size_t number, double width) {
    while (children().size() <= number) {
        auto line = make<Line>();
        line->setStandsAlone(true);
        line->colour = Colour::WHITE.withAlpha(OPACITY);
        add(line);
    }
    auto line = static_cast<Line*>(children()[number].get());
    line->width = width;
    line->show();
    return line;
}
