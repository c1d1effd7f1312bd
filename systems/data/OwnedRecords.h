// The data file has one record for each plain id. Before a run uses it, it is copied and made the record of a
// team or a player: "shield" with the limit "hostile" becomes "team1.shield" with "team1.hostile".
//
// What a Tarrow wears in its suit belongs to its player, yet its stations, limits and most of its values
// serve the whole team. So these records are half the player's and half the team's.
#pragma once
#include "systems/data/Upgrade.h"

struct OwnedRecords {
    UpgradeRecord deepDuplicateUpgrade(const Upgrade& record) const; // at the run's prices
    void makeInstancedUpgrade(Upgrade& record, const std::string& prefix) const;

    // ---- what a Tarrow wears ----
    void asTarrowGadget(Upgrade& record, const std::string& playerId) const;
    void asTarrowGadgetSupplement(Upgrade& record, const std::string& playerId) const;
    void removeAvailableTechSlotsForSupplement(const Upgrade& record, const std::string& playerId) const;
    // An upgrade of it comes with whoever of the team has it.
    void asTarrowGadgetUpgrade(Upgrade& record, const std::string& teamId) const;
};
