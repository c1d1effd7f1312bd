/*
 * Gives the falling Kolv the look of the first Kolv in the loadout.
 */
#include "stages/landing/FlyingKolv.h"
#include "engine/render/AnimatedSprite.h"
#include "game/Level.h"
#include "game/loadout/Loadout.h"
#include "systems/data/Data.h"
#include "systems/style/Style.h"

REGISTER(FlyingKolv, c) {}

void FlyingKolv::chooseLook() {
    auto sprite = child<AnimatedSprite>("KolvSprite");
    auto& kolvs = Level->loadout->kolvs;
    // With no Kolv or an unknown id, the sprite keeps the frames it has.
    if (!kolvs.empty() && Data->gadgets.find(kolvs[0]->kolvId))
        sprite->setFrames(Sheet::load("content/kolv/" + kolvs[0]->kolvId + "/flying"));
    sprite->play("default");
    Style->init(this);
}
