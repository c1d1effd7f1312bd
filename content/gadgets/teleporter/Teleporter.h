// The far end of a teleporter. Somebody carries it into the mine and sets it down; from then on it brings
// players home, and those at home to it. It can also draw loose ore to itself and send that home. The host's
// clock leads each way, and all peers see it.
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
    enum Use { HOME, HERE, ABORT };
    enum class Phase : uint8_t { RESTING, LEAVING, ARRIVING };
    Phase phase = Phase::RESTING;
    bool isTeleporting() const { return phase != Phase::RESTING; }
    bool isPulling() const { return pulled >= 0; }
    // How much glows where somebody leaves or arrives, here or at home: from 0 to 1.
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

    void on_drop_event(const Bytes& event) override;
    void keep(SaveRecord& save) override;
    void onBuilt() override;
    void onReady() override;
    void tick(double dt) override;

private:
    enum DropEvent : uint8_t { ARRIVE, PULL, SEND_HOME, LOSE }; // each with the number of a drop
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

    std::string traveller; // the player
    bool goesHome = false; // else to the pod
    double clock = 0;      // seconds of this phase
    int pulled = -1;       // the drop that is on its way to the pod
    double pullCountdown = 0,
           suckCooldown = 0; // seconds since the pull began, and until the next one may begin
    double originalAccel = 1, originalSpeedClamp = 1; // of that drop
    AnimatedSprite* sprite = nullptr;
    LightLineOfSight* light = nullptr;
};
