// A seat in a Kolv. The player in it controls its weapons: that player's machine has authority over them, and
// the host while the seat is empty. The host decides who gets the seat.
//
//   if (station->useHit(tarrow)) ...        // asks for the seat; a refusal gets no answer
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
    int getIndex() const; // index in its Kolv's list, which peers use to refer to it; -1 if it isn't in one

    // ---- the seated player ----
    Tarrow* getTarrowInStation() const; // the Tarrow that sits there or controls the station from afar
    std::string tarrowId;               // kind of the Tarrow that sits or sat there
    Weak<RemoteSeat> remoteStation;
    // Emitted to end the input that controls the station. On the seated player's machine the seat is still
    // taken then.
    Signal<> seatEnds;
    Signal<> tarrowExitForced; // tells the stage to end the seated player's input
    void exitStation();
    void forceTarrowExit() override { tarrowExitForced(); }

    // ---- its weapons, in the order in which the Kolv got them ----
    const std::vector<PrimaryWeapon*>& getControlledWeapons() const { return controlledWeapons; }
    void addControlledWeapon(PrimaryWeapon* weapon);
    Signal<> weaponsChanged;
    void setWeaponAuthority(int peerId);

    bool canFocusUse(Tarrow* tarrow) override;
    bool useHit(Tarrow* tarrow) override;
    bool useHold(Tarrow* tarrow) override { return useHit(tarrow); }
    Vec2 getTarrowPosition() const override;
    std::optional<Vec2> getVisualGlobalPosition() const override { return globalPosition(); }

    // True if monsters are there, no player of the team sits at its weapons, and these don't fire by
    // themselves.
    static bool needsFighter(const std::string& teamId);
    void setWavePresent(bool isPresent);
    void onBuilt() override;
    void onReady() override;

    StationSynchronizer* synchronizer = nullptr;
    WeaponSynchronizer* weaponSynchronizer = nullptr;

protected:
    // Each kind of station plays its animations here. The alarm is on while monsters are there and the seat
    // is empty.
    virtual void tarrowEnteredStation() {}
    virtual void tarrowExitedStation() {}
    virtual void waveAlertOn();
    virtual void waveAlertOff();
    std::string guestColour() const;
    Usable* usable = nullptr;
    AnimatedSprite* alarm = nullptr; // null in stations without one

private:
    friend class StationSynchronizer;
    void reachWholeHall();
    void seat(Tarrow* tarrow); // called on every peer
    void vacate();             // called on every peer

    Shape* hall = nullptr; // the area from which players can take the first seat during a wave
    Weak<Tarrow> tarrowInStation;
    bool taken = false; // a player has the seat; stays true if that player's Tarrow was freed
    std::vector<PrimaryWeapon*> controlledWeapons;
};
