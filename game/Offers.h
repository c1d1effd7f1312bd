// What a player can choose from after bringing home a gadget or a power core. A power core becomes a
// supplement, which improves a weapon, a Tarrow or a gadget.
//
// An offer is a record with the owner that it would get: the player for gadgets worn by a Tarrow, else the
// team. It is only shown; `addUpgrade` adds the chosen one to the run by its id.
#pragma once
#include "systems/data/Upgrade.h"

bool isForTarrow(const Upgrade& plain); // true for worn gadgets, and for supplements of these or of a Tarrow

using Offers = std::vector<UpgradeRecord>;

// The possible offers except the excluded ids, in random order. If the player has set a custom order, only
// those that it names, in that order. In a random order, supplements for different slots come first.
Offers generateGadgets(const std::string& teamId, const std::string& playerId, const Ids& excluded = {});
Offers generateSupplements(const std::string& teamId, const std::string& playerId, const Ids& excluded = {});

// The ids of all possible offers for a "gadget" or a "powercore".
Ids getAvailableArtifactIds(std::string_view artifactType, const std::string& teamId,
                            const std::string& playerId);
UpgradeRecord getOffer(std::string_view artifactType, std::string_view offerId); // nullptr for an unknown id
