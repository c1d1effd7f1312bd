// The gadget that a team takes along for its Kolv, and which all of its players can use there.
//
//   class Lantern : public PrimaryGadget {
//       NODE(Lantern, PrimaryGadget)
//   public:
//       bool canOvercharge() const override { return !Data->flag(teamId, ".lantern.overcharged"); }
//       void overcharge() override; // each peer shows it, the host takes the water
//       void remove() override { free(); }
//   };
//
// One that can be overcharged is in the group "overchargable" and has a sound "NoOverchargeSound". One with
// an ability for battles joins the group of its team and "-kolv_ability1" as soon as it can do it.
#pragma once
#include "content/kolv/Battle.h"
#include "content/kolv/Mounted.h"
#include "content/shared/Usable.h"
#include "engine/scene/Node2D.h"
#include "game/Owned.h"

class PrimaryGadget : public Node2D,
                      public Owned,
                      public Mounted,
                      public UsedByTarrows,
                      public BattleAbility {
    NODE(PrimaryGadget, Node2D)
public:
    std::string kolvId; // the kind of Kolv that carries it; known before it enters the tree, like the team
    void mountedOn(Kolv& kolv) override;
    void remove() override = 0; // with all that it has brought into the game

    bool canFocusUse(Tarrow*) override { return false; }
    bool useHit(Tarrow*) override { return false; }
    bool useHold(Tarrow*) override { return false; }

    // ---- for a unit of water it does more, until the wave is over ----
    virtual bool canOvercharge() const { return false; }
    virtual void overcharge() {}
    bool tryOvercharge(); // on every peer that hears of the use

    // ---- battle: the Kolv asks all peers' copies; where one can use the press, the host tells the rest ----
    std::string getBattleAbilityName() const override { return ""; }
    virtual void remoteExecuteBattle1() {}
    virtual void remoteExecuteBattle2() {}
};
