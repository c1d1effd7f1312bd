/*
 * Adds a bell and a special present to the gadget vault. The base class does the opening and the
 * ordinary drop; used() then hands out the suit or the egg that giftType names.
 */
#include "content/map/chamber/gift/GiftChamber.h"
#include "content/drop/egg/Egg.h"
#include "content/map/drops/Drops.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "game/loadout/Loadout.h"
#include "systems/network/Network.h"

REGISTER(GiftChamber, c) { c.field("giftType", &GiftChamber::giftType); }

void GiftChamber::onRevealed() {
    Super::onRevealed();
    playSound("BellSound");
}
void GiftChamber::onOpening() {
    Super::onOpening();
    playSound("BellSound");
}
void GiftChamber::onUsed() {
    Super::onUsed();
    playSound("BellSound");
}

void GiftChamber::used(Tarrow* tarrow, int what) {
    // Tested here as well, because the base class returns without a sign, and a second use would
    // give another present.
    if (currentState == EMPTY) return;
    Super::used(tarrow, what);
    if (giftType == "skin3" && tarrow) giveSkin(giftType, *tarrow);
    if (giftType == "pet7")
        if (auto egg = as<Egg>(Level->drops->handOut("egg", globalPosition() + getCenter(), tarrow)))
            egg->forcePetId = giftType;
}

void GiftChamber::giveSkin(const std::string& skin, Tarrow& tarrow) {
    tarrow.setSkin(skin, tarrow.colorId);
    for (auto& record : Level->loadout->tarrows)
        if (record->playerId == tarrow.playerId) record->skinId = skin;
    // Only the host notes the suit, and only once, even if several gifts contain it.
    if (Network->isServer() && !holds(GameWorld->newSkinsToUnlock, skin))
        GameWorld->newSkinsToUnlock.push_back(skin);
}

void GiftChamber::keep(SaveRecord& save) {
    // Comes first because the base class, when reading, may already start to open the gift.
    save.forSaves("giftType", giftType);
    Super::keep(save);
}
