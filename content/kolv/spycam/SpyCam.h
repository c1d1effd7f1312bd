// A seat in the right cellar room from which a player watches the other team. The view runs only on that
// player's machine; others see the player sit still.
#pragma once
#include "content/kolv/station/SeatInputProcessor.h"
#include "content/kolv/station/SeatShutter.h"
#include "content/shared/Usable.h"
#include "content/tarrow/Seat.h"
#include "game/Owned.h"

class Hud;
struct StationMenu;
class VirtualCameraTarget;

class SpyCam : public Node2D, public Owned, public Seat, public UsedByTarrows {
    NODE(SpyCam, Node2D)
public:
    void setEnabled(bool on);
    Tarrow* getTarrowInStation() const { return tarrowInStation; }
    void exitStation(); // frees the player at once; the seat stays taken until the camera is back
    Signal<> left;

    bool canFocusUse(Tarrow* tarrow) override;
    bool useHit(Tarrow* tarrow) override;
    bool useHold(Tarrow*) override { return false; }
    Vec2 getTarrowPosition() const override;
    void forceTarrowExit() override { left(); }
    void onBuilt() override;

private:
    std::string otherTeam() const { return teamId == "team1" ? "team2" : "team1"; }
    Hud* showOtherHud(const Tarrow& tarrow) const;
    static StationMenu* showKeys(const Tarrow& tarrow);
    Hud* ownHud() const;
    void becomeFree();
    Weak<Tarrow> tarrowInStation;
    bool isTaken = false;
    SeatShutter shutter;
    VirtualCameraTarget* eye = nullptr;
};

class SpyCamInputProcessor : public SeatInputProcessor { // all that the player can do is get up
    NODE(SpyCamInputProcessor, SeatInputProcessor)
public:
    Weak<SpyCam> station;
    Weak<Hud> popup; // the other team's HUD
    Weak<StationMenu> hints;

    void handleStart() override;
    bool buttonEvent(const InputEvent& event) override;
    bool stickMove(const InputEvent&) override { return true; }

protected:
    void giveUpSeat() override;
};
