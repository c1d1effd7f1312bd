// A bulb that rises with a few pieces on its lines, lets them go in the Kolv's hall and sinks back behind the
// shaft. At the bottom it waits until the orb before it is so far ahead that all orbs are evenly spread.
#pragma once
#include "content/shared/Carrier.h"
#include "content/shared/Carryable.h"

class AnimatedSprite;
class Area;
class CarryLine;
class Lift;

class LiftOrb : public Node2D, public Carrier {
    NODE(LiftOrb, Node2D)
public:
    // The parts of an orb's round, in their order.
    enum class State : uint8_t { WAITING_UPWARDS, UPWARDS, TURNING_DOWN, DOWNWARDS, TURNING_UP };
    struct Place {
        State state = State::WAITING_UPWARDS;
        double y = 0, turning = 0; // y in pixels; turning: seconds left of a turn at the top or bottom
    };
    struct Record : Place {
        uint16_t uid = 0;
        std::vector<int> loads{}; // ids of drops, in the order in which the orb took them
        void keep(SaveRecord& save);
    };
    uint16_t uid = 0; // given by the host
    State state = State::WAITING_UPWARDS;
    Place place() const { return {state, position().y, turning}; }
    Record record() const;
    void set(const Record& record, bool isNew, int stepsAgo);
    std::vector<Weak<Carryable>> carry; // in the order in which the orb took them

    std::string carryingTeam() const override;
    void dropCarryInternal(Carryable* carryable) override;
    void letAllGo();
    void onBuilt() override;
    void onReady() override;
    void physicsStep(double dt) override;

private:
    Lift* lift() const;
    bool isSinking() const { return state == State::TURNING_DOWN || state == State::DOWNWARDS; }
    double speed() const;
    double round() const;
    double wayOf(const Place& place) const;
    Place after(double dt, Place place) const;
    void moveTo(const Place& next);
    void move(double dt);
    void go(State next);
    void startIfThereIsRoom();
    void catchDrops();
    void pull();
    void attach(Carryable* carryable);
    void release(Carryable* carryable);
    void glowTowards(double goal, double dt);

    AnimatedSprite* sprite = nullptr;
    Area* carryArea = nullptr;
    double turning = 0; // seconds left until the orb has turned round, at the top or at the bottom
    double glow = 1;    // 1 on its way up, 0 on its way down
};
