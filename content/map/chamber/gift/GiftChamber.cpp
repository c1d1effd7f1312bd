#include "content/map/chamber/gift/GiftChamber.h"
#include "content/map/drops/Drops.h"
#include "content/shared/Carryable.h"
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

void GiftChamber::registerHit(const std::string& playerId) {
    if (currentState == EMPTY) return;
    Super::registerHit(playerId);
    if (giftType == "skin3") giveSkin(giftType, playerId);
    if (giftType == "pet7")
        if (Carryable* egg = Level->drops->handOut("egg", globalPosition() + getCenter(), playerId))
            egg->setMark("forcePetId", Value(giftType));
}

void GiftChamber::giveSkin(const std::string& skin, const std::string& playerId) {
    if (Tarrow* tarrow = Tarrows->getTarrow(playerId)) tarrow->setSkin(skin, tarrow->colorId);
    for (auto& tarrow : Level->loadout->tarrows)
        if (tarrow->playerId == playerId) tarrow->skinId = skin;
    if (Network->is_server() && !holds(GameWorld->newSkinsToUnlock, skin))
        GameWorld->newSkinsToUnlock.push_back(skin);
}

Dict GiftChamber::serialize() const {
    Dict data = Super::serialize();
    data.set("giftType", giftType);
    return data;
}
void GiftChamber::deserialize(const Dict& data) {
    giftType = data.get("giftType").text();
    Super::deserialize(data);
}
