// A small robot that digs by itself: it walks, drills what is in its way, and sleeps once its strength is
// used up. Players wake it, turn it around, carry it to another place or feed it. The host decides what the
// robot does, and all peers follow.
#pragma once
#include "content/drop/treat/Treat.h"
#include "content/gadgets/drillbot/DrillbotSynchronizer.h"
#include "content/shared/Carryable.h"
#include "content/shared/SharedUse.h"

class AnimatedSprite;
class RayNode;
class ResourceGrabber;
class Tile;

class Drillbot : public Carryable, public SharedUse, public LuredByTreats {
    NODE(Drillbot, Carryable)
public:
    enum State : uint8_t { WORKING, FALLING, SLEEPING, SCARED, CARRIED, LANDING };
    enum WorkingState : uint8_t { NONE, IDLING, WALKING, DRILLING };
    using Step = DrillbotSynchronizer::Step;

    State state = SLEEPING;
    WorkingState workingState = NONE; // what it does in the state WORKING
    Vec2i direction = Vec2i::LEFT;    // LEFT or RIGHT
    uint8_t look = 0;                 // number among its team's robots, from 1; 0 until it has one
    uint8_t remainingHits = 0, remainingBuffedHits = 0;
    double speed = 1;              // a treat raises it
    double remainingSleepTime = 1; // seconds
    std::string wokenBy;           // the player who woke it last

    void setDirection(Vec2i direction); // called on the host
    void fadeIn() { DrillbotSynchronizer::tell(*this, Step::Appear); }

    // ---- an arrow beside players who carry a treat, which points to the robot ----
    void showNavigationArrow(Tarrow* tarrow) override;
    void hideNavigationArrow(Tarrow* tarrow) override;

    // ---- steered by a player in a trial scene: see DrillbotSteering.cpp ----
    bool playerControlled = false;
    Vec2 moveDirectionInput;
    void asPlayerControlled() { playerControlled = true; }
    void startInput(const std::string& playerId);
    void setDrillDown(bool on) { drillsDown = on; }
    bool jump(); // true if it has left the ground

    bool canUse(Tarrow* tarrow, int what) const override;
    void pressed(Tarrow* tarrow, int what) override;
    void refused(Tarrow* tarrow, int what) override;
    void used(Tarrow* tarrow, int what) override;
    bool useHold(Tarrow*) override { return false; }
    void onCarried(Carrier* carrier) override;
    void onDropped(Carrier* carrier) override;
    void onDropEvent(const Bytes& event) override;
    void keep(SaveRecord& save) override;
    void onBuilt() override;
    void onReady() override;
    void onLeave() override;
    void setTeam(const std::string& team) override;
    void tick(double dt) override;
    void frame(double dt) override;

private:
    int amount() const; // how often it can hit rock before it gets tired
    void setAmount(int now, int before);
    void eat();

    // ---- the host decides ----
    bool rests() const { return state == SLEEPING || state == SCARED; }
    void tell(Step step) { DrillbotSynchronizer::tell(*this, step); }
    void feelGround(double dt);
    bool isLevel() const;
    double fallSpeed() const;
    void turnUpright();
    void work(double dt);
    void walk();
    void stand(double dt);
    void strike(Tile& tile);
    void fall();
    void steer();
    void steerInTheAir();

    // ---- every peer follows ----
    void take(Step step);
    void enter(State now);
    bool spendHit(); // false if none was left
    void dress();
    void face();
    void showState();
    void setShapes();
    void showFrame(int frame);
    void animationEnded();
    void sound(const char* name) const;

    AnimatedSprite* sprite = nullptr;
    RayNode *bottomRay = nullptr, *drillRay = nullptr;
    ResourceGrabber* treatArea = nullptr;
    struct Arrow {
        Weak<Tarrow> tarrow;
        Weak<Node2D> sign;
    };
    std::vector<Arrow> arrows;
    double cooldown = 0, hitCooldown = 0;
    double stableTime = 0; // seconds that it has stood level on the ground; negative: that it hasn't
    double stuckTime = 0;  // seconds in front of rock that it can't drill
    // The `Step` that this machine showed at once for its player's press, before the host has answered.
    std::optional<Step> foreseen;
    bool isAnswered = false; // the host has accepted the press: the next `Step` that it sends is the result
    bool wasGoingDown = false, wakingUp = false, drillsDown = false;
};
