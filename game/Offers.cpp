/*
 * Builds the lists of gadgets and supplements that a player can choose from. Each plain record is
 * copied, given its owner and then tested for availability. What passes loses the excluded ids, is
 * put in the player's own order or a random one, and is reported to the backend on its way out.
 * Asking for ids alone stops after the test, and a single offer is rebuilt from its id without any
 * test.
 */
#include "game/Offers.h"
#include "game/GameWorld.h"
#include "systems/Const.h"
#include "systems/data/Data.h"
#include "systems/telemetry/Backend.h"

namespace {
Ids idsOf(const Offers& offers) {
    Ids ids;
    for (auto& offer : offers) ids.push_back(offer->id);
    return ids;
}

bool isForSuitGadget(const Upgrade& plain) {
    return std::ranges::any_of(plain.takeslots,
                               [](auto& slot) { return holds(Data->tarrowSupplementSlots, slot); });
}

// Works on a deep copy, so the shared tables keep their plain records. The kind is asked of the
// plain record, since the copy changes with each step.
UpgradeRecord prepared(const Upgrade& plain, const std::string& teamId, const std::string& playerId) {
    auto record = Data->deepDuplicateUpgrade(plain);
    if (isForTarrow(plain)) Data->asTarrowGadget(*record, playerId);
    if (isForSuitGadget(plain)) Data->asTarrowGadgetSupplement(*record, playerId);
    Data->makeInstancedUpgrade(*record, RunUpgrades::isTarrowsuitSupplement(plain) ? playerId : teamId);
    return record;
}

// Some supplements name themselves under `limit` in upgrades.yaml. This hides them in the upgrade tree until
// the team has them, but must not keep them from being offered.
bool isAvailable(const Upgrade& offer) {
    // Needs an offer that has been through `prepared`, because bought upgrades are compared by the
    // id of the finished record.
    return !holds(GameWorld->boughtUpgrades, offer.id) && GameWorld->areUpgradeSlotsAvailable(offer) &&
           !GameWorld->isUpgradeLimited(offer, offer.type == "supplement");
}

// `Data->gadgets` also lists Kolvs, Tarrows and weapons, which have other types.
Offers available(std::string_view type, const std::string& teamId, const std::string& playerId) {
    Offers offers;
    for (auto [id, plain] : type == "gadget" ? Data->gadgets : Data->supplements)
        if (plain->type == type)
            if (auto offer = prepared(*plain, teamId, playerId); isAvailable(*offer)) offers.push_back(offer);
    return offers;
}

// Sorts the offers by the player's own order. Offers that the order doesn't name are left out.
Offers inOrder(const Offers& offers, const Ids& order) {
    // Compares `trId` and not `id`, which carries the owner. If the order names none of the offers
    // the result is empty; there is no fallback to a random order.
    Offers sorted;
    for (auto& id : order)
        for (auto& offer : offers)
            if (offer->trId == id) sorted.push_back(offer);
    return sorted;
}
Offers shuffled(Offers rest) {
    Offers drawn;
    while (!rest.empty()) {
        // Draws without putting back, so each offer comes out exactly once. The loop condition
        // keeps the upper bound from falling to -1.
        auto picked = rest.begin() + Program::current->random.whole(0, int(rest.size()) - 1);
        drawn.push_back(*picked);
        rest.erase(picked);
    }
    return drawn;
}

// Offers that need the same slot as an earlier one move to the end.
Offers withOwnPlacesFirst(const Offers& drawn) {
    Offers first, setAside;
    Ids places;
    for (auto& offer : drawn) {
        // Offers A and B for one slot and C for another, drawn as A, B, C, come out as A, C, B. An
        // offer set aside doesn't claim its slots, and one without slots always counts as new.
        bool isNew = std::ranges::none_of(offer->takeslots, [&](auto& slot) { return holds(places, slot); });
        (isNew ? first : setAside).push_back(offer);
        if (isNew) places.insert(places.end(), offer->takeslots.begin(), offer->takeslots.end());
    }
    first.insert(first.end(), setAside.begin(), setAside.end());
    return first;
}

Offers without(Offers offers, const Ids& excluded) {
    std::erase_if(offers, [&](auto& offer) { return holds(excluded, offer->id); });
    return offers;
}
Offers reported(Offers offers, const std::string& kind) {
    // The event lists the ids in the order in which the player will see them.
    Backend->event(kind, {{"status", "offered"}, {kind, idsOf(offers)}});
    return offers;
}
} // namespace

bool isForTarrow(const Upgrade& plain) {
    return holds(plain.takeslots, "tarrowsuit") || RunUpgrades::isTarrowsuitSupplement(plain) ||
           isForSuitGadget(plain);
}

Offers generateGadgets(const std::string& teamId, const std::string& playerId, const Ids& excluded) {
    Offers all = without(available("gadget", teamId, playerId), excluded);
    bool isOrdered = GameWorld->useCustomGadgetOrder;
    return reported(isOrdered ? inOrder(all, GameWorld->customGadgetOrder) : shuffled(all), "gadgets");
}
Offers generateSupplements(const std::string& teamId, const std::string& playerId, const Ids& excluded) {
    // The exclusion must come before the ordering: an excluded offer would otherwise claim its
    // slot and push a possible one to the end.
    Offers all = without(available("supplement", teamId, playerId), excluded);
    bool isOrdered = GameWorld->useCustomSupplementOrder;
    return reported(isOrdered ? inOrder(all, GameWorld->customSupplementOrder)
                              : withOwnPlacesFirst(shuffled(all)),
                    "supplements");
}

Ids getAvailableArtifactIds(std::string_view artifactType, const std::string& teamId,
                            const std::string& playerId) {
    if (artifactType == Const::GADGET) return idsOf(available("gadget", teamId, playerId));
    if (artifactType == Const::POWERCORE) return idsOf(available("supplement", teamId, playerId));
    Logger->error("Valid artifact type was not provided, so no available ids could be returned.",
                  "Offers.getAvailableArtifactIds", std::string(artifactType));
    return {};
}

// The owner is read from the id, so an id without one gives nullptr. An artifact type other than a
// power core is looked up among the gadgets.
UpgradeRecord getOffer(std::string_view artifactType, std::string_view offerId) {
    auto& table = artifactType == Const::POWERCORE ? Data->supplements : Data->gadgets;
    auto plain = ownerOf(offerId).empty() ? nullptr : Data->find(table, plainOf(offerId));
    if (!plain) return nullptr;
    auto offer = Data->deepDuplicateUpgrade(*plain);
    Data->makeInstancedUpgrade(*offer, std::string(ownerOf(offerId)));
    return offer;
}
