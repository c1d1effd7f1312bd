/*
 * Keeps each offer and passes it to the places whose player or team id equals its owner; an offer
 * whose parent is gone stays listed but is skipped.
 */
#include "game/OfferedTutorials.h"
#include "engine/scene/Program.h"

REGISTER(OfferedTutorials, c) {}

void OfferedTutorials::Offer::to(HintPlace& place) const {
    if (parent && (place.playerId == owner || place.teamId == owner)) place.addIfOpen(parent, id);
}
void OfferedTutorials::offer(Node* parent, const std::string& id, const std::string& teamOrPlayerId) {
    offers.push_back({parent, id, teamOrPlayerId});
    tree().each<HintPlace>("tutorial-manager", [this](HintPlace& place) { offers.back().to(place); });
}
void OfferedTutorials::offerAgain(HintPlace& place) const {
    for (auto& offer : offers) offer.to(place);
}
