// A seat in a Kolv. Who sits there drives its weapons: that player's peer has authority over them as long as
// the seat lasts, else the host. The host alone decides who gets it.
//
//   if (station->useHit(tarrow)) ...        // asks for the seat; a refusal is silence
//   station->exitStation();                 // on the seated player's peer
#pragma once
#include "content/kolv/station/RemoteSeat.h"
#include "content/shared/Usable.h"
#include "content/tarrow/Seat.h"
#include "engine/scene/Node2D.h"
#include "systems/data/Data.h"

class AnimatedSprite;
class Kolv;
class PrimaryWeapon;
class Shape;
class StationSynchronizer;
class WeaponSynchronizer;

class KolvStation : public Node2D, public Seat, public UsedByTarrows {
    NODE(KolvStation, Node2D)
public:
    std::string teamId;
    Kolv* kolv() const;
    int getIndex() const; // in its Kolv's list, by which peers know it; -1 if it stands in none

    // ---- who sits there ----
    Tarrow* getTarrowInStation() const; // or steers it from afar
    std::string tarrowId;               // kind of the Tarrow that sits or sat there
    Weak<RemoteSeat> remoteStation;
    Signal<>
        seatEnds; // the input that steers from here ends; on that player's machine the seat is still taken
    Signal<> tarrowExitForced; // the stage ends the seated player's input
    void exitStation();
    void forceTarrowExit() override { tarrowExitForced(); }

    // ---- what it drives, in the order in which the Kolv got it ----
    const std::vector<PrimaryWeapon*>& getControlledWeapons() const { return controlledWeapons; }
    void addControlledWeapon(PrimaryWeapon* weapon);
    Signal<> weaponsChanged;
    void setWeaponAuthority(int peerId);

    bool canFocusUse(Tarrow* tarrow) override;
    bool useHit(Tarrow* tarrow) override;
    bool useHold(Tarrow* tarrow) override { return useHit(tarrow); }
    Vec2 getTarrowPosition() const override;
    std::optional<Vec2> getVisualGlobalPosition() const override { return globalPosition(); }

    // Monsters are there, nobody sits at that team's weapons, and these don't fire by themselves.
    static bool needsFighter(const std::string& teamId);
    void setWavePresent(bool isPresent);
    void onBuilt() override;
    void onReady() override;

    StationSynchronizer* synchronizer = nullptr;
    WeaponSynchronizer* weapon_synchronizer = nullptr;

protected:
    // What each kind shows. While monsters are there and nobody sits in it, its alarm is on.
    virtual void tarrowEnteredStation() {}
    virtual void tarrowExitedStation() {}
    virtual void waveAlertOn();
    virtual void waveAlertOff();
    Usable* usable = nullptr;
    AnimatedSprite* alarm = nullptr; // null in stations without one

private:
    friend class StationSynchronizer;
    void reachWholeHall();
    void seat(Tarrow* tarrow); // these two on every peer
    void vacate();

    Shape* hall = nullptr; // the first seat's reach during a wave
    Weak<Tarrow> tarrowInStation;
    bool taken = false; // true even after the seated Tarrow was freed
    std::vector<PrimaryWeapon*> controlledWeapons;
};
