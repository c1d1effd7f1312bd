/*
 * Shows a portrait by giving the sprite "Portrait" the same frames as the Tarrow's own sprite and
 * playing "default".
 */
#include "content/shared/TarrowInUi.h"
#include "content/tarrow/Tarrow.h"
#include "engine/render/AnimatedSprite.h"

REGISTER(TarrowInUi, c) {}

void TarrowInUi::setTarrow(const Tarrow* tarrow) { setSpriteFrames(tarrow->tarrowSprite->frames()); }
void TarrowInUi::setSpriteFrames(const Shared<Sheet>& frames) {
    auto sprite = descendant<AnimatedSprite>("Portrait");
    sprite->setFrames(frames);
    sprite->play("default");
}
