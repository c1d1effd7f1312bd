// The steps of a robot's day, as the host tells them to all peers. With each one comes what the host knows of
// the robot, so that no copy goes its own way. They reach it by its number, wherever it came from.
#pragma once
#include "engine/math/Vec2.h"
#include "systems/data/SaveRecord.h"
#include <optional>

class Drillbot;

struct DrillbotSynchronizer : Saveable {
    enum class Step : uint8_t {
        Fall,
        Land,
        Work,
        Walk,
        Idle,
        Drill,
        Sleep,
        Face,   // it looks the other way by itself
        Switch, // a player has turned it around
        WakeUp,
        Scare,
        CalmDown,
        Eat,
        Appear, // out of nothing, as in a cave
        Dress   // one of a team's looks
    };
    Step step = Step::Idle;
    Vec2i direction;
    uint8_t look = 0, remainingHits = 0, remainingBuffedHits = 0;
    double speed = 1;

    void keep(SaveRecord& save) override;
    static void tell(Drillbot& drillbot, Step step);                      // the host's copy alone does
    static std::optional<DrillbotSynchronizer> heard(const Bytes& event); // none if it makes no sense
};
