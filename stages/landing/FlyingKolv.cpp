#include "stages/landing/FlyingKolv.h"
#include "engine/render/AnimatedSprite.h"
#include "systems/style/Style.h"

REGISTER(FlyingKolv, c) {}

void FlyingKolv::onReady() {
    child<AnimatedSprite>("KolvSprite")->play("default");
    Style->init(this);
}
