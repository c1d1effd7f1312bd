#include "content/gadgets/shield/Invulnerable.h"
#include "content/kolv/Kolv.h"
#include "engine/scene/Tween.h"
#include "systems/audio/Sound.h"

REGISTER(Invulnerable, c) {}

namespace {
constexpr double FADE = 0.15;
}

void Invulnerable::onReady() {
    hide();
    auto kolv = ancestor<Kolv>();
    if (kolv && !kolv->teamId.empty())
        Data->follow(this, kolv->teamId + ".kolv.invulnerabletime", &Invulnerable::protect);
}

void Invulnerable::protect(double seconds) {
    if ((seconds > 0) != isVisible()) seconds > 0 ? activate() : deactivate();
}

void Invulnerable::activate() {
    if (fading) fading->kill();
    setOpacity(1);
    show();
    child<Sound>("InvulnerableSound")->startSound();
}
void Invulnerable::deactivate() {
    if (fading) fading->kill();
    fading = &tween().to(this, "opacity", 0, FADE).call([this] { hide(); });
}
