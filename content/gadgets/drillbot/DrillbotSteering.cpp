// How a player steers a robot in the trial scene DrillbotTrial.
#include "content/gadgets/drillbot/Drillbot.h"
#include "content/gadgets/drillbot/DrillbotInputProcessor.h"
#include "game/Tarrows.h"

namespace {
constexpr double TIRELESS_HITS = 250, JUMP_IMPULSE = 280, PUSH_IMPULSE = 3, DRILLING_IMPULSE = 2,
                 BRAKE_SHARE = 0.2;
} // namespace

void Drillbot::startInput(const std::string& playerId) {
    Tarrow* tarrow = Tarrows->getTarrow(playerId);
    auto input = make<DrillbotInputProcessor>();
    input->drillbot = this;
    // Without a Tarrow for this player, any device may steer the robot.
    input->deviceId = tarrow ? tarrow->deviceId : ANY_DEVICE;
    input->integrate(this);
}

bool Drillbot::jump() {
    if (!isLevel()) return false;
    // Negative y is up. The push shrinks with gravity: at a gravityScale of 0.5 it is 140.
    impulse({0, -JUMP_IMPULSE * gravityScale});
    return true;
}

// Refills the hits with each call, so that they don't run out while a player steers. Without a
// direction it brakes: at a horizontal velocity of 100 the impulse is -20. Up and down count only
// as far as gravity is reduced: not at all at a gravityScale of 1, fully at 0.
void Drillbot::steer() {
    remainingHits = uint8_t(TIRELESS_HITS);
    Vec2 way = moveDirectionInput;
    if (way == Vec2()) return impulse({velocity().x * -BRAKE_SHARE, 0});
    if (way.x != 0) setDirection(way.x > 0 ? Vec2i::RIGHT : Vec2i::LEFT);
    double push = workingState == DRILLING ? DRILLING_IMPULSE : PUSH_IMPULSE * speed;
    impulse({way.x * push, way.y * PUSH_IMPULSE * (1 - gravityScale)});
}
void Drillbot::steerInTheAir() {
    Vec2 way = moveDirectionInput;
    if (way == Vec2())
        impulse({velocity().x * -0.04, 0});
    else
        impulse({way.x * 2, way.y * 2 * (1 - gravityScale)});
}
