// The pod of a teleporter. A player carries it into the mine and sets it down. From then on it brings players
// home, and players at home back to the pod. It can also attract loose ore and send it home. The host
// decides when each journey begins and ends, and all peers show it.
#pragma once
#include "content/drop/DropTarget.h"
#include "content/shared/Carryable.h"
#include "content/shared/SharedUse.h"
#include "content/tarrow/Disabler.h"

class AnimatedSprite;
class LightLineOfSight;
class TeleporterStation;

class Teleporter : public Carryable, public SharedUse, public Disabler, public DropTarget {
    NODE(Teleporter, Carryable)
public:
    enum Use { HOME, HERE, ABORT }; // HERE: from the Kolv to the pod
    enum class Phase : uint8_t { RESTING, LEAVING, ARRIVING };
    Phase phase = Phase::RESTING;
    bool isTeleporting() const { return phase != Phase::RESTING; }
    bool isPulling() const { return pulled >= 0; }
    // Strength of the glow at the pod or at home while a player leaves or arrives there, 0 to 1.
    double glow(bool atHome) const;

    int uses() const override { return 3; }
    bool canUse(Tarrow* tarrow, int what) const override;
    bool useHold(Tarrow*) override { return false; }
    void pressed(Tarrow* tarrow, int what) override;
    void used(Tarrow* tarrow, int what) override;
    void tarrowWantsToAbort(Tarrow* tarrow) override { use(tarrow, ABORT); }

    bool canFocusCarry(std::string_view teamId = "") const override;
    void setTeam(const std::string& teamId) override;
    void onCarried(Carrier* carrier) override;
    Vec2 dropTarget() const override { return globalPosition(); }
    void arrived(Drop* drop) override;

    void onDropEvent(const Bytes& event) override;
    void keep(SaveRecord& save) override;
    void onBuilt() override;
    void onReady() override;
    void tick(double dt) override;

private:
    enum DropEvent : uint8_t { ARRIVE, PULL, SEND_HOME, LOSE }; // PULL is sent with the id of the drop
    double shrinkTime() const;
    double growDelay() const;
    TeleporterStation* station() const;
    Vec2 viewAtHome() const;
    void tell(DropEvent event, int drop = -1);

    void travel(double dt);
    void finish(bool isAborted);
    void shine(double dt);
    void pull(double dt);
    Drop* nearestOre() const;
    void setSlowdown(double slowdown) { additionalSlowdown = slowdown; }
    void show();

    std::string traveller; // id of the player who is being teleported
    bool goesHome = false; // true: from the pod to the Kolv; false: to the pod
    double clock = 0;      // seconds since the present phase began
    int pulled = -1;       // the drop that flies to the pod, or -1
    // Seconds since the present pull began; seconds until the next one may begin.
    double pullCountdown = 0, suckCooldown = 0;
    double originalAccel = 1, originalSpeedClamp = 1; // the pulled drop's values before the pod speeds it up
    AnimatedSprite* sprite = nullptr;
    LightLineOfSight* light = nullptr;
};
