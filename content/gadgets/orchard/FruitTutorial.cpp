/*
 * Shows the fruit of the team's own kolv, appears when a player inside the kolv could eat a ripe
 * one, and is confirmed by the buff that eating gives.
 */
#include "content/gadgets/orchard/FruitTutorial.h"
#include "content/gadgets/orchard/Orchard.h"
#include "content/tarrow/Tarrow.h"
#include "engine/ui/Picture.h"

REGISTER(FruitTutorial, c) {}

void FruitTutorial::onReady() {
    splitTutorialText("level.tutorial.fruit.popup_2", "Label1", "Label2");
    auto orchard = as<Orchard>(tutorialParent);
    std::string look = "content/gadgets/orchard/" + (orchard ? orchard->kolvId : "") + "/orchard_tutpic";
    // Without a picture for this kolv, the one in the scene stays.
    if (Texture::exists(look)) descendant<Picture>("Fruit")->setPicture(Texture::load(look));
}
bool FruitTutorial::processTrigger(double) {
    // A growth of 1 means ripe; `Orchard::used` sets it back to 0.
    return tarrow && tarrow->getIsInsideKolv() && !tarrow->isInsideStation &&
           Data->ofOr(teamId(), ".orchard.currentgrowth", 0).real() >= 1;
}
void FruitTutorial::processConfirm(double) {
    if (tarrow && Data->ofOr(tarrow->playerId, ".orchard.remainingbuffduration", 0).real() > 0) confirm();
}
