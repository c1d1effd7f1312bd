// What a player may choose from once a gadget or a power core has come home.
//
// An offer is a record as that player would get it: a suit gadget bears the player's id, all others the
// team's. It is for show; what is chosen joins the run through `addUpgrade`, by its id.
#pragma once
#include "systems/data/Upgrade.h"

bool isForTarrow(const Upgrade& plain); // each player gets their own: a suit gadget, or what improves one

using Offers = std::vector<UpgradeRecord>;

// All that may be offered now but for the excluded ids, in the order of the offer: by chance, or as the
// player has put them. Of the supplements the first ones each take another place.
Offers generateGadgets(const std::string& teamId, const std::string& playerId, const Ids& excluded = {});
Offers generateSupplements(const std::string& teamId, const std::string& playerId, const Ids& excluded = {});

// For a find of that type, "gadget" or "powercore".
Ids getAvailableArtifactIds(std::string_view artifactType, const std::string& teamId,
                            const std::string& playerId);
UpgradeRecord getOffer(std::string_view artifactType, std::string_view offerId); // by its id; none if unknown
