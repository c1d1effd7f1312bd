#include "content/shared/TarrowInUi.h"
#include "content/tarrow/Tarrow.h"
#include "engine/render/AnimatedSprite.h"

REGISTER(TarrowInUi, c) {}

void TarrowInUi::set_tarrow(const Tarrow* tarrow) { set_sprite_frames(tarrow->tarrow_sprite->frames()); }
void TarrowInUi::set_sprite_frames(const Shared<Sheet>& frames) {
    auto sprite = descendant<AnimatedSprite>("Portrait");
    sprite->setFrames(frames);
    sprite->play("default");
}
