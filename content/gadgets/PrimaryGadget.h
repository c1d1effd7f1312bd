// The gadget that a team takes along for its Kolv, and which all of its players can use there.
//
//   class: Lantern
//   techId: lantern                 # its id, also in its properties: "team1.lantern.overcharged"
//   groups: [overchargable]
//   children: { OverchargeSound: ..., NoOverchargeSound: ..., Usable: ...,
//               Synchronizer: { class: StateSynchronizer, ... } }
//
// A unit of water overcharges the gadget until the wave is over; this class handles that. A gadget with an
// ability for battles joins the group "team1-kolv_ability1" once it has the ability.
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
    std::string kolvId; // the kind of Kolv that carries it; set before it enters the tree, like the team
    void mountedOn(Kolv& kolv) override;
    void remove() override = 0; // also removes everything that the gadget has added to the game

    // ---- overcharging ----
    virtual bool canOvercharge() const { return false; }
    bool isOvercharged() const;
    virtual void overcharge(); // called on every peer; the host also takes the water
    void overchargeForAll();   // called on the host, without a key press

    // The gadget can be focused as long as it can be overcharged, even without water: a press then plays the
    // sound for missing water.
    bool canFocusUse(Tarrow*) override { return canOvercharge(); }
    bool canUse(Tarrow*, int) const override;
    void used(Tarrow*, int) override { overcharge(); }
    void refused(Tarrow*, int) override;

    // ---- battle ----
    std::string getBattleAbilityName() const override { return ""; }
    // A press of an ability's key is offered to the gadget on every peer. If the host's copy uses it, the
    // host calls these on the other peers, whose copies may have refused it.
    virtual void remoteExecuteBattle1() {}
    virtual void remoteExecuteBattle2() {}

    void onReady() override;

protected:
    void write(std::string_view key, const Value& value) const; // does nothing on clients
    bool isNight() const;                                       // a wave is present
    // Derived classes set this at the end of onReady. Until then, the methods that follow properties are told
    // the present values, and must not react as if these had just changed.
    bool isSetUp = false;
    // Called on every peer after a press of the ability's key. Takes one of the uses that `property` counts,
    // and plays a sound for the player who pressed. False if no use is left.
    bool spendUse(const std::string& property, const std::string& ability) const;
    // Places the gadget where the Kolv's record says. Returns that entry of the record, which is called
    // "shieldbattery" for all gadgets of this kind.
    Dict hang();

private:
    void changeWave(bool isPresent, bool wasPresent);
};
