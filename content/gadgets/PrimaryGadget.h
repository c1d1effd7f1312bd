// The gadget that a team takes along for its Kolv, and which all of its players can use there.
//
//   class: Lantern
//   techId: lantern                 # its properties begin so: "team1.lantern.overcharged"
//   groups: [overchargable]
//   children: { OverchargeSound: ..., NoOverchargeSound: ..., Usable: ...,
//               Synchronizer: { class: StateSynchronizer, ... } }
//
// For a unit of water it does more until the wave is over: that is paid, kept and ended here. One with an
// ability for battles joins the group of its team and "-kolv_ability1" as soon as it can do it.
#pragma once
#include "content/kolv/Battle.h"
#include "content/kolv/Mounted.h"
#include "content/shared/SharedUse.h"
#include "engine/scene/Node2D.h"
#include "game/Owned.h"

class PrimaryGadget : public Node2D, public Owned, public Mounted, public SharedUse, public BattleAbility {
    NODE(PrimaryGadget, Node2D)
public:
    std::string techId;
    std::string kolvId; // the kind of Kolv that carries it; known before it enters the tree, like the team
    void mountedOn(Kolv& kolv) override;
    void remove() override = 0; // with all that it has brought into the game

    // ---- overcharging ----
    virtual bool canOvercharge() const { return false; }
    bool isOvercharged() const;
    virtual void overcharge(); // on every peer; the host takes the water
    void overchargeForAll();   // on the host, without a press

    // Players reach for it as long as it can be overcharged, also without water: they hear that it is
    // missing.
    bool canFocusUse(Tarrow*) override { return canOvercharge(); }
    bool canUse(Tarrow*, int) const override;
    void used(Tarrow*, int) override { overcharge(); }
    void refused(Tarrow*, int) override;

    // ---- battle: the Kolv asks all peers' copies; where one can use the press, the host tells the rest ----
    std::string getBattleAbilityName() const override { return ""; }
    virtual void remoteExecuteBattle1() {}
    virtual void remoteExecuteBattle2() {}

    void onReady() override;

protected:
    void write(std::string_view key, const Value& value) const; // on the host
    bool isNight() const;                                       // a wave is there
    bool isSetUp = false; // a kind sets it in its onReady: what it finds before that is not new
    // A press for its ability, which every peer hears: takes one of the uses that the property counts. False
    // if none is left, and whoever pressed hears that.
    bool spendUse(const std::string& property, const std::string& ability) const;
    Dict hang(); // where its hall leaves room; gives what else the Kolv's record says of that place

private:
    void changeWave(bool isPresent, bool wasPresent);
};
