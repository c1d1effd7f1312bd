#include "content/tarrow/tarrow3/KunaiTrajectoryPredictor.h"
#include "engine/render/Line.h"
#include "engine/render/Sprite.h"
#include "systems/style/Style.h"

REGISTER(KunaiTrajectoryPredictor, c) {}

namespace {
constexpr double HIT_SIZE = 1, HIT_WIDTH = 2, V_SIZE = 4, LINE_WIDTH = 1.3, OPACITY = 0.4;
constexpr int DRAW_ORDER = 20; // in front of rock and drops
} // namespace

void KunaiTrajectoryPredictor::updatePrediction(Vec2 from, Vec2 velocity) {
    BladeFlight flight{.place = from, .velocity = velocity};
    double way = BladeFlight::KUNAI_MAX_DISTANCE;
    hitPoint.reset();
    turns.clear();
    while (way > 0) {
        Vec2 incoming = flight.velocity.normalized();
        auto touch = flight.advance(way);
        if (!touch) break;
        if (touch->glances)
            turns.push_back({flight.place, incoming, flight.velocity.normalized()});
        else
            hitPoint = flight.place;
    }
    for (auto& child : children()) static_cast<Node2D*>(child.get())->hide();
    for (size_t i = 0; i < turns.size(); ++i) {
        auto& [place, in, out] = turns[i];
        mark(i + 1, LINE_WIDTH, place)->points = {in * -V_SIZE, {}, out * V_SIZE};
    }
    if (hitPoint) mark(0, HIT_WIDTH, *hitPoint)->points = {{-HIT_SIZE, 0}, {HIT_SIZE, 0}};
}

// Shows one mark on the blade's predicted way, and creates it if necessary. Mark 0 is a dash where the blade
// will stick. The others are V-shaped, and show where it will bounce off.
Line* KunaiTrajectoryPredictor::mark(size_t number, double width, Vec2 place) {
    while (children().size() <= number) {
        auto line = make<Line>();
        line->setStandsAlone(true);
        line->colour = Colour::WHITE.withAlpha(OPACITY);
        line->setDrawOrder(DRAW_ORDER);
        auto frame = line->add(make<Sprite>());
        frame->setTexture(Texture::load(children().empty() ? "content/tarrow/tarrow3/mark_stick"
                                                           : "content/tarrow/tarrow3/mark_glance"));
        Style->init(line);
        add(line);
    }
    auto line = static_cast<Line*>(children()[number].get());
    line->width = width;
    line->setPosition(place);
    line->show();
    return line;
}
