/*
 * Shows the glow while at least one of two reasons holds, the ability or a protection time, and
 * fades it out when both have ended.
 */
#include "content/gadgets/shield/Invulnerable.h"
#include "content/kolv/Kolv.h"
#include "engine/scene/Tween.h"
#include "systems/audio/Sound.h"

REGISTER(Invulnerable, c) {}

namespace {
constexpr double FADE_SECONDS = 0.15;
}

void Invulnerable::onReady() {
    hide();
    auto kolv = ancestor<Kolv>();
    if (kolv && !kolv->teamId.empty())
        Data->follow(this, kolv->teamId + ".kolv.invulnerabletime", &Invulnerable::protect);
}

void Invulnerable::glow(bool& reason, bool isGiven) {
    if (std::exchange(reason, isGiven) == isGiven) return;
    if (isGiven) child<Sound>("InvulnerableSound")->startSound();
    // Otherwise the old fade would go on and hide a glow that has just come back.
    if (fading) fading->kill();
    if (byAbility || byTime) {
        setOpacity(1);
        show();
    } else
        fading = &tween().to(this, "opacity", 0, FADE_SECONDS).call([this] { hide(); });
}
