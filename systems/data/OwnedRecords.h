// Turns a record of upgrades.yaml into the record of a team or player, by putting the owner before its ids:
// "shield" with the limit "hostile" becomes "team1.shield" with the limit "team1.hostile".
//
// A gadget worn by a Tarrow belongs to its player, but its stations, limits and most values serve the whole
// team. So some ids in its record get the player in front, the others the team.
#pragma once
#include "systems/data/Upgrade.h"

struct OwnedRecords {
    UpgradeRecord deepDuplicateUpgrade(const Upgrade& record) const; // a copy with the run's prices
    void makeInstancedUpgrade(Upgrade& record, const std::string& prefix) const;

    // ---- gadgets worn by a Tarrow ----
    void asTarrowGadget(Upgrade& record, const std::string& playerId) const;
    void asTarrowGadgetSupplement(Upgrade& record, const std::string& playerId) const;
    void removeAvailableTechSlotsForSupplement(const Upgrade& record, const std::string& playerId) const;
    // Makes an upgrade of a worn gadget available if any player of the team wears the gadget.
    void asTarrowGadgetUpgrade(Upgrade& record, const std::string& teamId) const;
};
