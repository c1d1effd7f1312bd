#include "content/gamemode/shared/DeliveryHud.h"
#include "engine/render/Canvas.h"
#include "game/Level.h"

REGISTER(DeliveryHud, c) {}

namespace {
constexpr double LENGTH = 60, LEFT = 3, TOP = 3, LANE = 8, HEIGHT = 5;
}

void DeliveryHud::init() {
    if (auto race = as<DeliveryRace>(Level->mode.get())) lanes = race->deliveryLanes();
    resize({12, lanes.size() > 1 ? 4.0 : 3.0});
}

void DeliveryHud::frame(double dt) {
    for (auto& lane : lanes) {
        double share = clamp(Data->ofOr(lane.key, 0).real() / lane.goal, 0, 1);
        lane.shown += (share - lane.shown) * std::min(1.0, 4 * dt);
    }
}

void DeliveryHud::draw(Canvas& canvas) const {
    auto runner = Texture::load("content/gamemode/shared/runner"),
         flag = Texture::load("content/gamemode/shared/flag");
    for (size_t i = 0; i < lanes.size(); ++i) {
        double y = TOP + double(i) * LANE, x = std::round(lanes[i].shown * (LENGTH - 4)),
               colour = lanes[i].colour * 12.0;
        drawBar(canvas, {LEFT - 1, y - 1, LENGTH + 2, HEIGHT + 2}, Fill::Edge);
        drawBar(canvas, {LEFT, y, LENGTH, HEIGHT}, Fill::Empty);
        if (x > 0) canvas.picture(runner, {LEFT, y, x, HEIGHT}, {colour, 0, 1, HEIGHT}); // the cart's trail
        canvas.picture(runner, {LEFT + x, y - 1, 8, 7}, {colour + 2, 0, 8, 7});
    }
    Vec2 size(flag->size());
    if (lanes.size() < 2) size.y -= 4; // the pole is shorter, to end in the frame
    canvas.picture(flag, {{LEFT + LENGTH - 1, TOP - 2}, size}, {{}, size});
}
