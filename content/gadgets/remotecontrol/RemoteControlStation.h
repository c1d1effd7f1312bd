// The remote-control cabin. It follows its team's miners and opens when one comes close. From its seat a
// player can fire the Kolv's weapons and, once the cabin is upgraded, buy upgrades and ride home quickly. The
// cabin and the Kolv's first seat can't be used at the same time. The host decides who sits and when the door
// opens.
#pragma once
#include "content/kolv/station/RemoteSeat.h"
#include "content/shared/SharedUse.h"
#include "content/tarrow/Seat.h"
#include "engine/scene/Node2D.h"
#include "game/Owned.h"
#include "systems/data/SaveRecord.h"

class AnimatedSprite;
class KolvStation;
class RemoteControlRail;
class VirtualCameraTarget;

class RemoteControlStation : public Node2D,
                             public Owned,
                             public Seat,
                             public RemoteSeat,
                             public SharedUse,
                             public Saveable {
    NODE(RemoteControlStation, Node2D)
public:
    static constexpr double ASCENT_SECONDS = 3; // for the quick ride home, from any depth
    enum Press : uint8_t { ENTER, LEAVE, ASCEND, PRESSES };
    bool isOpen = false;
    double speed = 0; // pixels a second; positive is down
    bool inRapidAscent() const { return ascent >= 0; }
    void start(const std::string& teamId);

    // ---- the player in the seat ----
    Tarrow* getTarrowInStation() const override { return seated; }
    Signal<> left; // emitted when the seated player gets up or has to; ends the keys of the cabin
    KolvStation* kolvStation() const;
    void forceTarrowExit() override { left(); }

    // ---- the view of the seated player, on that player's machine ----
    void transitionToKolv();
    void closeScreenEffect();

    int uses() const override { return PRESSES; }
    bool canUse(Tarrow* tarrow, int what) const override;
    void used(Tarrow* tarrow, int what) override;
    bool useHold(Tarrow*) override { return false; }
    Vec2 getTarrowPosition() const override;
    std::optional<Vec2> getVisualGlobalPosition() const override { return globalPosition(); }
    void keep(SaveRecord& save) override;
    void onBuilt() override;
    void onLeave() override;
    void physicsStep(double dt) override;

private:
    RemoteControlRail* rail() const;
    void sitDown();
    void getUp();
    void handOver(int peerId) const;
    void rise(double dt);
    Tarrow* nearestMiner() const;
    void follow(double dt);
    void openOrClose(const Tarrow* nearest);
    void setOpen(bool open);
    void reveal(double dt);
    void showSpeed(double before);

    // Id of the player in the seat; this machine may not have that player's Tarrow yet.
    std::string seatedPlayer;
    Weak<Tarrow> seated;
    // Seconds since the quick ride began, below 0 without one; y where it began.
    double ascent = -1, rapidAscentStartPos = 0;
    double revealCooldown = 0;
    AnimatedSprite *doors = nullptr, *guest = nullptr;
    VirtualCameraTarget* eye = nullptr;
};
