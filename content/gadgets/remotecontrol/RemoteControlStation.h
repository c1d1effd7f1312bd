// The cabin: it rides after its team's miners, opens for who comes close, and from its seat the weapons of
// the Kolv are fired, upgrades bought and the way home taken at a rush. The Kolv's first chair and the cabin
// share one player.
//   The host seats and opens; all others see what it says.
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
    static constexpr double ASCENT = 3; // seconds, from any depth
    enum Press : uint8_t { ENTER, LEAVE, ASCEND, PRESSES };
    bool isOpen = false;
    double speed = 0; // pixels a second, down is above 0
    bool inRapidAscent() const { return ascent >= 0; }
    void start(const std::string& teamId);

    // ---- who sits there ----
    Tarrow* getTarrowInStation() const override { return seated; }
    Signal<> left; // on the seated player's machine: ends the keys of the cabin
    KolvStation* kolvStation() const;
    void forceTarrowExit() override { left(); }

    // ---- the view of who sits there, on their machine ----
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

    std::string seatedPlayer; // as the host has it; this machine may not know the Tarrow yet
    Weak<Tarrow> seated;
    double ascent = -1, rapidAscentStartPos = 0; // seconds that have passed, and y
    double revealCooldown = 0;
    AnimatedSprite *doors = nullptr, *guest = nullptr;
    VirtualCameraTarget* eye = nullptr;
};
