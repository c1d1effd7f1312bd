// A change of a robot's behaviour, as the host tells it to all peers. It also contains the robot's direction,
// look, remaining hits and speed, so that the copies stay alike.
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
        Face,   // the robot turns around, by itself or as its player steers it
        Switch, // a player beside the robot has turned it around
        WakeUp,
        Scare,
        CalmDown,
        Eat,
        Appear, // grows out of nothing, as robots from a cave do
        Dress   // shows the pictures that belong to its `look`
    };
    Step step = Step::Idle;
    Vec2i direction;
    uint8_t look = 0, remainingHits = 0, remainingBuffedHits = 0;
    double speed = 1;

    void keep(SaveRecord& save) override;
    static void tell(Drillbot& drillbot, Step step);                      // does nothing on clients
    static std::optional<DrillbotSynchronizer> heard(const Bytes& event); // none if the event is invalid
};
